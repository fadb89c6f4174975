// Somebody who walks through the whole house without sense: every menu entry of every role, on both builds, while answers
// are lost, late, refused or lack something, the office changes records, and the app starts anew.
//
//     npm run roam                        many more
//     SEED=17 STEPS=100 npm run roam      one, with all that happened on it
import { expect, test } from "vitest";
import type { AppDefinition } from "#platform";
import { app as layer } from "#platform/app.ts";
import type { BackendRequest, Outcome } from "#platform/backend/request.ts";
import { menuButton, refreshButton, wayBack } from "#platform/dialogs/frame.ts";
import { isFree, press } from "#platform/dialogs/input.ts";
import { frontDialog, topSurface } from "#platform/dialogs/surface.ts";
import { read } from "#platform/models/readable.ts";
import { questionOf } from "#platform/models/request-model.ts";
import { type Device, Driver, newDevice } from "#platform/testing/drive.ts";
import { handsAtRandom, moveAtRandom, randomNumbers } from "#platform/testing/random-user.ts";
import { look } from "#platform/views/resolve.ts";
import { yard } from "#yard";
import { phone } from "./phone/phone.ts";
import { tablet } from "./tablet/tablet.ts";

const walks = Number(process.env["WALKS"] ?? 24);
const steps = Number(process.env["STEPS"] ?? 60);
const only = Number(process.env["SEED"] ?? 0);
const from = Number(process.env["FROM"] ?? 1);

const isQuestion = ({ operation }: BackendRequest<unknown>) => /^(get|search|find)/.test(operation);
const nameOfRecord = (record: unknown) => {
  const { key, code, nr } = Object(record) as Record<string, unknown>;
  return [key, code, nr].filter((name) => typeof name === "string" && name.length > 2) as string[];
};

