import type { Run } from "../actions/runs.ts";
import { app } from "../app.ts";
import { textOf } from "../models/bound.ts";
import { loadOf } from "../models/readable.ts";
import { isSameItem } from "../views/matching.ts";
import { look, openMenuOf, ResolvedControl, subjectOf } from "../views/resolve.ts";
import { Change, endOwnTurn, isAwaited, isNear, lastSpot, type Spot, spotOfTap } from "./deeds.ts";
import { frontDialog, type Surface, topPopover, topSurface } from "./surface.ts";

// The office, a poll and a late answer change what a finger is on its way to. So a control takes no tap before it has
// stood in its place, and for the same thing, as long as a glance takes.

// ---- What stands on the screen

/** A control outside of rows, as it stood there. */
interface Piece {
  control: ResolvedControl;
  /** What a tap on it does, in words. */
  step: string;
  /** Tells a card from the next one. */
  title: string;
  /** Of a list. Its rows are told from them when somebody asks: there may be thousands. */
  records?: unknown;
  /** The list has been read: whatever comes now is new. */
  isRead?: boolean;
}

/** Numbers in it are values, and may change. */
const stepOf = ({ options: { label } }: ResolvedControl) => textOf(label).replace(/\d+/g, "");
const isInMenu = ({ path }: ResolvedControl) => /(^|\/)menu\//.test(path);
/** One of those that lie on the screen; the open menu counts as one. */
const partOf = (control: ResolvedControl) =>
  isInMenu(control) ? "menu" : control.path.split("/")[0];

function piecesOf(surface: Surface): Piece[] {
  const onPage = [...look(surface, { rows: false })].filter((control) => !isInMenu(control));
  return [...onPage, ...(openMenuOf(surface)?.entries ?? [])].map((control) => {
    const { kind, options } = control;
    const isPressed = !!(options.action || kind.tap);
    const records = kind.rows && control.get("data");
    return {
      control,
      step: isPressed ? stepOf(control) : "",
      title: isPressed ? control.text("title" as never) : "",
      records,
      isRead: !!records && loadOf(options.data) !== "loading",
    };
  });
}
const isSamePiece = (one: Piece, other: Piece | undefined) =>
  one.control.path === other?.control.path &&
  one.step === other.step &&
  one.title === other.title &&
  one.records === other.records;

/** What takes room below each other: a control, a heading, a row. */
interface Slot {
  path: string;
  /** What the control with this path in it is for. */
  stepAt(path: string): string;
}
/** The rows as they stood there, had the user filtered and sorted them as he does now. */
function rowsOf({ control, records }: Piece): Slot[] {
  if (!Array.isArray(records)) return [];
  const { kind, options } = control.control;
  const then = { kind, options: { ...options, data: records } };
  const list = new ResolvedControl(then, control.surface, control.path, control.around);
  return list.placedRows().flatMap((placed) => {
    const stepAt = (path: string) => {
      const found = list.resolveRow(placed).allInside();
      return found
        .filter((one) => one.path === path)
        .map(stepOf)
        .join();
    };
    const row = { path: placed.path, stepAt };
    return placed.heading ? [{ path: "", stepAt }, row] : [row];
  });
}

/** Where a control stood in its part of the page, and what for; nothing if it wasn't there. */
function standingOf(pieces: readonly Piece[], control: ResolvedControl) {
  const part = partOf(control);
  const slots = pieces.flatMap((piece): Slot[] => {
    if (partOf(piece.control) !== part) return [];
    const { path } = piece.control;
    return [{ path, stepAt: () => piece.step + piece.title }, ...rowsOf(piece)];
  });
  const at = slots.findIndex(({ path }) => path === (control.around.row ?? control.path));
  if (at < 0) return;
  // In the bars above and below the content all share the width.
  const room = part === "content" || part === "menu" ? "" : slots.length;
  return [at, room, slots[at]!.stepAt(control.path)].join(" ");
}

/** Nothing of its kind stood there yet: it is what the user has come for. */
function isFirst(before: readonly Piece[], { list, path }: ResolvedControl) {
  if (list) {
    const then = before.find(({ control }) => control.path === list.path);
    return !then || (!then.isRead && !rowsOf(then).length);
  }
  const place = path.slice(0, path.lastIndexOf("/") + 1);
  return !before.some(({ step, control }) => step && control.path.startsWith(place));
}

