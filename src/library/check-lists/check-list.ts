// What a check list asks, and what its answers mean. Orders and jobs have such lists.
import { type TextSource, type TriState, text } from "#platform";
import type {
  CheckList,
  CheckListItem,
  CheckListItemResult,
  CheckListState,
} from "#services/orders/check-lists.ts";

const results = { YES: "OK", NO: "NOK", UNKNOWN: "NOTCHECKED" } as const;

export const toCheckItemValue = (state: CheckListItemResult | undefined): TriState =>
  state === "OK" ? "YES" : state === "NOK" ? "NO" : "UNKNOWN";
export const toCheckItemState = (value: TriState | undefined): CheckListItemResult =>
  results[value ?? "UNKNOWN"];

/** A result, a remark or a number that has to be told is missing. */
const lacksData = ({
  requireCheckPlanItemResult,
  checkPlanItemResult,
  useNumeric,
  numericRemark,
  requiresRemark,
  remark,
}: CheckListItem): boolean =>
  (!!requireCheckPlanItemResult && !checkPlanItemResult) ||
  (useNumeric
    ? numericRemark === undefined || numericRemark === null
    : !!requiresRemark && !remark);

/** Everything has been told that must be, and there is something to see. */
export const hasItemData = (item: CheckListItem): boolean =>
  !lacksData(item) &&
  (!!item.remark ||
    !!item.checkPlanItemResult ||
    typeof item.numericRemark === "number" ||
    !!item.hasAttachedPhotos);

/** Why the list can't be confirmed. A point that is answered may still lack something that is told behind it: it is named. */
export function obstacleOf({ checkListItems = [], checkListState }: CheckList): TextSource {
  if (checkListState !== "OPEN") return checkListStateText(checkListState);
  if (!checkListItems.length) return "bxl.noData";
  const open = checkListItems.find(
    (item) => toCheckItemValue(item.checkListItemState) === "UNKNOWN" || lacksData(item),
  );
  return open && text("form.missing", open.name);
}

/** As the backend judges it: one "no" is enough. */
export const confirmedChecklist = (checkList: CheckList): CheckList => ({
  ...checkList,
  checkListState: checkList.checkListItems?.some(
    ({ checkListItemState }) => checkListItemState === "NOK",
  )
    ? "FAILED"
    : "PASSED",
});

export const checkListStateText = (state: CheckListState | undefined) =>
  `zib.zbCheckListState.${state}`;

/** For whoever shows all check lists: one of them has changed. */
export const withCheckList = (checkLists: readonly CheckList[], changed: CheckList): CheckList[] =>
  checkLists.map((one) => (one.nr === changed.nr ? changed : one));
