// The steps of a job that are given from its row, without leaving the vehicle.
import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { getIcon } from "#library/icons.ts";
import { pauseJob } from "#library/jobs/job-steps.ts";
import {
  type Action,
  actionSheet,
  conditionalAction,
  openDialog,
  openPopover,
  type RowAction,
  runRequest,
  showToast,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import { JobDetailDialog } from "../jobs/job-detail-dialog.ts";
import { completeJob, startJobAction } from "../jobs/job-steps.ts";
import { CancelJobPopover } from "../orders/menu/cancel-order-popover.ts";
import type { TabOptions } from "./vehicle-detail-tabs.ts";

export const vehicleJobItemActions = (job: Job, options: TabOptions): RowAction[] =>
  job.vehicleInspection
    ? [inspectionMenu(job)]
    : [detailButton(job, options), startStopButton(job, options), completeButton(job, options)];

const detailButton = (
  { key: jobKey, jobClassification }: Job,
  { parts }: TabOptions,
): RowAction => ({
  id: `item-${jobKey}-info`,
  label: "zib.vehicle-details.job.details.label",
  icon: { id: `icon-${jobKey}-info`, glyph: "info" },
  isEnabled: !!parts.actions.ShowJobDetail,
  action: openDialog({ dialog: JobDetailDialog, parameter: { jobKey, jobClassification } }),
});

type StartStop = "start" | "pause" | "join";
/** What the one button in the middle does; nothing for a job that can't be gone on with. */
export function startStopOf(job: Job): StartStop | undefined {
  const { jobStatus, assignedToCurrentResource, completeWithoutStart, canStart, canJoin } = job;
  if (jobStatus === "NEW" || jobStatus === "PAUSED") return canStart ? "start" : undefined;
  if (jobStatus !== "STARTED") return undefined;
  if (assignedToCurrentResource) return "pause";
  return !completeWithoutStart && canJoin && canStart ? "join" : undefined;
}

function startStopButton(job: Job, { parts, values }: TabOptions): RowAction {
  const step = startStopOf(job);
  const isPause = job.jobStatus === "STARTED" && job.assignedToCurrentResource;
  return {
    id: `item-${job.key}-start-stop`,
    label: `zib.vehicle-details.job.${isPause ? "pause" : (step ?? "start")}.label`,
    // Joining is a start, too: a stop sign would say that the others are held up.
    icon: {
      id: `icon-${job.key}-start-stop`,
      glyph: getIcon("JobStartStop", isPause ? "STARTED" : "NEW"),
    },
    isEnabled: !!parts.actions.StartStopJob && !!step,
    action:
      step === "pause"
        ? pauseJob(job)
        : conditionalAction([values.resourceInformation], (information) =>
            startJobAction(job, job, information),
          ),
  };
}

/** Check lists and activities are looked at on the job's own page. */
export function canComplete(job: Job): boolean {
  const { jobStatus, assignedToCurrentResource, completeWithoutStart, canStart, canJoin } = job;
  if (!canStart || jobStatus === "COMPLETED" || jobStatus === "CANCELLED") return false;
  const isBegun = jobStatus === "STARTED" || jobStatus === "PAUSED";
  return !!completeWithoutStart || (isBegun && !!(assignedToCurrentResource || canJoin));
}

function completeButton(job: Job, { parts }: TabOptions): RowAction {
  return {
    id: `item-${job.key}-complete`,
    label: "zib.vehicle-details.job.complete.label",
    icon: { id: `icon-${job.key}-complete`, glyph: "check" },
    isEnabled: !!parts.actions.CompleteJob && canComplete(job),
    action: completeJob(job),
  };
}

// ---- Inspections are carried out on a page of their own

const inspectionMenu = (job: Job): RowAction => ({
  id: `item-${job.key}-inspection-context-menu`,
  label: "zib.job-detail-dialog.job-options.button.label",
  icon: { id: `icon-${job.key}-inspection-context-menu`, glyph: "more", color: "grey" },
  action: actionSheet({
    title: "zib.job-detail-dialog.job-options.action-sheet.title",
    description: `${displayVin(job.handlingUnit)} / ${formatDisplayName(job)}`,
    entries: [
      {
        id: "cancel-job",
        label: "zib.job-detail-dialog.cancel-job.button.label",
        destructive: true,
        action: cancelInspection(job),
      },
    ],
  }),
});

/** The reasons come with the job itself. */
const cancelInspection = ({ key: jobKey, jobClassification }: Job): Action =>
  runRequest({
    request: JobApi.getJob({ jobKey, jobClassification }),
    onSuccess: (job) =>
      openPopover({
        popover: CancelJobPopover(job, () =>
          showToast({ message: text("zib.orderCancelSuccess", jobKey) }),
        ),
      }),
  });
