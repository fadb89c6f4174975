import { app } from "../app.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { enter, isFree, press, typeInto } from "../dialogs/input.ts";
import { openStartDialog } from "../dialogs/session.ts";
import { topSurface } from "../dialogs/surface.ts";
import { look, type ResolvedControl } from "../views/resolve.ts";
import { type DriveOptions, Driver } from "./drive.ts";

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

  const send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    const { operation, record } = request;
    trace.push(`  > ${operation} ${JSON.stringify(record).slice(0, 120)}`);
    if (next() < 0.4 && !isCalm) await new Promise<void>((go) => late.push(go));
    const isLost = next() < 0.08 && !isCalm && !safe.includes(operation);
    const isCarriedOut = !isLost || next() < 0.5;
    trace.push(`  < ${operation}${isLost ? " lost" : ""}${isCarriedOut ? "" : " on its way"}`);
    const answer = isCarriedOut && answerTo(request);
    return isLost ? { failure: { message: "down", unreachable: true } } : { answer };
  };
  const driver = new Driver({ ...options, send, mayFail: true });
  const answerAll = async () => {
    for (let rounds = 0; rounds < 100 && late.length; rounds++) {
      for (const go of late.splice(0)) go();
      await driver.settle();
    }
  };

  const moves: Move[] = [
    ...handsAtRandom({ driver, pick, codes, trace }),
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
    await moveAtRandom(moves, next);
  }
  await answerAll();
  isCalm = true;
  while (driver.popover) {
    await driver.goBack();
  }

  const working = [...app.runs].filter((run) => run.isWorking);
  const faults = [
    ...driver.errors,
    ...(working.length ? [`${working.length} runs do not end`] : []),
    ...(driver.isLocked ? ["The screen is locked"] : []),
  ];
  return { driver, trace, faults };
}

type Move = [chance: number, move: () => unknown];

/** Taps, fills in, scans and goes back, each on what stands there. */
export const handsAtRandom = ({
  driver,
  pick,
  codes,
  trace,
}: {
  driver: Driver;
  pick: <T>(list: readonly T[]) => T;
  codes: readonly string[];
  trace: string[];
}): Move[] => [
  [
    0.45,
    async () => {
      const tappable = look(topSurface()!).filter(
        (control) => isFree(control) && !control.kind.submit && canPress(control),
      );
      if (!tappable.length) return;
      const control = pick(tappable);
      trace.push(`tap ${control.id} in ${driver.dialogs.join(" ")}`);
      press(control);
      await driver.settle();
    },
  ],
  [
    0.12,
    async () => {
      const fields = look(topSurface()!).filter(
        ({ kind, isReadonly }) =>
          !isReadonly && (kind.choose || kind.submit || kind.name in samples),
      );
      if (!fields.length) return;
      const field = pick(fields);
      trace.push(`fill in ${field.id}`);
      // Perhaps he forgets to send it.
      if (field.kind.submit && field.kind.takeText) typeInto(field, pick(codes));
      else fillIn(field, pick);
      await driver.settle();
    },
  ],
  [
    0.15,
    () => {
      const code = pick(codes);
      trace.push(`scan ${code}`);
      return driver.scan(code);
    },
  ],
  [
    0.07,
    () => {
      trace.push(`back from ${driver.front}`);
      return driver.goBack();
    },
  ],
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

const samples: Record<string, unknown> = {
  textInput: "some text",
  textArea: "some text",
  searchField: "1",
  numberInput: 3,
  quantityField: 1,
  checkbox: true,
  signaturePad: "data:image/png;base64,~",
};
function fillIn(field: ResolvedControl, pick: <T>(list: readonly T[]) => T) {
  const { choices, choose, name } = field.kind;
  const sample = samples[name];
  if (!choose) return field.kind.takeText ? typeInto(field, String(sample)) : enter(field, sample);
  const offered = choices?.(field) ?? [];
  if (offered.length) choose(field, pick(offered).item);
}
