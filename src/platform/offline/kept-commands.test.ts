import { expect, test } from "vitest";
import {
  beginSession,
  beside,
  bound,
  dialogView,
  logoutAction,
  offlineAction,
  outputField,
  requestModel,
  runRequest,
  sendPhotosBeside,
  startOfflineSession,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { app as page } from "../app.ts";
import type { BackendRequest } from "../backend/request.ts";
import { topSurface } from "../dialogs/surface.ts";
import { dismissToast } from "../feedback.ts";
import { textOf } from "../models/bound.ts";
import { newId } from "../new-id.ts";
import { keepHost } from "../preferences/hosts.ts";
import { drive, newDevice } from "../testing/drive.ts";
import { Api, header, page as plain, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import type { KeptCommand } from "./command-store.ts";
import { KeptCommands } from "./kept-commands.ts";
import { MemoryStore } from "./memory-store.ts";
import { keptCommands, waitingHere } from "./offline-session.ts";

const scanning = startOfflineSession({
  datasources: [],
  actions: [offlineAction(Api.command, { simulate: () => ({}), unit: ({ n }) => `V${n}` })],
});
const command = (n: number | string) => runRequest({ request: Api.command({ n }) });

/** The page is loaded again, with what the user did without a connection still on the device. */
async function restart(backend: ScriptedBackend, ...codes: (number | string)[]) {
  const device = newDevice();
  const before = drive({ send: backend.send, device });
  await before.run(scanning);
  await before.connect(false);
  await before.run(codes.map(command));
  const play = backend.answers["command"];
  backend.answers["command"] = new Refusal("", true);
  await before.connect(true);
  backend.answers["command"] = play;
  backend.log.length = 0;
  return { device, open: () => drive({ send: backend.send, device }) };
}

test("after a restart nothing overtakes what was kept, but for the session itself", async () => {
  const backend = new ScriptedBackend({ command: {}, second: null, startBreak: {} });
  const { open } = await restart(backend, 1, 2);
  backend.hold("command");
  const app = open();
  await app.run(runRequest({ request: Api.second({}) }));
  await app.run(runRequest({ request: ResourceApi.startBreak({ startBreakRequest: {} }) }));
  expect(backend.log.map((one) => one.operation)).toEqual(["command", "startBreak"]);
  backend.release("command");
  await app.settle();
  expect(backend.operations).toEqual(["command", "startBreak", "command", "second"]);
});

test("what was kept is as old as it is, though the clock is put right when the line is back", async () => {
  const ages: unknown[] = [];
  const app = drive({
    async send({ age }) {
      ages.push(age);
      return { answer: {} as never };
    },
  });
  await app.run(scanning);
  await app.connect(false);
  await app.run(command(1));
  await app.pass(600);
  app.putClock(-3600);
  await app.connect(true);
  expect(ages).toEqual([600]);
});

test("questions wait some seconds for the queue; what is shown is asked again when it is empty", async () => {
  let isReported = false;
  const backend = new ScriptedBackend({
    get: () => [{ key: isReported ? "reported" : "unknown" }],
    command: () => {
      isReported = true;
      return {};
    },
  });
  const { open } = await restart(backend, 1);
  backend.hold("command");
  const app = open();
  await app.open((values: { things: { value?: Thing[] | null } }) => {
    const things = requestModel(Api.get({}));
    values.things = things;
    const value = bound([things], (found) => found?.[0]?.key);
    return dialogView({ id: "list", header, content: [outputField({ id: "first", value })] });
  });
  await app.pass(4);
  expect(backend.sent("get")).toEqual([]);
  await app.pass(1);
  expect(app.show("first")).toBe("unknown");
  backend.release("command");
  await app.settle();
  expect(app.show("first")).toBe("reported");
});

test("a command that breaks the line each time goes out again after a pause, however often the line is back", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const { device, open } = await restart(backend, 1);
  backend.answers["command"] = new Refusal("", true);
  const app = open();
  const sent = async () => {
    for (let time = 0; time < 5; time++) {
      await app.connect(false);
      await app.connect(true);
    }
    return backend.operations.length;
  };
  expect(await sent()).toBe(2);
  await app.pass(30);
  expect(await sent()).toBe(3);
  expect(await sent()).toBe(0);
  backend.answers["command"] = {};
  await app.pass(300);
  expect(device.kept.commands.size).toBe(0);
});

/** The backend breaks on the first vehicle, and works for all others. */
const breaksOnFirst = ({ n }: { n: number }) => (n === 1 ? new Refusal("", true) : {});

test("one that never gets an answer stops nobody, not after a restart either; it is named, and goes out under its id", async () => {
  const backend = new ScriptedBackend({ command: breaksOnFirst, second: null });
  const { device, open } = await restart(backend, 1, 2, 1);
  const [{ request }] = [...device.kept.commands.values()] as [KeptCommand];
  let app = open();
  await app.settle();
  await app.pass(60);
  expect([backend.sent("command").at(-1), device.kept.commands.size]).toEqual([{ n: 2 }, 2]);
  expect(app.toasts).toEqual(["bxl.keptCommandsLeft|V1"]);

  app = open();
  await app.settle();
  backend.log.length = 0;
  backend.hold("command"); // it is tried again, and may take its time
  await app.pass(300);
  await app.run(runRequest({ request: Api.second({}) }));
  const [again] = backend.log;
  expect([again?.commandId, ...backend.operations]).toEqual([
    request.commandId,
    "command",
    "second",
  ]);
  expect(page.toasts.value.map(({ message }) => message)).toEqual(["bxl.keptCommandsLeft|V1"]);
  backend.answers["command"] = {};
  backend.release("command");
  await app.settle();
  expect([device.kept.commands.size, app.toasts]).toEqual([0, []]);
});

test("what was passed over is told until it has been read, and anew with more of it, or to the next user", async () => {
  const backend = new ScriptedBackend({ command: breaksOnFirst, logout: null });
  const { device, open } = await restart(backend, 1);
  const app = open();
  await app.settle();
  await app.pass(60);
  dismissToast(page.toasts.value[0]!);
  await app.run(scanning);
  await app.run(command(1)); // lines up behind the other
  expect([device.kept.commands.size, app.toasts]).toEqual([2, []]);
  await app.connect(false);
  await app.run([command(4), command(5), command(6)]);
  expect(waitingHere()).toBe(5);
  await app.run(logoutAction);
  expect(app.toasts).toEqual(["bxl.keptCommandsLeft|V1 (driver)\nV4 (driver)\nV5 (driver)\n+1"]);
  const next = drive({ send: backend.send, device, userName: "next" });
  await next.settle();
  expect(next.toasts).toEqual(["bxl.keptCommandsLeft|V1 (driver)"]);
});

test("photos that all break the line are told together, and read once", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("", true) });
  const app = drive({ send: backend.send });
  for (const n of [1, 2]) await app.run(sendPhotosBeside(`crate ${n}`, [Api.command({ n })]));
  await app.pass(60);
  expect(page.toasts.value.map(({ message }) => message)).toEqual([
    "bxl.keptCommandsLeft|crate 1\ncrate 2",
  ]);
  dismissToast(page.toasts.value[0]!);
  await app.pass(600);
  expect(page.toasts.value).toEqual([]);
});

