import { formatMakeAndModel } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import {
  compareByService,
  compareUnfinishedFirst,
  jobStatusText,
  jobTypeText,
  timeWorkedText,
} from "#library/jobs/presentation.ts";
import { matchesSearch } from "#library/search.ts";
import { searchHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  formatDateTime,
  hasAccessRight,
  type ListOptions,
  list,
  listItem,
  openDialog,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  showToast,
  type Tab,
  tabView,
  text,
  textInput,
  unlessAtWork,
  vinInput,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VpcOrdersDetailDialog } from "./vpc-orders-detail-dialog.ts";

interface VpcOrdersValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  jobsResponse?: { jobs: Job[] };
  selectedTab?: string;
  search?: string | null;
}
type Values = DialogValues<VpcOrdersValues>;

const scanFirst = "zib.create-order.scan-vehicle.description";

/** What is to be done on the vehicle that somebody stands at. */
export function VpcOrdersForHandlingUnitDialog(values: Values): DialogView {
  const { scannedHandlingUnit, selectedHandlingUnit, jobsResponse } = values;
  values.jobsResponse = requestModel(
    JobApi.getJobsForUsecase({
      huKeys: bound([selectedHandlingUnit], (unit) => (unit ? [unit.key] : [])) as never,
      usecase: "VPCORDERSFORHU",
    }),
    { dependsOn: [selectedHandlingUnit], loadDataCondition: (unit) => unit },
  );
  return dialogView({
    id: "vpc-orders-for-handlingunit-dialog",
    markForGoBackAction: true,
    header: {
      title: "zib.vpc-orders-for-handlingunit-dialog.dialog.title",
      ribbon: bound([selectedHandlingUnit, roleAccessItemsModel()], (unit, rights) => ({
        title: unit?.key ?? "...",
        description: formatMakeAndModel(unit, rights) || "...",
        color: "dark-turquoise" as const,
      })),
      contextMenu: bound(
        [roleAccessItemsModel()],
        (rights) => hasAccessRight(rights, "ZIB.REPRINT_SERVICE_LIST") && serviceListMenu(values),
      ),
    },
    reads: [jobsResponse],
    content: tabView({
      selectedTab: values.selectedTab,
      tabs: [
        jobsTab(values, "open", {
          filter: ({ jobStatus }: Job) => jobStatus === "NEW",
          sort: compareByService,
        }),
        jobsTab(values, "in-progress", {
          filter: ({ jobStatus, assignedToCurrentResource }: Job) =>
            jobStatus === "STARTED" || assignedToCurrentResource,
          sort: compareByService,
        }),
        jobsTab(values, "all", {
          filter: bound(
            [values.search],
            (wanted) =>
              ({ service, jobType }: Job) =>
                matchesSearch(wanted, service, jobType?.code),
          ),
          sort: compareUnfinishedFirst,
        }),
      ],
    }),
    footer: vinInput({
      id: "vin",
      label: "zib.performscan",
      instruction: scanFirst,
      data: scannedHandlingUnit,
      focus: true,
      action: searchHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsVpc, values),
    }),
  });
}

const serviceListMenu = ({ selectedHandlingUnit, selectedTab }: Values) => ({
  title: "zib.vpc-orders-for-handlingunit-dialog.context-menu.title",
  actions: [
    {
      id: "complete-and-set-left",
      label: "zib.vpc-orders-for-handlingunit-dialog.context-menu.reprint-service-list.label",
      isEnabled: selectedHandlingUnit,
      disabledDescription: scanFirst,
      // The next vehicle is being looked up: this is not its list.
      action: unlessAtWork(
        conditionalAction(
          [selectedHandlingUnit, selectedTab],
          (unit, selectedSegment = "orders-open") =>
            unit &&
            runRequest({
              request: HandlingUnitApi.printServiceList({
                key: unit.key,
                printServiceListRequest: { selectedSegment },
              }),
              onSuccess: showToast({
                message:
                  "zib.vpc-orders-for-handlingunit-dialog.context-menu.reprint-service-list.success",
              }),
            }),
        ),
      ),
    },
  ],
});

function jobsTab(
  values: Values,
  name: "open" | "in-progress" | "all",
  which: Pick<ListOptions<Job>, "filter" | "sort">,
): Tab {
  const jobs = list<Job>({
    ...which,
    id: `${name}-vpc-orders`,
    data: values.jobsResponse.member("jobs"),
    noDataInfo: {
      title: `zib.vpc-orders-for-handlingunit-dialog.${name}-vpc-orders.list.empty-placeholder`,
    },
    listItem: (job, index) => jobRow(values, job, name === "all" ? index : undefined),
  });
  return {
    id: `orders-${name}`,
    title: `zib.vpc-orders-for-handlingunit-dialog.orders-${name}.segment.title`,
    content:
      name === "all"
        ? [textInput({ id: "order-search", type: "search", data: values.search }), jobs]
        : jobs,
  };
}

/** Among all jobs a row says how far it is. */
const jobRow = ({ selectedHandlingUnit }: Values, job: Job, indexOfAll?: number): Control =>
  listItem({
    id: "vpc-order",
    identifier: job.service,
    title: jobTypeText(job),
    subTitle: job.endPosition?.code,
    timeInfo: timeWorkedText(job),
    ...(indexOfAll !== undefined && {
      tags: [
        {
          id: `status-${indexOfAll}`,
          value: jobStatusText(job.jobStatus),
          color: getColor("JobStatus", job.jobStatus),
        },
      ],
      shortText: text(
        "zib.vpc-orders-for-handlingunit-dialog.orders.list.item.short-text",
        formatDateTime(job.finishTime) || "...",
      ),
    }),
    // The next scan may be answered while the job is on the screen.
    action: conditionalAction(
      [selectedHandlingUnit],
      (handlingUnit) =>
        handlingUnit &&
        openDialog({ dialog: VpcOrdersDetailDialog, parameter: { job, handlingUnit } }),
    ),
  });
