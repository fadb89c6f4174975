import "fake-indexeddb/auto";
import { deleteDB, openDB } from "idb";
import { expect, test, vi } from "vitest";
import {
  type Action,
  beginSession,
  bound,
  button,
  connectionInfoModel,
  type DialogValues,
  dialogView,
  logoutAction,
  offlineAction,
  offlineSource,
  openDialog,
  outputField,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  setOnlineState,
  showToast,
  startOfflineSession,
} from "#platform";
import { app as installed } from "../app.ts";
import { type BackendRequest, type Outcome, operation, service } from "../backend/request.ts";
import { failures } from "../backend/wire.ts";
import { setReachable } from "../device/connection.ts";
import { type Driver, drive, newDevice } from "../testing/drive.ts";
import { Api, header, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { openDeviceStore } from "./device-store.ts";
import { MemoryStore } from "./memory-store.ts";

/** A scan field that sends each code, and shows things of the chosen key. */
function ScanDialog(values: DialogValues<{ n?: string; key: string; things?: Thing[] | null }>) {
  values.key.value = "1";
  values.things = requestModel(Api.get({ key: values.key }, 60), { dependsOn: [values.key] });
  const send = runRequest({
    request: Api.command({ n: values.n }),
    onSuccess: ({ ok }) => showToast({ message: text(ok, values.n.value) }),
  });
  return dialogView({
    id: "scan",
    header,
    content: [
      scanInput({ id: "n", data: values.n, action: send }),
      outputField({ id: "things", value: bound([values.things], (found) => found?.[0]?.key) }),
      button({ id: "two", action: setDialogValue(values.key, "2") }),
    ],
  });
}
const text = (isSimulated: boolean | undefined, n?: string) =>
  `${n} ${isSimulated ? "simulated" : "sent"}`;

const session = (onSuccess: Action = openDialog({ dialog: ScanDialog, transition: "root" })) =>
  startOfflineSession({
    datasources: [
      Api.get({ key: "lanes" }),
      offlineSource(Api.get, {
        skipPreload: true,
        transformation: ({ key }) => [{ key: `made ${key}` }],
      }),
    ],
    actions: [
      offlineAction(Api.command, { simulate: () => ({ ok: true }), unit: ({ n }) => `${n}` }),
    ],
    onSuccess,
  });

/** Carries a command out once, however often it comes. Its answer may get lost on the way. */
function strictBackend(refused: readonly string[] = []) {
  const done: string[] = [];
  const answers = new Map<string, Outcome<unknown>>();
  const state = { isCut: false };
  const send = async ({ operation, record, commandId }: BackendRequest<unknown>) => {
    if (operation !== "command") return { answer: [] };
    const { n } = record as { n: string };
    if (!answers.has(commandId!)) {
      done.push(n);
      const isRefused = refused.includes(n);
      answers.set(commandId!, isRefused ? { failure: { message: "Lane closed" } } : { answer: {} });
    }
    return state.isCut ? { failure: { unreachable: true } } : answers.get(commandId!)!;
  };
  return { done, send, state };
}

test("scans go on without a connection, outlive a reload and go out once, in order; a refused one is named", async () => {
  const device = newDevice();
  const { done, send, state } = strictBackend(["bad"]);
  let app = drive({ send, device });
  await app.run(session());
  await app.scan("1");
  expect(app.toasts).toEqual(["1 sent"]);
  state.isCut = true; // the device does not know it yet
  for (const code of ["2", "bad", "3"]) {
    await app.scan(code);
    expect(app.toasts).toEqual([`${code} simulated`]);
  }
  expect(device.kept.commands.size).toBe(3);

  state.isCut = false;
  app = drive({ send, device }); // the page was loaded again, and somebody has signed in
  await app.settle();
  expect(done).toEqual(["1", "2", "bad", "3"]);
  expect(app.toasts).toEqual(["bxl.keptCommandRefused|bad|Lane closed"]);
  expect(device.kept.commands.size).toBe(0);
});

test("a refusal is not told when a later command for the same unit was accepted", async () => {
  let isFirst = true;
  const backend = new ScriptedBackend({
    get: [],
    command: () => {
      const answer = isFirst ? { displayIcon: "ERROR", displayMessage: "no" } : {};
      isFirst = false;
      return answer;
    },
  });
  const app = drive({ send: backend.send });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  await app.scan("1");
  void app.toasts;
  await app.connect(true);
  expect([backend.sent("command"), app.toasts]).toEqual([[{ n: "1" }, { n: "1" }], []]);
});

test("what was kept and is answered with words alone was refused", async () => {
  const backend = new ScriptedBackend({ get: [], command: { message: "Lane closed" } });
  const app = drive({ send: backend.send });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  void app.toasts;
  await app.connect(true);
  expect(app.toasts).toEqual(["bxl.keptCommandRefused|1|Lane closed"]);
});

test("a refusal that was read goes once the same is accepted", async () => {
  const backend = new ScriptedBackend({ get: [], command: new Refusal("Lane closed") });
  const app = drive({ send: backend.send });
  await app.run(session());
  const scanOffline = async () => {
    await app.connect(false);
    await app.scan("1");
    await app.connect(true);
    return installed.toasts.value.filter(({ type }) => type === "ERROR").length;
  };
  expect(await scanOffline()).toBe(1);
  backend.answers["command"] = {};
  expect(await scanOffline()).toBe(0);
});

test("one accepted deed does not hide that another one for the same unit was refused", async () => {
  const backend = new ScriptedBackend({ get: [], command: new Refusal("Lane closed"), second: {} });
  const app = drive({ send: backend.send });
  const unit = ({ n }: { n?: number | string }) => `${n}`;
  await app.run(
    startOfflineSession({
      datasources: [],
      actions: [
        offlineAction(Api.command, { simulate: () => ({}), unit }),
        offlineAction(Api.second, { simulate: () => undefined, unit }),
      ],
    }),
  );
  await app.connect(false);
  await app.run([
    runRequest({ request: Api.command({ n: 1 }) }),
    runRequest({ request: Api.second({ n: 1 }) }),
  ]);
  await app.connect(true);
  expect(app.toasts).toEqual(["bxl.keptCommandRefused|1|Lane closed"]);
});

test("what was kept outlives a session that has run out, and goes out after the next sign-in", async () => {
  const device = newDevice();
  const { done, send } = strictBackend();
  let isSignedIn = true;
  const guarded = async (request: BackendRequest<unknown>) =>
    isSignedIn ? send(request) : { failure: failures.signedOut };
  let app = drive({ send: guarded, device });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  isSignedIn = false;
  await app.connect(true);
  await app.scan("2");
  expect([done, device.kept.commands.size]).toEqual([[], 2]);
  isSignedIn = true;
  app = drive({ send: guarded, device });
  await app.settle();
  expect([done, device.kept.commands.size]).toEqual([["1", "2"], 0]);
});

test("the next user signs in before a kept command has come back refused: it goes out again", async () => {
  const backend = new ScriptedBackend({ get: [], command: {} });
  let refusals = 1;
  const app = drive({
    send: async (request) => {
      const outcome = await backend.send(request);
      const isRefused = request.operation === "command" && refusals-- > 0;
      return isRefused ? { failure: failures.signedOut } : outcome;
    },
  });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  backend.hold("command");
  await app.connect(true);
  await app.run(beginSession({ userName: "next", connectionType: "YMT", featureFlags: [] }));
  backend.release("command");
  await app.settle();
  expect([backend.sent("command").length, app.device.kept.commands.size]).toEqual([2, 0]);
});

test("a command whose answer was lost goes out again by itself, though the connection seemed to hold", async () => {
  const { done, send, state } = strictBackend();
  const device = newDevice();
  const app = drive({ send, device });
  await app.run(session());
  state.isCut = true;
  await app.scan("1");
  state.isCut = false;
  await app.pass(30);
  expect([done, device.kept.commands.size]).toEqual([["1"], 0]);
});

test("going offline by choice reads the newest state first; who changes his mind meanwhile stays online", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }], command: {} });
  const app = drive({ send: backend.send });
  await app.run(session());
  backend.answers["get"] = [{ key: "newer" }];
  await app.run(setOnlineState({ online: false }));
  let read: Thing[] | null = null;
  const lanes = runRequest({
    request: Api.get({ key: "lanes" }),
    onSuccess: (found) => {
      read = found;
    },
  });
  await app.run(lanes);
  expect([read, backend.sent("get").length]).toEqual([[{ key: "newer" }], 3]);

  await app.run(setOnlineState({ online: true }));
  backend.hold("get");
  await app.run(setOnlineState({ online: false }));
  await app.run(setOnlineState({ online: true }));
  backend.release("get");
  await app.settle();
  expect(connectionInfoModel().value.connected).toBe(true);
});