test("what was kept for one backend waits for a sign-in there, and then names its user", async () => {
  const sent: (string | undefined)[][] = [];
  const send = async ({ operation, record, user }: BackendRequest<unknown>) => {
    const { n } = record as { n?: string };
    if (operation === "command") sent.push([n, user]);
    // Only a checker may do that.
    return user && n === "forbidden" ? { failure: { forbidden: true } } : { answer: {} };
  };
  const { device } = await restart(new ScriptedBackend(), "forbidden", "A");
  keepHost({ name: "B", address: "https://b.example" });
  let app = drive({ send, device });
  await app.settle();
  expect([sent, app.toasts]).toEqual([
    [],
    ["bxl.keptCommandsLeft|Vforbidden (driver)\nVA (driver)"],
  ]);

  keepHost({ name: "A", address: "" });
  app = drive({ send, device, userName: "next" });
  await app.settle();
  expect(sent.splice(0)).toEqual([
    ["forbidden", "driver"],
    ["A", "driver"],
  ]);
  // What waits for its own user keeps nobody else waiting.
  await app.run(runRequest({ request: Api.second({}) }));
  expect(app.toasts).toEqual(["bxl.keptCommandsLeft|Vforbidden (driver)"]);
  await app.run(beginSession({ userName: "driver", connectionType: "YMT", featureFlags: [] }));
  expect([sent, device.kept.commands.size]).toEqual([[["forbidden", undefined]], 0]);
});

