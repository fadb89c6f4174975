import { type DialogValues, globalValues, type TriState } from "#platform";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";
import { withEnteredValues } from "../orders/order-data/order-data-fields.ts";
import { toCheckItemState, toCheckItemValue } from "./check-list.ts";

export interface AnswerValues {
  [answer: `checkListItem_${number}`]: TriState | undefined;
}

/** By the number of the item. */
interface Unsaved {
  answers: ReadonlyMap<number, TriState>;
  /** Fields of two items may have the same key: each has a form of its own. */
  forms: Map<number, object>;
}
declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** Of check lists that were left half done, by their job and number: two jobs may have lists with the same one. */
    unsavedCheckLists?: Record<string, Unsaved>;
  }
}

/** What the user says to the items of one check list, beside what the backend has of them. */
export function itemAnswers(values: DialogValues<AnswerValues>) {
  const stored = new Map<number, TriState>();
  const answerTo = ({ nr }: CheckListItem) => values[`checkListItem_${nr}`]!;
  return {
    stored,
    answerTo,
    /** The backend has spoken. What was answered since it last did stays, unless the list is closed. */
    takeOver: ({ checkListItems = [], checkListState }: CheckList) => {
      for (const item of checkListItems) {
        const answer = answerTo(item);
        const value = toCheckItemValue(item.checkListItemState);
        if (answer.value === stored.get(item.nr) || checkListState !== "OPEN") answer.value = value;
        stored.set(item.nr, value);
      }
    },
  };
}

/** The same with the data that orders and jobs ask for; what was not saved is kept for whoever comes back. */
export function checkListAnswers(
  values: DialogValues<AnswerValues>,
  jobKey: string,
  checkList: CheckList,
) {
  const name = `${jobKey}/${checkList.nr}`;
  const unsaved = globalValues.unsavedCheckLists.value?.[name];
  const forms = unsaved?.forms ?? new Map<number, object>();
  const { stored, answerTo, takeOver } = itemAnswers(values);

  const formOf = ({ nr }: CheckListItem) => {
    const form = forms.get(nr) ?? {};
    forms.set(nr, form);
    return form;
  };
  const asAnswered = (list: CheckList): CheckList => ({
    ...list,
    checkListItems: list.checkListItems.map((item) => ({
      ...item,
      checkListItemState: toCheckItemState(answerTo(item).value),
      orderDataFields: withEnteredValues(item.orderDataFields, formOf(item)),
    })),
  });
  /** For whoever comes back to the list. */
  const keepUnsaved = () => {
    const answers = [...stored].flatMap(([nr, before]): [number, TriState][] => {
      const answer = values[`checkListItem_${nr}`]?.value;
      return answer && answer !== before ? [[nr, answer]] : [];
    });
    globalValues.unsavedCheckLists.value = {
      ...globalValues.unsavedCheckLists.value,
      [name]: { answers: new Map(answers), forms },
    };
  };

  takeOver(checkList);
  for (const [nr, answer] of unsaved?.answers ?? []) {
    const model = values[`checkListItem_${nr}`];
    if (model) model.value = answer;
  }
  return { answerTo, formOf, takeOver, asAnswered, keepUnsaved };
}