test("values come from the device by the same rules, and from the backend once it is back", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }], command: {} });
  const app = drive({ send: backend.send });
  await app.run(session());
  await app.connect(false);
  await app.tap("two");
  expect([app.show("things"), app.toasts]).toEqual(["made 2", []]);
  await app.connect(true);
  await app.pass(60);
  expect(app.show("things")).toBe("2");
});

test("what the backend has done itself is known to the device when the connection goes", async () => {
  const lanes = Api.get({ key: "lanes" });
  const backend = new ScriptedBackend({ get: () => [], command: { ok: true } });
  const app = drive({ send: backend.send });
  const count = offlineAction(Api.command, {
    dataSources: [lanes],
    simulate: (_, things) => ({ ok: things?.some(({ key }) => key === "sent 1") }),
    onAccepted: ({ n }, _, things) => void things?.push({ key: `sent ${n}` }),
  });
  await app.run(startOfflineSession({ datasources: [lanes], actions: [count] }));
  const answers: unknown[] = [];
  const scan = (n: number) =>
    runRequest({ request: Api.command({ n }), onSuccess: ({ ok }) => void answers.push(ok) });
  await app.run(scan(1));
  await app.connect(false);
  await app.run(scan(2));
  expect(answers).toEqual([true, true]);
});

test("a command with photos is never written as text on the way to device or backend: that takes seconds", async () => {
  const backend = new ScriptedBackend({ get: [], command: {} });
  const app = drive({ send: backend.send });
  await app.run(session());
  const written = vi.spyOn(JSON, "stringify");
  const photo = "A".repeat(100_000);
  for (const isConnected of [true, false]) {
    await app.connect(isConnected);
    await app.run(runRequest({ request: Api.command({ n: photo }) }));
  }
  const longest = Math.max(...written.mock.results.map(({ value }) => value?.length ?? 0));
  written.mockRestore();
  expect([longest < photo.length, app.device.kept.commands.size]).toEqual([true, 1]);
});