test("whatever is about a unit waits for its photos, which then go at once; nothing else does", async () => {
  const photo = "A".repeat(20_000);
  const sent: unknown[] = [];
  const arrivals: (() => void)[] = [];
  const send = async ({ record }: BackendRequest<unknown>) => {
    const { n } = record as { n: number | string };
    const isPhoto = `${n}`.startsWith(photo);
    sent.push(isPhoto ? `photo ${`${n}`.at(-1)}` : n);
    if (isPhoto) await new Promise<void>((arrive) => arrivals.push(arrive));
    return { answer: {} };
  };
  const app = drive({ send });
  await app.connect(false);
  for (const [unit, n] of [
    ["V1", `${photo}1`],
    ["V2", `${photo}2`],
    ["V3", `${photo}3`],
    ["V3", "kept for V3"],
    ["V4", "kept for V4"],
  ] as const)
    await keptCommands().keep({ request: { ...Api.command({ n }), commandId: newId() }, unit });
  await app.connect(true);
  await app.run([runRequest({ request: Api.command({ n: "V4" }) }), command("V3")]);
  expect(sent.splice(0)).toEqual(["kept for V4", "photo 1", "V4", "photo 3"]);
  for (const arrive of [1, 0]) {
    arrivals[arrive]!();
    await app.settle();
  }
  expect(sent).toEqual(["kept for V3", "V3", "photo 2"]);
});

test("nobody waits long for photos on a weak line: they go up beside his work, one after the other, each once", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send, mayFail: true });
  await app.run(scanning);
  backend.hold("command");
  const saved: number[] = [];
  const save = (n: number) => {
    const request = Api.command({ n: `${"A".repeat(20_000)}${n}` });
    return app.run(beside(runRequest({ request, onSuccess: () => void saved.push(n) })));
  };
  await save(1);
  await app.pass(4);
  expect(saved).toEqual([]);
  await app.pass(1);
  await save(2);
  expect([saved, backend.log.length]).toEqual([[1, 2], 1]);
  backend.release("command");
  await app.settle();
  expect([backend.log.length, app.device.kept.commands.size]).toEqual([2, 0]);

  backend.hold("command");
  await save(3);
  await app.pass(5);
  backend.answers["command"] = new Refusal("", true);
  backend.release("command");
  await app.settle();
  backend.answers["command"] = {};
  await app.pass(30);
  const ids = backend.log.slice(2).map(({ commandId }) => commandId);
  expect([new Set(ids).size, app.device.kept.commands.size]).toEqual([1, 0]);

  backend.log.length = 0;
  backend.hold("command");
  app.device.kept.add = () => Promise.reject(new Error("The disk is full"));
  await save(4);
  await app.pass(5);
  expect(saved).toEqual([1, 2, 3]);
  backend.release("command");
  await app.settle();
  expect([saved, backend.log.length, app.toasts]).toEqual([[1, 2, 3, 4], 1, []]);
});

test("photos of item 1 hold up what is done to that item, not to slot 1", async () => {
  const backend = new ScriptedBackend({ command: {}, reportPositionScan: {} });
  backend.hold("command");
  const app = drive({ send: backend.send });
  await app.run(sendPhotosBeside("crate", [Api.command({ n: "photo" })], "1"));
  await app.run([
    beside(runRequest({ request: Api.command({ n: "1" }) })),
    runRequest({
      request: ResourceApi.reportPositionScan({
        reportedPositionScans: [{ newPosition: "B1", newSlot: "1" }],
      }),
    }),
  ]);
  expect(backend.operations).toEqual(["command", "reportPositionScan"]);
  backend.release("command");
  await app.settle();
  expect(backend.sent("command")).toEqual([{ n: "1" }]);
});

test("refused photos stay until their own user has pressed no: no step back, other page, sign-out or early tap deletes them", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("Store is full"), logout: null });
  let app = drive({ send: backend.send });
  const { device } = app;
  const left = () => [app.popover, device.kept.commands.size];
  await app.run(sendPhotosBeside("crate", [Api.command({ n: 1 }), Api.command({ n: 2 })]));
  expect(left()).toEqual([undefined, 2]); // no page is there yet
  await app.open(plain("a"));
  await app.tapUnseen("confirmation-no");
  await app.open(plain("b"));
  expect(left()).toEqual(["confirmation", 2]);
  await app.pass(1);
  await app.goBack();
  expect(left()).toEqual([undefined, 2]);
  await app.pass(60);
  expect(left()).toEqual(["confirmation", 2]);
  await app.run(logoutAction);

  app = drive({ send: backend.send, device, userName: "next" });
  await app.open(plain("a"));
  expect([left(), app.toasts]).toEqual([[undefined, 2], ["bxl.keptCommandsLeft|crate (driver)"]]);
  app = drive({ send: backend.send, device });
  await app.open(plain("a"));
  await app.answer(false);
  expect([left(), backend.sent("command").length]).toEqual([[undefined, 0], 6]);
});

