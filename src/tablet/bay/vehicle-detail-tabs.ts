import { additionalDataControls } from "#library/additional-data.ts";
import { splitIntoRows } from "#library/lists.ts";
import {
  bound,
  emptyState,
  list,
  listItem,
  type Nothing,
  row,
  stickyTopLayout,
  type Tab,
  textArea,
  titledSection,
} from "#platform";
import type { JobPart } from "#services/jobs/jobs.ts";
import type { Damage } from "#services/units/damages.ts";
import { VehicleDetailTab } from "#services/units/unit-requests.ts";
import { attachmentCard } from "../jobs/tabs/attachments.ts";
import { damageItemFields } from "../jobs/tabs/damages.ts";
import { partItemFields } from "../jobs/tabs/parts.ts";
import { type AtWork, damageActions, detailActions } from "./vehicle-actions.ts";
import type { VehicleDetailParts } from "./vehicle-detail-config.ts";
import type { VehicleDetail } from "./vehicle-detail-values.ts";
import { jobsAtPositionTab, openJobsTab, otherJobsTab } from "./vehicle-jobs.ts";

export interface TabOptions {
  values: VehicleDetail;
  parts: VehicleDetailParts;
  atWork: AtWork;
  isTechnician: boolean;
}

const tabs: Record<keyof typeof VehicleDetailTab, (options: TabOptions) => Tab> = {
  JobsAtPosition: jobsAtPositionTab,
  OpenJobs: openJobsTab,
  OtherJobs: otherJobsTab,
  PartsAtPosition: partsTab,
  Details: detailsTab,
  Damages: damagesTab,
  Documentation: documentationTab,
};
/** Only those that are listed are made at all. */
export const vehicleDetailTabs = (options: TabOptions): (Tab | Nothing)[] =>
  Object.values(VehicleDetailTab).map((name) => options.parts.tabs[name] && tabs[name](options));

function partsTab({ values }: TabOptions): Tab {
  return {
    id: "parts-at-position",
    title: "zib.vehicle-details.parts-at-position.title",
    content: stickyTopLayout({
      content: list<JobPart>({
        id: "part-list",
        data: values.partsAtPositionResponse.member("parts"),
        listItem: (part) => listItem(partItemFields(part)),
      }),
    }),
  };
}

function detailsTab({ values, parts, atWork }: TabOptions): Tab {
  const { huDetailsResponse: details } = values;
  return {
    id: "details",
    title: "zib.vehicle-details.other-jobs.details",
    content: titledSection({
      id: "details-info",
      content: bound([details], (answer) => [
        parts.dynamicControls.VehicleRemark &&
          textArea({
            id: "vehicle-remark",
            label: "zib.vehicle-details.details.vehicle-remark.label",
            data: details.member("vpcRemark"),
            readonly: true,
          }),
        ...splitIntoRows(additionalDataControls(values, answer?.fields, true), 3).map((content) =>
          row({ content }),
        ),
      ]),
    }),
    footer: detailActions(parts, atWork),
  };
}

function damagesTab({ values, parts, atWork }: TabOptions): Tab {
  const { damages, handlingUnit } = values;
  return {
    id: "damages",
    title: "zib.job-damages-fragment.segments.job-damages.title",
    count: bound([damages], (all) => all?.length ?? 0),
    content: bound([handlingUnit], (vehicle) =>
      list<Damage>({
        id: "damage-list",
        data: damages,
        noDataInfo: { title: "zib.noDamages" },
        listItem: (damage) => listItem(damageItemFields(damage, vehicle ?? undefined, damages)),
      }),
    ),
    footer: damageActions(parts, atWork),
  };
}

function documentationTab({ values }: TabOptions): Tab {
  const { vehicleDocumentationResponse: response } = values;
  return {
    id: "documentation",
    title: "zib.vehicle-details.documentation.title",
    content: bound([response], (answer) => {
      const documents = answer?.attachments ?? [];
      return [
        emptyState({
          id: "empty-placeholder",
          title: "zib.vehicle-details.documentation.empty-state.title",
          hidden: !answer || documents.length,
        }),
        row({
          justify: "space-evenly",
          align: "start",
          hidden: !documents.length,
          content: documents.map(attachmentCard),
        }),
      ];
    }),
  };
}
