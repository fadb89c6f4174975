import { expect, test } from "vitest";
import {
  beginSession,
  button,
  type DialogValues,
  dialogView,
  globalValues,
  hasAccessRight,
  logoutAction,
  observe,
  openDialog,
  requestModel,
  runRequest,
  sessionEnded,
  setDialogValue,
  setGlobalValues,
  showToast,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, note, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";

test("a logout during a running request: login dialog, nothing left, nothing late", async () => {
  const backend = new ScriptedBackend({ command: {}, logout: null });
  const app = drive({ send: backend.send });
  await app.run(setGlobalValues({ shared: "TRK-07" }));
  await app.open(() =>
    dialogView({
      id: "a",
      header,
      content: [
        button({
          id: "go",
          action: [
            runRequest({ request: Api.command({}) }),
            showToast({ message: "late" }),
            openDialog({ dialog: () => dialogView({ id: "late", header }) }),
          ],
        }),
        button({ id: "logout", action: logoutAction }),
      ],
    }),
  );
  backend.hold("command");
  await app.tap("go");
  await app.tap("logout");
  backend.release("command");
  await app.settle();
  expect([app.dialogs, app.toasts, globalValues.shared.value, Number(app.isLocked)]).toEqual([
    ["logindialog"],
    [],
    undefined,
    0,
  ]);
});

test("what the last user has left under way holds nothing back, and the login dialog goes on loading", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ command: {}, get: [] });
  const app = drive({ send: backend.send });
  const signIn = beginSession({ userName: "next", connectionType: "YMT", featureFlags: [] });
  await app.open(page("a", { go: runRequest({ request: Api.command({}), blocking: true }) }));
  backend.hold("command");
  await app.tap("go");
  sessionEnded();
  await app.settle();
  expect([app.front, app.toasts]).toEqual(["logindialog", ["bxl.connection.signedOut"]]);
  await app.open((values: DialogValues<{ key: string; things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({ key: values.key }), { dependsOn: [values.key] });
    observe([values.things], () => note(log, "loaded"));
    const buttons = { go: [setDialogValue(values.key, "A"), signIn] };
    return page("login", buttons, { onEntityUpdate: () => note(log, "told") })();
  });
  await app.tap("go");
  await app.push("X");
  expect([log, Number(app.isLocked)]).toEqual([["loaded", "loaded", "told"], 0]);
});

test("the end of the session is no news to whoever logs out", async () => {
  const backend = new ScriptedBackend({ logout: null });
  backend.hold("logout");
  const app = drive({ send: backend.send });
  await app.open(page("a", { out: logoutAction }));
  await app.tap("out");
  sessionEnded();
  backend.release("logout");
  await app.settle();
  expect([app.front, app.toasts]).toEqual(["logindialog", []]);
});

test("a right that is limited to reading opens nothing more; one without a level is not limited", () => {
  const items = [{ key: "A" }, { key: "B", accessLevel: "READONLY" as const }];
  const granted = (key: string) => [
    hasAccessRight(items, key),
    hasAccessRight(items, key, "READONLY"),
    hasAccessRight(items, key, "FULL"),
  ];
  expect([granted("A"), granted("B"), granted("b")]).toEqual([
    [true, true, true],
    [true, true, false],
    [false, false, false],
  ]);
});