test("what could not be loaded without a connection comes by itself when it is back, and is told once", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("lost", true) });
  const app = drive({ send: backend.send });
  await app.open(ScanDialog);
  await app.connect(false);
  expect(app.toasts).toEqual(["lost"]);
  backend.answers["get"] = [{ key: "there" }];
  await app.connect(true);
  expect([app.show("things"), app.toasts]).toEqual(["there", []]);
});

test("a read that is lost alone is asked again at once, then after growing pauses; with the connection at once again", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("lost", true) });
  const app = drive({ send: backend.send });
  await app.open(ScanDialog);
  expect(app.toasts).toEqual(["lost"]);
  const asked: number[] = [];
  for (const seconds of [0, 1, 2, 4, 60]) {
    await app.pass(seconds);
    asked.push(backend.sent("get").length);
  }
  expect(asked).toEqual([2, 3, 4, 5, 8]);
  await app.connect(false);
  await app.pass(40);
  expect(backend.sent("get")).toHaveLength(8);
  await app.connect(true);
  expect(backend.sent("get")).toHaveLength(9);
  backend.answers["get"] = [{ key: "there" }];
  await app.pass(0);
  expect([app.show("things"), app.toasts]).toEqual(["there", []]);
  await app.pass(40);
  expect(backend.sent("get")).toHaveLength(10);
});

