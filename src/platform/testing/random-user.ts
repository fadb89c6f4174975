import { app } from "../app.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { refreshButton } from "../dialogs/frame.ts";
import { enter, press, typeInto } from "../dialogs/input.ts";
import { isFree } from "../dialogs/presses.ts";
import { openStartDialog } from "../dialogs/session.ts";
import { frontDialog, topSurface } from "../dialogs/surface.ts";
import { controlsOf, type ResolvedControl } from "../views/resolve.ts";
import { type DriveOptions, Driver } from "./drive.ts";
import { down, pressOf, Witness } from "./witness.ts";

/** The same numbers for the same seed. */
export const randomNumbers = (seed: number) => () => {
  seed = (seed * 1664525 + 1013904223) % 4294967296;
  return seed / 4294967296;
};

export interface ShiftOptions extends Omit<DriveOptions, "send"> {
  seed: number;
  /** How the backend answers, by operation. */
  answers: Record<string, (record: never) => unknown>;
  /** Operations that may not be lost: without their answers nobody could tell what is right. */
  safe?: readonly string[];
  /** What lies about to be scanned. */
  codes: readonly string[];
  entities: readonly string[];
  /** Ways to begin, also taken in the middle of the work, as from a menu. */
  openings: readonly ((driver: Driver) => Promise<unknown>)[];
  steps?: number;
}

/**
 * Somebody who taps, scans, types and goes back without sense, while answers come late, out of order or not at
 * all. It ends when everything has been answered, and tells what is wrong then.
 */
export async function workAtRandom({
  seed,
  answers,
  safe = [],
  codes,
  entities,
  openings,
  steps = 40,
  ...options
}: ShiftOptions) {
  const next = randomNumbers(seed);
  const pick = <T>(list: readonly T[]) => list[Math.floor(next() * list.length)]!;
  const trace: string[] = [];
  const late: (() => void)[] = [];
  /** At the end everything is answered at once. */
  let isCalm = false;

  /** What a command was answered, by its id: it is carried out once. */
  const replies = new Map<string, unknown>();
  const answerTo = ({ operation, record, commandId = "" }: BackendRequest<unknown>) => {
    const play = answers[operation];
    if (!play) throw new Error(`Nobody plays ${operation}`);
    const answer = replies.get(commandId) ?? play(record as never) ?? null;
    if (commandId) replies.set(commandId, answer);
    return answer;
  };

  const witness = new Witness(pick);
  const twice: string[] = [];
  const send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    const { operation, record } = request;
    trace.push(`  > ${operation} ${JSON.stringify(record).slice(0, 120)}`);
    if (pressOf(request)) hands.noteDeed();
    if (!twice.length && witness.isGivenTwice(request))
      twice.push(`given twice: ${operation}${storyOf(trace, operation)}`);
    if (next() < 0.4 && !isCalm) await new Promise<void>((go) => late.push(go));
    const mayFail = !isCalm && !safe.includes(operation);
    const outcome = await witness.carry(request, () => reach(request), mayFail);
    trace.push(`  < ${operation}${"failure" in outcome ? `: ${outcome.failure.message}` : ""}`);
    return outcome;
  };
  const reach = async (request: BackendRequest<unknown>) => {
    const { operation } = request;
    const isLost = next() < 0.08 && !isCalm && !safe.includes(operation);
    const isCarriedOut = !isLost || next() < 0.5;
    const done = isCarriedOut ? { answer: answerTo(request) } : undefined;
    return { done, heard: isLost || !done ? { failure: down } : done };
  };
  const driver = new Driver({ ...options, send, mayFail: true });
  const hands = new Hands({ driver, pick, trace, codes });
  const answerAll = async () => {
    for (let rounds = 0; rounds < 100 && late.length; rounds++) {
      for (const go of late.splice(0)) go();
      await driver.settle();
    }
  };

  const moves: Move[] = [
    ...handsAtRandom(hands),
    [
      0.05,
      () => {
        const entity = pick(entities);
        trace.push(`push ${entity}`);
        return driver.push(entity);
      },
    ],
    [
      0.12,
      () => {
        late.splice(Math.floor(next() * late.length), 1)[0]?.();
        return driver.settle();
      },
    ],
    [0.02, () => driver.pass(70)],
    [
      0.02,
      async () => {
        // The menu is out of reach while the user's own command is under way.
        if (driver.isLocked || [...app.runs].some((run) => run.by === "user" && run.isWorking))
          return;
        trace.push("menu");
        await pick(openings)(driver);
      },
    ],
  ];

  await driver.run(openStartDialog());
  await pick(openings)(driver);
  await answerAll();
  for (let step = 0; step < steps; step++) {
    if (witness.isInDoubt && next() < 0.5) await hands.tryAgain();
    else await moveAtRandom(moves, next);
  }
  await answerAll();
  isCalm = true;
  while (driver.popover) {
    await driver.pass(1); // a question that has just come by itself does not go unread
    await driver.goBack();
  }

  const working = [...app.runs].filter((run) => run.isWorking);
  const faults = [
    ...driver.errors,
    ...twice,
    ...(working.length ? [`${working.length} runs do not end`] : []),
    ...(driver.isLocked ? ["The screen is locked"] : []),
  ];
  return { driver, trace, faults };
}

