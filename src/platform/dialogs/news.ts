import type { Run } from "../actions/runs.ts";
import { app } from "../app.ts";
import { textOf } from "../models/bound.ts";
import { loadOf } from "../models/readable.ts";
import { isSameItem } from "../views/matching.ts";
import { subjectOf } from "../views/reads.ts";
import { controlsOf, openMenuOf, type ResolvedControl } from "../views/resolve.ts";
import {
  awaitedGesture,
  blink,
  Change,
  endOwnTurn,
  glanceAt,
  isNear,
  isOvertaken,
  lastSpot,
  refuseTap,
  type Spot,
  screenMoved,
  spotOfTap,
} from "./gestures.ts";
import { frontDialog, type Surface, topPopover, topSurface } from "./surface.ts";

// The office, a poll and a late answer change what a finger is on its way to. So a control takes no tap before it has
// stood in its place, and for the same thing, as long as a glance takes.
//
//   what has come                    what rests                         for example
//   another page, or a question      all of it                          an update has closed the page above
//   another record, another step     the buttons                        the order was withdrawn, the next one stands there
//   anything else                    what has come or moved             a new order on top pushes the others down
//   what the user awaits             the same, but only for a blink     a row is deleted, and the next one moves up
//   new rows among those he awaits   the rows that have come or moved   he has the list read, and the office has added one
//
// What he types, filters or opens himself rests at most where his tap was. What stands as it stood never rests.

// ---- What stands on the screen

/** A control outside of rows, as it stood there. */
interface Piece {
  control: ResolvedControl;
  /** What a tap on it does, in words. */
  step: string;
  /** Tells a card from the next one. */
  title: string;
  /** Of a list: without others, and another filter, its rows stay as they are. */
  records?: unknown;
  filter?: unknown;
  /** The list has been read: whatever comes now is new. */
  isRead?: boolean;
}

/** Numbers in it are values, and may change. */
const stepOf = ({ options: { label } }: ResolvedControl) => textOf(label).replace(/\d+/g, "");
const titleOf = (control: ResolvedControl) => control.text("title" as never);
/** An overview of places calls them actions. */
const recordsOf = (list: ResolvedControl) => list.get("data") ?? list.get("actions" as never);
const isInMenu = ({ path }: ResolvedControl) => /(^|\/)menu\//.test(path);
/** One of those that lie on the screen; the open menu counts as one. */
const partOf = (control: ResolvedControl) =>
  isInMenu(control) ? "menu" : control.path.split("/")[0];

interface Picture {
  pieces: readonly Piece[];
  /** What the page is about. */
  record: unknown;
}
function pictureOf(surface: Surface): Picture {
  const onPage = [...controlsOf(surface, { rows: false })].filter((control) => !isInMenu(control));
  const controls = [...onPage, ...(openMenuOf(surface)?.entries ?? [])];
  return { pieces: controls.map(pieceOf), record: subjectOf(surface)?.record };
}
function pieceOf(control: ResolvedControl): Piece {
  const { kind, options } = control;
  const isPressed = !!(options.action || kind.tap);
  const records = kind.rows && recordsOf(control);
  return {
    control,
    step: isPressed ? stepOf(control) : "",
    title: isPressed ? titleOf(control) : "",
    records,
    filter: kind.rows && control.get("filter" as never),
    isRead: !!records && loadOf(options.data) !== "loading",
  };
}

/** What is empty for a moment is still known. */
function keepKnown(now: Picture, before: Picture) {
  now.record ??= before.record;
  const read = new Set(before.pieces.flatMap((one) => (one.isRead ? one.control.path : [])));
  for (const piece of now.pieces) piece.isRead ||= read.has(piece.control.path);
}
const isSamePicture = (one: Picture, other: Picture) =>
  isSameItem(one.record, other.record) &&
  one.pieces.length === other.pieces.length &&
  one.pieces.every((piece, at) => isSamePiece(piece, other.pieces[at]!));
