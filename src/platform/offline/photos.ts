// Photos go up while the user works on. He is asked before they are lost, wherever he is by then.
import { runRequest } from "../actions/actions.ts";
import { beside } from "../actions/commands.ts";
import { wait } from "../actions/runs.ts";
import { type Action, does, perform, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { type BackendRequest, type Outcome, resolveRecord } from "../backend/request.ts";
import { confirmation } from "../dialogs/popovers.ts";
import { begin } from "../dialogs/surface.ts";
import { text } from "../models/bound.ts";
import { newId } from "../new-id.ts";
import { keptCommands } from "./offline-session.ts";

/** By then another page may be in front: `about` says what they show. */
export const askToSendAgain = (
  about: string | undefined,
  reasons: readonly (string | undefined)[],
  { again, no }: { again: Action; no?: Action },
): Step =>
  confirmation({
    title: "photos.sendAgain",
    message: [about, ...new Set(reasons)].flatMap((one) => (one ? text(one).value : [])).join("\n"),
    isAnywhere: true,
    onSuccess: again,
    onNo: no,
  });

/**
 * Of something that the backend has already. The device keeps them until they are there. Commands that name `key` wait for
 * them: for what takes no photos later.
 */
export const sendPhotosBeside = (
  about: string,
  requests: readonly BackendRequest<unknown>[],
  key?: string,
): Step =>
  beside(
    step(function* () {
      const unkept = yield* wait(keepAll(about, requests, key));
      keptCommands().sendBeside();
      return yield* perform(unkept.map((request) => sendNow(about, request)));
    }),
  );

type Photos = BackendRequest<unknown> & { commandId: string };

/** Gives those that the device can't keep. */
async function keepAll(about: string, requests: readonly BackendRequest<unknown>[], key?: string) {
  const unkept: Photos[] = [];
  for (const { record, ...rest } of requests) {
    const request = { ...rest, record: resolveRecord(record), commandId: newId() };
    try {
      await keptCommands().keep({ request, unit: about, key, isSupplement: true });
    } catch (reason) {
      app.log("warn", `Photos could not be kept: ${reason}`);
      unkept.push(request);
    }
  }
  return unkept;
}
/** From a device that can keep nothing. */
const sendNow = (about: string, request: Photos): Step => {
  const refused = (reason: string | undefined, commandId = newId()) =>
    does(() => {
      const again = () => begin("view", {}, sendNow(about, { ...request, commandId }));
      const decide = (isMeantAgain: boolean) => void (isMeantAgain && again());
      keptCommands().askAboutPhotos({ about, reason, decide });
    });
  return runRequest({
    request,
    onSuccess: (answer) => isRefusalOfPhotos({ answer }) && refused(undefined),
    // What was refused is meant anew; what was lost may have arrived.
    onError: ({ message, unreachable }) =>
      refused(message, unreachable ? request.commandId : undefined),
  });
};

/** Some services say no by a code alone. Others answer a success with one. */
export function isRefusalOfPhotos(outcome: Outcome<unknown>) {
  if ("failure" in outcome) return true;
  const { code = 0, responsetype } = (outcome.answer ?? {}) as Record<string, unknown>;
  return Number(code) > 200 && responsetype !== "SUCCESS";
}

/** Characters: what is longer has not been typed. */
const longestText = 10_000;
export const holdsPhotos = (part: unknown): boolean =>
  typeof part === "string"
    ? part.length > longestText
    : !!part && typeof part === "object" && Object.values(part).some(holdsPhotos);
