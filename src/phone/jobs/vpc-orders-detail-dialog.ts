import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { type BarcodesValues, barcodesOfJob } from "#library/jobs/barcodes.ts";
import { finishJob, finishQuestion, startJob } from "#library/jobs/job-steps.ts";
import { hasUnconfirmedParts, isPartOpen, type JobParts } from "#library/jobs/parts.ts";
import { jobStatusText, jobTypeText, timeWorkedText } from "#library/jobs/presentation.ts";
import {
  type Action,
  actionBar,
  type ButtonOptions,
  badge,
  bound,
  type Content,
  type Control,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  formatDateTime,
  hasAccessRight,
  list,
  listItem,
  type Nothing,
  openDialog,
  type RoleAccessItem,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  row,
  type Step,
  type TextSource,
  textArea,
  textInput,
  textLabel,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobPart } from "#services/jobs/jobs.ts";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { giveBack } from "../orders/shared-dialogs.ts";
import { afterCancelOrderRouting } from "../routing.ts";
import { PartsScanDialog } from "./parts-scan-dialog.ts";

interface VpcOrderValues {
  job?: Job;
  partsResponse?: JobParts;
}
type Values = DialogValues<VpcOrderValues>;

/** One job on a vehicle: what it is, what it needs, and the step that comes next. */
export function VpcOrdersDetailDialog(
  values: Values,
  { job: listed, handlingUnit }: { job: Job; handlingUnit: HandlingUnit },
): DialogView {
  const { job, partsResponse } = values;
  const asked = { jobKey: listed.key, jobClassification: listed.jobClassification };
  values.job = requestModel(JobApi.getJob(asked));
  values.partsResponse = requestModel(JobApi.getPartsByJob(asked));
  const handlesParts = featureFlagModel("VPCORDERSPARTSHANDLING");
  // What the list knows stands in until the job itself has been read.
  const shown = bound([job], (read) => read ?? listed);
  return dialogView({
    id: "vpc-orders-detail-dialog",
    header: {
      title: "zib.vpc-orders-detail-dialog.dialog.title",
      ribbon: bound([shown], (one) => ({
        title: jobTypeText(one),
        description: handlingUnit.key,
        color: getColor("JobStatus", one.jobStatus),
      })),
      contextMenu: bound([shown, roleAccessItemsModel()], (one, rights) => ({
        title: "zib.vpc-orders-detail-dialog.dialog.title",
        actions: menuEntries(one, rights),
      })),
    },
    reads: [job, partsResponse],
    content: [
      column({ content: bound([shown], (one) => jobFields(one, handlingUnit)) }),
      column({
        content: bound(
          [shown, partsResponse, handlesParts],
          (one, answer, isShown) => isShown && partLists(values, one, answer?.parts),
        ),
      }),
    ],
    footer: actionBar({
      id: "delivery-action-bar",
      // Where parts are not handled here, nobody could see what the job waits for: the backend asks then.
      actions: bound([job, partsResponse, handlesParts], (one, answer, waitsForParts) => [
        one && nextStep(one, waitsForParts ? answer && (answer.parts ?? []) : []),
      ]),
    }),
  });
}

const backToList = returnToDialog({ dialogId: "vpc-orders-for-handlingunit-dialog" });

// ---- Steps

const text = (name: string) => `zib.vpc-orders-detail-dialog.${name}`;

function nextStep(job: Job, parts: readonly JobPart[] | undefined): ButtonOptions | Nothing {
  const start = startJob(job);
  const button = (
    id: string,
    action: Action,
    isEnabled = true,
    disabledDescription?: TextSource,
  ): ButtonOptions => ({
    id,
    disabledDescription,
    label: text(`${id}.button.label`),
    primary: true,
    isEnabled,
    action,
  });
  if (job.jobStatus === "NEW") return button("start-order", start);
  if (job.jobStatus !== "STARTED") return undefined;
  return job.assignedToCurrentResource
    ? button(
        "finish-order",
        finish(job),
        !!parts && !hasUnconfirmedParts(parts),
        parts && text("open-parts"),
      )
    : button("join-order", start, !!job.canJoin, jobStatusText(job.jobStatus));
}

const finish = (job: Job): Step =>
  finishJob(job, {
    question: FinishOrderPopover,
    onSuccess: backToList,
  });
const leave = (job: Job): Step =>
  finishJob(job, {
    request: { completeForCurrentResource: true },
    question: LeaveOrderPopover,
    onSuccess: backToList,
  });
