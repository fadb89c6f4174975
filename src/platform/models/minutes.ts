import { type Signal, signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { formatDateTime, formatTime, isToday, type Time } from "../texts/locale.ts";
import { Bound } from "./bound.ts";
import type { Readable } from "./readable.ts";

const minute = 60_000;
/** Five minutes ahead are less than five only when the moment itself has passed. */
const justAfter = 10;

/** By the second at which a minute passes. Most times are whole minutes, and share one. */
const passing = new Map<number, Signal<number>>();
const awaited = new Set<() => void>();
/** For a device that wakes: it has slept through the minutes, and its timers with it. */
export const passMinutes = () => {
  for (const pass of [...awaited]) pass();
};
function passingFrom(second: number): Signal<number> {
  const known = passing.get(second);
  if (known) return known;
  let callOff = () => {};
  const passed: Signal<number> = signal(0, {
    watched() {
      awaited.add(pass);
      wait();
    },
    unwatched() {
      awaited.delete(pass);
      callOff();
    },
  });
  function wait() {
    const since = (app.clock.now() - second * 1000) % minute;
    callOff = app.clock.after(minute - since + justAfter, pass);
  }
  function pass() {
    callOff();
    passed.value++;
    wait();
  }
  passing.set(second, passed);
  return passed;
}

/**
 * What is said of a time by the whole minutes that are left until then, below 0 once it has passed. It is said anew
 * with each of them, for as long as somebody sees it.
 */
export const withMinutesOf = <T>(
  time: Time | null | undefined,
  say: (minutesLeft: number) => T,
): Readable<T> => {
  const at = new Date(time ?? Number.NaN).getTime();
  const second = Math.ceil((at % minute) / 1000) % 60;
  return new Bound(() => {
    if (!Number.isNaN(at)) passingFrom(second).value;
    return say(Math.trunc((at - app.clock.now()) / minute));
  });
};

/** A moment as a list says it: the texts beside it need the room, and today's date is known. At midnight it is said anew. */
export const momentText = (time: Time | null | undefined): Readable<string> =>
  withMinutesOf(time, () => (isToday(time) ? formatTime(time) : formatDateTime(time)));
