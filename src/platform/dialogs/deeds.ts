import type { Run } from "../actions/runs.ts";
import { app } from "../app.ts";
import { isSameItem } from "../views/matching.ts";
import { subjectOf } from "../views/reads.ts";
import { topSurface } from "./surface.ts";

// The screen moves on by itself: the next order stands under the same button, the next dialog's button under the
// finger. Whoever taps twice, or has a scanner that reads twice, means what he saw, not what has come since.

/** Milliseconds in which nobody can have read what is new. */
const glance = 500;
/** The same for a mouse: its hand is quicker. */
const quickGlance = 300;
/** Pixels to either side of where a finger in a glove has touched. */
const fingerWidth = 24;

/** Something that changes the screen. It is fresh until the user has had a glance at it. */
export class Change {
  #pictures = 0;
  #seen = 0;

  /** Counts from the picture: a slow device draws it later. */
  showsNext() {
    this.#pictures++;
    app.around.afterPicture(() => {
      this.#pictures--;
      this.#seen = now();
    });
    return this;
  }
  get isDrawn() {
    return !this.#pictures;
  }
  isFresh(isAimed = false) {
    return !this.isDrawn || now() - this.#seen < (isAimed ? quickGlance : glance);
  }
}
/** All that is told by how long something has been on the screen asks this clock. */
const now = () => app.clock.steady();

/** Something that the user has done. */
class Deed extends Change {
  readonly #runs: Run[] = [];

  follow(run: Run) {
    this.#runs.push(run);
    run.onRest(() => this.showsNext());
  }
  hasBegun(run: Run) {
    return this.#runs.includes(run);
  }
  get isAtWork() {
    return this.#runs.some((run) => run.isWorking);
  }
  get hasMovedOn() {
    return this.#runs.some((run) => run.hasMovedOn);
  }
  /** What changes now has come of it. */
  get isAwaited() {
    return this.isAtWork || !this.isDrawn;
  }
}

/** For what comes up now: tells whether it can't have been read yet. */
export function comingUp() {
  const coming = new Deed();
  coming.showsNext();
  return () => coming.isFresh();
}

// ---- Taps

export interface Spot {
  x: number;
  y: number;
  /** By a mouse or a key. */
  isAimed?: boolean;
}
export const isNear = (one: Spot, other: Spot) =>
  Math.hypot(one.x - other.x, one.y - other.y) <= fingerWidth;

/** The record that the screen is about. */
const recordOnScreen = () => {
  const top = topSurface();
  return top && subjectOf(top)?.record;
};
class Tap extends Deed {
  readonly #record = recordOnScreen();
  constructor(
    readonly spot: Spot,
    readonly target: unknown,
  ) {
    super();
  }
  /** Who pages, or tries again after a lost answer, taps the same button for the same record: he is never slowed. */
  keepsOff(spot: Spot, target: unknown) {
    if (!isNear(spot, this.spot)) return false;
    // A mouse hits what it is aimed at: only another record behind the same button makes an accident of it.
    if (spot.isAimed)
      return this.hasMovedOn && this.isFresh(true) && !isSameItem(this.#record, recordOnScreen());
    return (this.hasMovedOn || target !== this.target) && this.isFresh();
  }
}
/** Whoever has tapped elsewhere since, or scanned, has looked. */
let lastTap: Tap | undefined;
/** Its event is still on its way through the page. */
let isTapping = false;

/** Tells whether the tap counts. `target` is the same as long as the same control stands there. */
export function touch(spot: Spot, target: unknown): boolean {
  if (isTapping) return true; // a label hands its tap on to its box
  if (lastTap?.keepsOff(spot, target)) return false;
  lastTap = new Tap(spot, target);
  isTapping = true;
  return true;
}
export function endTouch() {
  if (isTapping) lastTap?.showsNext();
  isTapping = false;
}
let isOwnTurn = false;
/** Whatever changes in this turn is what the user wants to see. */
export function noteOwnTurn() {
  isOwnTurn = true;
}
/** Tells whether it was one. */
export function endOwnTurn() {
  const isOwn = isOwnTurn || isTapping;
  isOwnTurn = false;
  return isOwn;
}
/** What the user has done last, be it typed or scanned. */
let lastDeed: Deed | undefined;
/** A run belongs to the deed that has begun it. */
export function followDeed(run: Run) {
  noteOwnTurn();
  lastDeed = (isTapping && lastTap) || new Deed();
  lastDeed.follow(run);
}
export const lastSpot = () => lastTap?.spot;
/** Where the tap has come down that is on its way through the page. */
export const spotOfTap = () => (isTapping ? lastTap?.spot : undefined);
/** Whose outcome changes the screen now. */
export const awaitedDeed = () =>
  lastDeed?.isAwaited ? (lastDeed === lastTap ? "tap" : "other") : undefined;
/** The user has done something else since. */
export const isOvertaken = (run: Run) => !!run.control && !lastDeed?.hasBegun(run);
/** Another dialog or popover has come while the answer is still out. */
export function screenMoved() {
  if (lastTap?.isAtWork) lastTap.showsNext();
}

// ---- Scans

/** A code that has been read. */
export class Read extends Deed {
  isWaiting = true;
  constructor(readonly code: string) {
    super();
  }
}
let lastRead: Read | undefined;

/** Nothing for a code that the scanner has read twice. */
export function noteRead(code: string): Read | undefined {
  const before = lastRead;
  if (before?.code === code && (before.isWaiting || before.isAtWork || before.isFresh())) return;
  // Read ahead, it says nothing of what the tap before will leave on the screen.
  if (!lastTap?.isAtWork) lastTap = undefined;
  lastRead = new Read(code);
  return lastRead;
}
/** Once more, for a code that had to wait for another one. */
export function repeatRead(code: string): Read {
  lastRead = new Read(code);
  return lastRead;
}

export function forgetDeeds() {
  lastTap = undefined;
  isTapping = false;
  isOwnTurn = false;
  lastDeed = undefined;
  lastRead = undefined;
}
