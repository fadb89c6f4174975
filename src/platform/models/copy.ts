import { Cell, type DataModel, type Given, isModel, type Model } from "./model.ts";
import { currentScope } from "./scope.ts";

/** Written without touching its source, and replaced when that changes. */
class Copy<T> extends Cell<T> {
  constructor(readonly source: Model<T>) {
    super(structuredClone(source.peek()), source.isFed);
    this.hasAnswer = source.hasAnswer;
  }
  follow() {
    const release = this.source.keep();
    const stop = this.source.listen({
      hear: (change) => this.put(structuredClone(this.source.peek()), change),
      reacts: () => this.isObserved,
    });
    return () => {
      stop();
      release();
    };
  }
  override reload() {
    return this.source.reload();
  }
  override ready() {
    return this.hasAnswer ? true : this.source.ready();
  }
}

/** A copy that a form may change. It ends with the dialog that makes it. */
export function createWriteableCopy<T>(source: Given<T>): DataModel<T> {
  if (!isModel(source)) return new Cell(structuredClone(source as T));
  const copy = new Copy(source as unknown as Model<T>);
  currentScope()?.own(copy.follow());
  return copy;
}
