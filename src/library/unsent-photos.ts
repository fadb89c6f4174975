// Photos go up while the user works on. They are nowhere else any more: he is asked before they are lost, wherever he is.
import {
  type Action,
  type BackendRequest,
  beside,
  callbackAction,
  confirmation,
  does,
  newId,
  runRequest,
  type Step,
  showToast,
  text,
} from "#platform";
import { type RefusalRule, refusalOf } from "./commands.ts";

/** By then another page may be in front: `about` says what they show. */
export const askToSendAgain = (
  about: string | undefined,
  reasons: readonly (string | undefined)[],
  { again, otherwise }: { again: Action; otherwise?: Action },
): Step =>
  confirmation({
    title: "photos.sendAgain",
    message: [about, ...new Set(reasons)].flatMap((one) => (one ? text(one).value : [])).join("\n"),
    isAnywhere: true,
    onSuccess: again,
    onError: otherwise,
  });

/** One request after the other. Those that fail are asked about together, and sent again alone. */
export function sendPhotosBeside(
  about: string,
  requests: readonly BackendRequest<unknown>[],
  refused?: RefusalRule,
): Step {
  const sendAll = (all: readonly BackendRequest<unknown>[]): Action => {
    const unsent: BackendRequest<unknown>[] = [];
    const reasons: (string | undefined)[] = [];
    const send = (request: BackendRequest<unknown>) => {
      // What was refused is meant anew; what was lost may have arrived.
      const keep = (message: string | undefined, commandId = newId()) =>
        does(() => {
          unsent.push({ ...request, commandId });
          reasons.push(message);
        });
      return runRequest({
        request,
        onSuccess: (answer) => {
          const refusal = refused && refusalOf(answer as object, refused);
          return refusal && keep(refusal);
        },
        onError: ({ message, unreachable }) =>
          keep(message, unreachable ? request.commandId : undefined),
      });
    };
    const ask = callbackAction(
      () =>
        unsent.length > 0 &&
        askToSendAgain(about, reasons, {
          again: callbackAction(() => sendAll(unsent)),
          otherwise: showToast({ message: "photos.notSent", type: "ERROR" }),
        }),
    );
    return [...all.map(send), ask];
  };
  return beside(sendAll(requests.map((request) => ({ ...request, commandId: newId() }))));
}
