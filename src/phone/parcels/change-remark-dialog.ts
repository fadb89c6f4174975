import { refuseFailedScan, refuseScan } from "#library/commands.ts";
import {
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  text,
  textInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { goToWorkHome } from "../routing.ts";

interface ChangeRemarkValues {
  bundleScan?: string | null;
  remark?: string | null;
  isScannedValidation?: boolean;
  /** Whose remark it is, whatever is typed into the scan field since. */
  foundCode?: string;
}
type Values = DialogValues<ChangeRemarkValues>;

export function ChangeRemarkDialog(values: Values): DialogView {
  const { bundleScan, remark, isScannedValidation, foundCode } = values;
  bundleScan.value = "";
  return dialogView({
    id: "change-remark-dialog",
    header: { title: "zib.change-remark.dialog.title", subTitle: foundCode },
    content: [
      scanInput({
        id: "change-remark-input-scan",
        label: "zib.change-remark.dialog.scan.label",
        instruction: "zib.change-remark.dialog.scan.instruction",
        data: bundleScan,
        keepScannedValue: true,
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
              onSuccess: [
                showToast({ message: "zib.change-remark.dialog.message.bundleupdate.success" }),
                goToWorkHome,
              ],
            }),
          ),
        },
      ],
    }),
  });
}

const findRemark = (
  { bundleScan, remark, isScannedValidation, foundCode }: Values,
  code: string,
) => {
  const show = (found: string | undefined, itsRemark: string | undefined) => [
    setDialogValue(foundCode, found),
    setDialogValue(remark, itsRemark),
    setDialogValue(isScannedValidation, found !== undefined),
  ];
  return runRequest({
    request: HandlingUnitApi.getHandlingUnit({ key: code }),
    onSuccess: (unit) =>
      unit?.key
        ? show(code, unit.remark)
        : [
            refuseScan(text("zib.change-remark.toast.error.notfound", code)),
            setDialogValue(bundleScan, undefined),
            show(undefined, undefined),
          ],
    onError: refuseFailedScan,
  });
};
