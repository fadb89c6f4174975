import { isManualEntry } from "#library/orders/scan/confirmation-codes.ts";
import {
  type Action,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  dropWaitingScans,
  emptyState,
  type InfoBoxOptions,
  infoBox,
  navigationTile,
  openDialog,
  outputField,
  panel,
  playFeedback,
  progressBar,
  runRequest,
  type ScanInputType,
  scanInput,
  text,
  unlessAtWork,
} from "#platform";
import {
  CrossCheckApi,
  type CrossCheckResult,
  type LabelType,
} from "#services/parts/cross-check-api.ts";
import { CrossCheckListDialog } from "./cross-check-list-dialog.ts";
import { CrossCheckOverrideDialog } from "./cross-check-override-dialog.ts";

interface CrossCheckValues {
  scannedValue?: string | null;
  scanInputType?: ScanInputType;
  /** The last verdict. */
  crossCheckDataResponse?: CrossCheckResult;
  /** Another label was scanned since: what was said of a pair is no answer to it. */
  isPast?: boolean;

  // The label that waits for its counterpart
  firstBarcode?: string;
  firstScanType?: LabelType;
  firstManualInput?: boolean;

  // The pair on the card
  movra?: string;
  expectedPartNumber?: string;
  expectedLabelType?: string;
  displayPartNumber?: string;
}
type Values = DialogValues<CrossCheckValues>;

/** Do the two labels of a package belong together? Either may be scanned first, and the backend decides. */
export function CrossCheckDialog(values: Values): DialogView {
  const { crossCheckDataResponse: answer, movra } = values;
  return dialogView({
    id: "cross-check-dialog",
    header: {
      title: "zib.cross-check-dialog.title",
      contextMenu: {
        title: "zib.context-menu.title",
        actions: [
          {
            id: "override-cross-check",
            label: "zib.override-cross-check.label",
            isEnabled: movra,
            // A scan at work is about to put another package on the card.
            action: unlessAtWork(callbackAction(() => confirmWithoutScan(values))),
          },
        ],
      },
    },
    content: bound([answer], (last) => (last ? verdictContent(values, last) : nothingScanned)),
    footer: scanInput({
      id: "scan-movra-partnumber",
      label: bound([answer], (last) => awaitedLabel(last) || "MOVRA/VDA/GTL"),
      instruction: "zib.scan-movra-partnumber.instruction",
      data: values.scannedValue,
      scanInputType: values.scanInputType,
      focus: true,
      keepFocus: true,
      inTurn: "each", // packages of one part carry the same label
      action: callbackAction(() => checkLabel(values)),
    }),
  });
}

const awaitedLabel = (last: CrossCheckResult | undefined) =>
  last?.nextAction === "NEXTSCAN" && last.nextLabelType;

// ---- The pair

interface ScannedLabel {
  barcode: string;
  isTyped: boolean;
}

function checkLabel(values: Values): Action {
  const scanned: ScannedLabel = {
    barcode: values.scannedValue.value ?? "",
    isTyped: isManualEntry(values.scanInputType.value),
  };
  values.isPast.value = values.crossCheckDataResponse.value?.nextAction !== "NEXTSCAN";
  return runRequest({
    request: CrossCheckApi.crossCheckScan({
      crossCheckRequest: {
        barcode: scanned.barcode,
        manualInput: scanned.isTyped,
        firstScanType: values.firstScanType,
        firstBarcode: values.firstBarcode,
        firstManualInput: values.firstManualInput,
      },
    }),
    onSuccess: (answer) => takeVerdict(values, answer, scanned),
  });
}

/** The package on the card is confirmed, whatever is scanned later. */
const confirmWithoutScan = (values: Values) =>
  openDialog({
    dialog: CrossCheckOverrideDialog,
    transition: "modal",
    parameter: {
      firstBarcode: values.movra.value,
      firstManualInput: values.firstManualInput.value,
      onVerdict: (answer: CrossCheckResult) => takeVerdict(values, answer),
    },
  });

/**
 * What can't be read changes nothing: the label before it still waits for its counterpart. Without a scan a package
 * passes on its first label alone.
 */
