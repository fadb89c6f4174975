import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { pauseJob } from "#library/jobs/job-steps.ts";
import { jobStatusText } from "#library/jobs/presentation.ts";
import {
  actionBar,
  actionSheet,
  type ButtonOptions,
  bound,
  callbackAction,
  closePopover,
  type DialogValues,
  hasAccessRight,
  jointLoad,
  type Nothing,
  openDialog,
  openPopover,
  type PopoverView,
  popoverView,
  type Readable,
  type RoleAccessItem,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  showToast,
  text,
  textArea,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobTab } from "#services/jobs/jobs.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { DamageCaptureDialog } from "../openers.ts";
import { CancelJobPopover } from "../orders/menu/cancel-order-popover.ts";
import { isActivityOpen } from "./job-detail-activities.ts";
import type { JobDetailValues } from "./job-detail-values.ts";
import { completeJob, leaveJob, startJobAction } from "./job-steps.ts";

type Values = DialogValues<JobDetailValues>;

/** What can be done with the job, and the one step that comes next. */
export const jobDetailActions = (
  values: Values,
): Readable<(ButtonOptions | Nothing)[] | undefined> =>
  bound([values.job, values.resourceInformation], (job, information) =>
    job ? [optionsButton(values, job), mainButton(values, job, information)] : undefined,
  );

// ---- The next step

function mainButton(
  values: Values,
  job: Job,
  information: ResourceInformation | null | undefined,
): ButtonOptions | Nothing {
  const { jobStatus, completeWithoutStart, assignedToCurrentResource, canJoin } = job;
  const start = (kind: "start" | "join", isEnabled: boolean): ButtonOptions => ({
    id: "start-job",
    label: text(`zib.job-detail-dialog.${kind}-job.button.label`, formatDisplayName(job.jobType)),
    primary: true,
    isEnabled,
    disabledDescription: jobStatusText(jobStatus),
    action: startJobAction(job, job, information),
  });
  switch (jobStatus) {
    case "BLOCKED":
      return start("start", false);
    case "PAUSED":
      return start("start", true);
    case "NEW":
      return completeWithoutStart ? completeButton(values, job) : start("start", true);
    case "STARTED":
      return assignedToCurrentResource || completeWithoutStart
        ? completeButton(values, job)
        : start("join", !!canJoin);
    default:
      return undefined;
  }
}

const completeButton = (values: Values, job: Job): ButtonOptions => {
  const open = openWork(values, job);
  return {
    id: "complete-job",
    label: text("zib.job-detail-dialog.complete-job.button.label", formatDisplayName(job.jobType)),
    primary: true,
    isEnabled: bound([open], (work) => !work),
    disabledDescription: open,
    action: completeJob(job, returnToDialog()),
  };
};

/** What still keeps the job from being completed. As long as its activities or check lists have not come, nobody knows. */
function openWork({ getActivitiesResponse, checklistResponse }: Values, { jobType }: Job) {
  const hasTab = (tab: JobTab) => !!jobType?.jobTabs?.includes(tab);
  const load = jointLoad(
    ...(hasTab("ACTIVITIES") ? [getActivitiesResponse] : []),
    ...(hasTab("CHECKLISTS") ? [checklistResponse] : []),
  );
  return bound([getActivitiesResponse, checklistResponse, load], (work, lists, state) => {
    const activities = hasTab("ACTIVITIES")
      ? work && (work.activities ?? []).filter(isActivityOpen)
      : [];
    const checkLists = hasTab("CHECKLISTS")
      ? lists && (lists.checklists ?? []).filter(({ checkListState }) => checkListState === "OPEN")
      : [];
    if (!activities || !checkLists) return state === "failed" ? "bxl.notLoaded" : "bxl.loading";
    if (activities.length) return text("zib.job-detail-dialog.open-activities", activities.length);
    return checkLists.length && text("zib.job-detail-dialog.open-checklists", checkLists.length);
  });
}

// ---- Options

const optionsButton = (values: Values, job: Job): ButtonOptions => ({
  id: "job-options",
  label: text("zib.job-detail-dialog.job-options.button.label", formatDisplayName(job.jobType)),
  action: actionSheet({
    title: "zib.job-detail-dialog.job-options.action-sheet.title",
    description: `${displayVin(job.handlingUnit)} / ${formatDisplayName(job)}`,
    entries: bound(
      [values.job, roleAccessItemsModel()],
      (shown, rights) => shown && jobOptions(shown, rights),
    ),
  }),
});

function jobOptions(job: Job, rights: readonly RoleAccessItem[]): (ButtonOptions | Nothing)[] {
  const worksOnIt = job.jobStatus === "STARTED" && !!job.assignedToCurrentResource;
  return [
    hasAccessRight(rights, "ZIB.YMT.JOBS.LEAVE") && {
      id: "leave-job",
      label: "zib.job-detail-dialog.leave-job.button.label",
      isEnabled: worksOnIt,
      action: leaveJob(job, returnToDialog()),
    },
    {
      id: "cancel-job",
      label: "zib.job-detail-dialog.cancel-job.button.label",
      destructive: true,
      action: openPopover({ popover: CancelJobPopover(job) }),
    },
    hasAccessRight(rights, "ZIB.YMT.JOBS.ADD_COMMENT") && {
      id: "add-job-comment",
      label: "zib.job-detail-dialog.add-job-comment.button.label",
      action: openPopover({ popover: AddJobCommentPopover, parameters: { job } }),
    },
    hasAccessRight(rights, "ZIB.YMT.JOBS.CAPTURE_DAMAGE") &&
      job.handlingUnit && {
        id: "add-hu-damage",
        label: "zib.job-detail-dialog.add-damage.button.label",
        action: openDialog({
          dialog: DamageCaptureDialog,
          parameter: { vin: job.handlingUnit },
        }),
      },
    worksOnIt &&
      job.jobClassification === "ORDER" && {
        id: "pause-job",
        label: "zib.job-detail-dialog.pause-job.button.label",
        action: pauseJob(job, [
          showToast({
            message: text(
              "zib.job-detail-dialog.pause-job.toast.success.message",
              formatDisplayName(job),
            ),
          }),
        ]),
      },
  ];
}

interface CommentValues {
  comment?: string | null;
  isCommentValid?: boolean;
}
/** There is one comment: it begins with what stands there. */
function AddJobCommentPopover(
  { comment, isCommentValid }: DialogValues<CommentValues>,
  { job }: { job: Job },
): PopoverView {
  const { key, jobClassification, jobDetails } = job;
  comment.value = jobDetails?.remark;
  return popoverView({
    id: "add-job-comment-popover",
    header: { title: "zib.add-job-comment-popover.dialog.title" },
    resizable: false,
    content: textArea({
      id: "comment",
      label: "zib.add-job-comment-popover.comment.label",
      data: comment,
      required: true,
      isValid: isCommentValid,
    }),
    footer: actionBar({
      id: "popover-actions",
      actions: [
        {
          id: "add-comment",
          label: "zib.add-job-comment-popover.add-comment.button.label",
          primary: true,
          isEnabled: isCommentValid,
          action: callbackAction(() =>
            runRequest({
              request: JobApi.addCommentToJob({
                jobKey: key,
                request: { comment: comment.value ?? "", jobClassification },
              }),
              onSuccess: [
                closePopover(),
                showToast({
                  message: text(
                    "zib.add-job-comment-popover.add-comment.toast.success.message",
                    formatDisplayName(job),
                  ),
                }),
              ],
            }),
          ),
        },
      ],
    }),
  });
}
