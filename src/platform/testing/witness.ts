import type { Run } from "../actions/runs.ts";
import { app } from "../app.ts";
import type { BackendRequest, Failure, Outcome } from "../backend/request.ts";
import { frontDialog, type Surface, topPopover } from "../dialogs/surface.ts";
import { shownModels, WhileMissing } from "../views/reads.ts";
import type { DialogView } from "../views/view.ts";

/** A command that was carried out. */
interface Deed {
  operation: string;
  words: string;
  commandId?: string;
  press?: Run;
  /** Those that were open when it was given, the page of the press last. */
  pages: readonly Surface[];
  at: number;
  /** Its answer got lost. */
  isUnheard: boolean;
  /** What was asked for behind it did not come. */
  isUnread: boolean;
}
/** What the backend has made of a request, and what the app hears of that. */
interface Carried {
  done?: Outcome<unknown>;
  heard: Outcome<unknown>;
}

/** Somewhat less than the time after which an unanswered command is given up. */
const patience = 250_000;

export const isQuestion = ({ operation }: BackendRequest<unknown>) =>
  /^(get|search|find)/.test(operation);
/** What the app tells or asks by itself is nobody's deed. */
export const isDeed = (request: BackendRequest<unknown>) =>
  !isQuestion(request) && !/log|setContext|connectionCheck|callOrder/i.test(request.operation);
/**
 * Does no harm when it happens twice, and has equal words each time: each press means it anew. So does a code that is read
 * once more, for it may stand for another piece.
 */
const isMeantAnew = /^(callAssist|print|performAction|handle\w+TallyScan|handlingUnitNotFound)/;
/** What creates something of what was entered in a form. */
const isForm = /^(create|add|book|capture|receive|report|save|send|upload)/;

export const down: Failure = { message: "down", unreachable: true };

/**
 * Stands between the app and its backend, where now and then nothing can be read behind a command that was accepted. Tells
 * what a user has given twice because he could not see that it was done: an equal command under another id. For that it
 * knows only what was asked and answered, and what the page in front shows.
 */
export class Witness {
  #deeds: Deed[] = [];
  readonly #ids = new Set<string | undefined>();
  /** So many questions get no answer. */
  #outage = { failure: down, left: 0 };

  constructor(readonly pick: <T>(list: readonly T[]) => T) {}

  /** The user was told that something has failed, and can't see what he has done. */
  get isInDoubt() {
    return this.#deeds.some(isUnseen);
  }
  /** Whoever has carried it out answers the same again. */
  hasDone({ commandId }: BackendRequest<unknown>) {
    return this.#ids.has(commandId);
  }
  /** The user begins anew. */
  forget() {
    this.#deeds = [];
  }

  /** Before the command goes out. */
  isGivenTwice(command: BackendRequest<unknown>) {
    const press = pressOf(command);
    if (!press || !isDeed(command) || isMeantAnew.test(command.operation)) return false;
    const words = wordsOf(command);
    return this.#deeds.some(
      (deed) =>
        isUnseen(deed) &&
        deed.words === words &&
        deed.commandId !== command.commandId &&
        // Equal commands of one press stand for as many deeds.
        deed.press !== press &&
        app.clock.steady() - deed.at < patience,
    );
  }
  async carry(request: BackendRequest<unknown>, reach: () => Promise<Carried>, mayFail: boolean) {
    const before = this.#deeds;
    if (isQuestion(request)) {
      const isOut = mayFail && this.#outage.left-- > 0;
      const heard = isOut ? { failure: this.#outage.failure } : (await reach()).heard;
      this.#noteRead(request, before, "answer" in heard);
      return heard;
    }
    const { done, heard } = await reach();
    if (done && isAccepted(done) && isDeed(request)) {
      this.#noteDone(request, "failure" in heard);
      if (mayFail)
        this.#outage = {
          failure: this.pick([down, { message: "Can't be read" }]),
          left: this.pick([0, 0, 0, 0, 2, 5, 20]),
        };
    }
    return heard;
  }
  #noteDone(command: BackendRequest<unknown>, isUnheard: boolean) {
    const { operation, commandId } = command;
    const press = pressOf(command);
    const isSeen =
      this.#ids.has(commandId) && !this.#deeds.some((deed) => deed.commandId === commandId);
    // The work has moved on from what other presses have done.
    const isOver = (deed: Deed) => !isUnheard && (!press || deed.press !== press);
    this.#deeds = this.#deeds.filter((deed) => deed.commandId !== commandId && !isOver(deed));
    this.#ids.add(commandId);
    if (isSeen) return;
    this.#deeds.push({
      operation,
      words: wordsOf(command),
      commandId,
      press,
      pages: app.stack.peek(),
      at: app.clock.steady(),
      isUnheard,
      isUnread: false,
    });
  }
  /** An answer can tell only of what was done `before` it was asked for. */
  #noteRead(question: BackendRequest<unknown>, before: readonly Deed[], isAnswered: boolean) {
    const page = frontDialog();
    const isShown = [page, topPopover()].some(
      (surface) => surface && shows(surface.view as DialogView, question),
    );
    const isSeen = (deed: Deed) => before.includes(deed) && (!isLostForm(deed) || isOn(deed, page));
    if (isAnswered && isShown) this.#deeds = this.#deeds.filter((deed) => !isSeen(deed));
    // A catalogue tells nothing of what was done.
    if (!isAnswered && !/^getAll/.test(question.operation))
      for (const deed of before)
        deed.isUnread ||=
          (isShown && deed.pages.includes(page!)) || (!!deed.press && app.runs.has(deed.press));
  }
}
/** Who has left the form and heard nothing finds it empty again, whatever the pages on his way show. */
const isLostForm = ({ isUnheard, operation }: Deed) => isUnheard && isForm.test(operation);
const isOn = ({ pages }: Deed, page?: Surface) => pages.at(-1)?.view.id === page?.view.id;
/** A form that has closed has said that it is done. */
const isToldForm = ({ operation, pages, press }: Deed) =>
  (!!press?.form || isForm.test(operation)) && !!pages.at(-1)?.hasGone;
const isUnseen = (deed: Deed) => deed.isUnheard || (deed.isUnread && !isToldForm(deed));

/** It was carried out, and asks nothing back. */
function isAccepted(outcome: Outcome<unknown>) {
  if ("failure" in outcome) return false;
  const { responsetype, result, code } = Object(outcome.answer) as Record<string, unknown>;
  const results = [result].flat() as ({ code?: number; confirmation?: unknown } | undefined)[];
  return (
    !/WARNING|ERROR/.test(String(responsetype)) &&
    !(typeof code === "number" && code > 0) &&
    !results.some((one) => one?.code || one?.confirmation)
  );
}

/** Times and places that the device adds make no other command of it. */
const wordsOf = ({ operation, record }: BackendRequest<unknown>) =>
  JSON.stringify([operation, record], (name, value) =>
    /^gps/.test(name) || /^\d{4}-\d\d-\d\dT/.test(value) ? undefined : value,
  );

/** What the user has done to send it. */
export const pressOf = ({ operation }: BackendRequest<unknown>) =>
  [...app.runs].findLast(
    (run) => run.by === "user" && run.hasRequestOut && run.requested.has(operation),
  );

const shows = ({ reads = [] }: DialogView, { operation }: BackendRequest<unknown>) =>
  shownModels(reads.filter((shown) => !(shown instanceof WhileMissing))).some(
    (model) => (model as { request?: BackendRequest<unknown> }).request?.operation === operation,
  );
