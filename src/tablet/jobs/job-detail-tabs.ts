import { additionalDataOutputControls } from "#library/additional-data.ts";
import { displayVin, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import { barcodesOfJob } from "#library/jobs/barcodes.ts";
import { timeWorkedText } from "#library/jobs/presentation.ts";
import { splitIntoRows } from "#library/lists.ts";
import {
  bound,
  type Control,
  type DialogValues,
  list,
  listItem,
  type Nothing,
  outputField,
  requestModel,
  roleAccessItemsModel,
  row,
  type Tab,
  tabView,
  textInput,
  textLabel,
  titledSection,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobTab, OptionCode } from "#services/jobs/jobs.ts";
import { activitiesTab } from "./job-detail-activities.ts";
import type { JobDetailValues } from "./job-detail-values.ts";
import { attachmentsTab } from "./tabs/attachments.ts";
import { checklistsTab } from "./tabs/checklists.ts";
import { damagesTab } from "./tabs/damages.ts";
import { partsTab } from "./tabs/parts.ts";

type Values = DialogValues<JobDetailValues>;

/** What a type of job asks for. Whatever it does not list is neither shown nor read. */
const tabs: Record<JobTab, (values: Values, job: Job) => Tab | Nothing> = {
  ACTIVITIES: activitiesTab,
  ATTACHMENTS: attachmentsTab,
  BARCODES: barcodesTab,
  CHECKLISTS: checklistsTab,
  DAMAGES: damagesTab,
  OPTIONCODES: optionCodesTab,
  PARTS: partsTab,
};

/** Made again with each change of the job, so that all that belongs to it is read again, too. */
export const jobDetailTabs = (values: Values, job: Job): Control =>
  tabView({
    selectedTab: values.selectedTab,
    tabs: [
      orderDetailsTab(job),
      ...(job.jobType?.jobTabs ?? []).map((name) => tabs[name]?.(values, job)),
    ],
  });

function orderDetailsTab(job: Job): Tab {
  const { handlingUnit, jobDetails } = job;
  const data = additionalDataOutputControls(jobDetails?.additionalData);
  return {
    id: "order-details",
    title: "zib.job-detail-dialog.segments.order-details.title",
    content: [
      row({
        justify: "space-around",
        content: [
          outputField({
            id: "vin",
            label: "zib.job-detail-dialog.vin.label",
            value: displayVin(handlingUnit),
          }),
          outputField({
            id: "make-and-model",
            label: "zib.job-detail-dialog.make-and-model.label",
            value: bound([roleAccessItemsModel()], (rights) =>
              formatMakeAndModel(handlingUnit, rights),
            ),
          }),
          outputField({
            id: "color",
            label: "zib.job-detail-dialog.color.label",
            value: handlingUnit?.color,
          }),
        ],
      }),
      textLabel({ id: "empty-header", text: "" }),
      titledSection({
        id: "job-details",
        content: [
          ...splitIntoRows(data, 2).map((content) => row({ content })),
          textInput({
            id: "time-worked",
            label: "zib.job-detail-dialog.time-worked.control.label",
            preset: timeWorkedText(job),
            readonly: true,
          }),
          outputField({
            id: "remark",
            label: "zib.job-detail-dialog.remark.label",
            value: jobDetails?.remark,
          }),
        ],
      }),
    ],
  };
}

function optionCodesTab(values: Values, { key, jobClassification }: Job): Tab {
  const { optionCodesResponse: response } = values;
  values.optionCodesResponse = requestModel(
    JobApi.getOptionCodesForJob({ jobKey: key, jobClassification }),
  );
  return {
    id: "option-codes",
    title: "zib.job-detail.option-codes.tab.title",
    count: bound([response], (answer) => answer?.optionCodes?.length ?? 0),
    content: list<OptionCode>({
      id: "option-codes-kx-list",
      data: response.member("optionCodes"),
      listItem: (option) =>
        listItem({ title: formatDisplayName(option), subTitle: option.description }),
    }),
  };
}

function barcodesTab(values: Values, job: Job): Tab {
  return {
    id: "option-codes",
    title: "zib.job-detail.barcodes.tab.title",
    content: barcodesOfJob(values, job, {
      workOrderNo: "zib.job-detail.barcodes.tab.work-order-no.label",
      licensePlate: "zib.job-detail.barcodes.tab.license-plate.label",
    }),
  };
}