test("who says yes while the store stays full is asked again after pauses that grow", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("Store is full") });
  const app = drive({ send: backend.send });
  await app.open(plain("a"));
  await app.run(sendPhotosBeside("crate", [Api.command({ n: 1 })]));
  for (const pause of [60, 120]) {
    await app.answer(true);
    await app.pass(pause - 1);
    expect(app.popover).toBe(undefined);
    await app.pass(1);
    expect(app.popover).toBe("confirmation");
  }
  expect(backend.sent("command")).toHaveLength(3);
});

test("who is asked about the photos of many things reads of the first, and finds the answers on the screen", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("Store is full") });
  const app = drive({ send: backend.send });
  await app.open(plain("a"));
  await app.connect(false);
  for (const n of [1, 2, 3, 4, 5, 5])
    await app.run(sendPhotosBeside(`crate ${n}`, [Api.command({ n })]));
  await app.connect(true);
  expect(textOf(topSurface()!.view.header.description)).toBe(
    "crate 1\ncrate 2\ncrate 3\n+2\nStore is full",
  );
});

test("refused photos that are meant again go out as a new command, also from a full disk", async () => {
  const answers = [new Refusal("Store is full"), {}];
  const backend = new ScriptedBackend({ command: () => answers.shift() });
  const app = drive({ send: backend.send });
  await app.open(plain("a"));
  await app.run(sendPhotosBeside("crate", [Api.command({ n: 1 })]));
  app.device.kept.add = () => Promise.reject(new Error("The disk is full"));
  await app.answer(true);
  const ids = backend.log.map(({ commandId }) => commandId);
  expect([new Set(ids).size, app.device.kept.commands.size]).toEqual([2, 0]);
});

test("a refusal stays until it has been tapped away, unless the same is accepted later", async () => {
  const answers = [new Refusal("Lane closed"), new Refusal("Slot taken"), {}];
  const backend = new ScriptedBackend({ command: () => answers.shift() });
  const { open } = await restart(backend, 1, 2, 2);
  const told = ["bxl.keptCommandRefused|V1|Lane closed"];
  for (const _ of ["at once", "after a restart"]) {
    const app = open();
    await app.settle();
    expect(app.toasts).toEqual(told);
  }
  const app = open();
  await app.settle();
  dismissToast(page.toasts.value[0]!);
  await app.settle();
  const last = open();
  await last.settle();
  expect(last.toasts).toEqual([]);
});

test("one that can't be read is named, and holds up nobody", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const { device, open } = await restart(backend, 1, 2, 3);
  device.kept.commands.set(1, { number: 1, unit: "V1" } as KeptCommand);
  const { read } = device.kept;
  device.kept.read = async (asked) => {
    if (asked.unit === "V2") throw new Error("Broken");
    return read.call(device.kept, asked);
  };
  const app = open();
  await app.settle();
  expect(backend.sent("command")).toEqual([{ n: 3 }]);
  const named = (unit: string) => `bxl.keptCommandRefused|${unit}|bxl.keptCommandUnreadable`;
  expect(page.toasts.value.map(({ message }) => message)).toEqual([named("V1"), named("V2")]);
  for (const toast of page.toasts.value) dismissToast(toast);
  await app.settle();
  expect(device.kept.commands.size).toBe(0);
});

test("what the device can't write down is not confirmed", async () => {
  const device = newDevice();
  const app = drive({ send: new ScriptedBackend({}).send, device, mayFail: true });
  await app.run(scanning);
  await app.connect(false);
  device.kept.add = () => Promise.reject(new Error("The disk is full"));
  let isConfirmed = false;
  await app.run(
    runRequest({
      request: Api.command({ n: 1 }),
      onSuccess: () => {
        isConfirmed = true;
      },
    }),
  );
  expect([isConfirmed, app.toasts]).toEqual([false, ["bxl.deviceKeepsNothing"]]);
});

