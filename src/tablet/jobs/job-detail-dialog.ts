import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { whileThere } from "#library/one-of-a-list.ts";
import {
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobClassification } from "#services/jobs/jobs.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { jobDetailActions } from "./job-detail-actions.ts";
import { jobDetailTabs } from "./job-detail-tabs.ts";
import type { JobDetailValues } from "./job-detail-values.ts";

export interface JobDetailParameters {
  jobKey: string;
  jobClassification: JobClassification;
}

/** One job in the workshop: its vehicle, what its type asks for, and the step that comes next. */
export function JobDetailDialog(
  values: DialogValues<JobDetailValues>,
  { jobKey, jobClassification }: JobDetailParameters,
): DialogView {
  const { job, resourceInformation } = values;
  values.job = requestModel(JobApi.getJob({ jobKey, jobClassification }));
  whileThere(job, jobKey);
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  return dialogView({
    id: "job-detail-dialog",
    markForGoBackAction: true,
    header: {
      title: bound([job], (shown) =>
        shown
          ? text(`zib.job-detail-dialog.jobStatus.${shown.jobStatus}.title`, displayNameOf(shown))
          : jobKey,
      ),
      ribbon: bound(
        [job],
        (shown) =>
          shown && {
            title: formatDisplayName(shown.jobType),
            description: formatDisplayName(shown.position),
            color: getColor("JobStatus", shown.jobStatus),
          },
      ),
    },
    reads: [job, resourceInformation],
    content: bound([job], (shown) => shown && jobDetailTabs(values, shown)),
    footer: actionBar({ id: "job-detail-action-bar", actions: jobDetailActions(values) }),
  });
}
