import type { Clock } from "../app.ts";
import { failures, type Reply } from "./wire.ts";

export interface Patience {
  clock: Clock;
  /** Milliseconds in which nothing moves, neither request nor answer. */
  limit: number;
  /** Of the request, in bytes. */
  size: number;
  /** Whether the backend answers anybody. */
  isThere(): Promise<boolean>;
}

/** Bytes that a weak line carries in a second. */
const weakLine = 20_000;

/**
 * Photos may take minutes, as long as something moves. What does not move is doubted soon:
 *
 *     silent for a sixth of the limit ─► is the backend there? ── silent, too ─► over
 *                                            └─ it is: the same again
 *     silent for the whole limit ─► over
 *
 * What the browser calls sent may stand in buffers along the line; so much longer a large request may be silent.
 */
export async function patiently(
  { clock, limit, size, isThere }: Patience,
  ask: (signal: AbortSignal, onMove: () => void) => Promise<Reply>,
): Promise<Reply> {
  const stop = new AbortController();
  const { signal } = stop;
  let callOff = () => {};
  const onMove = () => {
    callOff();
    let hasMoved = false;
    let forgetDoubt = () => {};
    const doubt = () => {
      forgetDoubt = clock.after(limit / 6, async () => {
        const isOver = !(await isThere());
        if (hasMoved) return;
        if (isOver) stop.abort();
        else doubt();
      });
    };
    doubt();
    const forgetEnd = clock.after(limit + Math.floor(size / weakLine) * 1000, () => stop.abort());
    callOff = () => {
      hasMoved = true;
      forgetDoubt();
      forgetEnd();
    };
  };
  onMove();
  try {
    const reply = await ask(signal, onMove);
    return signal.aborted ? { failure: failures.late } : reply;
  } catch {
    return { failure: signal.aborted ? failures.late : failures.lost };
  } finally {
    callOff();
  }
}
