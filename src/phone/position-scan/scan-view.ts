// What a user sees of the slot where he stands, and of the one before.

import { displayCodeOf, formatMakeAndModel } from "#library/formatters.ts";
import { getIcon } from "#library/icons.ts";
import {
  type Action,
  actionBar,
  answersItself,
  bound,
  type Control,
  type ControlOptions,
  card,
  type DataModel,
  doneAhead,
  headerCard,
  heading,
  hiddenUnlessRight,
  type InfoBoxOptions,
  infoBox,
  type Readable,
  roleAccessItemsModel,
  text,
} from "#platform";
import { laneSlotKey } from "./slots.ts";
import { directionDue, laneHere, lanesOf, type SlotFinding, slotDue, type Walk } from "./walk.ts";

export const hasLanes = (walk: Walk) =>
  bound([walk.positionScanInfo], () => lanesOf(walk).length > 0);
/** "Lane A12", in the user's language. */
export const laneTitle = (word: string, walk: Walk) =>
  bound(
    [text(word), walk.positionScanInfo, walk.currentLane],
    (shown) => `${shown} ${laneHere(walk)?.lane ?? ""}`,
  );
export const here = (walk: Walk) =>
  bound(
    [
      walk.positionScanInfo,
      walk.currentLane,
      walk.currentSlot,
      walk.currentDirection,
      walk.isReportDue,
      walk.isInspectedFirst,
      doneAhead,
      answersItself,
    ],
    () => slotDue(walk),
  );
export const hasSlot = (walk: Walk) => bound([here(walk)], ({ slot }) => slot > 0);

/** Behind its last slot, and counted down before the first. Whatever stands behind the last can be reported, too. */
export const isAtEnd = (walk: Walk) =>
  bound(
    [here(walk), walk.maxSlot],
    ({ slot, unit }, last) => slot < 1 || (!unit && !!last && slot > last),
  );

/** Lane and slot, and which way the slots are counted. */
export const positionInfo = (walk: Walk, more?: Partial<InfoBoxOptions>): Control =>
  infoBox({
    id: "position-scan-info",
    color: bound([isAtEnd(walk)], (hasEnded) => (hasEnded ? "warning" : "neutral")),
    icon: bound([walk.currentDirection, doneAhead], () =>
      getIcon("PositionScanDirection", directionDue(walk)),
    ),
    title: bound([here(walk)], (place) => (place.slot ? laneSlotKey(place) : "zib.noMoreSlots")),
    ...more,
  });

/** What the backend expects in the slot, and the way to agree with it in one tap. */
export function expectedHere(walk: Walk, confirm: Action): Control[] {
  const place = here(walk);
  return [
    heading({ id: "position-scan-header", text: "zib.nextPositionState", style: "form-header" }),
    positionInfo(walk, {
      description: bound(
        [place, isAtEnd(walk)],
        ({ slot, unit }, hasEnded) =>
          slot > 0 &&
          (hasEnded ? "zib.noMoreSlotsInLane" : unit ? displayCodeOf(unit) : "zib.positionEmpty"),
      ),
      borderOnly: bound([place], ({ unit }) => !unit),
    }),
    headerCard({
      id: "simple",
      ...unitTexts(place),
      footer: actionBar({
        id: "confirm-position-action",
        hidden: hiddenUnlessRight("ZIB.YMT.POSITIONSCAN.CONFIRMPOSITION"),
        actions: [
          {
            id: "confirm",
            label: "zib.confirmPosition",
            isEnabled: hasSlot(walk),
            disabledDescription: text("form.missing", "zib.slot"),
            inTurn: "each",
            action: confirm,
          },
        ],
      }),
    }),
  ];
}

/** The proof that the last step was taken. */
export const lastConfirmedCard = (
  id: string,
  last: DataModel<SlotFinding | undefined>,
  more?: ControlOptions,
): Control =>
  card({
    ...more,
    id,
    ...unitTexts(last),
    timeInfo: bound([last], (found) => found && laneSlotKey(found)),
  });

type Finding = Readable<SlotFinding | undefined>;
const modelIn = (place: Finding) =>
  bound([place, roleAccessItemsModel()], (found, rights) =>
    formatMakeAndModel(found?.unit, rights),
  );
const unitTexts = (place: Finding) => ({
  title: bound([place], (found) => {
    if (!found) return "zib.noConfirmedPosition";
    return found.unit ? displayCodeOf(found.unit) : "zib.noVin";
  }),
  subTitle: modelIn(place),
  shortText: bound([place], (found) => found?.unit?.color),
});