const isSamePiece = (one: Piece, other: Piece) =>
  one.control.path === other.control.path &&
  one.step === other.step &&
  one.title === other.title &&
  one.records === other.records &&
  one.filter === other.filter;

/** The page is about another record, or offers another step for the same one. */
function hasOtherUse(now: Picture, before: Picture) {
  if (!now.record || !before.record) return false;
  const steps = new Map(before.pieces.map(({ control, step }) => [control.path, step]));
  return (
    !isSameItem(now.record, before.record) ||
    now.pieces.some(({ control, step }) => step && (steps.get(control.path) || step) !== step)
  );
}

/** What takes room below each other: a control, a heading, a row. */
interface Slot {
  path: string;
  /** What the control with this path in it is for. */
  stepAt(path: string): string;
}
type Rows = Surface["rows"];
const slotsIn = (list: ResolvedControl, rows: Rows): Slot[] =>
  (rows.get(list.path) ?? []).flatMap((placed) => {
    const stepAt = (path: string) => {
      const found = list
        .resolveRow(placed)
        .allInside()
        .find((one) => one.path === path);
      return found ? stepOf(found) + titleOf(found) : "";
    };
    const row = { path: placed.path, stepAt };
    return placed.heading ? [{ path: "", stepAt }, row] : [row];
  });

/** Where a control stood in its part of the page, and what for; nothing if it wasn't there. */
function standingOf({ pieces }: Picture, rows: Rows, control: ResolvedControl) {
  const part = partOf(control);
  const slots = pieces.flatMap((piece): Slot[] => {
    if (partOf(piece.control) !== part) return [];
    const self = { path: piece.control.path, stepAt: () => piece.title };
    return [self, ...slotsIn(piece.control, rows)];
  });
  const at = slots.findIndex(({ path }) => path === (control.around.row ?? control.path));
  if (at < 0) return;
  // In the bars above and below the content all share the width.
  const room = part === "content" || part === "menu" ? "" : slots.length;
  return [at, room, slots[at]!.stepAt(control.path)].join(" ");
}

/** Nothing of its kind stood there yet: it is what the user has come for. */
function isFirst({ pieces }: Picture, rows: Rows, { list, path }: ResolvedControl) {
  if (list) {
    const then = pieces.find(({ control }) => control.path === list.path);
    return !then?.isRead && !rows.get(list.path)?.length;
  }
  const place = path.slice(0, path.lastIndexOf("/") + 1);
  return !pieces.some(({ step, control }) => step && control.path.startsWith(place));
}

/** Something has come among the rows that were there: whoever had them read was still aiming at those. */
function hasMore(now: Rows, before: Rows, { path }: ResolvedControl) {
  const known = new Set(before.get(path)?.map((row) => row.path));
  const rows = now.get(path) ?? [];
  const kept = rows.filter((row) => known.has(row.path)).length;
  return kept > 0 && kept < rows.length;
}

// ---- What has changed there

/** Who or what has changed the page, from what harms least to what harms most. */
const news = ["awaited", "places", "buttons", "all"] as const;
type News = (typeof news)[number];

class Scene {
  #now: Picture;
  /** The last one that others have not changed yet. */
  #before: Picture;
  #rowsBefore?: Rows;
  /** It has been there for a glance. What nobody has aimed at can't be missed. */
  #wasSeen = false;
  #change = new Change().showsNext();
  #news?: News;
  /** Where the last tap was when it came. */
  #lead = lastSpot();
  constructor(
    readonly surface: Surface,
    picture: Picture,
  ) {
    this.#now = this.#before = picture;
  }

