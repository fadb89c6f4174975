import type { Clock } from "#platform/app.ts";
import type { Failure } from "#platform/backend/request.ts";

/** How an operation behaves otherwise than it should: refuses, is slow, loses its answer. */
export class Twist<Answer = unknown> {
  failure?: Failure;
  given?: { answer: Answer | null };
  isLost = false;
  isCut = false;
  #wait: ((clock: Clock) => Promise<void>)[] = [];

  /** Not carried out: the backend refuses it. */
  fails(failure: Failure = {}) {
    this.failure = failure;
    return this;
  }
  /** Not carried out: this is answered. */
  answers(answer: Answer | null) {
    this.given = { answer };
    return this;
  }
  /** Carried out at once, but answered after so many seconds. */
  waits(seconds: number) {
    this.#wait.push(
      (clock) => new Promise((done) => void clock.after(seconds * 1000, () => done())),
    );
    return this;
  }
  /** Carried out at once, but answered when the function that this gives is called. */
  holds(): () => void {
    let release = () => {};
    const released = new Promise<void>((done) => {
      release = done;
    });
    this.#wait.push(() => released);
    return release;
  }
  /** Carried out, but the answer never arrives: the connection breaks. */
  losesAnswer() {
    this.isLost = true;
    return this;
  }

  /** Not even the command arrives. */
  neverArrives() {
    this.isCut = true;
    return this.losesAnswer();
  }

  async over(clock: Clock) {
    for (const wait of this.#wait) await wait(clock);
  }
}
