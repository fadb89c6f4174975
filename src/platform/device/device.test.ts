import { expect, test, vi } from "vitest";
import {
  callNumber,
  connectionInfoModel,
  type DialogValues,
  dialogView,
  does,
  lastGpsPosition,
  logoutAction,
  observe,
  openDialog,
  openUrl,
  printable,
  printFromTemplate,
  printLabel,
  setOnlineState,
  startGpsTracking,
  startOfflineSession,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, note, page } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { fillLabel } from "./printing.ts";
import {
  BrantelScannerWeb,
  MotionDetectionWeb,
  RN5ManagedConfigWeb,
  ZebraPrinterWeb,
} from "./web-refusals.ts";

const bare = () => drive({ send: new ScriptedBackend({}).send });

// ---- Position

test("one tracker follows a dialog's switch, outlives its redraws and ends with it", async () => {
  const app = bare();
  await app.open(page("below"));
  let values!: DialogValues<{ isGpsEnabled?: boolean }>;
  await app.run(
    openDialog({
      dialog: (its: typeof values) => {
        values = its;
        startGpsTracking(its);
        startGpsTracking(its, 90);
        return dialogView({ id: "scan", header });
      },
    }),
  );
  const located = [app.isLocated];
  for (const isEnabled of [true, false, true]) {
    await app.set(values.isGpsEnabled, isEnabled);
    located.push(app.isLocated);
  }
  await app.moveTo(53.1, 8.2, 4);
  const first = lastGpsPosition();
  await app.pass(90);
  const stillGood = lastGpsPosition();
  await app.pass(1);
  await app.goBack();
  expect({ located, first, stillGood, late: lastGpsPosition(), after: app.isLocated }).toEqual({
    located: [false, true, false, true],
    first: { latitude: 53.1, longitude: 8.2, accuracy: 4 },
    stillGood: first,
    late: undefined,
    after: false,
  });
});

test("no fix is the middle of the ocean", async () => {
  const app = bare();
  await app.open((values: DialogValues<{ isGpsEnabled?: boolean }>) => {
    values.isGpsEnabled.value = true;
    startGpsTracking(values);
    return dialogView({ id: "scan", header });
  });
  await app.moveTo(0, 8.2);
  expect(lastGpsPosition()).toBeUndefined();
});

// ---- Labels

test.each([
  ["^FD{VIN}^FS{VIN}", { "{VIN}": "W1" }, "^FDW1^FSW1"],
  // a value that looks like a placeholder; names that begin alike; regular signs in a name
  ["{A}|{A_B}|$A|$AB", { "{A}": "{A_B}", "{A_B}": "2", $A: 0, $AB: "4" }, "{A_B}|2|0|4"],
  ["{DTS}{constructor}{NOBODY_1}.", { "{DTS}": null }, "{constructor}."],
])("label %j with %j", (template, values, printed) => {
  expect(fillLabel(template, values)).toBe(printed);
});

test("a scanned text can't speak to the printer", () => {
  expect(printable("J^XZ\u001b~Müller\r\n 7")).toBe("JXZMüller 7");
});

test("a failed print is told, and what follows is done all the same", async () => {
  const backend = new ScriptedBackend({
    getPrintingTemplate: { printingTemplate: { template: "{VIN}" } },
  });
  const log: unknown[] = [];
  const app = drive({ send: backend.send });
  await app.open(page("a"));
  const parameters = { "{VIN}": "W1" };
  const print = [
    printFromTemplate({ useCase: "LINKVINTODRIVER", parameters, onSuccess: note(log, "printed") }),
    note(log, "shown"),
  ];
  await app.run(print);
  app.hasPrinter = false;
  await app.run(print);
  const told = app.toasts;
  await app.run(
    printLabel({ label: "{VIN}", parameters, onError: () => note(log, "handled by the dialog") }),
  );
  backend.answers["getPrintingTemplate"] = new Refusal("No template");
  await app.run(print);
  expect([app.printed, log, told, app.toasts]).toEqual([
    ["W1"],
    ["printed", "shown", "shown", "handled by the dialog", "shown"],
    ["bxl.printing.failed"],
    ["No template"],
  ]);
});

// ---- Beside the app

test("only pages are opened, and only digits are dialled", async () => {
  const app = bare();
  await app.open(page("a"));
  for (const url of [
    " https://yard.example/a?b#c ",
    "http://10.0.0.7",
    "javascript:alert(1)",
    "file:///etc",
    "intent://x",
    "/path",
    undefined,
  ])
    await app.run(openUrl({ url }));
  await app.run([callNumber("+49 (0)421 / 55-12"), callNumber("*21#"), callNumber("none")]);
  expect(app.opened).toEqual([
    "https://yard.example/a?b#c",
    "http://10.0.0.7",
    "tel:+4904215512",
    "tel:*21%23",
  ]);
  expect(app.toasts).toContain("bxl.openUrl.refused");
});

// ---- Connection

test("offline by choice or by nature is one state; the sources are read before, and a logout ends the choice", async () => {
  const backend = new ScriptedBackend({ get: [], logout: null });
  const app = drive({ send: backend.send });
  const log: unknown[] = [];
  await app.open(() => {
    observe([connectionInfoModel()], ({ connected }) => note(log, connected));
    return dialogView({ id: "a", header });
  });
  await app.run(startOfflineSession({ datasources: [Api.get({})], actions: [] }));
  await app.run([setOnlineState({ online: true }), does(() => log.push("still"))]);
  backend.log.length = 0;
  await app.run(setOnlineState({ online: false }));
  expect(backend.operations).toEqual(["get"]);
  await app.connect(false);
  await app.connect(true);
  await app.run(setOnlineState({ online: true }));
  await app.connect(false);
  await app.run(setOnlineState({ online: false }));
  expect(backend.operations).toEqual([]);
  await app.connect(true);
  const chosen = connectionInfoModel().value.connected;
  await app.run(logoutAction);
  expect([log, chosen, connectionInfoModel().value.connected]).toEqual([
    [true, "still", false, true, false],
    false,
    true,
  ]);
});

// ---- In a browser

const zebra = new ZebraPrinterWeb();
const brantel = new BrantelScannerWeb();
const managed = new RN5ManagedConfigWeb();
const notOnWeb = "Not implemented for web";
test.each<[name: string, call: () => Promise<unknown>, reason: string]>([
  ["getConfiguredServers", managed.getConfiguredServers, "android only"],
  ["getPreferences", managed.getPreferences, "android only"],
  ["getRN5Config", managed.getRN5Config, "android only"],
  ["connect", zebra.connect, notOnWeb],
  ["disconnect", zebra.disconnect, notOnWeb],
  ["discover", zebra.discover, notOnWeb],
  ["isConnected", zebra.isConnected, notOnWeb],
  ["print", zebra.print, notOnWeb],
  ["printerStatus", zebra.printerStatus, notOnWeb],
  ["scan", brantel.scan, "Method not implemented. Android only!"],
])("%s refuses with a plain text", async (_, call, reason) => {
  await expect(call()).rejects.toBe(reason);
});

test("the printer echoes, and motion detection raises at the call itself", async () => {
  const echo = vi.spyOn(console, "log").mockImplementation(() => {});
  expect(await zebra.echo("")).toBe("");
  expect(echo).toHaveBeenCalledWith("ECHO", "");
  echo.mockRestore();
  const motion = new MotionDetectionWeb();
  for (const call of [() => motion.start({}), motion.stop, motion.isRunning])
    expect(call).toThrow(new Error("Method not implemented."));
});