function takeVerdict(values: Values, answer: CrossCheckResult, scanned?: ScannedLabel): Action {
  const { nextAction, message } = answer;
  if (nextAction === "INVALIDBARCODE")
    return [
      playFeedback({
        sound: "ALARM",
        userFeedback: { message: message || "bxl.actionScan.unknownValue", type: "ERROR" },
      }),
      dropWaitingScans,
    ];
  return [
    does(() => {
      values.crossCheckDataResponse.value = answer;
      values.isPast.value = false;
      keepFirst(values, nextAction === "NEXTSCAN" ? scanned : undefined, answer.labelType);
      if (scanned) showLabel(values, answer, scanned);
      else values.displayPartNumber.value = undefined;
    }),
    nextAction === "MISMATCH" && [playFeedback({ sound: "ALARM" }), dropWaitingScans],
  ];
}
function keepFirst(values: Values, first?: ScannedLabel, type?: LabelType) {
  values.firstBarcode.value = first?.barcode;
  values.firstScanType.value = first && type;
  values.firstManualInput.value = first?.isTyped;
}
function showLabel(
  values: Values,
  { nextAction, labelType, partNumber, nextLabelType }: CrossCheckResult,
  { barcode }: ScannedLabel,
) {
  const { movra, expectedPartNumber, expectedLabelType, displayPartNumber } = values;
  if (nextAction === "NEXTSCAN")
    for (const shown of [movra, expectedPartNumber, expectedLabelType, displayPartNumber])
      shown.value = undefined;
  if (labelType !== "MOVRA") displayPartNumber.value = partNumber;
  else {
    movra.value = barcode;
    expectedPartNumber.value = partNumber;
    expectedLabelType.value = nextLabelType;
  }
}

// ---- What is seen

const nothingScanned = emptyState({
  id: "barcode-scan-empty-state",
  icon: "box",
  title: "zib.barcode-scan-empty-state.title",
  subTitle: "zib.barcode-scan-empty-state.subtitle",
});
const positionComplete = emptyState({
  id: "position-complete-empty-state",
  icon: "place",
  title: "zib.position-complete-empty-state.title",
  subTitle: "zib.position-complete-empty-state.subtitle",
});

/** Read at arm's length. */
export function verdictOf({ nextAction, labelType }: CrossCheckResult): InfoBoxOptions {
  if (nextAction === "SUCCESS" || nextAction === "FINISH")
    return { title: "zib.cross-check-success.card.title", color: "success" };
  if (nextAction !== "NEXTSCAN")
    return { title: "zib.cross-check-error.card.title", color: "error" };
  const missing = labelType === "MOVRA" ? "part-number" : "movra";
  return { title: `zib.cross-check-next-scan.${missing}.card.title`, icon: "scan" };
}

const verdictContent = (values: Values, last: CrossCheckResult): Control[] => [
  infoBox({ id: "verdict", hidden: values.isPast, ...verdictOf(last) }),
  panel({
    id: "action-card",
    content: [
      outputField({ id: "movra", label: "zib.movra.label", value: values.movra }),
      outputField({
        id: "expected-part-number",
        label: text(
          "zib.expected-part-number.label",
          bound([values.expectedLabelType], (type) => type && `(${type})`),
        ),
        value: values.expectedPartNumber,
      }),
      outputField({
        id: "scanned-part-number",
        label: "zib.scanned-part-number.label",
        value: bound([values.displayPartNumber], (number) => number || "-"),
      }),
      outputField({
        id: "part-description",
        label: "zib.part-description.label",
        value: last.partDescription || "-",
      }),
    ],
  }),
  ...(last.nextAction === "FINISH" ? [positionComplete] : progress(last)),
];

const progress = ({ position, currentCount, totalCount }: CrossCheckResult): Control[] => [
  progressBar({
    id: "checked-packages",
    label: text("zib.checked-packages.label", position?.name),
    value: currentCount,
    maximum: totalCount,
  }),
  navigationTile({
    id: "remaining-packages",
    title: "zib.remaining-packages.title",
    hidden: !position,
    action:
      position &&
      openDialog({
        dialog: CrossCheckListDialog,
        parameter: { position: position.code },
      }),
  }),
];
