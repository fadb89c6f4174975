// What receiving and splitting have in common: a number that names the cargo, the fields that the backend asks for, and
// a label that can be printed again.
import {
  additionalDataControls,
  initAdditionalDataValues,
  resetFormAction,
  setAdditionalDataValues,
} from "#library/additional-data.ts";
import type { CreatingValues } from "#library/creating-button.ts";
import { displayNameOf } from "#library/formatters.ts";
import { printLabelsAction } from "#library/printing.ts";
import {
  type Action,
  type BackendRequest,
  beside,
  bound,
  type Control,
  callbackAction,
  conditionalAction,
  type DataModel,
  type DialogValues,
  does,
  type Header,
  observe,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
} from "#platform";
import type { AdditionalDataDefinition, PrintingValue } from "#services/basics.ts";
import type { GeneralCargo } from "#services/units/general-cargo-api.ts";

export interface CargoValues extends CreatingValues {
  additionalDataResponse?: { additionalData: AdditionalDataDefinition[] };
  scannedValue?: string | null;
  selectedGeneralCargo?: GeneralCargo | null;
  /** What the entries are about. */
  enteredFor?: GeneralCargo;
  /** Of the last cargo that had a label. */
  lastPrintingValues?: PrintingValue[];
}
type Values = DialogValues<CargoValues>;

interface UseCaseOfCargo {
  name: "receive-general-cargo" | "split-general-cargo";
  label: "RECEIVEGENERALCARGO" | "SPLITGENERALCARGO";
}

export function prepareCargoFields(
  values: Values,
  fields: BackendRequest<{ additionalData: AdditionalDataDefinition[] }>,
) {
  values.additionalDataResponse = requestModel(fields);
  observe([values.additionalDataResponse], (answer) =>
    does(() => initAdditionalDataValues(answer?.additionalData, values)),
  );
}

/** Says which cargo the form is about, whatever stands in the scan field. */
export const cargoHeader = (
  { selectedGeneralCargo, lastPrintingValues }: Values,
  { name, label }: UseCaseOfCargo,
): Header => ({
  title: `zib.${name}.header.title`,
  subTitle: bound([selectedGeneralCargo], displayNameOf),
  contextMenu: {
    actions: [
      {
        id: "reprint-last-label",
        label: `zib.${name}.context-menu.reprint-last-label.label`,
        primary: true,
        isEnabled: bound([lastPrintingValues], (printed) => !!printed),
        disabledDescription: "bxl.noData",
        action: printLabelsAction({
          useCase: label,
          values: lastPrintingValues,
          ...tellPrinted(`zib.${name}.context-menu.reprint-last-label.`),
        }),
      },
    ],
  },
});

// ---- Finding it

interface CargoScanOptions {
  search: (asked: { search: string }) => BackendRequest<GeneralCargo[]>;
  /** Of the cargo before. */
  emptyForm: Action;
  /** Fills in what is known besides the backend's fields. */
  fillIn?: (cargo: GeneralCargo) => Action;
}

export const cargoScan = (
  values: Values,
  { name }: UseCaseOfCargo,
  options: CargoScanOptions,
): Control => {
  const { additionalDataResponse, scannedValue } = values;
  return scanInput({
    id: "general-cargo-scan",
    instruction: `zib.${name}.general-cargo-scan.instruction`,
    label: `zib.${name}.general-cargo-scan.label`,
    data: scannedValue,
    keepScannedValue: true,
    found: [values.selectedGeneralCargo],
    readonly: values.unanswered,
    // Without its fields no cargo could be filled in.
    action: conditionalAction([additionalDataResponse, scannedValue], (_, scanned) =>
      runRequest({
        request: options.search({ search: scanned ?? "" }),
        onSuccess(found) {
          const [cargo, ...others] = found ?? [];
          const refusal = !cargo ? "not-found" : others.length > 0 && "ambiguous";
          return refusal
            ? refuse(values, `zib.${name}.general-cargo-scan.${refusal}.message`)
            : select(values, cargo!, options);
        },
      }),
    ),
  });
};

/** The form still is about the cargo before, and so is the number above it. */
const refuse = (
  { scannedValue, selectedGeneralCargo, enteredFor }: Values,
  message: string,
): Action => [
  setDialogValue(selectedGeneralCargo, enteredFor),
  setDialogValue(scannedValue, displayNameOf(enteredFor.value)),
  showToast({ message, type: "ERROR" }),
];

/** Scanned once more, a cargo keeps what was entered for it. */
function select(
  values: Values,
  cargo: GeneralCargo,
  { emptyForm, fillIn }: CargoScanOptions,
): Action {
  const { selectedGeneralCargo, enteredFor } = values;
  const before = enteredFor.value;
  if (before?.key === cargo.key) return setDialogValue(selectedGeneralCargo, cargo);
  return [
    before && emptyForm,
    setDialogValue(selectedGeneralCargo, cargo),
    setDialogValue(enteredFor, cargo),
    fillIn?.(cargo),
    does(() => setAdditionalDataValues(cargo.additionalData, values)),
  ];
}

export const emptyCargoFields = (values: Values): Action => [
  setDialogValue(values.selectedGeneralCargo, undefined),
  setDialogValue(values.enteredFor, undefined),
  conditionalAction([values.additionalDataResponse], (answer) =>
    resetFormAction(values, answer?.additionalData),
  ),
];

/**
 * Sends what was entered. The form is locked until it is empty again, or an entry made meanwhile would go with it.
 */
export const sendEntered = <Answer>({
  request,
  empty,
  next,
}: {
  request: BackendRequest<Answer>;
  empty: Action;
  next: (answer: Answer) => Action;
}): Action => {
  let follow: Action | undefined;
  return [
    runRequest({
      request,
      blocking: true,
      onSuccess(answer) {
        follow = next(answer);
        return empty;
      },
    }),
    callbackAction(() => follow),
  ];
};

// ---- Its data

/** There is no cargo yet, or the backend may have it already. */
export const isFixed = ({ selectedGeneralCargo, unanswered }: Values) =>
  bound([selectedGeneralCargo, unanswered], (cargo, sent) => !cargo || !!sent);

export const cargoFields = (
  values: object,
  definitions: readonly AdditionalDataDefinition[] | undefined,
  { header, readonly = false }: { header: string; readonly?: boolean },
): Control[] =>
  definitions?.length
    ? [
        textLabel({ id: "cargo-information-header", text: header }),
        ...additionalDataControls(values, definitions, readonly),
      ]
    : [];

// ---- Its label

/** Prints what the backend has given, and keeps it. Without a label the one before can still be printed again. */
export const printCargoLabel = (
  printingValues: PrintingValue[] | undefined,
  {
    useCase,
    lastPrintingValues,
    texts,
  }: {
    useCase: UseCaseOfCargo;
    lastPrintingValues: DataModel<PrintingValue[] | undefined>;
    /** What they begin with, the point included. */
    texts: string;
  },
): Action =>
  printingValues
    ? [
        setDialogValue(lastPrintingValues, printingValues),
        beside(
          printLabelsAction({
            useCase: useCase.label,
            values: printingValues,
            ...tellPrinted(texts),
          }),
        ),
      ]
    : showToast({ message: `${texts}no-printing-values.message`, type: "WARNING" });

const tellPrinted = (texts: string) => ({
  onSuccess: showToast({ message: `${texts}success.message` }),
  onError: showToast({ message: `${texts}printing-error.message`, type: "WARNING" }),
});
