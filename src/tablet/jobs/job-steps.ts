// In the workshop a start wants to know that the technician stands at the right vehicle, and a finish may want data.

import { refuseScan } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { finishJob as finish, finishQuestion, startJob } from "#library/jobs/job-steps.ts";
import {
  areOrderDataFieldsValid,
  getReturnedOrderDataFields,
  orderDataFieldControls,
} from "#library/orders/order-data/order-data-fields.ts";
import { codesOf, matchConfirmationCode } from "#library/orders/scan/confirmation-codes.ts";
import {
  type Action,
  actionBar,
  callbackAction,
  closePopover,
  type DialogValues,
  openPopover,
  type PopoverView,
  popoverView,
  type Step,
  scanInput,
  setDialogValue,
  stickyTopLayout,
  text,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { FinishJobRequest } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { OrderDataField } from "#services/orders/check-lists.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";

// ---- Start

export const hasConfirmationCodes = ({ confirmationCodes }: Job): boolean =>
  codesOf(confirmationCodes).length > 0;

/** Who has worked on this vehicle last stands there still. */
export const isLastHandlingUnitOfJob = (
  information: ResourceInformation | null | undefined,
  { handlingUnit }: Job,
): boolean => !!handlingUnit && information?.lastHandlingUnitKey === handlingUnit.key;

/** Starts or joins. `job` tells which vehicle it is; `started` is the job itself or one of its activities. */
export const startJobAction = (
  job: Job,
  started: Job,
  information: ResourceInformation | null | undefined,
  onSuccess?: Action,
): Step =>
  hasConfirmationCodes(job) && !isLastHandlingUnitOfJob(information, job)
    ? openPopover({
        popover: StartJobAdditionalInfoPopover,
        parameters: {
          job: started,
          confirmationCodes: (hasConfirmationCodes(started) ? started : job).confirmationCodes,
        },
        onSuccess,
      })
    : startJob(started, onSuccess);

interface StartValues {
  scanCodeConfirmed: boolean;
  scannedCode?: string | null;
}
function StartJobAdditionalInfoPopover(
  { scanCodeConfirmed, scannedCode }: DialogValues<StartValues>,
  { job, confirmationCodes }: { job: Job; confirmationCodes: Job["confirmationCodes"] },
): PopoverView {
  scanCodeConfirmed.value = false;
  return popoverView({
    id: "start-job-additional-info-popover",
    header: { title: "zib.start-job-additional-info-popover.dialog.title" },
    resizable: false,
    content: scanInput({
      id: "start-job-scan-vehicle",
      label: "zib.start-job-additional-info-popover.start-job-scan-vehicle.label",
      instruction: "zib.start-job-additional-info-popover.start-job-scan-vehicle.instruction",
      data: scannedCode,
      keepScannedValue: true,
      found: [scanCodeConfirmed],
      action: callbackAction(() => {
        const isRight = matchConfirmationCode(scannedCode.value, confirmationCodes);
        return [
          setDialogValue(scanCodeConfirmed, isRight),
          !isRight &&
            refuseScan(
              "zib.start-job-additional-info-popover.start-job-scan-vehicle.toast.error.message",
            ),
        ];
      }),
    }),
    footer: actionBar({
      id: "popover-actions",
      actions: [
        {
          id: "start-job",
          label: text(
            "zib.job-detail-dialog.start-job.button.label",
            formatDisplayName(job.jobType),
          ),
          primary: true,
          isEnabled: scanCodeConfirmed,
          action: startJob(job, closePopover()),
        },
      ],
    }),
  });
}

// ---- Finish

const FinishJobPopover = finishQuestion("finish-job", {
  title: "zib.job-detail-dialog.finish-job-popover",
  finish: "zib.job-detail-dialog.finish-job.button.label",
  cancel: "zib.job-detail-dialog.cancel-finish-job.button.label",
});
/** Whoever only leaves must not read that he finishes the job. */
const LeaveJobPopover = finishQuestion("finish-job", {
  title: "zib.job-detail-dialog.leave-job-popover",
  finish: "zib.job-detail-dialog.leave-job.button.label",
  cancel: "zib.job-detail-dialog.cancel-finish-job.button.label",
});

/** For everybody; what needs no start is done by whoever says so. */
export const completeJob = (job: Job, onSuccess?: Action): Step =>
  finishJob(
    job,
    { completeForCurrentResource: !job.assignedToCurrentResource && !!job.completeWithoutStart },
    FinishJobPopover,
    onSuccess,
  );
/** Others go on with the job. */
export const leaveJob = (job: Job, onSuccess: Action): Step =>
  finishJob(job, { completeForCurrentResource: true }, LeaveJobPopover, onSuccess);

function finishJob(
  job: Job,
  request: Pick<FinishJobRequest, "completeForCurrentResource">,
  question: typeof FinishJobPopover,
  onSuccess?: Action,
): Step {
  const end = (more: { answered?: Action; orderDataFields?: AdditionalDataValue[] } = {}) => {
    const { answered, ...entered } = more;
    return finish(job, {
      onSuccess,
      request: { ...request, forceCompletion: false, ...entered },
      question,
      answered,
    });
  };
  const { orderDataFields } = job;
  if (!orderDataFields?.length) return end();
  return openPopover({
    popover: OrderDataFieldsPopover,
    parameters: {
      orderDataFields,
      onConfirm: (entered) => end({ orderDataFields: entered, answered: closePopover() }),
    },
  });
}

function OrderDataFieldsPopover(
  values: DialogValues<object>,
  {
    orderDataFields,
    onConfirm,
  }: {
    orderDataFields: readonly OrderDataField[];
    onConfirm: (entered: AdditionalDataValue[]) => Action;
  },
): PopoverView {
  return popoverView({
    id: "vpc-order-data-fields",
    header: { title: "zib.vpc-order-data-fields.popover.title" },
    resizable: false,
    content: stickyTopLayout({ content: orderDataFieldControls(orderDataFields, values) }),
    footer: actionBar({
      id: "popover-actions",
      actions: [
        {
          id: "confirm",
          label: "zib.vpc-order-data-fields.confirm.button.label",
          primary: true,
          isEnabled: areOrderDataFieldsValid(orderDataFields, values),
          action: callbackAction(() =>
            onConfirm(getReturnedOrderDataFields(orderDataFields, values)),
          ),
        },
      ],
    }),
  });
}