// ---- What has changed there

interface News {
  change: Change;
  before: readonly Piece[];
  /**
   * "all": another page lies there. "buttons": another record, or another step. "places": only what has come or moved.
   * "rows": the same in lists, while the rest is what the user's own tap has led to.
   */
  rests: "all" | "buttons" | "places" | "rows";
}

class Scene {
  #pieces: readonly Piece[];
  #record: unknown;
  #news: readonly News[] = [];
  /** Where the tap was that has led here. */
  #lead = lastSpot();
  constructor(
    readonly surface: Surface,
    pieces: readonly Piece[],
    record: unknown,
  ) {
    this.#pieces = pieces;
    this.#record = record;
  }

  /** After a turn. What the user himself has typed, chosen or tapped shows what he wanted to see. */
  follow(now: readonly Piece[], record: unknown, isOwn: boolean) {
    const before = this.#pieces;
    const isOther = !!record && !!this.#record && !isSameItem(record, this.#record);
    const isSame =
      now.length === before.length && now.every((one, at) => isSamePiece(one, before[at]));
    if (!isOwn) keepRead(now, before);
    this.#pieces = now;
    this.#record = isOwn ? record : (record ?? this.#record);
    if (isSame && !isOther) return;
    if (isOwn) {
      this.#news = [];
      this.#lead = lastSpot();
    } else if (isAwaited()) this.add("rows", before);
    else this.add(isOther || hasOtherStep(before, now) ? "buttons" : "places", before);
  }
  add(rests: News["rests"], before = this.#pieces) {
    const fresh = this.#news.filter(({ change }) => change.isFresh());
    this.#news = [...fresh, { change: new Change().showsNext(), before, rests }];
  }

  isNew(control: ResolvedControl, spot: Spot | undefined) {
    const now = standingOf(this.#pieces, control);
    if (!now) return false; // the frame around a page is always the same
    return this.#news.some(({ change, before, rests }) => {
      if (!change.isFresh(spot?.isAimed ?? true)) return false;
      if (rests === "all") return true;
      if (!control.list && !isInMenu(control)) {
        if (rests === "rows") return false;
        if (rests === "buttons") return true;
      }
      const then = standingOf(before, control);
      if (then || !isFirst(before, control)) return then !== now;
      return !!spot && !!this.#lead && isNear(spot, this.#lead);
    });
  }
}
/** A list that is read again has been read. */
function keepRead(now: readonly Piece[], before: readonly Piece[]) {
  const read = new Set(before.flatMap(({ isRead, control }) => (isRead ? control.path : [])));
  for (const piece of now) piece.isRead ||= read.has(piece.control.path);
}
function hasOtherStep(before: readonly Piece[], now: readonly Piece[]) {
  const steps = new Map(before.map(({ control, step }) => [control.path, step]));
  return now.some(({ control, step }) => step && (steps.get(control.path) || step) !== step);
}

let scenes: readonly Scene[] = [];
let top: unknown;
let isTaken = false;
/** Somebody leads to another page, or closes what lies above it. */
export function noteMove(run?: Run) {
  if (!run || run.by === "update") isTaken = true;
}

export function noteNews() {
  const surfaces = [frontDialog(), topPopover()].filter((one) => !!one);
  const found = surfaces.map((surface) => ({
    surface,
    pieces: piecesOf(surface),
    record: subjectOf(surface)?.record,
  }));
  if (app.due.size) return true; // what nobody has looked at before is asked for in the same turn
  const isOwn = endOwnTurn();
  scenes = found.map(({ surface, pieces, record }) => {
    const scene = scenes.find((one) => one.surface === surface);
    scene?.follow(pieces, record, isOwn);
    return scene ?? new Scene(surface, pieces, record);
  });
  const before = top;
  top = topSurface()?.openMenu.peek() ?? topSurface();
  if (isTaken && top !== before) scenes.at(-1)?.add("all");
  isTaken = false;
  return false;
}
export function forgetNews() {
  scenes = [];
  top = undefined;
  isTaken = false;
}

/** Nobody can have aimed at it yet. Paging leads on from whatever stands there. */
export function isNew(control: ResolvedControl): boolean {
  const { icon } = control.options;
  const scene = scenes.find(({ surface }) => surface === control.surface);
  return !!scene && icon !== "previous" && icon !== "next" && scene.isNew(control, spotOfTap());
}
