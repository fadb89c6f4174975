import { formatDisplayName } from "#library/formatters.ts";
import { findColor } from "#library/icons.ts";
import { matchesSearch } from "#library/search.ts";
import {
  actionListItem,
  bound,
  type Control,
  type DataModel,
  hasAccessRight,
  list,
  momentText,
  openUrl,
  type Readable,
  roleAccessItemsModel,
  searchField,
  stickyTopLayout,
  type Tab,
  text,
} from "#platform";
import type { Job } from "#services/jobs/jobs.ts";
import { jobIcons, jobStatusTag, jobWarningTag } from "../jobs/job-rows.ts";
import { jobActions } from "./vehicle-actions.ts";
import type { TabOptions } from "./vehicle-detail-tabs.ts";
import { vehicleJobItemActions } from "./vehicle-job-actions.ts";

export const jobsAtPositionTab = (options: TabOptions): Tab => ({
  id: "jobs-at-position",
  title: "zib.vehicle-details.jobs-at-position.title",
  ...jobsTab(options, {
    name: "jobs-at-position",
    jobs: options.values.jobsAtPositionResponse.member("jobs"),
    search: options.values.jobsAtPositionSearch,
  }),
});

/** His own come first. */
export const openJobsTab = (options: TabOptions): Tab => ({
  id: "open-jobs",
  title: "zib.vehicle-details.open-jobs.title",
  ...jobsTab(options, {
    name: "open-jobs",
    jobs: bound(
      [options.values.jobsResponse],
      (lists) => lists && [...(lists.myJobs ?? []), ...(lists.openJobs ?? [])],
    ),
    search: options.values.openJobSearch,
  }),
});

export const otherJobsTab = (options: TabOptions): Tab => ({
  id: "other-states",
  title: "zib.vehicle-details.other-jobs.title",
  ...jobsTab(options, {
    name: "other-jobs",
    jobs: bound([options.values.jobsResponse], (lists) => lists && (lists.otherJobs ?? [])),
    search: options.values.otherJobSearch,
  }),
});

interface JobsOptions {
  /** Begins the ids of all that stands there. */
  name: string;
  jobs: Readable<Job[] | undefined>;
  search: DataModel<string | null | undefined>;
}
const jobsTab = (
  options: TabOptions,
  { name, jobs, search }: JobsOptions,
): Pick<Tab, "count" | "content" | "footer"> => ({
  count: bound([jobs], (all) => all?.length ?? 0),
  content: stickyTopLayout({
    fixedContentTop: searchField({ id: `${name}-search`, data: search }),
    content: bound([bound([jobs], (all) => !!all?.some(isInspection))], (isGrouped) =>
      list<Job>({
        id: `${name}-list`,
        data: jobs,
        noDataInfo: { title: "zib.order-list.nodatainfo.title" },
        filter: bound(
          [search],
          (wanted) =>
            ({ key, displayCode }: Job) =>
              matchesSearch(wanted, key, displayCode),
        ),
        ...(isGrouped && inspectionsFirst),
        listItem: (job) => vehicleJobListItem(job, options),
      }),
    ),
  }),
  footer: jobActions(`${name}-actions`, options.parts, options.atWork),
});

const isInspection = ({ vehicleInspection }: Job) => !!vehicleInspection;
const inspectionsFirst = {
  groupBy: (job: Job) => (isInspection(job) ? "inspection" : "job"),
  groupTitle: (group: string) => `zib.vehicle-details.job-group.${group}`,
  groupOrder: ["inspection", "job"],
};

function vehicleJobListItem(job: Job, options: TabOptions): Control {
  const { duration, vehicleInspection } = job;
  return actionListItem({
    id: "job",
    identifier: formatDisplayName(job),
    title: (options.isTechnician && job.technicalDescription) || formatDisplayName(job.jobType),
    description: bound(
      [roleAccessItemsModel()],
      (rights) =>
        !hasAccessRight(rights, "ZIB.JOB.SHOW_NO_DESCRIPTION") &&
        (duration === undefined ? "-" : text("zib.vehicle-details.job-duration", duration)),
    ),
    timeInfo: momentText(job.plannedStart),
    icon: jobIcons(job),
    highlighted: true,
    highlightColor: findColor("JobStatus", job.jobStatus),
    tags: [jobStatusTag(job), ...(job.warnings ?? []).map(jobWarningTag)],
    action: vehicleInspection && openUrl({ url: vehicleInspection.externalUrl }),
    actions: vehicleJobItemActions(job, options),
  });
}
