import { formatDisplayName } from "#library/formatters.ts";
import { findColor } from "#library/icons.ts";
import { timeWorkedText } from "#library/jobs/presentation.ts";
import {
  actionListItem,
  bound,
  conditionalAction,
  type DialogValues,
  list,
  type RowAction,
  reloadDialogValue,
  requestModel,
  type Tab,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { JobDetailValues } from "./job-detail-values.ts";
import { jobStatusTag } from "./job-rows.ts";
import { completeJob, startJobAction } from "./job-steps.ts";

type Values = DialogValues<JobDetailValues>;

export const isActivityOpen = ({ jobStatus }: Job): boolean =>
  jobStatus !== "COMPLETED" && jobStatus !== "CANCELLED";

/** Somebody else is at work there, and wants no company. */
const isTaken = ({ jobStatus, canJoin, assignedToCurrentResource }: Job) =>
  jobStatus === "STARTED" && !canJoin && !assignedToCurrentResource;

export function activitiesTab(values: Values, { key, jobClassification }: Job): Tab {
  const { getActivitiesResponse: response } = values;
  values.getActivitiesResponse = requestModel(
    JobApi.getActivitiesByJob({ jobKey: key, jobClassification }),
  );
  return {
    id: "job-activities-tab",
    title: "zib.job-activities-fragment.segments.job-activities.title",
    count: bound([response], (answer) => answer?.activities?.length ?? 0),
    content: list<Job>({
      id: "job-activities",
      data: response.member("activities"),
      listItem: (activity) => {
        const color = findColor(
          "ActivityStatus",
          isTaken(activity) ? "BLOCKED" : activity.jobStatus,
        );
        return actionListItem({
          title: formatDisplayName(activity.jobType),
          subTitle: timeWorkedText({ duration: activity.duration }) || "-",
          identifier: formatDisplayName(activity.position),
          tags: [jobStatusTag(activity, color)],
          highlighted: true,
          highlightColor: color,
          actions: activityActions(activity, values),
        });
      },
    }),
  };
}

export function activityActions(
  activity: Job,
  { job, resourceInformation, getActivitiesResponse }: Values,
): RowAction[] {
  const { jobStatus, canJoin, assignedToCurrentResource, completeWithoutStart } = activity;
  const reload = reloadDialogValue(getActivitiesResponse);
  const isOthers = jobStatus === "STARTED" && !assignedToCurrentResource;
  return [
    {
      id: "start-activity",
      label: "zib.job-activities.start-activity.label",
      icon: { id: "start-activity-icon", glyph: "play" },
      isEnabled: jobStatus === "NEW" || (isOthers && !!canJoin),
      action: conditionalAction([job, resourceInformation], (parent, information) => {
        // The first activity starts its job, too. Whoever has scanned the vehicle is not asked again.
        const started = [
          reload,
          reloadDialogValue(resourceInformation),
          parent?.jobStatus === "NEW" && reloadDialogValue(job),
        ];
        return parent && startJobAction(parent, activity, information, started);
      }),
    },
    {
      id: "complete-activity",
      label: "zib.job-activities.complete-activity.label",
      icon: { id: "complete-activity-icon", glyph: "check" },
      isEnabled:
        (jobStatus === "STARTED" && !!assignedToCurrentResource) ||
        (jobStatus === "NEW" && !!completeWithoutStart),
      action: completeJob(activity, reload),
    },
  ];
}
