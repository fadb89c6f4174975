import type { Clock } from "./app.ts";

/** Browsers count the milliseconds of a timer in 31 bits, and run at once whatever is to come later. */
const longestTimer = 2 ** 31 - 1;

/** Waits as long as it is told, be it for months. What lies before now or is no time, as an office's -1, never comes. */
export const patient = ({ now, steady, after }: Clock): Clock => ({
  now,
  steady,
  after(milliseconds, work) {
    let callOff = () => {};
    const wait = (rest: number) => {
      const isLast = rest <= longestTimer;
      callOff = after(
        isLast ? rest : longestTimer,
        isLast ? work : () => wait(rest - longestTimer),
      );
    };
    if (milliseconds >= 0) wait(milliseconds);
    return () => callOff();
  },
});

export const systemClock: Clock = patient({
  now: () => Date.now(),
  steady: () => performance.now(),
  after(milliseconds, work) {
    const timer = setTimeout(work, milliseconds);
    return () => clearTimeout(timer);
  },
});

const firstPause = 1_000;
const longestPause = 30_000;

/** Twice the last pause: a backend that starts again is not run over by all devices at once. */
export const longer = (pause: number) => Math.min(pause * 2 || firstPause, longestPause);

/** Begins to count how old something is, by whichever reading says more: one may have slept, the other been put back. */
export function ageFromNow({ now, steady }: Clock) {
  const [time, mark] = [now(), steady()];
  return () => Math.max(now() - time, steady() - mark);
}
