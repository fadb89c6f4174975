import { refuseFailedScan, refuseScan, tellOutcome } from "#library/commands.ts";
import {
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  runRequest,
  scanInput,
  setDialogValue,
  text,
  textInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { goToWorkHome } from "../routing.ts";

interface ChangeRemarkValues {
  bundleScan?: string | null;
  remark?: string | null;
  isScannedValidation?: boolean;
  /** Whose remark it is: what was entered stays until another parcel is found. */
  foundCode?: string;
}
type Values = DialogValues<ChangeRemarkValues>;

export function ChangeRemarkDialog(values: Values): DialogView {
  const { bundleScan, remark, isScannedValidation, foundCode } = values;
  bundleScan.value = "";
  return dialogView({
    id: "change-remark-dialog",
    header: { title: "zib.change-remark.dialog.title" },
    content: [
      scanInput({
        id: "change-remark-input-scan",
        label: "zib.change-remark.dialog.scan.label",
        instruction: "zib.change-remark.dialog.scan.instruction",
        data: bundleScan,
        keepScannedValue: true,
        found: [isScannedValidation],
        action: callbackAction(() => findRemark(values, bundleScan.value ?? "")),
      }),
      textInput({
        id: "change-remark-input",
        label: "zib.change-remark.dialog.remark.label",
        data: remark,
      }),
    ],
    footer: actionBar({
      id: "change-remark-actionbar",
      actions: [
        {
          id: "change-remark-save",
          label: "zib.change-remark.dialog.save.button",
          primary: true,
          isEnabled: isScannedValidation,
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.updateHandlingUnit({
                key: foundCode.value!,
                request: { handlingUnit: { remark: remark.value ?? "" } },
              }),
              onSuccess: (answer) => [
                tellOutcome(answer, "zib.change-remark.dialog.message.bundleupdate.success"),
                goToWorkHome,
              ],
            }),
          ),
        },
      ],
    }),
  });
}

const findRemark = ({ remark, isScannedValidation, foundCode }: Values, code: string) =>
  runRequest({
    request: HandlingUnitApi.getHandlingUnit({ key: code }),
    onSuccess: (unit) =>
      unit?.key
        ? [
            code !== foundCode.value && setDialogValue(remark, unit.remark),
            setDialogValue(foundCode, code),
            setDialogValue(isScannedValidation, true),
          ]
        : refuseScan(text("zib.change-remark.toast.error.notfound", code)),
    onError: refuseFailedScan,
  });
