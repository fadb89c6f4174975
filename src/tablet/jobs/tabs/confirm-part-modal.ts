// A part is confirmed with what the backend does not know yet: how many were used, or the number of each piece.

import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { isPartOpen, type JobParts, notePart } from "#library/jobs/parts.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  numberInput,
  openDialog,
  reloadDialogValue,
  runRequest,
  type ScanInputType,
  type Step,
  scanInput,
  text,
} from "#platform";
import { type ConfirmPartRequest, JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobPart } from "#services/jobs/jobs.ts";

/** A part of a job, and the list that it stands in. */
export interface PartOfJob {
  part: JobPart;
  job: Job;
  partsResponse: DataModel<JobParts>;
}

/** Asks only for what is not known. */
export function confirmPartAction(what: PartOfJob): Step {
  const { serialNumberRequired, serialNumber, quantity } = what.part;
  if (serialNumberRequired && serialNumber && quantity === 1)
    return sendConfirmation(what, { quantity, serialNumbers: [serialNumber] });
  return openDialog({ dialog: ConfirmPartModal, transition: "modal", parameter: what });
}

const sendConfirmation = (
  { part, job, partsResponse }: PartOfJob,
  counted: Pick<ConfirmPartRequest, "quantity" | "serialNumbers">,
  onSuccess: Action = reloadDialogValue(partsResponse),
): Step =>
  runRequest({
    request: JobApi.confirmPart({
      jobKey: job.key,
      request: {
        jobClassification: job.jobClassification,
        partKey: part.key,
        partNumber: part.partNumber,
        ...counted,
      },
    }),
    onSuccess: [notePart(partsResponse, part, "CONFIRMED"), onSuccess],
  });

// ---- The question

type SerialNumber = DataModel<string | null | undefined>;
interface ConfirmPartValues extends CreatingValues {
  quantity?: number | null;
  /** Index of the field that the next scan fills. */
  nextPiece?: number;
  /** The number of each piece. */
  [piece: `q-${number}`]: string | null | undefined;
}

export function ConfirmPartModal(
  values: DialogValues<ConfirmPartValues>,
  what: PartOfJob,
): DialogView {
  const { part, partsResponse } = what;
  const { quantity } = values;
  const isNumbered = !!part.serialNumberRequired;
  const pieces = Array.from(
    { length: isNumbered ? part.quantity : 0 },
    (_, index): SerialNumber => values[`q-${index}`]!,
  );
  quantity.value = part.quantity;

  const isCounted = isNumbered
    ? bound(pieces, (...numbers) => areAllDifferent(numbers))
    : bound([quantity], (count) => (count ?? 0) > 0);
  const isStillOpen = bound([partsResponse], (answer) =>
    answer?.parts?.some((one) => one.key === part.key && isPartOpen(one)),
  );
  return dialogView({
    id: "confirm-part-modal",
    reads: [partsResponse],
    header: { title: part.partNumber, subTitle: part.partDescription },
    readonly: values.unanswered,
    content: isNumbered
      ? pieceInputs(pieces, values.nextPiece)
      : [
          numberInput({
            id: "quantity-q-0",
            label: [part.quantity, part.measurementUnitDisplayCode].filter(Boolean).join(" "),
            data: quantity,
            min: 0,
            required: true,
          }),
        ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "confirm-part",
          label: "zib.confirm-part-modal.confirm-part.label",
          primary: true,
          isEnabled: bound([isCounted, isStillOpen], (isReady, isOpen) => isReady && isOpen),
          create: callbackAction(() =>
            sendConfirmation(
              what,
              {
                quantity: quantity.value!,
                serialNumbers: pieces.map(({ value }) => value!.trim()),
              },
              closeDialog(),
            ),
          ),
        }),
      ],
    }),
  });
}

const plain = (number: string | null | undefined) => number?.trim().toUpperCase();
/** Each piece has a number, and none serves for two. */
const areAllDifferent = (numbers: readonly (string | null | undefined)[]) =>
  numbers.length > 0 && numbers.every(plain) && new Set(numbers.map(plain)).size === numbers.length;

const firstWithout = (pieces: readonly SerialNumber[]) => pieces.find(({ value }) => !plain(value));

/** Whichever field has the focus: a scan never writes over a number, and no piece is counted twice. */
const placeFor =
  (piece: SerialNumber, pieces: readonly SerialNumber[]) => (code: string, by: ScanInputType) => {
    const isTyped = by === "TYPED";
    const others = isTyped ? pieces.filter((one) => one !== piece) : pieces;
    if (others.some(({ value }) => plain(value) === plain(code)))
      return "zib.confirm-part-modal.known-serial-nr";
    if (isTyped) return piece;
    return firstWithout(pieces) ?? "zib.confirm-part-modal.all-serial-nrs";
  };

const pieceInputs = (
  pieces: readonly SerialNumber[],
  next: DataModel<number | undefined>,
): Control[] => {
  // With each scan, not with each key: whoever types stays where he is.
  const goOn = does(() => {
    next.value = pieces.indexOf(firstWithout(pieces)!);
  });
  next.value = 0;
  return pieces.map((piece, index) =>
    scanInput({
      id: `scan-q-${index}`,
      label: text("zib.confirm-part-modal.scan-serial-nr.label", index + 1),
      data: piece,
      keepScannedValue: true,
      countsAsTyped: true,
      focus: bound([next], (due) => due === index),
      placeFor: placeFor(piece, pieces),
      action: goOn,
    }),
  );
};
