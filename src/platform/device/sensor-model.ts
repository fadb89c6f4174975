import { app } from "../app.ts";
import { ageFromNow } from "../clock.ts";
import { Cell, type DataModel } from "../models/model.ts";
import { currentScope } from "../models/scope.ts";

/** What a sensor of the device feels now. It runs only while somebody shows, observes or tracks it. */
export class SensorModel<T> extends Cell<T | undefined> {
  #keepers = 0;
  #stop = () => {};
  /** How long ago it was felt. */
  age = () => Number.POSITIVE_INFINITY;

  constructor(readonly watch: (hear: (value: T) => void) => () => void) {
    super(undefined, true);
  }
  override keep() {
    if (!this.#keepers++)
      this.#stop = this.watch((value) => {
        this.age = ageFromNow(app.clock);
        this.put(value, "answer");
      });
    return () => {
      if (!--this.#keepers) this.#stop();
    };
  }
  /** For the dialog that is being set up, as long as it is open. */
  shown(): DataModel<T | undefined> {
    currentScope()?.own(this.keep());
    return this;
  }
}
