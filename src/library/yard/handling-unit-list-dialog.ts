import {
  bound,
  closeDialog,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  list,
  listItem,
  roleAccessItemsModel,
  setDialogValue,
  textLabel,
  titleBlock,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { formatDisplayName, formatMakeAndModel } from "../formatters.ts";
import { getColor } from "../icons.ts";

export interface HandlingUnitListParameters {
  /** The caller's selection; it gets the unit that the user taps. */
  selectedVin: DataModel<HandlingUnit | null | undefined>;
  handlingUnits: readonly HandlingUnit[];
  scannedValue: string;
  /** Becomes true with the choice, for callers that count scans. */
  isVinScanned?: DataModel<boolean | undefined>;
}

/** Which of the units with this code does the user stand before? Going back chooses none. */
export function HandlingUnitListDialog(
  _values: DialogValues<object>,
  { selectedVin, handlingUnits, scannedValue, isVinScanned }: HandlingUnitListParameters,
): DialogView {
  const countsScans = featureFlagModel("RECEIVECARGOSCANNEDVINCOUNTER");
  const row = (unit: HandlingUnit, index: number) =>
    listItem({
      id: "handling-unit",
      identifier: formatDisplayName(unit),
      title: bound([roleAccessItemsModel()], (rights) => formatMakeAndModel(unit, rights)),
      subTitle: unit.color,
      tags: [
        {
          id: `handlingunit-${index}`,
          value: unit.handlingUnitStatus
            ? `HandlingUnitStatus.${unit.handlingUnitStatus}`
            : "unknown status",
          color: getColor("HandlingUnitStatus", unit.handlingUnitStatus),
        },
      ],
      // Written once the list has closed: the caller's observers open dialogs of their own.
      action: [
        closeDialog(),
        setDialogValue(selectedVin, unit),
        isVinScanned &&
          conditionalAction(
            [countsScans],
            (counts) => counts && setDialogValue(isVinScanned, true),
          ),
      ],
    });
  return dialogView({
    id: "handling-unit-list-dialog",
    header: { title: "zib.dialog.handlingUnitList.title" },
    content: [
      titleBlock({
        id: "input-info",
        title: "zib.dialog.handlingUnitList.my-input.label",
        subTitle: scannedValue,
      }),
      textLabel({
        id: "handling-units-header",
        text: "zib.dialog.handlingUnitList.handling-units.header",
        count: handlingUnits.length,
      }),
      list({
        id: "handling-units",
        data: handlingUnits,
        noDataInfo: { title: "zib.noHandlingUnits" },
        listItem: row,
      }),
    ],
  });
}
