import {
  type Action,
  actionBar,
  bound,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  pinInput,
  radioList,
  runRequest,
  showToast,
  text,
  textLabel,
} from "#platform";
import {
  CrossCheckApi,
  type CrossCheckOverrideReason,
  type CrossCheckResult,
} from "#services/parts/cross-check-api.ts";

interface OverrideReason {
  code: CrossCheckOverrideReason;
  title: string;
}
const reasonItems: OverrideReason[] = [
  { code: "RECEIPTMISSING", title: "zib.reciept-missing.title" },
  { code: "BARCODENOTREADABLE", title: "zib.barcode-not-readable.title" },
];

interface OverrideValues {
  reason?: OverrideReason | null;
  pin?: string | null;
}
interface OverrideParameters {
  /** Of the package that is confirmed. */
  firstBarcode?: string;
  firstManualInput?: boolean;
  onVerdict: (answer: CrossCheckResult) => Action;
}

/** Whoever knows the PIN lets a package pass without its second label. */
export function CrossCheckOverrideDialog(
  { reason, pin }: DialogValues<OverrideValues>,
  { firstBarcode, firstManualInput, onVerdict }: OverrideParameters,
): DialogView {
  return dialogView({
    id: "cross-check-scan-override-dialog",
    header: { title: "zib.cross-check-scan-override-dialog.title", subTitle: firstBarcode },
    content: [
      textLabel({ id: "reason-header", text: "zib.reason.value" }),
      radioList<OverrideReason>({
        id: "reason",
        items: reasonItems,
        title: ({ title }) => title,
        data: reason,
        required: true,
      }),
      pinInput({ id: "pin", label: "zib.pin.label", data: pin }),
    ],
    footer: actionBar({
      id: "actionbar",
      actions: [
        {
          id: "confirm",
          label: "zib.confirm.label",
          primary: true,
          isEnabled: reason,
          disabledDescription: text("form.missing", "zib.reason"),
          action: runRequest({
            request: CrossCheckApi.crossCheckScan({
              crossCheckRequest: {
                manualInput: true,
                firstScanType: "MOVRA",
                firstBarcode,
                firstManualInput,
                pin: bound([pin], (typed) => typed ?? undefined),
                overrideReason: reason.member("code"),
              },
            }),
            onSuccess: (answer) =>
              answer.nextAction === "WRONGPIN"
                ? showToast({ message: answer.message || "zib.serverError", type: "ERROR" })
                : [onVerdict(answer), closeDialog({ closeModalSession: true })],
          }),
        },
      ],
    }),
  });
}
