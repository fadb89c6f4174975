import {
  type Action,
  type BackendRequest,
  type Branch,
  type Confirmation,
  callbackAction,
  closePopover,
  confirmation,
  type Failure,
  type Nothing,
  openPopover,
  type Popover,
  playFeedback,
  readBeside,
  reportFailure,
  runRequest,
  type Step,
  showToast,
  type TextSource,
  type ToastOptions,
  text,
} from "#platform";
import { isSearch } from "#platform/backend/order.ts";
import { resolveRecord } from "#platform/backend/request.ts";
import type { GenericResult } from "#services/basics.ts";

/**
 * How an answer says no: by the entries of its `result`, by any `responsetype` but SUCCESS, or by its `code`.
 * Which one holds depends on the command.
 */
export type RefusalRule = "results" | "notSuccess" | { codeAbove: number } | { code: number };

interface Judged {
  code?: number;
  message?: string;
  responsetype?: string;
  result?: unknown;
}

/** The message of a refusal, never empty; nothing when the command was carried out. */
export function refusalOf(
  answer: Judged | null | undefined,
  rule: RefusalRule,
): string | undefined {
  if (!answer) return undefined;
  const messages = refusedParts(answer, rule).map(({ message }) => message);
  return messages.length ? messages.filter(Boolean).join("\n") || "zib.serverError" : undefined;
}
function refusedParts(answer: Judged, rule: RefusalRule): Judged[] {
  if (rule === "results") {
    const results = Array.isArray(answer.result) ? (answer.result as Judged[]) : [];
    return results.filter(({ code = 0 }) => code > 0);
  }
  const { code = 0, responsetype } = answer;
  const isRefused =
    rule === "notSuccess"
      ? responsetype !== "SUCCESS"
      : "codeAbove" in rule
        ? code > rule.codeAbove
        : code === rule.code;
  return isRefused ? [answer] : [];
}

/** Not every language has a place for the server's reason in its sentence: there it stands below. */
export function refusalText(sentence: string, reason?: string): string {
  const said = text(sentence, reason).value;
  const hasNoPlace = said === text(sentence).value;
  return reason && hasNoPlace ? `${said}\n${text(reason).value}` : said;
}

export interface CommandOptions<Answer> {
  request: BackendRequest<Answer>;
  /** Asked before anything is sent. */
  confirmation?: Confirmation;
  /** Without it every answer counts as done. */
  refused?: RefusalRule;
  /** What follows an accepted command, in this order. */
  steps?: Branch<[Answer]>;
  /** In place of the toast with the refusal's message. */
  onRefused?: Branch<[message: string, answer: Answer]>;
  onError?: Branch<[Failure]>;
  /** Locks the screen until the steps have ended. */
  blocking?: boolean;
}

const taken = <Results extends unknown[]>(
  branch: Branch<Results> | undefined,
  ...results: Results
): Action | Nothing => (typeof branch === "function" ? branch(...results) : branch);

/**
 * Sends a command and goes on only when the backend has carried it out. What is refused in words has changed in the
 * meantime like any other: its page is read again.
 */
export const runCommand = <Answer>({
  refused,
  steps,
  onRefused = (message) => showToast({ message, type: "ERROR" }),
  ...how
}: CommandOptions<Answer>): Step =>
  runRequest({
    ...how,
    refusal: (answer: Judged | null) => refused && refusalOf(answer, refused),
    onSuccess: (answer) => {
      const refusal = refused && refusalOf(answer as Judged | null, refused);
      return refusal
        ? [!isSearch(how.request) && readBeside, taken(onRefused, refusal, answer)]
        : taken(steps, answer);
    },
  });

/** Before a deed that nobody takes back: what is done, and to what. */
export const finalDeed = (deed: TextSource, about?: TextSource): Confirmation => ({
  title: deed,
  message: about,
  destructive: true,
});

/** For a question of the caller's own. */
export interface WarningParameters {
  /** The backend's words. */
  message?: string;
  /** Sends the command by force, and closes the popover when it was accepted. */
  repeat: Action;
}
export interface ForceOptions {
  /** Its record holds the fields of the command under `request`. */
  request: BackendRequest<GenericResult>;
  force: string;
  /** The words of the question, or a popover that asks. The warning's text is its message. */
  popover?: Omit<Confirmation, "message"> | Popover<WarningParameters>;
  /** Closes the form that has sent the command, before anything is asked. */
  answered?: Action;
  steps?: Branch<[GenericResult]>;
  /** Of either request. */
  onError?: Branch<[Failure]>;
}
/**
 * A command that the backend may answer with a warning. The user reads it; when he agrees, the very same
 * request goes out again with the field `force`. Otherwise nothing more is sent.
 */
export const repeatWithForce = ({
  request,
  force,
  popover,
  answered,
  steps,
  onError,
}: ForceOptions): Step =>
  callbackAction(() => {
    // Read once: what the user agrees to is what he was asked about.
    const record = resolveRecord(request.record) as { request?: object };
    const forced = {
      ...request,
      record: { ...record, request: { ...record.request, [force]: true } },
    };
    const ask = ({ message }: GenericResult) => {
      if (typeof popover !== "function")
        return confirmation({
          ...popover,
          message,
          onSuccess: runRequest({ request: forced, onSuccess: steps, onError }),
        });
      let accepted!: GenericResult;
      const repeat = runRequest({
        request: forced,
        onSuccess(answer) {
          accepted = answer;
          return closePopover();
        },
        onError,
      });
      return openPopover({
        popover,
        parameters: { message, repeat },
        onSuccess: () => taken(steps, accepted),
      });
    };
    return runRequest({
      request: { ...request, record },
      onSuccess: (answer) => [
        answered,
        answer?.responsetype === "WARNING" ? ask(answer) : taken(steps, answer),
      ],
      onError,
    });
  });

/** Tells that it is done. The words of a warning are read as one. */
export const tellOutcome = (answer: GenericResult | null, done: TextSource): Step =>
  answer?.responsetype === "WARNING"
    ? showToast({ message: answer.message || done, type: "WARNING" })
    : showToast({ message: done });

export const showSuccessToast = (message?: TextSource, onSuccess?: Action): Action => [
  showToast({ message: message || "zib.saved" }),
  onSuccess,
];

/**
 * What the office has changed under the user's hands. He looks at the road or the goods: it is heard, and stays until he has
 * seen it.
 */
export const tellNews = (
  message: TextSource,
  { isHeard = true, ...how }: Partial<ToastOptions> & { isHeard?: boolean } = {},
): Step =>
  playFeedback({
    ...(isHeard && { sound: "ALERT", vibrate: true }),
    userFeedback: { type: "WARNING", isNews: true, ...how, message },
  });

/** Heard, too: who scans looks at the goods. */
export const refuseScan = (message: TextSource): Step =>
  playFeedback({ sound: "ERROR", userFeedback: { message, type: "ERROR" } });
/** For a scan whose command has failed. */
export const refuseFailedScan = (failure: Failure): Action => [
  playFeedback({ sound: "ERROR" }),
  reportFailure(failure),
];
