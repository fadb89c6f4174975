/*
 * Lets the user pick from the job types offered for one handling unit and creates one job for each
 * pick. The offer is requested while the dialog is being built, the picks live in the dialog's
 * values, and the confirm button turns them into a series of create commands. The toast and the
 * closing wait until the whole series has succeeded, so after a refusal the dialog is still open
 * and confirm can be tapped again.
 */
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  commandSeries,
  type DialogValues,
  type DialogView,
  dialogView,
  multiSelectList,
  requestModel,
  showToast,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobType } from "#services/jobs/jobs.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface AdHocJobValues extends CreatingValues {
  availableJobs?: JobType[];
  /**
   * While this is undefined or empty, confirm stays disabled, so no series starts without a job.
   */
  selectedJobs?: JobType[];
}

/** Work on a vehicle that nobody has planned. */
export function BookAdHocJobsDialog(
  values: DialogValues<AdHocJobValues>,
  { handlingUnit: { key: huKey } }: { handlingUnit: HandlingUnit },
): DialogView {
  const { availableJobs, selectedJobs } = values;
  values.availableJobs = requestModel(JobApi.getAdhocJobTypesForHandlingUnit({ huKey }), {
    fallbackValue: [],
  });
  // The picks are locked while `unanswered` is set: a repeated confirm then sends the same job
  // types as the one whose answer is missing.
  return dialogView({
    id: "book-ad-hoc-jobs-for-vehicle",
    readonly: values.unanswered,
    reads: [availableJobs],
    header: { title: "zib.book-ad-hoc-jobs-dialog.header.title", subTitle: huKey },
    content: multiSelectList<JobType>({
      id: "available-jobs",
      items: availableJobs,
      title: formatDisplayName,
      data: selectedJobs,
      search: true,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "confirm",
          label: "zib.book-ad-hoc-jobs-dialog.confirm.label",
          primary: true,
          isEnabled: bound([selectedJobs], (jobs) => !!jobs?.length),
          create: callbackAction(() =>
            commandSeries(
              (selectedJobs.value ?? []).map(({ code }) =>
                JobApi.createJob({ huKey, request: { jobTypeKey: code, adhoc: true } }),
              ),
              {
                onSuccess: [
                  showToast({ message: "zib.book-ad-hoc-jobs-dialog.success.message" }),
                  closeDialog(),
                ],
              },
            ),
          ),
        }),
      ],
    }),
  });
}
