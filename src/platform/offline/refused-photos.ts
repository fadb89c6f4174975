import { does } from "../actions/step.ts";
import { app } from "../app.ts";
import { begin } from "../dialogs/surface.ts";
import type { KeptCommand } from "./command-store.ts";
import { askToSendAgain } from "./photos.ts";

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
 * asked about them with the next ones that are refused, or at the next sign-in, which sends them again.
 */
export class RefusedPhotos {
  #all: readonly Refused[] = [];
  /** No question has spoken of the last ones. */
  #hasNew = false;
  /** He is being asked, or was a moment ago. */
  #isResting = false;
  #pause = firstPause;
  #callOff = () => {};

  constructor(readonly goOn: () => void) {}

  has = ({ number }: KeptCommand) => this.#all.some(({ command }) => command?.number === number);
  add(refused: Refused) {
    this.#all = [...this.#all, refused];
    this.#hasNew = true;
  }
  forget() {
    this.#callOff();
    this.#all = [];
    this.#hasNew = this.#isResting = false;
    this.#pause = firstPause;
  }
  /** About all together: there may be many, refused for one reason. */
  ask() {
    if (this.#isResting || !this.#hasNew) return;
    this.#isResting = true;
    this.#hasNew = false;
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
    const names = new Set(asked.map(({ about }) => about));
    const reasons = asked.map(({ reason }) => reason);
    const answers = { again: decide(true), no: decide(false) };
    const question = askToSendAgain([...names].join("\n"), reasons, answers);
    begin("view", {}, [question, does(() => this.#rest())]);
  }
  /** Longer each time, as long as more are refused. */
  #rest() {
    this.#callOff = app.clock.after(this.#pause, () => {
      this.#isResting = false;
      if (!this.#hasNew) this.#pause = firstPause;
      this.ask();
    });
    this.#pause *= 2;
  }
}
