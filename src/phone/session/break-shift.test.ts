import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { yard } from "#yard";
import phoneTexts from "../../texts/phone/en.json";
import sharedTexts from "../../texts/shared/en.json";
import { phone } from "../phone.ts";

test("three breaks of a driver: ended by him, by the office, and with the resource taken away", async () => {
  const backend = yard({
    isSignedIn: false,
    role: "DRIVER",
    rights: ["ZIB.BREAK", "ZIB.SEND_MESSAGE"],
    flags: ["USEDURATIONINBREAKUSECASE"],
    change({ orders, positions, resources }) {
      orders.length = 0;
      resources.splice(1);
      positions.push({ code: "P-200", gps: positions[0]!.gps });
    },
  });
  const app = drive({
    send: backend.send,
    definition: phone,
    catalogues: [sharedTexts, phoneTexts],
  });
  backend.onUpdate((entity, id) => void app.push(entity.toLowerCase(), id));
  const resource = backend.terminal.resources[0]!;
  const beginBreak = async () => {
    await app.tap("startbreak");
    await app.choose("selectbreakreason", "Lunch");
    await app.type("startbreak-duration", "12.7");
    app.tapNow("start-break-button");
    app.tapNow("start-break-button");
    await app.settle();
  };

  await app.open(phone.loginDialog);
  await app.type("user-name", "driver");
  await app.type("password", "password");
  await app.tap("login");
  await app.tap("login-action");
  await app.choose("resource-position", "Lane A1");
  await app.tap("login-resource-action");
  expect(app.front).toBe("start-dialog");

  await beginBreak();
  expect(backend.sent(ResourceApi.startBreak)).toEqual([
    { startBreakRequest: { breakReason: "LUNCH", duration: 12 } },
  ]);
  expect([app.dialogs, app.ribbon, app.hasMenu]).toEqual([
    ["end-break-dialog"],
    { title: "Lunch", description: "0 of 12 min" },
    false,
  ]);
  backend.log.length = 0;
  await app.choose("endbreak-position", "P-200");
  await app.tap("end-break-button");
  expect(backend.log.map(({ operation }) => operation)).toEqual([
    "endBreakAtPosition",
    "getResourceInformation",
  ]);
  expect(backend.sent(ResourceApi.endBreakAtPosition)).toEqual([
    { endBreakRequest: { position: "P-200" } },
  ]);
  expect(app.front).toBe("start-dialog");

  await beginBreak();
  await app.tap("send-message");
  backend.change(() => {
    resource.break = undefined;
  });
  await app.settle();
  expect(app.dialogs).toEqual(["start-dialog"]);

  await beginBreak();
  backend.every(ResourceApi.getResourceInformation).holds();
  await app.push("resourceinformation");
  await app.pass(29);
  expect(app.toasts).toEqual([]);
  await app.pass(1);
  expect(app.toasts).toEqual(["Can't be shown now"]);
  expect(app.dialogs).toEqual(["end-break-dialog"]);

  backend.heal(ResourceApi.getResourceInformation);
  backend.change(() => {
    resource.user = undefined;
  });
  await app.settle();
  expect(app.dialogs).toEqual(["logindialog"]);
  expect(backend.sent(LoginApi.logout)).toHaveLength(1);
});
