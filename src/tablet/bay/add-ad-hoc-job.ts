import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closePopover,
  commandSeries,
  type DialogValues,
  multiSelectList,
  openPopover,
  type PopoverView,
  popoverView,
  requestModel,
  showToast,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobType } from "#services/jobs/jobs.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VehicleAction } from "./vehicle-detail-values.ts";

export const addAdHocJob: VehicleAction = ({ vehicle }) => ({
  id: "add-ad-hoc-job",
  label: "zib.vehicle-details.add-ad-hoc-job.label",
  action: openPopover({
    popover: AddAdhocJobPopover,
    parameters: { handlingUnit: vehicle },
  }),
});

interface AdHocJobValues extends CreatingValues {
  jobTypes?: JobType[];
  selectedJobTypes?: JobType[];
}
/** Work that nobody has planned. */
export function AddAdhocJobPopover(
  values: DialogValues<AdHocJobValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): PopoverView {
  const { jobTypes, selectedJobTypes, unanswered } = values;
  const { key: huKey } = handlingUnit;
  values.jobTypes = requestModel(JobApi.getAdhocJobTypesForHandlingUnit({ huKey }));
  return popoverView({
    id: "add-adhoc-job-popover",
    header: {
      title: text("zib.add-adhoc-job-popover.header.title", formatDisplayName(handlingUnit)),
    },
    content: multiSelectList<JobType>({
      id: "job-types",
      items: jobTypes,
      title: formatDisplayName,
      data: selectedJobTypes,
      readonly: unanswered,
      search: true,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "add-adhoc-jobs",
          label: "zib.add-adhoc-job-popover.add-adhoc-jobs.button.label",
          primary: true,
          isEnabled: bound([selectedJobTypes], (types) => !!types?.length),
          create: callbackAction(() =>
            commandSeries(
              (selectedJobTypes.value ?? []).map(({ code }) =>
                JobApi.createJob({ huKey, request: { jobTypeKey: code, adhoc: true } }),
              ),
              {
                onSuccess: [
                  showToast({
                    message: "zib.add-adhoc-job-popover.add-adhoc-jobs.success.message",
                  }),
                  closePopover(),
                ],
              },
            ),
          ),
        }),
      ],
    }),
  });
}