type Move = [chance: number, move: () => unknown];

/** Something that the user has done, so that he can do the very same once more. */
interface Gesture {
  /** The page or question that he did it on. */
  on?: string;
  act(): unknown;
}
interface HandsOptions {
  driver: Driver;
  pick: <T>(list: readonly T[]) => T;
  trace: string[];
  /** What lies about to be scanned. */
  codes: readonly string[];
}
/** All that he has done, and what he does when that seems to have failed. */
export class Hands {
  readonly #done: Gesture[] = [];
  #deed?: Gesture;
  #times = 0;

  constructor(readonly how: HandsOptions) {}

  async do(words: string, act: () => unknown) {
    const { trace } = this.how;
    const gesture = {
      on: topSurface()?.view.id,
      act: () => {
        trace.push(words);
        return act();
      },
    };
    this.#done.push(gesture);
    await this.#do(gesture);
  }
  async #do({ act }: Gesture) {
    await act();
    await this.how.driver.settle();
  }
  /** Does it to the control, and later to whatever stands in its place. */
  #doTo({ id, path }: ResolvedControl, words: string, act: (control: ResolvedControl) => void) {
    return this.do(`${words} ${id} in ${this.how.driver.dialogs.join(" ")}`, () => {
      const there = controlsOf(topSurface()!).find((control) => control.path === path);
      if (there) act(there);
    });
  }
  async tap(controls = tappable()) {
    if (controls.length) await this.#doTo(this.how.pick(controls), "tap", press);
  }
  async fillIn(all = fields()) {
    const { pick, codes } = this.how;
    if (!all.length) return;
    const field = pick(all);
    await this.#doTo(field, "fill in", entryFor(field, pick, codes));
  }
  scan() {
    const code = this.how.pick(this.how.codes);
    return this.do(`scan ${code}`, () => this.how.driver.scan(code));
  }
  /** For once he does what the page wants. */
  async doWhatIsAsked() {
    for (const field of fields())
      if (field.isEmpty && !field.kind.submit) await this.fillIn([field]);
    await this.tap(mainButtons());
  }
  /** The same work again and again, wherever it leads. */
  async workInARow(times = 5) {
    for (let time = 0; time < times; time++) {
      for (let tries = 0; tries < 6 && takesCode(); tries++) {
        await this.scan();
        if (mainButtons().length) break;
      }
      await this.doWhatIsAsked();
    }
  }
  /** His last gesture has given a command. */
  noteDeed() {
    const last = this.#done.at(-1);
    if (this.#deed !== last) this.#times = 0;
    this.#deed = last;
  }
  async pullDown() {
    const { driver, trace } = this.how;
    const button = frontDialog() && refreshButton(frontDialog()!);
    if (!button || !isFree(button)) return;
    trace.push(`pulls down ${driver.front}`);
    press(button);
    await driver.settle();
  }
  /** The obvious thing for somebody who was told that something has failed. Now and then he has enough of it. */
  async tryAgain() {
    const { driver, pick, trace } = this.how;
    if (!this.#deed || ++this.#times > 3) return;
    const way = pick(["at once", "later", "comes back", "pulls"]);
    if (way === "later") await driver.pass(5);
    if (way === "pulls") await this.pullDown();
    if (way === "comes back") {
      trace.push(`leaves ${driver.front}`);
      await driver.goBack();
    }
    await this.#repeat(this.#deed);
  }
  /** From where he stands now: on the page of the deed the press alone, elsewhere all that has led there. */
  async #repeat(deed: Gesture) {
    const isHere = ({ on }: Gesture) => on === topSurface()?.view.id;
    const way = this.#done.slice(0, this.#done.lastIndexOf(deed) + 1);
    const from = way.findLastIndex(isHere);
    if (from < 0) return;
    this.how.trace.push("once more:");
    for (const gesture of way.slice(from)) if (isHere(gesture)) await this.#do(gesture);
  }
}

