import { does } from "../actions/step.ts";
import { app } from "../app.ts";
import { begin } from "../dialogs/surface.ts";
import type { KeptCommand } from "./command-store.ts";
import { askToSendAgain } from "./photos.ts";
import { mostLabels } from "./what-is-left.ts";

export interface Refused {
  /** What they show. */
  about?: string;
  reason?: string;
  /** Nothing when the device could not keep them. */
  command?: KeptCommand;
  decide(isMeantAgain: boolean): Promise<unknown> | undefined;
}

/** Milliseconds from one question to the next, at first: a store that is full stays so for a while. */
const firstPause = 60_000;

/**
 * They stay until their user has pressed "yes" or "no". Whatever else closes the question leaves them where they are: he is
 * asked again after a pause. The next sign-in sends them again.
 */
export class RefusedPhotos {
  #all: readonly Refused[] = [];
  /** He is being asked, or was a moment ago. */
  #isResting = false;
  #pause = firstPause;
  #callOff = () => {};

  constructor(readonly goOn: () => void) {}

  has = ({ number }: KeptCommand) => this.#all.some(({ command }) => command?.number === number);
  add(refused: Refused) {
    this.#all = [...this.#all, refused];
  }
  forget() {
    this.#callOff();
    this.#all = [];
    this.#isResting = false;
    this.#pause = firstPause;
  }
  /** About all together: there may be many, refused for one reason. */
  ask() {
    if (this.#isResting || !this.#all.length) return;
    this.#isResting = true;
    const asked = this.#all;
    const decide = (isMeantAgain: boolean) =>
      does(() => {
        // None goes out before the device has noted what is meant with all.
        Promise.all(asked.map((one) => one.decide(isMeantAgain))).then(
          () => {
            this.#all = this.#all.filter((one) => !asked.includes(one));
            this.goOn();
          },
          (reason) => app.log("warn", `Refused photos stay on the device: ${reason}`),
        );
      });
    const names = [...new Set(asked.map(({ about }) => about))];
    const rest = names.length - mostLabels;
    const named = rest > 0 ? [...names.slice(0, mostLabels), `+${rest}`] : names;
    const reasons = asked.map(({ reason }) => reason);
    const answers = { again: decide(true), no: decide(false) };
    const question = askToSendAgain(named.join("\n"), reasons, answers);
    begin("view", {}, [question, does(() => this.#rest())]);
  }
  /** Longer each time, as long as there are any. */
  #rest() {
    this.#callOff = app.clock.after(this.#pause, () => {
      this.#isResting = false;
      if (!this.#all.length) this.#pause = firstPause;
      this.ask();
    });
    this.#pause *= 2;
  }
}
