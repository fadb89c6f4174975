// Somebody who walks through the whole house without sense: every menu entry of every role, on both builds, while answers
// are lost, late, refused or lack something, the office changes records, and the app starts anew. Where nothing can be read
// behind what he has done, he does the obvious thing: the same once more. Every other day all goes well, and he does the
// same work in a row, on page after page.
//
//     npm run roam                        many more
//     SEED=17 STEPS=100 npm run roam      one, with all that happened on it
import { expect, test } from "vitest";
import { type AppDefinition, type FormLock, openMenu } from "#platform";
import { app as layer } from "#platform/app.ts";
import type { BackendRequest, Outcome } from "#platform/backend/request.ts";
import { menuButton, refreshButton, wayBack } from "#platform/dialogs/frame.ts";
import { press } from "#platform/dialogs/input.ts";
import { isFree } from "#platform/dialogs/presses.ts";
import { frontDialog, topSurface } from "#platform/dialogs/surface.ts";
import { read } from "#platform/models/readable.ts";
import { type Device, Driver, newDevice } from "#platform/testing/drive.ts";
import {
  Hands,
  handsAtRandom,
  moveAtRandom,
  randomNumbers,
  shortestOfEach,
  storyOf,
} from "#platform/testing/random-user.ts";
import { down, isDeed, isQuestion, pressOf, Witness } from "#platform/testing/witness.ts";
import { controlsOf } from "#platform/views/resolve.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../yard/first/units.ts";
import { phone } from "./phone/phone.ts";
import { tablet } from "./tablet/tablet.ts";

