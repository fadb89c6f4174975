// What is known of a position, and what stands there.
import {
  actionBar,
  bound,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  outputField,
  requestModel,
  roleAccessItemsModel,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { displayNameOf, formatMakeAndModel } from "../formatters.ts";
import { positionSelect } from "../selects.ts";
import { unitsAt } from "../yard/unit-search.ts";

export function PositionCheckDialog(values: DialogValues<{ position?: Position }>): DialogView {
  const positions = requestModel(MasterDataApi.getAllPositions({}));
  return dialogView({
    id: "position-check-dialog",
    header: { title: "zib.position-check" },
    reads: [whileMissing(positions)],
    content: positionSelect({
      id: "position-check-select",
      label: "zib.select-position",
      items: positions,
      data: values.position,
      required: true,
    }),
    footer: actionBar({
      id: "check-position",
      actions: [
        {
          id: "position-confirm-action",
          label: "zib.position-check-action.label",
          primary: true,
          isEnabled: values.position,
          action: openDialog({
            dialog: PositionDetailsDialog,
            parameter: { selectedPosition: values.position },
          }),
        },
      ],
    }),
  });
}

export function PositionDetailsDialog(
  _: DialogValues<object>,
  { selectedPosition }: { selectedPosition: DataModel<Position | undefined> },
): DialogView {
  const units = unitsAt(selectedPosition.member("code"));
  return dialogView({
    id: "position-details",
    header: { title: "zib.position-details" },
    reads: [units],
    content: [
      outputField({
        id: "position-code",
        label: "zib.position-code",
        value: selectedPosition.member("code"),
      }),
      outputField({
        id: "position-description",
        label: "zib.position-description",
        value: selectedPosition.member("name"),
      }),
      textLabel({
        id: "position-units-header",
        text: "zib.handlingunit",
        count: bound([units], (all) => all?.length),
      }),
      list<HandlingUnit>({
        id: "position-units",
        data: units,
        listItem: (unit) =>
          listItem({
            title: displayNameOf(unit),
            subTitle: bound([roleAccessItemsModel()], (rights) => formatMakeAndModel(unit, rights)),
          }),
      }),
    ],
  });
}
