// Beginning and ending work on a vehicle, the same wherever a job is shown.
import {
  type Action,
  actionBar,
  cancelPopover,
  type Popover,
  popoverView,
  readBeside,
  runRequest,
  type Step,
  showToast,
  type TextSource,
} from "#platform";
import { type FinishJobRequest, JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import { repeatWithForce, type WarningParameters } from "../commands.ts";
import { whyNotDone } from "../orders/menu/cancel-order.ts";

/** Also joins a job that others work on. */
export const startJob = ({ key, jobClassification }: Job, onSuccess?: Action): Step =>
  runRequest({
    request: JobApi.startJob({ jobKey: key, request: { jobClassification } }),
    onSuccess,
  });

export const pauseJob = ({ key, jobClassification }: Job, onSuccess?: Action): Step =>
  runRequest({
    request: JobApi.pauseJob({ jobKey: key, request: { jobClassification } }),
    onSuccess,
  });

export interface FinishOptions {
  /** Beside the job's classification. */
  request?: Partial<FinishJobRequest>;
  /** Asks when the backend warns. */
  question: Popover<WarningParameters>;
  /** Closes the form that has sent the command. */
  answered?: Action;
  onSuccess?: Action;
}
/** Ends a job, or the user's share of it. A warning is read first, and agreeing to it changes nothing else. */
export const finishJob = (
  { key, jobClassification }: Job,
  { request, question, answered, onSuccess }: FinishOptions,
): Step =>
  repeatWithForce({
    request: JobApi.finishJob({ jobKey: key, request: { jobClassification, ...request } }),
    force: "forceCompletion",
    popover: question,
    answered,
    steps: (answer) => {
      const message = whyNotDone(answer, "zib.finishNotPossible");
      return message ? [showToast({ message, type: "ERROR" }), readBeside] : onSuccess;
    },
  });

/** The question of one build, with what it calls the way on. */
export const finishQuestion =
  (
    id: string,
    { title, finish, cancel }: Record<"title" | "finish" | "cancel", TextSource>,
  ): Popover<WarningParameters> =>
  (_, { message, repeat }) =>
    popoverView({
      id,
      header: { title, description: message },
      resizable: false,
      footer: actionBar({
        id: "action-bar",
        actions: [
          { id: "cancel-finish-order", label: cancel, action: cancelPopover() },
          { id: "finish-order", label: finish, primary: true, action: repeat },
        ],
      }),
    });