test("what the device has answered in the place of a backend that didn't is asked again", async () => {
  const backend = new ScriptedBackend({ get: [{ key: "old" }], command: {} });
  const app = drive({ send: backend.send });
  await app.run(session());
  backend.answers["get"] = new Refusal("lost", true);
  await app.open(ScanDialog);
  expect(app.show("things")).toBe("old");
  backend.answers["get"] = [{ key: "new" }];
  await app.pass(1);
  expect(app.show("things")).toBe("new");
});

test("a set-up that fails is reported, and nothing is declared", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down"), command: new Refusal() });
  const app = drive({ send: backend.send });
  await app.run(session());
  expect([app.front, app.toasts]).toEqual([undefined, ["down"]]);
  await app.connect(false);
  await app.run(runRequest({ request: Api.command({ n: 1 }) }));
  expect(app.toasts).toEqual(["zib.serverError"]);
});

test("a tap finds the backend that is back; work that goes on without it doesn't wait for the look", async () => {
  const backend = new ScriptedBackend({ get: [], command: { ok: false }, second: null });
  const app = drive({ send: backend.send });
  const looksFor = (look: () => Promise<void>) => {
    installed.around.lookForBackend = look;
  };
  await app.run(session());
  await app.connect(false);
  looksFor(() => new Promise(() => {}));
  await app.scan("1");
  expect(app.toasts).toEqual(["1 simulated"]);
  const other = runRequest({ request: Api.second({}) });
  looksFor(async () => {});
  await app.run(other);
  expect([app.toasts, backend.sent("second")]).toEqual([["bxl.connection.lost"], []]);
  looksFor(async () => setReachable(true));
  await app.run(other);
  expect([app.toasts, backend.operations.slice(-2)]).toEqual([[], ["command", "second"]]);
});

test("a command that is not kept goes out after those that were, or not at all", async () => {
  const backend = new ScriptedBackend({ get: [], command: new Refusal("", true), second: null });
  const app = drive({ send: backend.send });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  await app.connect(true);
  const finish = runRequest({ request: Api.second({}) });
  await app.run(finish);
  expect(backend.sent("second")).toEqual([]);
  backend.answers["command"] = {};
  await app.run(finish);
  expect(backend.operations.slice(-2)).toEqual(["command", "second"]);
});

test("the logout waits for what the device has kept", async () => {
  const backend = new ScriptedBackend({ get: [], command: {}, logout: null });
  const app = drive({ send: backend.send });
  await app.run(session());
  await app.connect(false);
  await app.scan("1");
  backend.hold("command");
  await app.connect(true);
  await app.run(logoutAction);
  expect([app.front, backend.sent("logout")]).toEqual(["scan", []]);
  backend.release("command");
  await app.settle();
  expect([app.front, backend.sent("logout")]).toEqual(["logindialog", [{}]]);
});

// ---- Keys that the device makes

interface Damage {
  damageKey?: string;
  photo?: string;
  remark: string;
}
const DamageApi = service("DamageApi", {
  list: operation<{ key: string }, Damage[]>(),
  save: operation<{ key: string; damage: Damage }, { damageKey?: string }>(),
  resolve: operation<{ damageKey: string }, void>(),
});
const damages = startOfflineSession({
  datasources: [
    offlineSource(DamageApi.list, {
      skipPreload: true,
      transformation: () => [],
      actionTransformer: [
        DamageApi.save,
        (saved: { key: string; damage: Damage }, asked, answer) =>
          saved.key === asked.key
            ? [...answer.filter((one) => one.damageKey !== saved.damage.damageKey), saved.damage]
            : answer,
      ],
    }),
  ],
  actions: [
    offlineAction(DamageApi.save, {
      createdKey: { at: "damage.damageKey", answeredAs: "damageKey" },
      simulate: ({ damage }) => {
        damage.damageKey ??= `made ${damage.remark}`;
        return {};
      },
    }),
  ],
});
const save = (app: Driver, damage: Damage) =>
  app.run(runRequest({ request: DamageApi.save({ key: "V1", damage }) }));

