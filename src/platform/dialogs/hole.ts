import { turn } from "../actions/runs.ts";
import { app } from "../app.ts";
import { afterLoss, isOutOfReach } from "../backend/door.ts";
import { ageFromNow, longer } from "../clock.ts";
import { type Surface, scannedSurface } from "./surface.ts";

/** Milliseconds for which others wait behind one that the backend breaks on, while it answers the rest. */
const longestAlone = 5_000;
/** It is tried so often at least. */
const fewestTries = 3;

/**
 * Whoever works between racks or in a ship has no line for some seconds again and again: that is no matter of his. What he
 * does on the page waits until what got no answer has gone again.
 */
export class Hole {
  /** Nothing goes yet. */
  isOpen = true;
  readonly #age = ageFromNow(app.clock);
  #tries = 0;
  #pause = 0;
  #callOff = () => {};

  constructor(readonly page: Surface) {}
  /** Whatever lies above the page would take the codes. */
  get isHeld() {
    return this.isOpen || this.page !== scannedSurface();
  }
  /** It was lost once more. Tells whether the others wait on. */
  wait(hasOthers: boolean) {
    this.#tries++;
    if (hasOthers && this.#tries >= fewestTries && this.#age() >= longestAlone) return false;
    this.#pause = longer(this.#pause);
    this.isOpen = true;
    this.#callOff();
    this.#callOff = afterLoss(this.#pause, (isBack) => {
      if (isBack) this.#tries = 0; // the line was away: that says nothing about this one
      this.#goOn();
    });
    return true;
  }
  /** Whoever does something has tried: the next look by itself may be seconds away. */
  async look() {
    if (!(await isOutOfReach())) this.#goOn();
  }
  #goOn() {
    turn(() => {
      this.isOpen = false;
    });
  }
  end() {
    this.#callOff();
  }
}
