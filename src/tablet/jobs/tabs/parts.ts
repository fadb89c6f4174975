import { displayNameOf } from "#library/formatters.ts";
import { findColor } from "#library/icons.ts";
import { isPartOpen, type JobParts, notePart } from "#library/jobs/parts.ts";
import {
  bound,
  type ContextMenu,
  type DialogValues,
  type ListItemOptions,
  list,
  listItem,
  type Nothing,
  reloadDialogValue,
  requestModel,
  runRequest,
  type Step,
  type Tab,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobPart } from "#services/jobs/jobs.ts";
import { confirmPartAction, type PartOfJob } from "./confirm-part-modal.ts";

export interface PartsValues {
  partsResponse?: JobParts;
}

/** What the job needs, until it is fitted or found to be superfluous. */
export function partsTab(values: DialogValues<PartsValues>, job: Job): Tab {
  const { partsResponse } = values;
  const { key: jobKey, jobClassification } = job;
  values.partsResponse = requestModel(JobApi.getPartsByJob({ jobKey, jobClassification }));
  return {
    id: "parts",
    title: "zib.job-parts-fragment.segments.job-parts.title",
    count: bound([partsResponse], (answer) => answer?.parts?.length ?? 0),
    content: list<JobPart>({
      id: "parts-list",
      data: partsResponse.member("parts"),
      listItem: (part) =>
        listItem({
          ...partItemFields(part),
          contextMenu: partContextMenu({ part, job, partsResponse }),
        }),
    }),
  };
}

export const partItemFields = (part: JobPart): ListItemOptions => ({
  id: "part",
  identifier: displayNameOf(part.position) || displayNameOf(part.containerBin),
  title: part.partNumber,
  subTitle: [part.make, part.model].map(displayNameOf).filter(Boolean).join(" ") || "-",
  shortText:
    part.serialNumber &&
    text("zib.job-parts-fragment.segments.part-item.serial-no.label", part.serialNumber),
  longText: part.partDescription,
  timeInfo: partQuantityText(part),
  highlighted: true,
  highlightColor: findColor("PartStatus", part.status),
});

/** Of a single piece that is known by its number, its status tells more. */
export function partQuantityText(part: JobPart): string {
  const { serialNumber, serialNumberRequired, specificSerialNumber, status } = part;
  if (serialNumber && serialNumberRequired && specificSerialNumber && status) return status;
  const quantity = part.decimalQuantity ?? part.quantity;
  return quantity ? [quantity, part.measurementUnitDisplayCode].filter(Boolean).join(" ") : "";
}

const partContextMenu = (what: PartOfJob): ContextMenu | Nothing =>
  !!what.part.status &&
  isPartOpen(what.part) && {
    title: "zib.job-parts-fragment.segments.part-context-menu.title",
    description: what.part.partNumber,
    actions: [
      {
        id: "not-needed",
        label: "zib.job-parts-fragment.segments.part-context-menu.not-needed.label",
        action: partNotNeededAction(what),
      },
      {
        id: "confirm-part",
        label: "zib.job-parts-fragment.segments.part-context-menu.confirm-part.label",
        action: confirmPartAction(what),
      },
    ],
  };

const partNotNeededAction = (what: PartOfJob): Step => {
  const { part, job, partsResponse } = what;
  return runRequest({
    request: JobApi.partNotNeeded({
      jobKey: job.key,
      request: {
        jobClassification: job.jobClassification,
        partKey: part.key,
        partNumber: part.partNumber,
      },
    }),
    onSuccess: [notePart(partsResponse, part, "NOT_NEEDED"), reloadDialogValue(partsResponse)],
  });
};