test("a damage made offline and changed again becomes one damage of the backend", async () => {
  const device = newDevice();
  const backend = new ScriptedBackend({ save: { damageKey: "D7" } });
  let app = drive({ send: backend.send, device });
  await app.run(damages);
  await app.connect(false);
  let listed: Damage[] | undefined;
  const read = runRequest({
    request: DamageApi.list({ key: "V1" }),
    onSuccess: (found) => {
      listed = found;
    },
  });
  await app.run(read);
  await save(app, { remark: "door" });
  await app.run(read);
  expect(listed).toEqual([{ damageKey: "made door", remark: "door" }]);
  await save(app, { ...listed![0]!, remark: "left door" });
  await app.run(read);
  expect(listed).toHaveLength(1);

  app = drive({ send: backend.send, device });
  await app.settle();
  expect(backend.sent("save")).toEqual([
    { key: "V1", damage: { remark: "door" } },
    { key: "V1", damage: { remark: "left door", damageKey: "D7" } },
  ]);
});

test("a damage that is changed while its photos are on their way stays one", async () => {
  const backend = new ScriptedBackend({ save: { damageKey: "D7" }, resolve: null });
  const app = drive({ send: backend.send });
  await app.run(damages);
  await app.connect(false);
  const photo = "A".repeat(20_000);
  await save(app, { remark: "door", photo });
  backend.hold("save");
  await app.connect(true);
  await save(app, { remark: "left door", photo, damageKey: "made door" });
  await app.run(runRequest({ request: DamageApi.resolve({ damageKey: "made door" }) }));
  expect(backend.operations).toEqual(["save"]);
  backend.release("save");
  await app.settle();
  expect(backend.log.map(({ record }) => record)).toMatchObject([
    { damage: { remark: "left door", damageKey: "D7" } },
    { damageKey: "D7" },
  ]);
});

test("what is done with a damage that was passed over waits for it, and nothing else does", async () => {
  const backend = new ScriptedBackend({ save: new Refusal("", true), resolve: null });
  const app = drive({ send: backend.send });
  await app.run(damages);
  await app.connect(false);
  await save(app, { remark: "door" });
  await app.connect(true);
  await app.pass(60);
  const resolve = (damageKey: string) =>
    app.run(runRequest({ request: DamageApi.resolve({ damageKey }) }));
  await resolve("made door");
  await resolve("D1");
  backend.answers["save"] = { damageKey: "D7" };
  await app.pass(300);
  await resolve("made door");
  expect(backend.sent("resolve")).toEqual([{ damageKey: "D1" }, { damageKey: "D7" }]);
});

test.each([
  ["memory", async (store = new MemoryStore()) => store],
  ["the browser's database", openDeviceStore],
])("%s gives back what was kept, photos included, and what has come of it", async (_, open) => {
  const store = await open();
  const request = { ...Api.command({ n: "data:image/png;base64,AA" }), commandId: "c" };
  const answered = await store.add({ request, unit: "V1" }, "made");
  const waits = await store.add({ request, unit: "V2" });
  const refusal = { commandId: "c", deed: "d", message: "no" };
  await store.settle(answered, { key: ["made", "real"], refusal });
  for (const command of [answered, waits]) await store.change({ ...command, isPassedOver: true });
  expect(await store.load()).toEqual({
    commands: [{ ...waits, isPassedOver: true }],
    keys: [["made", "real"]],
    refusals: [refusal],
  });
  expect(JSON.stringify(waits)).not.toContain("data:image");
  expect([await store.read(answered), await store.read(waits)]).toEqual([undefined, request]);
  await store.forgetRefusals(["c"]);
  await store.forgetKeys();
  expect(await store.load()).toMatchObject({ commands: [waits], keys: [], refusals: [] });
});

test("what an app of before has kept still goes out", async () => {
  await deleteDB("kept-commands");
  const before = await openDB("kept-commands", 1, {
    upgrade(fresh) {
      fresh.createObjectStore("commands", { keyPath: "number" });
      fresh.createObjectStore("keys");
    },
  });
  const request = { ...Api.command({ n: 1 }), commandId: "c" };
  await before.put("commands", { number: 1, request, unit: "V1" });
  before.close();
  const store = await openDeviceStore();
  const [command] = (await store.load()).commands;
  expect(await store.read(command!)).toEqual(request);
  const later = await store.add({ request });
  expect(later.number).toBeGreaterThan(1);
});
