import { app } from "../app.ts";
import { type BackendRequest, isRequest } from "../backend/request.ts";
import { type Cell, type DataModel, isModel, isTimer, type Model, Part } from "../models/model.ts";
import { read, type Source } from "../models/readable.ts";
import { RequestModel, requestModel } from "../models/request-model.ts";
import { turn, wait } from "./runs.ts";
import { type Branch, does, follow, type Step, step } from "./step.ts";

/** What a value can be set to: a request and a timer stay live in it until the next write. */
export type NewValue<T> = Source<T> | BackendRequest<T>;

/** The request or timer behind a model, when it is the whole of its value. */
function liveOf(model: unknown): Cell<unknown> | undefined {
  if (!isModel(model) || model instanceof Part) return;
  return model.origin instanceof RequestModel || isTimer(model) ? model.origin : undefined;
}

export function write<T>(dialogValue: DataModel<T>, newValue: NewValue<T>) {
  const given = isRequest(newValue) ? requestModel(newValue) : newValue;
  const live = liveOf(given);
  if (live) turn(() => (dialogValue as Model<T>).feed(live as Cell<T>));
  else dialogValue.value = read(given as Source<T>);
}

/** Other models than requests and timers are read once, when the step runs. */
export const setDialogValue = <T>(dialogValue: DataModel<T>, newValue: NewValue<T>): Step =>
  does(() => write(dialogValue, newValue));

/** Ends when the new answer is there and its observers have run. A failed load is reported; the sequence goes on. */
export const reloadDialogValue = <T>(
  dialogValue: DataModel<T>,
  { onSuccess }: { onSuccess?: Branch<[T]> } = {},
): Step =>
  step(function* () {
    const isAnswered = yield* wait((dialogValue as Model<T>).reload());
    return isAnswered ? yield* follow(onSuccess, dialogValue.value) : true;
  });
/** Milliseconds for which somebody who has pressed a button waits for a read that he hasn't asked for. */
const patience = 3_000;
/** Goes on when the read of the value that is on its way has come, has failed, or takes long. */
export const awaitReading = (dialogValue: DataModel<unknown>): Step =>
  step(function* () {
    const isLong = new Promise<void>((go) => app.clock.after(patience, go));
    yield* wait(Promise.race([(dialogValue as Model<unknown>).origin.reading, isLong]));
    return true;
  });
