import {
  type Action,
  type BackendRequest,
  callbackAction,
  conditionalAction,
  type DataModel,
  type Failure,
  globalValues,
  type Nothing,
  openDialog,
  runRequest,
  type Step,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitSearchResult } from "#services/units/handling-units.ts";
import type { VinValidator } from "#services/units/unit-requests.ts";
import { type RefusalRule, refusalOf } from "../commands.ts";
import { validateVin } from "../scanned-codes.ts";
import { isBlankText } from "../search.ts";
import { gpsField } from "./gps.ts";
import { HandlingUnitListDialog } from "./handling-unit-list-dialog.ts";

// The first step of most use cases in the yard: from a scanned text to one unit. What comes next is up to the
// caller, who observes the selection that is written here.

type Text = string | null | undefined;
type Selection = DataModel<HandlingUnit | null | undefined>;
/** Asks for the units that a text may mean, each use case in its own way. */
export type SearchOperation = (request: {
  search: string;
}) => BackendRequest<HandlingUnitSearchResult | null>;

export const unknownVin = showToast({ message: "zib.unknownVin", type: "ERROR" });

/** Empties the field and names the rule that its text breaks. Nothing for a text that may be a VIN. */
export function refuseInvalidVin(
  field: DataModel<Text>,
  scanned: Text,
  validators: readonly VinValidator[] | null | undefined,
): Action | Nothing {
  const { valid, failedValidation } = validateVin(scanned, validators);
  const message = text("zib.vinValidationFailed", `zib.vinValidationType.${failedValidation}`);
  return !valid && [setDialogValue(field, ""), showToast({ message, type: "ERROR" })];
}

/** One unit is taken, among several the user chooses. */
export const chooseUnit = (
  units: readonly HandlingUnit[],
  {
    selected,
    scannedValue,
    isVinScanned,
  }: { selected: Selection; scannedValue: string; isVinScanned?: DataModel<boolean | undefined> },
): Action =>
  units.length === 1
    ? setDialogValue(selected, units[0])
    : openDialog({
        dialog: HandlingUnitListDialog,
        transition: "modal",
        parameter: { selectedVin: selected, handlingUnits: units, scannedValue, isVinScanned },
      });

// ---- The common scan

export interface UnitScanValues {
  /** The text of the scan field. */
  scannedHandlingUnit: DataModel<Text>;
  /** Gets the unit. Refused by the backend, it gets a record with the scanned text alone as key. */
  selectedHandlingUnit: Selection;
  /** Becomes true when the unit is still to be created. */
  addHu?: DataModel<boolean | undefined>;
}

/** The action of a scan field: searches what was scanned, and selects the unit or says why there is none. */
export const searchHandlingUnitAction = (
  search: SearchOperation,
  values: UnitScanValues,
  createAllowed = false,
): Step =>
  callbackAction(() => {
    const scanned = values.scannedHandlingUnit.value ?? "";
    return runRequest({
      request: search({ search: scanned }),
      onSuccess: (result) => selectFound(result, scanned, values, createAllowed),
    });
  });

function selectFound(
  result: HandlingUnitSearchResult | null,
  scanned: string,
  { selectedHandlingUnit: selected, addHu }: UnitScanValues,
  createAllowed: boolean,
): Action {
  const refusal = result ? refusalOf(result, { codeAbove: 299 }) : "zib.serverError";
  if (refusal)
    return [
      showToast({ message: refusal, type: "ERROR" }),
      setDialogValue(selected, { key: scanned }),
    ];
  const units = result?.handlingUnits ?? [];
  if (createAllowed && result?.createHandlingUnit)
    return [
      setDialogValue(selected, { key: scanned, ...units[0] }),
      addHu && setDialogValue(addHu, true),
    ];
  return units.length ? chooseUnit(units, { selected, scannedValue: scanned }) : unknownVin;
}

/** The same for fields that take vehicles: a text that can be no VIN is refused and not searched. */
export const scanHandlingUnitAction = (
  search: SearchOperation,
  values: UnitScanValues,
  createAllowed = false,
): Step =>
  conditionalAction(
    [globalValues.vinValidators, values.scannedHandlingUnit],
    (validators, scanned) =>
      refuseInvalidVin(values.scannedHandlingUnit, scanned, validators) ||
      searchHandlingUnitAction(search, values, createAllowed),
  );

// ---- Searches of a dialog's own

export interface OwnUnitScanOptions {
  scanned: DataModel<Text>;
  search: (scanned: string) => BackendRequest<HandlingUnitSearchResult | null>;
  /** Gives what to do in place of the search. */
  validate?: (scanned: string) => Action | Nothing;
  /** Gets the unit that was found or chosen. */
  selected: Selection;
  isVinScanned?: DataModel<boolean | undefined>;
  /** In place of the toast that the unit is unknown. */
  onMissing?: (scanned: string, result: HandlingUnitSearchResult | null) => Action;
  /** In place of the toast with the backend's message. */
  onFailed?: (result: HandlingUnitSearchResult) => Action;
  /** When no answer has come, in place of the layer's report. */
  onError?: (failure: Failure) => Action;
}
const searchHasFailed: RefusalRule = { code: 500 };

/** For dialogs that search by themselves: only the code 500 is a failure, any other answer is read by its units. */
export const ownUnitScan = ({
  scanned,
  search,
  validate,
  onMissing = () => unknownVin,
  onFailed,
  onError,
  ...selection
}: OwnUnitScanOptions): Step =>
  callbackAction(() => {
    const scannedValue = scanned.value ?? "";
    if (isBlankText(scannedValue)) return unknownVin;
    return (
      validate?.(scannedValue) ||
      runRequest({
        request: search(scannedValue),
        onError,
        onSuccess: (result) => {
          const failure = refusalOf(result, searchHasFailed);
          if (result && failure)
            return onFailed?.(result) ?? showToast({ message: failure, type: "ERROR" });
          const units = (result?.handlingUnits ?? []).filter(({ key }) => key);
          return units.length
            ? chooseUnit(units, { ...selection, scannedValue })
            : onMissing(scannedValue, result);
        },
      })
    );
  });

// ---- Vehicles that nobody has announced

export interface NewVehicleValues {
  /** The text of the scan field. */
  vin: DataModel<Text>;
  selectedVin: Selection;
  vinValidators: DataModel<VinValidator[] | undefined>;
}

/** Creates the vehicle, with the device's position when it is wanted and known, and selects it. */
export const createVehicleHandlingUnit = (
  { selectedVin }: Pick<NewVehicleValues, "selectedVin">,
  vehicle: { key: string },
  withGps = false,
): Step =>
  callbackAction(() =>
    runRequest({
      request: HandlingUnitApi.createHandlingUnit({
        key: vehicle.key,
        request: { type: "VEHICLE", ...gpsField(withGps) },
      }),
      onSuccess: setDialogValue(selectedVin, vehicle),
    }),
  );

/** The same only for a text that can be a VIN. */
export const createValidatedVehicleAction = (
  values: NewVehicleValues,
  vehicle: { key: string },
  withGps = false,
): Step =>
  conditionalAction(
    [values.vinValidators],
    (validators) =>
      refuseInvalidVin(values.vin, vehicle.key, validators) ||
      createVehicleHandlingUnit(values, vehicle, withGps),
  );
