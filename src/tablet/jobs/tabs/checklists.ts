import { checkListStateText, withCheckList } from "#library/check-lists/check-list.ts";
import { type CheckListValues, checkListDialog } from "#library/check-lists/check-list-dialog.ts";
import { getColor, getIcon } from "#library/icons.ts";
import {
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  list,
  openDialog,
  requestModel,
  setDialogValue,
  statusListItem,
  type Tab,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { CheckList } from "#services/orders/check-lists.ts";

type JobChecklists = { checklists: CheckList[] } | undefined;
export interface ChecklistsValues {
  /** Of the job. Open ones keep it from being completed. */
  checklistResponse?: JobChecklists;
}

export function checklistsTab(values: DialogValues<ChecklistsValues>, job: Job): Tab {
  const { checklistResponse } = values;
  const { key: jobKey, jobClassification } = job;
  values.checklistResponse = requestModel(
    JobApi.getChecklistsForJob({ jobKey, jobClassification }),
  );
  return {
    id: "checklists",
    title: "zib.job-checklists-fragment.segments.job-checklists.title",
    count: bound([checklistResponse], (answer) => answer?.checklists?.length ?? 0),
    content: list<CheckList>({
      id: "checklist-list",
      data: checklistResponse.member("checklists"),
      listItem: (checkList, index) => {
        const { code, checkListState: state } = checkList;
        return statusListItem({
          id: `checklist-${index}`,
          title: code,
          description: checkListStateText(state),
          statusIcon: {
            id: `checklist-status-${index}`,
            glyph: getIcon("JobChecklistState", state),
            color: getColor("JobChecklistState", state),
          },
          action: openDialog({
            dialog: JobChecklistConfirmDialog,
            parameter: { checklistResponse, job, checkList },
          }),
        });
      },
    }),
  };
}

/** What is confirmed here counts at once for the job, whether its lists can be read again or not. */
const keepIn = (checklistResponse: DataModel<JobChecklists>, changed: CheckList) =>
  callbackAction(() => {
    const known = checklistResponse.value;
    return (
      known &&
      setDialogValue(checklistResponse, { checklists: withCheckList(known.checklists, changed) })
    );
  });

export const JobChecklistConfirmDialog = (
  values: DialogValues<CheckListValues>,
  {
    checklistResponse,
    job,
    checkList,
  }: { checklistResponse: DataModel<JobChecklists>; job: Job; checkList: CheckList },
): DialogView =>
  checkListDialog(values, {
    id: "job-checklist-confirm-dialog",
    ids: { item: "checkListItem_", footer: "action-bar" },
    job: { jobKey: job.key, jobClassification: job.jobClassification },
    checkList,
    confirmLabel: "zib.job-checklists.job-checklist-confirm-dialog.confirm.button",
    obstacle:
      job.jobStatus !== "STARTED" && "zib.job-checklists.job-checklist-confirm-dialog.not-started",
    changed: (changed) => keepIn(checklistResponse, changed),
  });
