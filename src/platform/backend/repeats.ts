// Nobody knows what became of a command whose answer got lost. When the user does the same again, all that the press had
// sent goes out again under its first ids, and the backend carries nothing out twice. Once another command has come
// through, the work has moved on, and the same words ask for something new: the next order, the next break.
import { currentStrand } from "../actions/runs.ts";
import { newId } from "../new-id.ts";
import { askedFor, type BackendRequest, type Outcome } from "./request.ts";

interface Deed {
  request: BackendRequest<unknown>;
  commandId: string;
  /** What became of it is known. */
  isSettled?: boolean;
}
/** By the run of the press, in their order. */
const presses = new WeakMap<object, Deed[]>();
/** Of presses that did not learn what became of them. */
let interrupted: readonly Deed[] = [];
export const forgetPresses = () => {
  interrupted = [];
};

/** Sends a command under the id that belongs to it. */
export async function underItsId<Answer>(
  request: BackendRequest<Answer>,
  send: (command: BackendRequest<Answer>) => Promise<Outcome<Answer>>,
): Promise<Outcome<Answer>> {
  const press = currentStrand()?.run ?? {};
  const asked = { ...request, record: askedFor(request.record) };
  const before = interrupted.find((deed) => isSame(deed.request, asked));
  interrupted = interrupted.filter((deed) => deed !== before);
  const commandId = request.commandId ?? before?.commandId ?? newId();
  const deed: Deed = { request: asked, commandId };
  const sent = [...(presses.get(press) ?? []), deed];
  presses.set(press, sent);

  const outcome = await send({ ...request, commandId });
  deed.isSettled = !("failure" in outcome && outcome.failure.unreachable);
  if (!deed.isSettled) interrupted = [...sent, ...interrupted];
  // A press that goes on behind a lost answer has not moved on from it.
  else if ("answer" in outcome && !before)
    interrupted = interrupted.filter((one) => sent.includes(one));
  if (interrupted.every(({ isSettled }) => isSettled)) interrupted = [];
  return outcome;
}

/** Written as text only when there is something to compare: a command may carry megabytes of photos. */
const isSame = (one: BackendRequest<unknown>, other: BackendRequest<unknown>) =>
  one.service === other.service &&
  one.operation === other.operation &&
  JSON.stringify(one.record) === JSON.stringify(other.record);
