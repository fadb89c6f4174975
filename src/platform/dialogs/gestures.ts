import { signal } from "@preact/signals-core";
import type { Run } from "../actions/runs.ts";
import { app } from "../app.ts";
import { read } from "../models/readable.ts";
import { findSame, isSameItem } from "../views/matching.ts";
import { subjectOf } from "../views/reads.ts";
import { type Surface, topSurface } from "./surface.ts";

// The screen moves on by itself: the next order stands under the same button, the next dialog's button under the
// finger. Whoever taps twice, or has a scanner that reads twice, means what he saw, not what has come since. So it is no
// plain debounce: how long a tap does nothing depends on what stands there now.
//
//   a tap in the spot of the last one      takes it           for example
//   the same button, and it led nowhere    at once            paging; once more after a lost answer
//   the same button, and it went on        after a blink      Back, page after page
//   the same, and each tap counts          at once, but for   "Empty", slot after slot; "yes", then "no"
//                                          a second touch
//   anything else                          after a glance     "Unloaded" where "Loaded" was; the next order's "Loaded"
//
// A tap elsewhere takes whatever the user has brought there himself. For what others have brought see news.ts.

/** Milliseconds in which nobody can have read what is new. */
const glance = 500;
/** The same for a mouse: its hand is quicker. */
const quickGlance = 300;
/** Who knows what will come only has to see it. Whatever comes down sooner was on its way before. */
export const blink = 120;
/** Until somebody who scans on has heard of a question, and read it. */
export const timeToLook = 3000;
/** Two taps that are one come down within this, however soon the answer to the first was there. */
const doubleTap = 180;
/** In gloves it takes longer. Where each tap counts, nothing else tells that the second one was none. */
const doubleInGloves = 300;
/** Pixels to either side of where a finger in a glove has touched. */
const fingerWidth = 24;

/** So many changes have been drawn. What takes no tap for a moment has to look like it. */
export const arrivals = signal(0);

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
      arrivals.value++;
    });
    return this;
  }
  get isDrawn() {
    return !this.#pictures;
  }
  isFresh(time = glance) {
    return !this.isDrawn || now() - this.#seen < time;
  }
}
/** All that is told by how long something has been on the screen asks this clock. */
const now = () => app.clock.steady();

/** Something that the user has done. */
class Gesture extends Change {
  readonly #runs: Run[] = [];