test("who logs out reads how much is still to be sent", async () => {
  const backend = new ScriptedBackend({ command: {}, logout: null });
  const { open } = await restart(backend, 1, 2);
  backend.hold("command");
  const app = open();
  await app.run(logoutAction);
  await app.pass(1);
  expect(page.toasts.value.map(({ message }) => message)).toEqual(["bxl.keptCommandsLeft|2"]);
  backend.release("command");
  await app.settle();
  expect([app.front, app.toasts]).toEqual(["logindialog", []]);
});

/** The queue by itself, as a page on this device has it. */
function openQueue(store: MemoryStore, send: (n: number) => void, state = { isConnected: true }) {
  const kept = new KeptCommands({
    openStore: async () => store,
    send: async ({ record }) => ({ answer: send((record as { n: number }).n) }),
    isConnected: () => state.isConnected,
  });
  kept.beginSession({ host: "", user: "driver" });
  const keep = (n: number) => kept.keep({ request: { ...Api.command({ n }), commandId: `${n}` } });
  return { kept, keep };
}

test("two pages of one device: each keeps, one sends, and none deletes what it has not seen", async () => {
  drive({ send: new ScriptedBackend({}).send });
  const store = new MemoryStore();
  const state = { isConnected: false };
  const sent: number[] = [];
  const open = () => openQueue(store, (n) => sent.push(n), state);
  const [one, other] = [open(), open()];
  await one.keep(1);
  await other.keep(2);
  state.isConnected = true;
  await one.kept.sendAll();
  await one.keep(3);
  await other.kept.sendAll();
  expect([sent, store.commands.size]).toEqual([[1, 2, 3], 0]);
});

test("one that is given while another is being written, or while the last goes out, is not forgotten", async () => {
  drive({ send: new ScriptedBackend({}).send });
  const store = new MemoryStore();
  const sent: number[] = [];
  const { kept, keep } = openQueue(store, (n) => sent.push(n));
  void keep(1);
  expect(await kept.areWaiting()).toBe(true);
  let isFirst = true;
  store.alone = async (work) => {
    const done = await work();
    if (isFirst) await keep(2).then(() => void kept.sendAll());
    isFirst = false;
    return done;
  };
  await kept.sendAll();
  expect(sent).toEqual([1, 2]);
});

test("one that was lost alone goes out again as soon as the backend has shown that it is there, and later after a pause", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let tries = 0;
  let isThere = () => {};
  page.around.lookForBackend = () => new Promise<void>((known) => (isThere = known));
  const kept = new KeptCommands({
    openStore: async () => new MemoryStore(),
    send: async () => (++tries < 3 ? { failure: { unreachable: true } } : { answer: {} }),
    isConnected: () => true,
  });
  kept.beginSession({ host: "", user: "driver" });
  await kept.keep({ request: { ...Api.command({ n: 1 }), commandId: "1" } });
  const seen: number[] = [];
  const note = async (work: unknown) => {
    await work;
    await app.settle();
    seen.push(tries);
  };
  await note(kept.sendAll());
  await note(isThere());
  await note(app.pass(29));
  await note(app.pass(1));
  expect(seen).toEqual([1, 2, 2, 3]);
});

test("behind one that was passed over waits what has the same unit or key, and nothing else", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  const sent: number[] = [];
  let isBroken = true;
  const kept = new KeptCommands({
    openStore: async () => new MemoryStore(),
    async send({ record }) {
      const { n } = record as { n: number };
      if (n === 1 && isBroken) return { failure: { unreachable: true } };
      sent.push(n);
      return { answer: {} };
    },
    isConnected: () => true,
  });
  kept.beginSession({ host: "", user: "driver" });
  const all = [{ unit: "V1", key: "made" }, { unit: "V2" }, { key: "made" }, {}, { unit: "V1" }];
  const photo = "A".repeat(20_000);
  for (const [index, subjects] of all.entries()) {
    const record = { n: index + 1, ...(subjects.key && { photo }) };
    const request = { ...Api.command(record), commandId: `${index}` };
    await kept.keep({ request, ...subjects });
  }
  await kept.sendAll();
  await app.pass(60);
  expect(sent.splice(0)).toEqual([2, 4]);
  isBroken = false;
  await app.pass(300);
  expect(sent).toEqual([1, 5, 3]);
});