const walks = Number(process.env["WALKS"] ?? 24);
const steps = Number(process.env["STEPS"] ?? 60);
const only = Number(process.env["SEED"] ?? 0);
const from = Number(process.env["FROM"] ?? 1);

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
  backend.leavesOutEmptyLists = true;
  const { people, units, orders, bookings, featureFlags } = backend.terminal;
  const isGoodDay = seed % 4 < 2;
  const length = isGoodDay ? Math.ceil(steps / 6) : steps;
  const person = isGoodDay ? people.find(({ userName }) => userName === "chief")! : pick(people);
  if (isGoodDay) {
    person.roles = ["ALL"];
    featureFlags.YMT = Object.values(FeatureFlag);
    for (const n of [1, 2, 3, 4]) bookings.push({ ...bookings[0]!, key: `BK-20${n}` });
  }
  const codes = [
    ...orders
      .flatMap(({ confirmationCodes }) => confirmationCodes?.codes ?? [])
      .map(({ code }) => code),
    ...Array.from({ length: 6 }, () => pick(units).key),
    ...orders.slice(0, 2).map(({ nr }) => nr),
    "A1",
    "A2-1",
    "4711",
    "nothing",
    ...bookings.map(({ key }) => key),
    ...[1, 2, 3, 4].map((n) => vin(700 + n)),
  ];

  // ---- What the line and the backend do

  const late: (() => void)[] = [];
  let isCalm = true;
  const witness = new Witness(pick);
  const send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    const { operation, record } = request;
    trace.push(`  > ${operation} ${JSON.stringify(record).slice(0, 160)}`);
    if (isDeed(request)) judge(request);
    if (!isCalm && next() < 0.3) {
      trace.push(`  … ${operation} is late`);
      await new Promise<void>((go) => late.push(go));
      trace.push(`  … ${operation} arrives`);
    }
    const outcome = await witness.carry(request, () => reach(request), !isCalm);
    if ("failure" in outcome) trace.push(`  < ${operation}: ${outcome.failure.message}`);
    return outcome;
  };
  async function reach(request: BackendRequest<unknown>) {
    const luck = isCalm ? 0.5 : next();
    if (luck < 0.03 && !witness.hasDone(request))
      return { heard: { failure: { message: "Not now" } } };
    if (luck < 0.05) return { heard: { failure: down } };
    const done = await backend.send(request);
    if (luck > 0.93) return { done, heard: { failure: down } };
    if (luck < 0.9 || !("answer" in done)) return { done, heard: done };
    const answer = lacking(done.answer);
    return { done, heard: { answer: isQuestion(request) && luck > 0.91 ? gappy(answer) : answer } };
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

  /** A command is about what the user saw, and none is given twice because he could not see what has come of it. */
  function judge(request: BackendRequest<unknown>) {
    if (pressOf(request)) hands.noteDeed();
    if (witness.isGivenTwice(request))
      faults.push(`given twice: ${request.operation}${storyOf(trace, request.operation)}`);
    const sent = JSON.stringify(request.record);
    const isMeant = (one: unknown) => nameOfRecord(one).some((name) => sent.includes(`"${name}"`));
    const runs = [...layer.runs].filter(
      (run) => run.by === "user" && run.hasRequestOut && run.requested.has(request.operation),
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

  const hands = new Hands({
    driver: new Proxy({} as Driver, { get: (_, name) => bound(name) }),
    pick,
    trace,
    codes,
  });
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
    for (let page = 0; page < 6 && /login|user|hours/.test(driver.front ?? ""); page++) {
      for (const field of controlsOf(topSurface()!)) {
        const offered = field.kind.choices?.(field) ?? [];
        if (!field.isReadonly && offered.length && !offered.some(({ isChosen }) => isChosen))
          field.kind.choose!(field, pick(offered).item);
        else if (field.kind.name === "numberInput" && field.isEmpty)
          await driver.type(field.id!, 1200);
        await driver.settle();
      }
      const primary = [...controlsOf(topSurface()!)].find(
        (one) => one.get("primary" as never) && isFree(one),
      );
      if (primary) press(primary);
      await driver.settle();
    }
    isCalm = isGoodDay;
    witness.forget();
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
    ...handsAtRandom(hands),
    [0.08, tapMenu],
    [0.03, office],
    [0.01, begin],
    [0.12, answerOne],
    [0.02, () => driver.pass(70)],
    [0.03, () => hands.pullDown()],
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
  async function tapMenu() {
    const button = frontDialog() && menuButton(frontDialog()!);
    if (!button || !isFree(button) || driver.popover) return;
    await hands.do("menu", () => press(menuButton(frontDialog()!)!));
  }
  async function workOnPage(step: number) {
    while (driver.popover) await driver.goBack();
    await driver.run(openMenu());
    const entries = [...controlsOf(topSurface()!)].filter(({ kind }) => kind.name === "listItem");
    const entry = entries[(Math.floor(seed / 4) * length + step) % entries.length];
    if (entry) await hands.tap([entry]);
    await hands.workInARow();
  }
  /** Nothing is on its way that would open the form again. */
  const isLockedForNothing = () => {
    const lock = read(frontDialog()?.view.readonly) as FormLock | undefined;
    return !!lock?.id && !lock.isLost && ![...layer.runs].some((run) => run.isWorking);
  };
  const isStuck = () => {
    const front = frontDialog();
    if (!front || driver.isLocked || late.length) return false;
    const ways = [wayBack(front), menuButton(front), refreshButton(front)].some(Boolean);
    return (
      !ways && ![...controlsOf(topSurface()!)].some((one) => isFree(one) && one.options.action)
    );
  };

  for (let step = 0; step < length && !faults.length; step++) {
    if (isGoodDay) await workOnPage(step);
    else if (witness.isInDoubt && next() < 0.5) await hands.tryAgain();
    else await moveAtRandom(moves as never, next);
    if (isLockedForNothing()) faults.push(`${driver.front} stays locked`);
    if (isStuck()) faults.push(`no way out of ${driver.front}`);
    faults.push(...driver.errors);
  }
  isCalm = true;
  await answerAll();
  await driver.pass(60);
  if ([...layer.runs].some((run) => run.isWorking)) faults.push("a run does not end");
  if (driver.isLocked) faults.push("the screen stays locked");
  if (only) console.log(trace.join("\n"));
  return faults.slice(0, 2).map((fault) => `${fault.slice(0, 2000)}\n    (SEED=${seed})`);
}

test("whatever anybody does anywhere, nothing breaks, is done twice, or hits another record", async () => {
  const faults: string[] = [];
  const seeds = only ? [only] : Array.from({ length: walks }, (_, index) => from + index);
  for (const seed of seeds) faults.push(...(await walk(seed)));
  expect(shortestOfEach(faults)).toEqual([]);
}, 86_400_000);
