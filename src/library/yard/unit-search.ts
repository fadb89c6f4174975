// Finding units by what is known of them.
import {
  type Action,
  type Control,
  callbackAction,
  type DialogValues,
  type Given,
  modelOf,
  requestModel,
  type Step,
  segmentedButtons,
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

/** Searches by what is entered. The backend does not know customers; they are compared here. */
export const searchUnitsAction = (
  values: Values,
  {
    type,
    onOne,
    onSeveral,
  }: {
    /** In place of the one that the user chooses. */
    type?: HandlingUnitType;
    onOne: (unit: HandlingUnit) => Action;
    /** `filters` are the entered values, as the user has read them. */
    onSeveral: (units: HandlingUnit[], filters: string[]) => Action;
  },
): Step =>
  callbackAction(() => {
    const code = values.scannedCode.value;
    const chosenType = values.selectedType.value;
    const position = values.selectedPosition.value;
    const customer = values.customer.value;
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
        if (units.length > 1) return onSeveral(units, filters);
        const [unit] = units;
        return unit ? onOne(unit) : showToast({ message: "zib.noHandlingUnits", type: "ERROR" });
      },
    });
  });