async function walk(seed: number) {
  // Seeds beside each other begin with nearly the same numbers.
  const next = randomNumbers((seed * 2654435761) % 4294967296);
  const pick = <T>(list: readonly T[]) => list[Math.floor(next() * list.length)]!;
  const trace: string[] = [];
  const faults: string[] = [];
  const build: AppDefinition = seed % 2 ? phone : tablet;
  const backend = yard({ isSignedIn: false });
  const { people, units, orders } = backend.terminal;
  const person = pick(people);
  const codes = [
    ...Array.from({ length: 6 }, () => pick(units).key),
    ...orders.slice(0, 2).map(({ nr }) => nr),
    "A1",
    "A2-1",
    "4711",
    "nothing",
  ];

  // ---- What the line and the backend do

  const late: (() => void)[] = [];
  let isCalm = true;
  /** Carried out, and nobody here has heard of it yet: the same again must go out under its id. */
  let unheard: { question: string; commandId?: string; at: number }[] = [];
  const send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    const { operation, record, commandId } = request;
    trace.push(`  > ${operation} ${JSON.stringify(record).slice(0, 160)}`);
    const isCommand =
      !isQuestion(request) && !/log|setContext|connectionCheck|callOrder/i.test(operation);
    if (isCommand) judge(request);
    if (isCalm) return noteHeard(isCommand, await backend.send(request));
    if (next() < 0.3) await new Promise<void>((go) => late.push(go));
    const luck = next();
    // Whoever has carried it out answers the same again.
    const isKnown = unheard.some((one) => one.commandId === commandId);
    if (luck < 0.03 && !isKnown) return { failure: { message: "Not now" } };
    if (luck < 0.05) return { failure: { message: "down", unreachable: true } };
    const outcome = await backend.send(request);
    if (luck > 0.93) {
      trace.push(`  < ${operation} lost`);
      if (isCommand && "answer" in outcome)
        unheard.push({ question: questionOf(request), commandId, at: layer.clock.now() });
      return { failure: { message: "down", unreachable: true } };
    }
    noteHeard(isCommand, outcome);
    if (luck < 0.9 || !("answer" in outcome)) return outcome;
    const answer = lacking(outcome.answer);
    return { answer: isQuestion(request) && luck > 0.91 ? gappy(answer) : answer };
  };
  /** The work has moved on from what was lost before. */
  function noteHeard(isCommand: boolean, outcome: Outcome<unknown>) {
    if (isCommand && "answer" in outcome) unheard = [];
    return outcome;
  }
  /** A backend may leave out whatever is empty. */
  const lacking = (answer: unknown): unknown => {
    if (Array.isArray(answer)) return answer.map(lacking);
    if (!answer || typeof answer !== "object") return answer;
    const isEmpty = (value: unknown) => !value || (Array.isArray(value) && !value.length);
    const members = Object.entries(answer).filter(([, value]) => !isEmpty(value));
    return Object.fromEntries(members.map(([name, value]) => [name, lacking(value)]));
  };

  /** Or knows less than one should think: now and then nothing at all. */
  const gappy = (answer: unknown): unknown => (next() < 0.2 ? null : withGaps(answer));
  const withGaps = (answer: unknown): unknown => {
    if (Array.isArray(answer)) return answer.map(withGaps);
    if (!answer || typeof answer !== "object") return answer;
    const members = Object.entries(answer).filter(
      ([name]) => /^(key|code|nr)$/.test(name) || next() > 0.05,
    );
    return Object.fromEntries(members.map(([name, value]) => [name, withGaps(value)]));
  };

  /** A command is about what the user saw, and none is given twice because its answer got lost. */
  function judge(request: BackendRequest<unknown>) {
    const question = questionOf(request);
    const again = unheard.find((one) => one.question === question);
    const isRecent = again && layer.clock.now() - again.at < 250_000;
    // What the app asks by itself, after a push, is something new; so is a call behind a list that was read once more.
    const isHis = [...layer.runs].some(
      (run) => run.by === "user" && run.sent.has(request.operation),
    );
    // What only sets something may be said again by whoever has read how it stands.
    const creates = /^(create|add|book|capture|receive|report|save|send|upload)/.test(
      request.operation,
    );
    if (creates && isHis && isRecent && again.commandId !== request.commandId)
      faults.push(`given twice: ${question.slice(0, 200)}`);
    const sent = JSON.stringify(request.record);
    const isMeant = (one: unknown) => nameOfRecord(one).some((name) => sent.includes(`"${name}"`));
    const runs = [...layer.runs].filter(
      (run) => run.by === "user" && run.hasCommandOut && run.sent.has(request.operation),
    );
    // A code may name another one.
    if (runs.some(({ control }) => control?.kind.submit)) return;
    const seen = runs.flatMap(({ subject }) => subject ?? []);
    if (!seen.length || seen.some(({ record }) => isMeant(record) || !nameOfRecord(record).length))
      return;
    const [other] = seen.flatMap(({ list }) => (read(list) ?? []).filter(isMeant));
    if (other)
      faults.push(
        `${request.operation} for ${nameOfRecord(other)}, not ${nameOfRecord(seen[0]!.record)}`,
      );
  }

  // ---- The user

  const device: Device = newDevice();
  let driver!: Driver;
  const answerAll = async () => {
    for (let rounds = 0; rounds < 50 && late.length; rounds++) {
      for (const go of late.splice(0)) go();
      await driver.settle();
    }
  };
  async function begin() {
    trace.push(`${person.userName} opens the app`);
    isCalm = true;
    await (driver && answerAll());
    driver = new Driver({ send, device, definition: build, mayFail: true });
    driver.photo = "data:image/png;base64,~";
    await driver.open(build.loginDialog);
    await driver.type("user-name", person.userName);
    await driver.type("password", "password");
    await driver.tap("login");
    // Whatever is asked before the work.
    for (let page = 0; page < 6 && /login|user/.test(driver.front ?? ""); page++) {
      for (const field of look(topSurface()!)) {
        const offered = field.kind.choices?.(field) ?? [];
        if (!field.isReadonly && offered.length && !offered.some(({ isChosen }) => isChosen))
          field.kind.choose!(field, pick(offered).item);
        else if (field.kind.name === "numberInput" && field.isEmpty)
          await driver.type(field.id!, 1200);
        await driver.settle();
      }
      const primary = [...look(topSurface()!)].find(
        (one) => one.get("primary" as never) && isFree(one),
      );
      if (primary) press(primary);
      await driver.settle();
    }
    isCalm = false;
  }
  const office = () =>
    backend.change((terminal) => {
      const { orders, jobs, visits, deliveries, units } = terminal;
      const list = pick<unknown[]>([orders, jobs, visits, deliveries, units]);
      const at = Math.floor(next() * list.length);
      trace.push(`the office takes away ${JSON.stringify(list[at])?.slice(0, 60)}`);
      if (list.length > 2) list.splice(at, 1);
    });

  backend.onUpdate((entity, id) => void driver?.push(entity, id));
  await begin();
  const moves = [
    ...handsAtRandom({
      driver: new Proxy({} as Driver, { get: (_, name) => bound(name) }),
      pick,
      codes,
      trace,
    }),
    [0.08, openMenu],
    [0.03, office],
    [0.01, begin],
    [0.12, answerOne],
    [0.02, () => driver.pass(70)],
    [0.03, () => pullDown()],
  ] as const;
  /** The driver of the moment: the app may have started anew. */
  function bound(name: string | symbol) {
    const member = driver[name as keyof Driver] as unknown;
    return typeof member === "function" ? member.bind(driver) : member;
  }
  function answerOne() {
    late.splice(Math.floor(next() * late.length), 1)[0]?.();
    return driver.settle();
  }
  async function openMenu() {
    const button = frontDialog() && menuButton(frontDialog()!);
    if (!button || !isFree(button) || driver.popover) return;
    trace.push("menu");
    press(button);
    await driver.settle();
  }
  async function pullDown() {
    const button = frontDialog() && refreshButton(frontDialog()!);
    if (!button || !isFree(button)) return;
    trace.push(`pulls down ${driver.front}`);
    unheard = []; // he has looked
    press(button);
    await driver.settle();
  }
  const isStuck = () => {
    const front = frontDialog();
    if (!front || driver.isLocked || late.length) return false;
    const ways = [wayBack(front), menuButton(front), refreshButton(front)].some(Boolean);
    return !ways && ![...look(topSurface()!)].some((one) => isFree(one) && one.options.action);
  };

  for (let step = 0; step < steps && !faults.length; step++) {
    await moveAtRandom(moves as never, next);
    if (isStuck()) faults.push(`no way out of ${driver.front}`);
    faults.push(...driver.errors);
  }
  isCalm = true;
  await answerAll();
  await driver.pass(60);
  if ([...layer.runs].some((run) => run.isWorking)) faults.push("a run does not end");
  if (driver.isLocked) faults.push("the screen stays locked");
  if (only) console.log(trace.join("\n"));
  return faults.slice(0, 2).map((fault) => `walk ${seed}: ${fault.slice(0, 400)}`);
}

test("whatever anybody does anywhere, nothing breaks, is done twice, or hits another record", async () => {
  const faults: string[] = [];
  const seeds = only ? [only] : Array.from({ length: walks }, (_, index) => from + index);
  for (const seed of seeds) faults.push(...(await walk(seed)));
  expect(faults).toEqual([]);
}, 86_400_000);
