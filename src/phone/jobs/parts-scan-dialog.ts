import { additionalDataControls } from "#library/additional-data.ts";
import { isPartOpen, type JobParts, notePart } from "#library/jobs/parts.ts";
import {
  type Action,
  actionBar,
  beside,
  bound,
  callbackAction,
  card,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
  readAgain,
  runRequest,
  type ScanOptions,
  type SequenceScanOptions,
  scanInput,
  sequenceScanInput,
  setDialogValue,
  showToast,
  textLabel,
  unlessAtWork,
} from "#platform";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import { type ConfirmPartRequest, JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobPart } from "#services/jobs/jobs.ts";

interface PartsScanValues {
  part: JobPart;
  barcode?: string;
  partNumber?: string;
  scanData?: string | null;
  additionalInformation?: AdditionalDataDefinition[];
}
type Values = DialogValues<PartsScanValues>;
type PartList = DataModel<JobParts>;

/** Which part was fitted? One after the other, with the number of the piece where it has one. */
export function PartsScanDialog(
  values: Values,
  { part: first, job, partsResponse }: { part: JobPart; job: Job; partsResponse: PartList },
): DialogView {
  const { part, barcode, partNumber, additionalInformation } = values;
  part.value = first;
  const confirm = (what: Partial<ConfirmPartRequest>): Action =>
    confirmPart(values, job, partsResponse, what);
  /** As the job knows it now. */
  const isConfirmed = bound([part, partsResponse], ({ key }, answer) =>
    answer?.parts?.some((one) => one.key === key && one.status === "CONFIRMED"),
  );
  /** The next code is that of the next part. */
  const closed = { readonly: isConfirmed, disabledDescription: "zib.parts-to-scan.is-confirmed" };
  return dialogView({
    id: "parts-scan-dialog",
    header: { title: bound([part], ({ displayCode, partNumber }) => displayCode || partNumber) },
    reads: [partsResponse],
    content: bound([part, additionalInformation], (one, fields) => [
      isAskedForBoth(one)
        ? sequenceScanInput({ ...partSequenceScan(values, confirm), ...closed })
        : scanInput({ ...partSingleScan(values, one, confirm), ...closed }),
      textLabel({ id: "part-information", text: "zib.part-to-scan.part-information" }),
      card({
        id: "Part-Information",
        title: one.partNumber,
        icon: bound(
          [partNumber, isConfirmed],
          (scanned, isDone) =>
            (isDone || scanned === one.partNumber) && {
              id: "iconorderstatus",
              glyph: "check" as const,
              color: "success" as const,
            },
        ),
      }),
      textLabel({ id: "barCode-information", text: "zib.part-to-scan.barcode-information" }),
      outputField({ id: "code", label: "zib.part-to-scan.code", value: barcode }),
      ...additionalDataControls(values, fields, true),
    ]),
    footer: actionBar({
      id: "next",
      actions: [
        {
          id: "next-part",
          label: "zib.parts-to-scan.next-Part",
          primary: true,
          action: unlessAtWork(callbackAction(() => goToNextPart(values, partsResponse))),
        },
      ],
    }),
  });
}

const isAskedForBoth = ({ serialNumberRequired, scanProcess }: JobPart) =>
  serialNumberRequired && (!scanProcess || scanProcess === "PARTNUMBERANDSERIALNUMBER");

const partSequenceScan = (
  { scanData, partNumber, barcode }: Values,
  confirm: (what: Partial<ConfirmPartRequest>) => Action,
): SequenceScanOptions => ({
  id: "scan-input",
  instruction: "zib.part-to-scan.scan-item",
  data: scanData,
  elements: [
    { id: "part-number", label: "zib.part-to-scan.partNumber", data: partNumber },
    { id: "barcode", label: "zib.part-to-scan.barcode", data: barcode },
  ],
  action: callbackAction(() =>
    confirm({ partNumber: partNumber.value, serialNumbers: [barcode.value ?? ""] }),
  ),
});

const partSingleScan = (
  { barcode }: Values,
  part: JobPart,
  confirm: (what: Partial<ConfirmPartRequest>) => Action,
): ScanOptions => ({
  id: "scan-input-manual-submit",
  label: "zib.part-to-scan.barcode",
  data: barcode as DataModel<string | null | undefined>,
  keepScannedValue: true,
  action: callbackAction(() => barcode.value && confirm(readCode(part, barcode.value))),
});

/** What a single code says depends on the label that the part carries. */
function readCode({ partNumber, scanProcess }: JobPart, code: string): Partial<ConfirmPartRequest> {
  switch (scanProcess) {
    case "ALLINFOSINONESCAN":
      return { qrcode: code, partNumber };
    case "ONLYSERIALNUMBER":
      return { partNumber, serialNumbers: [code] };
    case "PARTNUMBERANDSERIALNUMBER":
      return {};
    default:
      return { partNumber: code };
  }
}

const confirmPart = (
  { part, additionalInformation }: Values,
  job: Job,
  partsResponse: PartList,
  what: Partial<ConfirmPartRequest>,
): Action => {
  const confirmed = part.value;
  const { key: partKey, quantity } = confirmed;
  return runRequest({
    request: JobApi.confirmPart({ jobKey: job.key, request: { partKey, quantity, ...what } }),
    onSuccess: (answer) => [
      setDialogValue(additionalInformation, answer?.additionalInformation),
      notePart(partsResponse, confirmed, "CONFIRMED"),
      beside(readAgain),
      showToast({ message: "zib.parts-to-scan.success.toast" }),
    ],
  });
};

/** Nothing that was scanned for this part may count for the next one. */
function goToNextPart(values: Values, partsResponse: PartList): Action {
  const { part, barcode, partNumber, scanData, additionalInformation } = values;
  const next = partsResponse.value?.parts?.find(
    (one) => isPartOpen(one) && one.scanRequired && one.key !== part.value.key,
  );
  if (!next) return closeDialog();
  return [
    setDialogValue(part, next),
    ...[barcode, partNumber, scanData].map((model) =>
      setDialogValue(model as DataModel<undefined>, undefined),
    ),
    setDialogValue(additionalInformation, undefined),
    showToast({ message: "zib.parts-to-scan.skipScan.success.toast" }),
  ];
}
