import { expect, test } from "vitest";
import {
  button,
  dialogView,
  globalValues,
  logoutAction,
  openDialog,
  runRequest,
  setGlobalValues,
  showToast,
} from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { Api, header } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";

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
