import { app } from "../app.ts";
import { Cell, type DataModel } from "./model.ts";

class Timer extends Cell<number> {
  override readonly isTimer = true;
  #began = 0;
  #cancel?: () => void;
  #keepers = 0;
  constructor(
    readonly from: number,
    readonly period: number,
    readonly duration: number,
  ) {
    super(from);
  }
  override keep() {
    if (!this.#keepers++) void this.reload();
    return () => {
      if (!--this.#keepers) this.#cancel?.();
    };
  }
  override reload() {
    this.#began = app.clock.steady();
    this.put(this.from, "write");
    this.#schedule();
    return Promise.resolve(true);
  }
  #schedule() {
    this.#cancel?.();
    const passed = app.clock.steady() - this.#began;
    if (this.duration && passed >= this.duration * 1000) return;
    this.#cancel = app.clock.after(this.period - (passed % this.period), () => {
      this.#schedule();
      // A device that slept, or was busy, wakes it late: it ends at its end.
      const seconds = Math.floor((app.clock.steady() - this.#began) / 1000);
      this.put(this.from - Math.min(seconds, this.duration || seconds), "write");
    });
  }
}

/**
 * Whole seconds, falling from `start`. It ticks every second, or every `interval` milliseconds when that is
 * longer, for `duration` seconds; without one it never ends. Reloading starts it again.
 */
export const timer = ({
  start = 0,
  duration = 0,
  interval = 1000,
}: {
  start?: number;
  duration?: number;
  interval?: number;
}): DataModel<number> => new Timer(start, Math.max(1000, interval), duration);
