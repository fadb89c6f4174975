import { expect, test } from "vitest";
import { connectionInfoModel, globalValues, openDialog } from "#platform";
import { app as layer } from "#platform/app.ts";
import { type DriveOptions, drive } from "#platform/testing/drive.ts";
import { ActionGroupApi } from "#services/resources/action-group-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { type ScenarioOptions, yard } from "#yard";
import {
  ActionButtonsDialog,
  CallContactDialog,
  ChangePositionDialog,
  NumberOfResourcesPerLocationDialog,
  OfflineSettingDialog,
  PositionCheckDialog,
  SendMessageDialog,
  YmtHomeDialog,
} from "../openers.ts";

function driver(options: Partial<DriveOptions> = {}, scenario: ScenarioOptions = {}) {
  const backend = yard({ resource: "TRK-2", ...scenario });
  return { backend, app: drive({ send: backend.send, ...options }) };
}

test("a message needs a text and somebody to read it", async () => {
  const { backend, app } = driver();
  await app.open(SendMessageDialog);
  expect(app.control("send-message-action").isEnabled).toBe(false);
  const readyMade = backend.terminal.catalogues.messages[0]!;
  await app.choose("send-message-dialog-selectmessage", readyMade);
  await app.type("message", "Gate 4 is blocked");
  await app.choose("send-message-dialog-selectmessage", readyMade);
  expect(app.control("message").shownText).toBe(readyMade);
  await app.type("message", "Gate 4 is blocked");
  await app.tap("send-message-action");
  expect(backend.terminal.messages).toEqual([]); // who is to read it?

  await app.choose("message-receiver", "Gate");
  await app.tap("send-message-action");
  expect(backend.terminal.messages).toEqual([
    { from: "chief", to: "GATE", text: "Gate 4 is blocked" },
  ]);
  expect(app.toasts).toContain("zib.messageHasBeenSent");
  expect(app.front).toBe("start-dialog");
});

test("the only receiver is chosen already", async () => {
  const { app } = driver({}, { change: (terminal) => terminal.messageReceivers.splice(1) });
  await app.open(SendMessageDialog);
  expect(app.control("message-receiver").shownText).toBe("Dispatch");
});

test("a refused change of position keeps the choice", async () => {
  const { backend, app } = driver();
  await app.open(ChangePositionDialog);
  expect(app.show("current-position")).toBe("Lane B1");
  await app.choose("new-position", "Lane A2");
  backend.next(ResourceApi.setContext).fails({ message: "Lane closed" });
  await app.tap("change-position-button");
  expect([app.front, app.toasts]).toEqual(["change-position-dialog", ["Lane closed"]]);
  await app.tap("change-position-button");
  expect(backend.resource?.position).toBe("A2");
  expect(app.front).toBe("start-dialog");
});

test("a position tells what stands there", async () => {
  const { backend, app } = driver();
  const unit = backend.terminal.units.find(({ place }) => place && "position" in place)!;
  const position = (unit.place as { position: string }).position;
  await app.open(PositionCheckDialog);
  expect(app.control("position-confirm-action").isEnabled).toBe(false);
  await app.choose("position-check-select", `Lane ${position}`);
  await app.tap("position-confirm-action");
  expect(app.show("position-code")).toBe(position);
  expect(app.rows("position-units").map((row) => row.text("title"))).toContain(unit.key);
  await app.goBack();
  expect(app.control("position-check-select").shownText).toBe(`Lane ${position}`);
});

test("contacts are found by any of their words, and called", async () => {
  const { app } = driver();
  await app.open(CallContactDialog);
  expect(app.rows("contact-list")).toHaveLength(3);
  await app.type("contact-list-search", "accident");
  expect(app.rows("contact-list").map((row) => row.text("title"))).toEqual(["Safety"]);
  await app.tap("call-2");
  expect(app.opened).toEqual(["tel:+495550112"]);

  expect(app.controls("call-phone-number")).toEqual([]);
  await app.openTab("phone-tab");
  await app.type("phone-number", "0555 (01) 13");
  await app.tap("call-phone-number");
  expect(app.opened.at(-1)).toBe("tel:05550113");
});

test("the offline switch works on while another dialog is in front", async () => {
  const { app } = driver();
  await app.open(OfflineSettingDialog);
  await app.type("online-switch", true);
  expect(connectionInfoModel().value.connected).toBe(false);
  await app.run(openDialog({ dialog: SendMessageDialog }));
  await app.set(globalValues.online, false);
  expect(connectionInfoModel().value.connected).toBe(true);
});

test("a button of the terminal asks for what it needs, and the buttons are read again", async () => {
  const { backend, app } = driver();
  await app.open(ActionButtonsDialog);
  await app.tap("OPEN");
  expect(app.toasts).toEqual(["Open gate: done"]);
  const slow = { responsetype: "WARNING", message: "The gate is slow today" } as const;
  backend.next(ActionGroupApi.performAction).answers(slow);
  await app.tap("OPEN");
  expect(layer.toasts.value).toMatchObject([{ type: "WARNING", message: slow.message }]);

  await app.tap("CALL");
  await app.tap("action-button-execute");
  expect(backend.sent(ActionGroupApi.performAction)).toHaveLength(2);
  await app.type("plate", "HH-AB 12");
  await app.tap("action-button-execute");
  expect(backend.sent(ActionGroupApi.performAction).at(-1)).toEqual({
    key: "CALL",
    request: { inputs: [{ key: "plate", value: "HH-AB 12" }] },
  });
  expect(app.front).toBe("action-buttons");
  expect(backend.sent(ActionGroupApi.getGroupedActions)).toHaveLength(4);
});

test("resources are counted per location", async () => {
  const { app } = driver();
  await app.open(NumberOfResourcesPerLocationDialog);
  const [row] = app.rows("number-of-resources-per-location-list");
  expect([row!.text("identifier"), row!.text("title")]).toEqual(["TRUCK", "1"]);
});

test("the next order is called, and the list shows what there is to do", async () => {
  const { backend, app } = driver({ rights: ["ZIB.ZJ.BEST_ORDER"] });
  await app.open(YmtHomeDialog);
  backend.next(ResourceApi.callOrder).answers({ assignResult: "FAILED" });
  await app.tap("stnextorder");
  expect([app.front, app.toasts]).toEqual(["ymthome-dialog", ["zib.noOrders"]]);
  await app.tap("stnextorder");
  expect(app.dialogs).toEqual(["assignedordersdialog"]);
});

test("a role without rights has an empty home screen", async () => {
  const { app } = driver();
  await app.open(YmtHomeDialog);
  expect(app.controls("stnextorder")).toEqual([]);
});