const FinishOrderPopover = finishQuestion("finish-order-popover", {
  title: text("finish-order-popover"),
  finish: text("finish-order.button.label"),
  cancel: text("cancel-finish-order.button.label"),
});
const LeaveOrderPopover = finishQuestion("finish-order-popover", {
  title: "zib.job-detail-dialog.leave-job-popover",
  finish: "zib.job-detail-dialog.leave-job.button.label",
  cancel: text("cancel-finish-order.button.label"),
});

/** Whoever has no other work goes back to the vehicle. */
const afterVpcOrderCancelled = (answer: OrderCommandAnswer | null): Action =>
  (answer && afterCancelOrderRouting(answer, null)) ?? backToList;

const menuEntries = (job: Job, rights: readonly RoleAccessItem[]): (ButtonOptions | Nothing)[] => [
  hasAccessRight(rights, "ZIB.YMT.JOBS.LEAVE") && {
    id: "leave-job",
    label: "zib.job-detail-dialog.leave-job.button.label",
    isEnabled: job.jobStatus === "STARTED" && !!job.assignedToCurrentResource,
    action: leave(job),
  },
  {
    id: "cancel-vpc-order",
    label: text("cancel-vpc-order.context-menu"),
    isEnabled: !!job.assignedToCurrentResource,
    destructive: true,
    action: giveBack(job, { onSuccess: afterVpcOrderCancelled }),
  },
  hasAccessRight(rights, "ZIB.YMT.JOBS.BARCODES") && {
    id: "display-barcodes",
    label: "zib.job-detail-dialog.display-barcodes.button.label",
    action: openDialog({ dialog: VpcOrderBarcodesDialog, parameter: { job } }),
  },
];

const VpcOrderBarcodesDialog = (
  values: DialogValues<BarcodesValues>,
  { job }: { job: Job },
): DialogView =>
  dialogView({
    id: "vpc-order-barcodes",
    header: { title: "zib.vpc-order-barcodes-dialog.header.title" },
    content: barcodesOfJob(values, job, {
      workOrderNo: "zib.vpc-order-barcodes-dialog.work-order-no.label",
      licensePlate: "zib.vpc-order-barcodes-dialog.license-plate.label",
    }),
  });

// ---- What the job is

function jobFields(job: Job, { model, color }: HandlingUnit): Content {
  const field = (id: string, value: TextSource): Control =>
    textInput({ id, label: text(`${id}.control.label`), preset: value, readonly: true });
  return [
    row({
      content: [
        column({
          content: [
            badge({
              id: "order-status",
              label: text("order-status.control.label"),
              value: jobStatusText(job.jobStatus),
              color: getColor("JobStatus", job.jobStatus),
            }),
            field("model", model),
            field("position", formatDisplayName(job.endPosition)),
          ],
        }),
        column({
          content: [
            field("time-worked", timeWorkedText(job)),
            field("color", color),
            field("service-target-time", formatDateTime(job.targetTime)),
          ],
        }),
      ],
    }),
    field("activity-name", formatDisplayName(job.jobType)),
    job.jobDetails &&
      textArea({
        id: "remark",
        label: text("remark.control.label"),
        preset: displayNameOf(job.jobDetails.remark),
        readonly: true,
      }),
  ];
}

function partLists(values: Values, job: Job, parts: readonly JobPart[] | undefined): Content {
  const toScan = parts?.filter(({ scanRequired }) => scanRequired);
  const others = parts?.filter(({ scanRequired }) => !scanRequired);
  return [
    textLabel({ id: "parts-to-scan", text: "zib.parts-to-scan.header", count: toScan?.length }),
    list<JobPart>({
      id: "scan-parts",
      data: toScan,
      listItem: (part) =>
        listItem({
          id: "scan-part",
          title: nameWithQuantity(part),
          shortText: part.serialNumber,
          icon: part.status === "CONFIRMED" && {
            id: "status-icon",
            glyph: "check",
            color: "success",
          },
          action:
            job.assignedToCurrentResource && isPartOpen(part)
              ? openDialog({
                  dialog: PartsScanDialog,
                  parameter: { part, job, partsResponse: values.partsResponse },
                })
              : undefined,
        }),
    }),
    textLabel({
      id: "non-scannable-parts",
      text: "zib.non-scannable-parts.header",
      count: others?.length,
    }),
    list<JobPart>({
      id: "non-scannable-parts",
      data: others,
      listItem: (part) => listItem({ title: part.displayCode, shortText: part.key }),
    }),
  ];
}
const nameWithQuantity = ({ displayCode, quantity }: JobPart) =>
  quantity > 1 ? `${quantity}x ${displayCode ?? ""}` : displayCode;
