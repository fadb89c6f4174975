import {
  type Action,
  actionBar,
  bound,
  button,
  type Control,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  goNoFurther,
  type Nothing,
  observe,
  openDialog,
  panel,
  reloadDialogValue,
  reportFailure,
  requestModel,
  returnToDialog,
  row,
  runRequest,
  showToast,
  stateItem,
  type TextSource,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobClassification } from "#services/jobs/jobs.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";
import { tellNews } from "../commands.ts";
import { orderDataFieldControls } from "../orders/order-data/order-data-fields.ts";
import { type AnswerValues, checkListAnswers } from "./answers.ts";
import { checkListStateText, confirmedChecklist, hasItemData, obstacleOf } from "./check-list.ts";
import { ChecklistItemDialog } from "./checklist-item-dialog.ts";

/** Whose check list it is. */
export interface ChecklistJob {
  /** Of an order its `nr`. */
  jobKey: string;
  jobClassification: JobClassification;
}

export interface CheckListValues extends AnswerValues {
  checkList: CheckList;
  checklistsResponse?: { checklists: CheckList[] };
}
type Values = DialogValues<CheckListValues>;

interface CheckListOptions {
  id: string;
  /** Known by other names on each build: how the ids of the points begin, and that of the footer. */
  ids: { item: string; footer: string };
  job: ChecklistJob;
  checkList: CheckList;
  confirmLabel: TextSource;
  /** Why the list can't be confirmed, however complete it is. */
  obstacle?: TextSource;
  /** Follows whatever the backend says of the list. */
  changed?: (checkList: CheckList) => Action | Nothing;
}

/** Answers the points of one check list, then confirms it. */
export function checkListDialog(
  values: Values,
  { id, ids, job, checkList: listed, confirmLabel, obstacle, changed }: CheckListOptions,
): DialogView {
  const { checkList, checklistsResponse } = values;
  const opened = { ...listed, checkListItems: listed.checkListItems ?? [] };
  const answers = checkListAnswers(values, job.jobKey, opened);
  const takeOver = (list: CheckList) => {
    answers.takeOver(list);
    checkList.value = list;
  };
  checkList.value = opened;
  values.checklistsResponse = requestModel(JobApi.getChecklistsForJob({ ...job }));
  const sameIn = (answer: { checklists: CheckList[] } | undefined) =>
    answer?.checklists?.find(({ nr, checkListItems }) => nr === opened.nr && checkListItems);
  observe([checklistsResponse], (answer) => {
    const same = sameIn(answer);
    return same && [does(() => takeOver(same)), changed?.(same)];
  });

  /** What the screen then shows can be saved again at once, whatever becomes of the reads. */
  const taken = (saved: CheckList): Action => [does(() => takeOver(saved)), changed?.(saved)];
  /**
   * A command carries the whole list, and a colleague may be answering it, too: what he has told meanwhile stays. Where he has
   * closed it, the user hears that first.
   */
  const withNews = (command: () => Action | Nothing): Action => [
    runRequest({
      request: JobApi.getChecklistsForJob({ ...job }),
      onSuccess: (answer) => {
        const now = checkList.value.checkListState === "OPEN" && sameIn(answer);
        if (!now) return;
        const state = text(checkListStateText(now.checkListState)).value;
        return [
          taken(now),
          now.checkListState !== "OPEN" && [tellNews(`${now.code}: ${state}`), goNoFurther],
        ];
      },
      onError: (failure) => failure.unreachable && [reportFailure(failure), goNoFurther],
    }),
    callbackAction(command),
  ];
  /** The next step gets the list as it was saved. */
  const save = (complete: boolean, next?: (saved: CheckList) => Action | Nothing) =>
    withNews(() => {
      const answered = answers.asAnswered(checkList.value);
      // A colleague may have taken an answer back: the button says which.
      if (complete && obstacleOf(answered)) return;
      const saved = complete ? confirmedChecklist(answered) : answered;
      return runRequest({
        request: saveChecklist(job, answered, complete),
        onSuccess: [taken(saved), next?.(saved)],
        onError: (failure) => [
          reportFailure(failure),
          failure.unreachable && reloadDialogValue(checklistsResponse),
        ],
      });
    });

  const openItem = ({ nr }: CheckListItem) =>
    save(false, (saved) => {
      const checkListItem = saved.checkListItems.find((item) => item.nr === nr);
      return (
        checkListItem &&
        openDialog({
          dialog: ChecklistItemDialog,
          parameter: {
            checkListItem,
            checkListNr: saved.nr,
            save: (told) =>
              withNews(() => {
                const now = answers.asAnswered(checkList.value);
                const withItem = {
                  ...now,
                  checkListItems: now.checkListItems.map((item) =>
                    item.nr === nr ? { ...item, ...told } : item,
                  ),
                };
                return runRequest({
                  request: saveChecklist(job, withItem, false),
                  onSuccess: taken(withItem),
                });
              }),
            goBack: returnToDialog({ dialogId: id }),
          },
        })
      );
    });
  const itemControls = (item: CheckListItem): (Control | Nothing)[] => [
    row({
      paddedItems: false,
      align: "stretch",
      content: [
        panel({
          id: "checklist-card",
          flex: "1 1 8rem",
          content: stateItem({
            id: `${ids.item}${item.nr}`,
            title: item.name,
            subTitle: item.description,
            data: answers.answerTo(item),
          }),
        }),
        panel({
          id: "photo-card",
          width: "8rem",
          content: column({
            fullsize: true,
            justify: "center",
            align: "center",
            content: itemDataButton(item, openItem(item)),
          }),
        }),
      ],
    }),
    ...orderDataFieldControls(item.orderDataFields, answers.formOf(item)),
  ];

  const missing = (list: CheckList) =>
    bound(
      [obstacle, ...list.checkListItems.map(answers.answerTo)],
      (reason) => reason || obstacleOf(answers.asAnswered(list)),
    );

  return dialogView({
    id,
    header: {
      title: checkList.member("code"),
      subTitle: bound([checkList], ({ checkListState }) => checkListStateText(checkListState)),
    },
    reads: [checklistsResponse],
    onClosed: () => does(answers.keepUnsaved),
    backAction: returnToDialog({ reloadHint: "RELOAD" }),
    content: bound([checkList], ({ checkListItems }) => checkListItems.flatMap(itemControls)),
    footer: bound([checkList], (list) =>
      actionBar({
        id: ids.footer,
        actions: [
          {
            id: "save-check-list",
            label: "zib.order-checklist-save.save.button",
            useDialogValidation: true,
            action: save(false, () => showToast({ message: "zib.saved" })),
          },
          {
            id: "confirm-check-list",
            label: confirmLabel,
            primary: true,
            useDialogValidation: true,
            isEnabled: bound([missing(list)], (reason) => !reason),
            disabledDescription: missing(list),
            action: save(true),
          },
        ],
      }),
    ),
  });
}

const saveChecklist = (
  { jobKey, jobClassification }: ChecklistJob,
  checkList: CheckList,
  complete: boolean,
) => JobApi.saveChecklistForJob({ jobKey, request: { jobClassification, checkList, complete } });

/** Leads to what can be told about one point besides "yes" and "no". */
const itemDataButton = (item: CheckListItem, action: Action): Control =>
  button({
    id: `photo-button-check-list-item-${item.nr}`,
    style: "clear",
    label: "zib.checklist-item.details.button",
    icon: {
      id: "photo-icon",
      glyph: hasItemData(item) ? "checked" : "photo",
      color: item.requireCheckPlanItemResult || item.requiresRemark ? "red" : "blue",
    },
    action,
  });
