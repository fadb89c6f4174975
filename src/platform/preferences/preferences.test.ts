import { expect, test } from "vitest";
import { openUserPreferences, sendClientLogAction } from "#platform";
import { log } from "../feedback.ts";
import { drive, newDevice } from "../testing/drive.ts";
import { page } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { addressOf, currentHost, keepHost, readHost } from "./hosts.ts";
import { codeOf, scanPrefix, scanSuffix } from "./settings.ts";

test.each([
  ["yard.example", "https://yard.example"],
  [" HTTP://Yard.example:8080/app/ ", "http://yard.example:8080/app"],
  ["javascript:alert(1)", undefined],
  ["ftp://yard.example", undefined],
  ["https://driver:secret@yard.example", undefined],
  ["two words", undefined],
  ["", undefined],
])("the address %j is %s", (text, address) => {
  expect(addressOf(text)).toBe(address);
});

test.each([
  [
    '{"name":"Hall 3","address":"yard.example","tenant":7,"other":1}',
    { name: "Hall 3", address: "https://yard.example", tenant: "7" },
  ],
  ["https://yard.example/", { name: "yard.example", address: "https://yard.example" }],
  ["WTMSA0062VR263610", undefined],
  ["null", undefined],
])("the code %s of a host", (code, host) => {
  expect(readHost(code)).toEqual(host);
});

test("a user adds a host from its code, works on it, changes it and takes it back", async () => {
  const device = newDevice();
  const start = () => {
    const app = drive({ send: new ScriptedBackend({}).send, device });
    return app;
  };
  const app = start();
  await app.open(page("below"));
  await app.run(openUserPreferences());
  await app.tap("create-host");
  await app.tap("save-host");
  expect(app.front).toBe("host"); // name and address are missing
  await app.scan("4711");
  expect(app.toasts).toContain("bxl.host.unreadable");
  await app.scan('{"name":"Hall 3","address":"yard.example"}');
  expect(app.control("host-address").data.value).toBe("https://yard.example");
  await app.tap("save-host");
  expect([app.front, app.toasts, currentHost().name]).toEqual([
    "user-preferences",
    ["bxl.host.afterLogin"],
    "Hall 3",
  ]);

  await app.tap("edit-host");
  await app.type("host-address", "yard.example/new");
  await app.tap("save-host");
  start(); // the page was loaded again
  expect(currentHost()).toMatchObject({ name: "Hall 3", address: "https://yard.example/new" });

  const later = start();
  await later.open(page("below"));
  await later.run(openUserPreferences());
  await later.tap("edit-host");
  await later.tap("delete-host");
  await later.answer(true);
  expect([later.front, currentHost().name]).toEqual(["user-preferences", ""]);
});

test("of two tenants on one server the chosen one is edited; without it the other one holds", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  for (const tenant of ["north", "south"])
    keepHost({ name: tenant, address: "https://yard.example", tenant });
  await app.open(page("below"));
  await app.run(openUserPreferences());
  await app.tap("edit-host");
  expect(app.control("host-tenant").shownText).toBe("south");
  await app.tap("delete-host");
  await app.answer(true);
  expect([app.control("host").shownText, currentHost().tenant]).toEqual(["north", "north"]);
});

test("the log is shown and sent, the newest line first", async () => {
  const backend = new ScriptedBackend({ sendClientLog: null });
  const app = drive({ send: backend.send });
  await app.open(page("below"));
  log.info("first line");
  log.info("second line");
  await app.run(openUserPreferences({ clientLogAction: sendClientLogAction() }));
  await app.tap("send-logs");
  const [sent] = backend.sent("sendClientLog") as { log: string }[];
  expect(sent!.log).toMatch(/first line\n.* second line$/);
  await app.tap("show-logs");
  expect(app.rows("log-lines")[0]!.text("title")).toBe("second line");
});

test("what a scanner puts around a code is taken off", () => {
  drive({ send: new ScriptedBackend({}).send });
  scanPrefix.value = "]C";
  scanSuffix.value = "$";
  expect(["]C4711$", "4711", "$", "]C$"].map(codeOf)).toEqual(["4711", "4711", "", ""]);
});
