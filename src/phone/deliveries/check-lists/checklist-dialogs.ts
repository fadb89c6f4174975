// The check lists of a delivery. With those of orders and jobs they share only how an item is answered.

import { type AnswerValues, itemAnswers } from "#library/check-lists/answers.ts";
import { checkListStateText, toCheckItemState } from "#library/check-lists/check-list.ts";
import { getColor, getIcon } from "#library/icons.ts";
import { closeAsGone } from "#library/one-of-a-list.ts";
import {
  actionBar,
  afterWork,
  bound,
  button,
  type Control,
  closeDialog,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  list,
  listItem,
  observe,
  observeActive,
  openDialog,
  panel,
  requestModel,
  row,
  runRequest,
  signaturePad,
  stateItem,
} from "#platform";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { openItemPhotos } from "./checklist-item-photos-dialog.ts";

const finished = { message: "zib.checklist-complete.create.toast.success" };

export function ChecklistOverviewDialog(
  values: DialogValues<{ checkLists?: CheckList[] }>,
  { delivery }: { delivery: string },
): DialogView {
  const { checkLists } = values;
  values.checkLists = requestModel(DeliveryApi.getCheckLists({ delivery }));
  return dialogView({
    id: "checklist-overview-dialog",
    header: { title: "zib.checklist-overview.title" },
    reads: [checkLists],
    content: list<CheckList>({
      id: "zib.checklist-overview.list",
      data: checkLists,
      listItem: ({ nr, code, checkListState }) =>
        listItem({
          title: code,
          shortText: checkListStateText(checkListState),
          icon: {
            id: `check-list-icon-${nr}`,
            glyph: getIcon("CheckListState", checkListState),
            color: getColor("CheckListState", checkListState),
          },
          action: openDialog({
            dialog: ChecklistCompleteDialog,
            parameter: { checkListNr: nr, delivery },
          }),
        }),
    }),
  });
}

// ---- One list

interface ChecklistValues extends AnswerValues {
  checkLists?: CheckList[];
  checkList?: CheckList;
}

/** Every item is answered, may get photos, and then the list is finished for good. */
export function ChecklistCompleteDialog(
  values: DialogValues<ChecklistValues>,
  { checkListNr, delivery }: { checkListNr: number; delivery: string },
): DialogView {
  const { checkLists, checkList } = values;
  const { answerTo, takeOver } = itemAnswers(values);
  const find = (lists: CheckList[] | undefined) =>
    lists?.find(({ nr }) => String(nr) === String(checkListNr));
  values.checkLists = requestModel(DeliveryApi.getCheckLists({ delivery }));
  observe([checkLists], (lists) =>
    does(() => {
      const found = find(lists);
      if (!found) return;
      takeOver(found);
      checkList.value = found;
    }),
  );
  observeActive(
    [checkLists],
    (lists) => lists && !find(lists) && closeAsGone(checkList.value?.code ?? String(checkListNr)),
  );
  const answered = ({ checkListItems = [] }: CheckList): CheckListItem[] =>
    checkListItems.map((item) => ({
      ...item,
      checkListItemState: toCheckItemState(answerTo(item).value),
    }));

  // Photos that are still on their way belong to the list: a closed one takes none.
  const finish = (shown: CheckList) =>
    afterWork(() =>
      runRequest({
        request: DeliveryApi.completeCheckList({
          key: String(shown.nr),
          checkList: answered(shown),
        }),
        onSuccess: closeDialog({ userFeedback: finished }),
      }),
    );
  const sign = (shown: CheckList) =>
    afterWork(() =>
      openDialog({
        dialog: ChecklistCompleteSignatureDialog,
        parameter: { checkList: shown, items: answered(shown) },
      }),
    );

  const photoCard = (shown: CheckList, item: CheckListItem): Control =>
    panel({
      id: "photo-card",
      width: "8rem",
      header: { title: item.attachedPhotos ?? 0 },
      content: column({
        justify: "space-between",
        align: "center",
        fullsize: true,
        content: button({
          id: "photo-button",
          style: "clear",
          label: "zib.photos",
          icon: { id: "photo-icon", glyph: "photo" },
          action: openItemPhotos({ checkList: shown, checkListItem: item }),
        }),
      }),
    });
  const itemRow = (shown: CheckList, item: CheckListItem, takesPhotos: boolean): Control =>
    row({
      paddedItems: false,
      align: "stretch",
      content: [
        panel({
          id: "checklist-card",
          flex: "1 1 8rem",
          content: stateItem({
            id: `check-list-item-${item.nr}`,
            title: item.name,
            subTitle: item.description,
            data: answerTo(item),
            readonly: shown.checkListState !== "OPEN",
          }),
        }),
        takesPhotos && photoCard(shown, item),
      ],
    });

  return dialogView({
    id: "checklist-complete-dialog",
    header: { title: "zib.checklist-complete.title", subTitle: checkList.member("code") },
    reads: [checkLists],
    content: bound(
      [checkList, featureFlagModel(FeatureFlag.DELVIERYCHECKLISTSPHOTOS)],
      (shown, takesPhotos) =>
        shown?.checkListItems?.map((item) => itemRow(shown, item, takesPhotos)),
    ),
    footer: actionBar({
      id: "checklist-complete-action-bar",
      actions: bound(
        [checkList, featureFlagModel(FeatureFlag.DELVIERYCHECKLISTSSIGNATURE)],
        (shown, isSigned) =>
          shown && [
            {
              id: isSigned ? "complete-with-signature-action" : "complete-action",
              label: isSigned
                ? "zib.checklist-complete.sign.button"
                : "zib.checklist-complete.create.button",
              primary: true,
              isEnabled: shown.checkListState === "OPEN",
              disabledDescription: checkListStateText(shown.checkListState),
              action: isSigned ? sign(shown) : finish(shown),
            },
          ],
      ),
    }),
  });
}

export function ChecklistCompleteSignatureDialog(
  { signature }: DialogValues<{ signature?: string | null }>,
  { checkList, items }: { checkList: CheckList; items: CheckListItem[] },
): DialogView {
  return dialogView({
    id: "checklist-complete-signature-dialog",
    header: { title: "zib.checklist-complete-signature.title" },
    orientation: "LANDSCAPE",
    content: signaturePad({
      id: "signature-sheet",
      label: "zib.checklist-complete-signature.label",
      data: signature,
      height: 150,
      hasClearButton: false,
    }),
    footer: actionBar({
      id: "checklist-complete-action-bar",
      actions: [
        {
          id: "complete-action",
          label: "zib.checklist-complete-signature.complete.button",
          primary: true,
          isEnabled: signature,
          action: runRequest({
            request: DeliveryApi.completeCheckListWithSignature({
              key: String(checkList.nr),
              completeCheckListWithSignatureRequest: {
                signature: bound([signature], (drawn) => drawn ?? ""),
                checkListItems: items,
              },
            }),
            onSuccess: closeDialog({ userFeedback: finished }),
          }),
        },
      ],
    }),
  });
}
