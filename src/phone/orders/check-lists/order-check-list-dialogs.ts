import { checkListStateText, withCheckList } from "#library/check-lists/check-list.ts";
import { type CheckListValues, checkListDialog } from "#library/check-lists/check-list-dialog.ts";
import { getColor, getIcon } from "#library/icons.ts";
import {
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  list,
  listItem,
  observe,
  openDialog,
  requestModel,
  setGlobalValues,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { CheckList } from "#services/orders/check-lists.ts";

interface OrderParameters {
  /** The order's `nr`: its check lists are saved under it. */
  orderKey: string;
  /** Under this one they are kept for the order detail. */
  key: string;
}

const jobOf = (orderKey: string) => ({ jobKey: orderKey, jobClassification: "ORDER" }) as const;

/** An order with several check lists. */
export function OrderCheckListsDialog(
  values: DialogValues<{ checklistsResponse?: { checklists: CheckList[] } }>,
  { orderKey, key, checkLists }: OrderParameters & { checkLists: readonly CheckList[] },
): DialogView {
  const { checklistsResponse } = values;
  values.checklistsResponse = requestModel(JobApi.getChecklistsForJob(jobOf(orderKey)));
  observe([checklistsResponse], (answer) => answer?.checklists?.map((one) => keep(key, one)));
  return dialogView({
    id: "order-check-lists-dialog",
    markForGoBackAction: true,
    header: { title: "zib.order-check-lists-dialog.title", subTitle: orderKey },
    reads: [checklistsResponse],
    content: list<CheckList>({
      id: "order-check-lists-list",
      data: bound([globalValues.orderCheckLists], (all) => all?.[key] ?? checkLists),
      listItem: (checkList) => {
        const { nr, code, checkListState: state } = checkList;
        return listItem({
          id: `order-check-list-${nr}`,
          title: code,
          shortText: checkListStateText(state),
          icon: {
            id: `order-check-list-icon-${nr}`,
            glyph: getIcon("OrderCheckListState", state),
            color: getColor("OrderCheckListState", state),
          },
          action: openDialog({
            dialog: OrderCheckListConfirmDialog,
            parameter: { orderKey, key, checkList },
          }),
        });
      },
    }),
  });
}

/** The order detail asks by what is kept here whether a check list is still open. */
const keep = (key: string, checkList: CheckList) =>
  callbackAction(() => {
    const all = globalValues.orderCheckLists.value;
    const lists = all?.[key];
    return (
      lists &&
      setGlobalValues({ orderCheckLists: { ...all, [key]: withCheckList(lists, checkList) } })
    );
  });

export const OrderCheckListConfirmDialog = (
  values: DialogValues<CheckListValues>,
  { orderKey, key, checkList }: OrderParameters & { checkList: CheckList },
): DialogView =>
  checkListDialog(values, {
    id: "order-check-list-confirm-dialog",
    ids: { item: "check-list-item-", footer: "checklist-complete-action-bar" },
    job: jobOf(orderKey),
    checkList,
    confirmLabel: "zib.order-checklist-confirm.confirm.button",
    changed: (changed) => keep(key, changed),
  });
