import { batch } from "@preact/signals-core";
import { app } from "../app.ts";
import type { Place } from "../dialogs/surface.ts";
import { within } from "../models/scope.ts";

/**
 * All that follows from one tap, scan, push or tick: its steps, the reactions to what they write, and the
 * loads that those reactions wait for.
 */
export class Run {
  readonly #strands = new Set<{ place: Place; isAsking: boolean }>();
  #ends: (() => void)[] = [];

  /** "view" is what a dialog does by itself when it opens or shows. */
  constructor(readonly by: "user" | "update" | "view") {}

  /** What only waits for the user is not at work: a scan or a push may come in. */
  get isWorking() {
    return [...this.#strands].some(({ isAsking }) => !isAsking);
  }
  /** A run works for the dialog where it stands now, wherever it began. */
  worksFor(dialog: object) {
    return [...this.#strands].some(({ place, isAsking }) => !isAsking && place.dialog === dialog);
  }
  /** Keeps the run going until `release` is called. */
  hold(place: Place) {
    const strand = { place, isAsking: false };
    this.#strands.add(strand);
    app.runs.add(this);
    const { runs } = app;
    return {
      ask: (isAsking: boolean) => {
        strand.isAsking = isAsking;
      },
      release: () => {
        this.#strands.delete(strand);
        if (this.#strands.size) return;
        runs.delete(this);
        for (const end of this.#ends.splice(0)) end();
      },
    };
  }
  onEnd(end: () => void) {
    this.#ends.push(end);
  }
}

/** Whether something that the user has begun is still being worked on for this dialog. */
export const isAtWorkFor = (dialog: object, except?: Run) =>
  [...app.runs].some((run) => run !== except && run.by === "user" && run.worksFor(dialog));

/** A command of the user that is still being worked on. */
export const commandAtWork = () => [...app.runs].find((run) => run.by === "user" && run.isWorking);

export interface Wait {
  promise: Promise<unknown>;
  /** Nothing to hurry: it ends when the user has decided. */
  forUser: boolean;
}
/** Yields only where it must wait. Ends with false when a command has failed and nobody handled it. */
export type Steps = Generator<Wait, boolean, unknown>;

export function* wait<T>(promise: Promise<T>, forUser = false): Generator<Wait, T, unknown> {
  return (yield { promise, forUser }) as T;
}

/** One line of steps. Reactions get strands of their own in the same run. */
export interface Strand {
  run: Run;
  place: Place;
  session: number;
  locks: number;
}
let current: Strand | undefined;
/** The strand whose step is running now. */
export const currentStrand = () => current;

let isInTurn = false;
/** Does `work` and all that follows from it without waiting: requests, the showing of a dialog, the next scan. */
export function turn<T>(work: () => T): T {
  if (isInTurn) return work();
  isInTurn = true;
  try {
    return batch(() => {
      const result = work();
      for (let rounds = 0; app.afterTurn.some((job) => job()); ) {
        if (++rounds > 1000) {
          app.log("error", "A turn does not come to rest");
          break;
        }
      }
      return result;
    });
  } finally {
    isInTurn = false;
  }
}

/** Starts a strand. What needs no waiting has happened when this returns. */
export function start(steps: Steps, run: Run, place: Place): Promise<boolean> {
  const mine: Strand = { run, place, session: app.session, locks: 0 };
  const hold = run.hold(place);
  return new Promise((resolve) => {
    const end = (result: boolean) => {
      if (mine.session === app.session) app.locks.value -= mine.locks; // a step that threw left them
      mine.locks = 0;
      hold.release();
      resolve(result);
    };
    const unlockFor = (isAsking: boolean) => {
      hold.ask(isAsking);
      if (mine.session === app.session) app.locks.value += isAsking ? -mine.locks : mine.locks;
    };
    const advance = (proceed: () => IteratorResult<Wait, boolean>): void =>
      turn(() => {
        if (mine.session !== app.session) return end(false);
        const outer = current;
        current = mine;
        try {
          const scope = (place.popover ?? place.dialog)?.scope;
          const next = within(scope, proceed);
          if (next.done) return end(next.value);
          const { promise, forUser } = next.value;
          if (forUser) unlockFor(true);
          const goOn = (proceed: () => IteratorResult<Wait, boolean>) => {
            if (forUser) unlockFor(false);
            advance(proceed);
          };
          promise.then(
            (value) => goOn(() => steps.next(value)),
            (error) => goOn(() => steps.throw(error)),
          );
        } catch (error) {
          app.log("error", describeError(error));
          end(false);
        } finally {
          current = outer;
        }
      });
    advance(() => steps.next());
  });
}

export const describeError = (error: unknown) =>
  error instanceof Error ? (error.stack ?? error.message) : String(error);

/** Locks the screen until the returned function is called. A question of the same strand stays usable. */
export function lock() {
  const mine = current!;
  mine.locks++;
  app.locks.value++;
  return () => {
    mine.locks--;
    if (mine.session === app.session) app.locks.value--;
  };
}