  get isSeen() {
    return !this.#change.isFresh();
  }
  /** After a turn. What the user himself has typed, chosen or tapped shows what he wanted to see. */
  follow(now: Picture, isOwn: boolean) {
    const before = this.#now;
    this.#now = now;
    if (!isOwn) keepKnown(now, before);
    if (isSamePicture(now, before)) return;
    screenMoved();
    if (!isOwn) return this.rest(restAfter(now, before), before);
    this.#before = now;
    this.#rowsBefore = undefined;
    this.#wasSeen = false;
    this.#news = undefined;
    this.#change = new Change().showsNext();
    this.#lead = lastSpot();
  }
  rest(what: News, before = this.#before) {
    if (this.isSeen) {
      this.#before = before;
      this.#rowsBefore = undefined;
      this.#wasSeen = true;
      this.#news = undefined;
    }
    this.#rowsBefore ??= new Map(this.surface.rows);
    this.#news = news[Math.max(news.indexOf(what), news.indexOf(this.#news!))];
    this.#change = new Change().showsNext();
    this.#lead = lastSpot();
  }

  /** What of it others have changed as a whole. */
  get restingPart() {
    const found = this.#change.isFresh() && this.#news;
    return found === "all" || found === "buttons" ? found : undefined;
  }
  isNew(control: ResolvedControl, spot: Spot | undefined) {
    const now = standingOf(this.#now, this.surface.rows, control);
    // The frame around a page is always the same.
    if (!now || !this.#news || !this.#change.isFresh(glanceAt(spot))) return false;
    if (this.#news === "all") return true;
    if (this.#news === "buttons" && !control.list && !isInMenu(control)) return true;
    const rows = this.#rowsBefore!;
    const then = standingOf(this.#before, rows, control);
    if (then === now) return false;
    if (spot && this.#lead && isNear(spot, this.#lead)) return true;
    if (!this.#wasSeen || (!then && isFirst(this.#before, rows, control))) return false;
    if (this.#news !== "awaited" || this.#change.isFresh(blink)) return true;
    return !!control.list && hasMore(this.surface.rows, rows, control.list);
  }
}

/** A scan is no tap: who reads on with his thumb on a button doesn't mean the next record. */
function restAfter(now: Picture, before: Picture): News {
  const gesture = awaitedGesture();
  if (gesture !== "tap" && hasOtherUse(now, before)) return "buttons";
  return gesture ? "awaited" : "places";
}

let scenes: readonly Scene[] = [];
let top: unknown;
let isTaken = false;
/** Another page comes, a question, or what lay above it goes. The user awaits that only of what he has done last. */
export function noteMove(run?: Run) {
  if (!run || run.by === "update" || isOvertaken(run)) isTaken = true;
}

export function noteNews() {
  const surfaces = [frontDialog(), topPopover()].filter((one) => !!one);
  const pictures = surfaces.map(pictureOf);
  if (app.due.size) return true; // what nobody has looked at before is asked for in the same turn
  const isOwn = endOwnTurn();
  const wasSeen = scenes.at(-1)?.isSeen;
  scenes = surfaces.map((surface, index) => {
    const scene = scenes.find((one) => one.surface === surface);
    scene?.follow(pictures[index]!, isOwn);
    return scene ?? new Scene(surface, pictures[index]!);
  });
  const before = top;
  top = topSurface()?.openMenu.peek() ?? topSurface();
  if (top !== before) screenMoved();
  if (isTaken && wasSeen && top !== before) scenes.at(-1)?.rest("all");
  isTaken = false;
  return false;
}
export function forgetNews() {
  scenes = [];
  top = undefined;
  isTaken = false;
}

export const restingPart = () => scenes.at(-1)?.restingPart;

/** Nobody can have aimed at it yet, and the tap does nothing. Paging leads on from whatever stands there. */
export function holdsBack(control: ResolvedControl): boolean {
  const { icon } = control.options;
  const scene = scenes.find(({ surface }) => surface === control.surface);
  if (!scene || icon === "previous" || icon === "next") return false;
  const { isAnywhere, isUnread } = control.surface;
  const isNew = scene.isNew(control, spotOfTap()) || !!(isAnywhere && isUnread?.());
  if (isNew) refuseTap();
  return isNew;
}
