import { displayVin, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import { findColor } from "#library/icons.ts";
import { matchesSearch } from "#library/search.ts";
import {
  bound,
  type Control,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  momentText,
  openDialog,
  requestModel,
  roleAccessItemsModel,
  searchField,
  stickyTopLayout,
  type Tab,
  tabView,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobLists } from "#services/jobs/jobs.ts";
import { JobDetailDialog } from "./job-detail-dialog.ts";
import { jobIcons, jobStatusTag, jobWarningTag } from "./job-rows.ts";

interface JobSelectionValues {
  jobsResponse?: JobLists;
  selectedSegment?: string;
  myJobSearch?: string | null;
  openJobSearch?: string | null;
  otherJobSearch?: string | null;
}

/** The work of a technician, and what else there is to do in the workshop. */
export function JobSelectionDialog(values: DialogValues<JobSelectionValues>): DialogView {
  const { jobsResponse, selectedSegment, myJobSearch, openJobSearch, otherJobSearch } = values;
  values.jobsResponse = requestModel(JobApi.getJobs({}));
  const segment = (
    id: string,
    jobs: readonly Job[] | undefined,
    search: DataModel<string | null | undefined>,
  ): Tab | undefined =>
    jobs && {
      id: `${id}-segment`,
      title: `zib.job-selection-dialog.segments.${id}.title`,
      count: jobs.length,
      content: stickyTopLayout({
        fixedContentTop: searchField({ id: `${id}-search`, data: search }),
        content: list<Job>({
          id: `${id}-list`,
          data: jobs,
          noDataInfo: {
            title: id === "my-jobs" ? "zib.noAssignedOrders" : "zib.order-list.nodatainfo.title",
          },
          filter: bound(
            [search],
            (wanted) =>
              ({ key, displayCode }: Job) =>
                matchesSearch(wanted, key, displayCode),
          ),
          listItem: jobListItem,
        }),
      }),
    };
  return dialogView({
    id: "job-selection",
    markForGoBackAction: true,
    header: { title: "zib.job-selection-dialog.title" },
    reads: [jobsResponse],
    content: tabView({
      selectedTab: selectedSegment,
      hidden: bound([jobsResponse], (lists) => !lists),
      tabs: bound([jobsResponse], (lists) => [
        segment("my-jobs", lists?.myJobs, myJobSearch),
        segment("open-jobs", lists?.openJobs, openJobSearch),
        segment("other-jobs", lists?.otherJobs, otherJobSearch),
      ]),
    }),
  });
}

const jobListItem = (job: Job): Control => {
  const { key, jobClassification, handlingUnit, warnings } = job;
  return listItem({
    id: "job",
    title: formatDisplayName(job.jobType),
    identifier: formatDisplayName(job),
    subTitle: formatDisplayName(handlingUnit?.position),
    longText: displayVin(handlingUnit),
    shortText: bound([roleAccessItemsModel()], (rights) =>
      formatDisplayName(formatMakeAndModel(handlingUnit, rights)),
    ),
    timeInfo: job.plannedStart ? momentText(job.plannedStart) : "-",
    icon: jobIcons(job),
    highlighted: true,
    highlightColor: findColor("JobStatus", job.jobStatus),
    tags: [jobStatusTag(job), ...(warnings ?? []).map(jobWarningTag)],
    action: openDialog({
      dialog: JobDetailDialog,
      parameter: { jobKey: key, jobClassification },
    }),
  });
};