  follow(run: Run) {
    this.#runs.push(run);
    run.onOutcome(() => this.showsNext());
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

/** For what comes up now: tells whether it can't have been read yet, or heard. */
export function comingUp(time = glance) {
  const coming = new Change().showsNext();
  return () => coming.isFresh(time);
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

export const glanceAt = (spot?: Spot) => (!spot || spot.isAimed ? quickGlance : glance);

/** What a finger has come down on. */
export interface Target {
  /**
   * The same as long as the same control stands there. Those in the frame of all pages are the same on each. Nothing where
   * no tap does anything.
   */
  control: unknown;
  /** What can be read there. */
  words: string;
  /** Each tap counts, whatever the one before has come to. */
  isInTurn?: boolean;
}
class Tap extends Gesture {
  readonly surface = topSurface();
  readonly subject = this.surface && subjectOf(this.surface);
  constructor(
    readonly spot: Spot,
    readonly target: Target,
    /** When it came down: a busy page hears of it later. */
    readonly at = now(),
  ) {
    super();
  }
  /** Whoever taps on while it is at work has still done one thing. */
  isStill(before: Tap) {
    const isSame = this.#hits(before) && isNear(this.spot, before.spot);
    return before.isAtWork && isSame && !this.target.isInTurn;
  }
  countsBehind(before: Tap) {
    return !!this.target.isInTurn && this.#hits(before);
  }
  #hits(before: Tap) {
    return this.target.control === before.target.control;
  }
  /** The record before still stands in its list: the user walks along that. Else another one has taken its place. */
  #isAlong({ subject: before }: Tap) {
    const { record, list } = this.subject ?? {};
    return isSameItem(record, before?.record) || !!findSame(read(list) ?? [], before?.record);
  }
  /** On the same page, or the next one like it. What a question asks has to be read each time. */
  #goesOnWith(before: Tap | undefined) {
    const [here, there] = [this.surface, before?.surface];
    return (
      this.target.words === before?.target.words &&
      this.#isAlong(before) &&
      (here === there || (!here?.under && here?.view.id === there?.view.id))
    );
  }
  /** For how long it takes nothing in the spot of the one before. */
  restBehind(before: Tap) {
    const isSame = this.#hits(before);
    // What has come down with a mouse was aimed, however quick it was.
    const soon = this.spot.isAimed ? 0 : blink;
    if (isSame && !before.hasMovedOn) return this.surface === before.surface ? 0 : soon;
    // Who comes back to a page goes on with the button that has only led away from there.
    const away = lastTaps.get(this.surface!);
    if (this.#goesOnWith(before) || (!away?.hasMovedOn && this.#goesOnWith(away))) return soon;
    // A mouse hits what it is aimed at: only something else behind the same button makes an accident of it.
    return this.spot.isAimed && !isSame ? 0 : glanceAt(this.spot);
  }
}
/** Whoever has tapped elsewhere since, or scanned, has looked. */
let lastTap: Tap | undefined;
/** On each page. */
let lastTaps = new WeakMap<Surface, Tap>();
/** Its event is still on its way through the page. */
let isTapping = false;

/** What a tap there would have to wait for, in milliseconds from the picture. */
function restOf(tap: Tap) {
  if (lastTap && tap.countsBehind(lastTap))
    return !tap.spot.isAimed && tap.at - lastTap.at < doubleInGloves ? blink : 0;
  const rest = lastTap && isNear(tap.spot, lastTap.spot) ? tap.restBehind(lastTap) : 0;
  return rest && (lastTap!.isFresh(rest) || isDouble(tap)) ? rest : 0;
}
const isDouble = ({ at }: Tap) => at - lastTap!.at < doubleTap;
/** Something else stands now where the last tap was. */
export const restsAt = (spot: Spot, target: Target) => restOf(new Tap(spot, target)) > blink;

/** Tells whether the tap counts. */
export function touch(spot: Spot, target: Target, at?: number): boolean {
  if (isTapping) return true; // a label hands its tap on to its box
  const tap = new Tap(spot, target, at);
  if (restOf(tap)) {
    if (target.control && !isDouble(tap)) refuseTap();
    return false;
  }
  if (!lastTap || !tap.isStill(lastTap)) lastTap = tap;
  const surface = topSurface();
  if (surface) lastTaps.set(surface, lastTap);
  isTapping = true;
  return true;
}
/** It was meant, and does nothing: that has to be felt, or the user counts on it. */
export function refuseTap() {
  app.around.play("ERROR");
  app.around.vibrate();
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
let lastGesture: Gesture | undefined;
/** A run belongs to the gesture that has begun it. */
export function followGesture(run: Run) {
  noteOwnTurn();
  lastGesture = (isTapping && lastTap) || new Gesture();
  lastGesture.follow(run);
}
export const lastSpot = () => lastTap?.spot;
/** Where the tap has come down that is on its way through the page. */
export const spotOfTap = () => (isTapping ? lastTap?.spot : undefined);
/** Whose outcome changes the screen now. */
export const awaitedGesture = () =>
  lastGesture?.isAwaited ? (lastGesture === lastTap ? "tap" : "other") : undefined;
/** The run that has asked goes on: what comes of it is what the answer has led to. */
export function followAnswer(run: Run, answer: Run | undefined) {
  if (answer && lastGesture?.hasBegun(answer)) lastGesture.follow(run);
}
/** The user has done something else since. */
export const isOvertaken = (run: Run) => !!run.control && !lastGesture?.hasBegun(run);
/** What comes one by one has to be seen each time. */
export function screenMoved() {
  if (lastTap?.isAtWork) lastTap.showsNext();
}

// ---- Scans

/** A code that has been read. */
export class ScannedCode extends Gesture {
  constructor(readonly code: string) {
    super();
  }
  isStill(time?: number) {
    return this.isAtWork || this.isFresh(time);
  }
}
let lastCode: ScannedCode | undefined;

/** Nothing for a code that the scanner has read twice. */
export function noteCode(code: string): ScannedCode | undefined {
  if (lastCode?.code === code && lastCode.isStill()) return;
  // Read ahead, it says nothing of what the tap before will leave on the screen.
  if (!lastTap?.isAtWork) lastTap = undefined;
  lastCode = new ScannedCode(code);
  return lastCode;
}
/** The user has done something else since: the same one again is no double read. */
export function forgetCode() {
  lastCode = undefined;
}

export function forgetGestures() {
  lastTap = undefined;
  lastTaps = new WeakMap();
  isTapping = false;
  isOwnTurn = false;
  lastGesture = undefined;
  lastCode = undefined;
}
