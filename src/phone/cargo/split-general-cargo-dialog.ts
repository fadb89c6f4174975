import {
  collectFields,
  initAdditionalDataValues,
  setAdditionalDataValues,
} from "#library/additional-data.ts";
import { showSuccessToast } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  outputField,
  setDialogValue,
  whileMissing,
} from "#platform";
import type { AdditionalDataDefinition, PrintingValue } from "#services/basics.ts";
import { type GeneralCargo, GeneralCargoApi } from "#services/units/general-cargo-api.ts";
import {
  type CargoValues,
  cargoFields,
  cargoHeader,
  cargoScan,
  emptyCargoFields,
  isFixed,
  prepareCargoFields,
  printCargoLabel,
  sendEntered,
} from "./cargo-form.ts";

const useCase = { name: "split-general-cargo", label: "SPLITGENERALCARGO" } as const;

/** Tells what a cargo keeps; the rest becomes a cargo of its own. */
export function SplitGeneralCargoDialog(values: DialogValues<CargoValues>): DialogView {
  prepareCargoFields(values, GeneralCargoApi.getAdditionalDataForGeneralCargoSplit({}));
  return dialogView({
    id: "split-general-cargo",
    reads: [whileMissing(values.additionalDataResponse)],
    header: cargoHeader(values, useCase),
    markForGoBackAction: true,
    content: bound([isFixed(values), values.additionalDataResponse], (readonly, fields) => [
      cargoScan(values, useCase, {
        search: GeneralCargoApi.searchGeneralCargoSplit,
        emptyForm: emptyCargoFields(values),
      }),
      ...cargoFields(values, fields?.additionalData, {
        header: "zib.split-general-cargo.cargo-information.header",
        readonly,
      }),
    ]),
    footer: actionBar({ id: "split-actions", actions: [splitButton(values)] }),
  });
}

const splitButton = (values: DialogValues<CargoValues>) =>
  creatingButton(values, {
    id: "split-cargo",
    label: "zib.split-general-cargo.footer-row.split-cargo.label",
    primary: true,
    isEnabled: values.selectedGeneralCargo,
    disabledDescription: "zib.split-general-cargo.general-cargo-scan.instruction",
    useDialogValidation: true,
    create: callbackAction(() => {
      const cargo = values.selectedGeneralCargo.value;
      const additionalDataArray = values.additionalDataResponse.value?.additionalData ?? [];
      return (
        cargo &&
        sendEntered({
          request: GeneralCargoApi.splitGeneralCargo({
            request: {
              key: cargo.key,
              additionalData: collectFields(values, additionalDataArray),
            },
          }),
          empty: [emptyCargoFields(values), setDialogValue(values.scannedValue, undefined)],
          next: ({ remainingCargo }) =>
            showSuccessToast(
              undefined,
              openDialog({
                dialog: RemainingCargoModal,
                transition: "modal",
                parameter: {
                  remainingCargo,
                  additionalDataArray,
                  lastPrintingValuesDv: values.lastPrintingValues,
                },
              }),
            ),
        })
      );
    }),
  });

interface RemainingCargoParameters {
  remainingCargo: GeneralCargo;
  additionalDataArray: AdditionalDataDefinition[];
  /** Of the form below, which prints the label again. */
  lastPrintingValuesDv: DataModel<PrintingValue[] | undefined>;
}
/** The new cargo gets its label when its data are right. */
export function RemainingCargoModal(
  values: DialogValues<CreatingValues>,
  { remainingCargo, additionalDataArray, lastPrintingValuesDv }: RemainingCargoParameters,
): DialogView {
  initAdditionalDataValues(additionalDataArray, values);
  setAdditionalDataValues(remainingCargo.additionalData, values);
  return dialogView({
    id: "remaining-cargo-modal",
    header: { title: "zib.split-general-cargo.remaining-cargo-modal.header.title" },
    content: bound([values.unanswered], (sent) => [
      outputField({
        id: "remaining-cargo-number",
        label: "zib.split-general-cargo.remaining-cargo-modal.remaining-cargo-number.label",
        value: formatDisplayName(remainingCargo),
      }),
      ...cargoFields(values, additionalDataArray, {
        header: "zib.split-general-cargo.remaining-cargo-modal.cargo-information.header",
        readonly: !!sent,
      }),
    ]),
    footer: actionBar({
      id: "remaining-cargo-actions",
      actions: [
        creatingButton(values, {
          id: "confirm",
          label: "zib.split-general-cargo.remaining-cargo-modal.footer-row.confirm.label",
          primary: true,
          useDialogValidation: true,
          create: callbackAction(() =>
            sendEntered({
              request: GeneralCargoApi.confirmRemainingGeneralCargo({
                request: {
                  key: remainingCargo.key,
                  additionalData: collectFields(values, additionalDataArray),
                },
              }),
              empty: closeDialog(),
              next: (answer) =>
                showSuccessToast(
                  undefined,
                  printCargoLabel(answer?.printingValues, {
                    useCase,
                    lastPrintingValues: lastPrintingValuesDv,
                    texts: "zib.split-general-cargo.remaining-cargo-modal.footer-row.confirm.",
                  }),
                ),
            }),
          ),
        }),
      ],
    }),
  });
}