/** Of the faults that begin alike: the shortest tells most. */
export function shortestOfEach(faults: readonly string[]) {
  const shortest = new Map<string, string>();
  for (const fault of faults) {
    const kind = fault.split(/[\s:]+/, 3).join(" ");
    const known = shortest.get(kind);
    if (!known || fault.length < known.length) shortest.set(kind, fault);
  }
  return [...shortest.values()];
}
/** From the press that has sent the same before, without what could be read. */
export function storyOf(trace: readonly string[], operation: string) {
  const before = trace.slice(0, -1);
  const isSent = (line: string) => line.startsWith(`  > ${operation} `);
  const sent = before.lastIndexOf(trace.at(-1)!);
  const press = before
    .slice(0, sent < 0 ? before.findLastIndex(isSent) : sent)
    .findLastIndex((line) => !line.startsWith("  "));
  const story = trace
    .slice(press)
    .filter((line) => !/^ {2}(> (get|search|find)|< \w+$)/.test(line));
  return story.map((line) => `\n    ${line.slice(0, 120)}`).join("");
}

const tappable = () =>
  controlsOf(topSurface()!).filter(
    (control) => isFree(control) && !control.kind.submit && canPress(control),
  );
const fields = () =>
  controlsOf(topSurface()!).filter(
    ({ kind, isReadonly }) => !isReadonly && (kind.choose || kind.submit || kind.name in samples),
  );
/** The last one: what stands above it is beside the work. */
const mainButtons = () =>
  [...controlsOf(topSurface()!)]
    .filter((control) => control.get("primary" as never))
    .slice(-1)
    .filter(isFree);
const takesCode = () => fields().some(({ kind }) => kind.submit);

/** Taps, fills in, scans and goes back, each on what stands there. */
export const handsAtRandom = (hands: Hands): Move[] => [
  [0.45, () => hands.tap()],
  [0.12, () => hands.fillIn()],
  [0.03, () => hands.doWhatIsAsked()],
  [0.15, () => hands.scan()],
  [0.07, () => hands.do(`back from ${hands.how.driver.front}`, () => hands.how.driver.goBack())],
];

export async function moveAtRandom(moves: readonly Move[], next: () => number) {
  let chance = next() * moves.reduce((sum, [share]) => sum + share, 0);
  await moves.find(([share]) => {
    chance -= share;
    return chance < 0;
  })?.[1]();
}

/** What takes a tap in several places has a function of the place. */
const canPress = ({ options, kind }: ResolvedControl) =>
  options.action ? typeof options.action !== "function" : !!kind.tap;

const samples: Record<string, readonly unknown[]> = {
  textInput: ["some@text.example"],
  textArea: ["some text"],
  searchField: ["1"],
  numberInput: [1, 2, 3, 4, 5, 6, 7],
  quantityField: [1],
  checkbox: [true],
  signaturePad: ["data:image/png;base64,~"],
};
function entryFor(
  field: ResolvedControl,
  pick: <T>(list: readonly T[]) => T,
  codes: readonly string[],
) {
  const offered = (there: ResolvedControl) => there.kind.choices?.(there) ?? [];
  const title = offered(field).length && pick(offered(field)).title;
  // Perhaps he forgets to send it.
  const sample = field.kind.submit ? pick(codes) : pick(samples[field.kind.name] ?? [undefined]);
  return (there: ResolvedControl) => {
    const { choose, takeText } = there.kind;
    if (!choose) return takeText ? typeInto(there, String(sample)) : enter(there, sample);
    const choice = offered(there).find((one) => one.title === title);
    if (choice) choose(there, choice.item);
  };
}
