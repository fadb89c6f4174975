// Finding units by what is known of them.
import {
  type Action,
  type Control,
  callbackAction,
  type DialogValues,
  type Given,
  modelOf,
  requestModel,
  type ScanInputType,
  type Step,
  segmentedButtons,
  setDialogValue,
  showToast,
  textInput,
  textLabel,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitType } from "#services/units/handling-units.ts";
import { runCommand } from "../commands.ts";
import { displayNameOf } from "../formatters.ts";
import { matchesSearch } from "../search.ts";
import { positionSelect } from "../selects.ts";

/** What stands at a position. Nothing is asked before there is one: without it the search gives the whole yard. */
export const unitsAt = (position: Given<string | undefined>) =>
  requestModel(HandlingUnitApi.searchHandlingUnits({ position: position as string }), {
    dependsOn: [modelOf(position)],
    loadDataCondition: Boolean,
  }).member("handlingUnits");

export interface UnitSearchValues {
  positions?: Position[];
  scannedCode?: string | null;
  scanInputType?: ScanInputType;
  selectedType?: HandlingUnitType | "" | null;
  selectedPosition?: Position | null;
  customer?: string | null;
}
type Values = DialogValues<UnitSearchValues>;

const types: readonly (HandlingUnitType | "")[] = [
  "",
  "VEHICLE",
  "CONTAINER",
  "RAILCAR",
  "TRAILER",
];
const typeText = (type: HandlingUnitType | "") =>
  type ? `zib.handlingUnitType.${type}` : "zib.all";

export const positionFilter = (values: Values): Control =>
  positionSelect({
    id: "hu-position",
    label: "zib.position",
    items: values.positions,
    data: values.selectedPosition,
  });
export const customerFilter = (values: Values): Control =>
  textInput({
    id: "hu-customer",
    label: "zib.vin-details-dialog.customer.label",
    data: values.customer,
  });
/** All filters below their heading. */
export const unitSearchFilters = (values: Values): Control[] => [
  textLabel({
    id: "hu-information-filters-header",
    text: "zib.hu-information-result.filters.header",
  }),
  segmentedButtons<HandlingUnitType | "">({
    id: "hu-type",
    data: values.selectedType,
    buttons: types.map((value) => ({ id: value, value, title: typeText(value) })),
  }),
  positionFilter(values),
  customerFilter(values),
];

/**
 * Searches by what is entered. The backend does not know customers; they are compared here. Whoever scans a code means that
 * unit, wherever it stands: what he has searched by before would hide it. What is typed may be a part of many.
 */
export const searchUnitsAction = (
  values: Values,
  {
    type,
    byCode,
    onOne,
    onSeveral,
  }: {
    /** The scan field has begun it. */
    byCode?: boolean;
    /** In place of the one that the user chooses. */
    type?: HandlingUnitType;
    onOne: (unit: HandlingUnit) => Action;
    /** `filters` are the entered values, as the user has read them. */
    onSeveral: (units: HandlingUnit[], filters: string[]) => Action;
  },
): Step =>
  callbackAction(() => {
    const code = values.scannedCode.value;
    const isScanned = byCode && values.scanInputType.value === "SCANNED";
    const chosenType = isScanned ? undefined : values.selectedType.value;
    const position = isScanned ? undefined : values.selectedPosition.value;
    const customer = isScanned ? undefined : values.customer.value;
    const filters = [
      code,
      chosenType && textOf(typeText(chosenType)),
      displayNameOf(position),
      customer,
    ].flatMap((filter) => filter || []);
    if (!filters.length) return showToast({ message: "zib.searchKeyToShort", type: "WARNING" });
    return runCommand({
      request: HandlingUnitApi.searchHandlingUnits({
        search: code || undefined,
        handlingUnitType: type ?? (chosenType || undefined),
        position: position?.code,
      }),
      refused: { codeAbove: 299 },
      steps: (result) => {
        const units = (result?.handlingUnits ?? []).filter((unit) =>
          matchesSearch(customer, unit.customer?.name),
        );
        const [unit, ...others] = units;
        if (!unit) return showToast({ message: "zib.noHandlingUnits", type: "ERROR" });
        // The next search is for another one.
        return [
          setDialogValue(values.scannedCode, undefined),
          others.length ? onSeveral(units, filters) : onOne(unit),
        ];
      },
    });
  });
