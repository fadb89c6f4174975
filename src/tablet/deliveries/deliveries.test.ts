import { expect, test } from "vitest";
import { type Icon, modelOf } from "#platform";
import { textOf } from "#platform/models/bound.ts";
import { drive } from "#platform/testing/drive.ts";
import type { PositionSlotOptions } from "#platform/views/places.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../yard/terminal.ts";
import shared from "../../texts/shared/en.json";
import tablet from "../../texts/tablet/en.json";
import { deliveryActionButtons } from "./delivery-action-bar.ts";
import { deliveryActionColor } from "./delivery-detail-dialog.ts";
import { DeliveryListDialog } from "./delivery-list-dialog.ts";
import { DeliveryOverviewDialog } from "./delivery-overview-dialog.ts";

/** Who sends the trucks to their positions, at a tablet on the wall. */
function dispatcher({
  flags = ["DELVIERYCALLNEXTPOSITION"],
  change,
}: {
  flags?: FeatureFlag[];
  change?: (terminal: Terminal) => void;
} = {}) {
  const rights = ["ZIB_TERMINAL_TAB_LOADINGSITE", "ZIB.DELIVERY.LOCK"] as const;
  const backend = yard({ rights: [...rights], flags, change });
  const app = drive({ send: backend.send, rights, flags, catalogues: [tablet, shared] });
  /** What stands in the slots of a place, with the signs for what happens there. */
  const at = (place: string) =>
    app
      .controls(place)[0]!
      .allInside()
      .map((slot) =>
        (slot.options as PositionSlotOptions).standing
          .map(({ info: { title, icon } }) => `${textOf(title)} ${(icon as Icon).over?.glyph}`)
          .join(),
      );
  return { backend, app, at };
}

test("a truck that was called stands at its new place on the overview, and leaves it as soon as it is done", async () => {
  const { app, at } = dispatcher({
    change: ({ deliveries }) => deliveries[1]!.actions.pop(),
  });
  await app.open(DeliveryListDialog);
  await app.tap("delivery", 1);
  await app.tap("call");
  await app.tap("call-next-pos-button");
  expect(app.show("delivery-state")).toBe("Called to Dock 1");
  await app.tap("switch-to-overview");
  expect([at("D1"), at("D2")]).toEqual([["OL TR 117 forward", ""], ["HH AK 2290 play"]]);

  await app.tap("D1-1");
  await app.tap("arrive");
  await app.tap("actionstart");
  expect([app.toasts.at(-1), app.control("arrive").isEnabled]).toEqual([
    "Unloading successfully started!",
    false,
  ]);
  await app.tap("complete-action");
  expect([app.dialogs, at("D1")]).toEqual([["delivery-overview"], ["OL TR 117 check", ""]]);
});

test("trucks that share a slot are listed as they stand now", async () => {
  const { backend, app, at } = dispatcher({
    change: ({ deliveries: [, second] }) =>
      Object.assign(second!, { deliveryState: "CALLED", nextPosition: "D2", nextSlot: 1 }),
  });
  await app.open(DeliveryOverviewDialog);
  expect(at("D2")).toEqual(["OL TR 117 forward,HH AK 2290 play"]);
  await app.tap("D2-1");
  expect(app.controls("delivery-card")).toHaveLength(2);
  backend.change(({ deliveries }) => {
    deliveries[1]!.nextPosition = "D1";
  });
  await app.refresh();
  await app.tap("delivery-card");
  await app.tap("complete-action");
  // It has another action.
  expect([app.front, app.show("delivery-state")]).toEqual([
    "delivery-detail-dialog",
    "Action finished on Dock 2",
  ]);
});

test("a lock and an event are recorded as the form says", async () => {
  const { backend, app } = dispatcher();
  await app.open(DeliveryListDialog);
  await app.tap("delivery", 1);
  await app.tap("leftbutton");
  await app.tap("delivery-lock");
  await app.choose("delivery-lock-position", "Dock 2");
  await app.type("lockedFrom", undefined);
  expect(app.control("delivery-lock-button").isEnabled).toBe(false);
  await app.type("lockedFrom", "2027-01-01T09:00:00.000Z");
  await app.tap("delivery-lock-button");
  expect(backend.sent(DeliveryApi.lockDelivery)).toEqual([
    {
      transportId: "DL-2",
      deliveryLockRequest: {
        lockingType: "MANUAL",
        position: "D2",
        lockedFrom: "2027-01-01T09:00:00.000Z",
        automaticUnlock: false,
      },
    },
  ]);
  expect([app.front, app.controls("call")]).toEqual(["delivery-detail-dialog", []]);

  await app.tap("leftbutton");
  expect([app.controls("delivery-lock"), app.controls("delivery-unlock")]).toEqual([[], []]);
  await app.tap("delivery-create-event");
  await app.tap("create-event-dialog-button");
  await app.choose("select-eventtype", "Papers are missing");
  backend.next(DeliveryApi.createEvent).losesAnswer();
  await app.tap("create-event-button");
  expect(app.control("select-eventtype").isReadonly).toBe(true);
  await app.tap("create-event-button");
  expect(app.rows("events-list").map((row) => row.text("title" as never))).toEqual([
    "Papers are missing",
  ]);
});

// ---- Rules

const unload = { key: "1", actionState: "OPEN", actionType: "Unloading" } as DeliveryAction;
const truck = (fields: Partial<Delivery>): Delivery => ({
  key: "DL",
  deliveryState: "ATPLANT",
  actions: [unload],
  ...fields,
});

test.each<[Partial<Delivery>, boolean, string]>([
  [{ deliveryState: "PLANNED" }, true, "direct-entry"],
  [{ deliveryState: "PLANNED" }, false, "leftbutton middleButton arrive"],
  [{ actions: [] }, true, "leftbutton middleButton arrive"],
  [{ allowedActions: ["CALL", "ACTIONSTOP"] }, true, "leftbutton call arrive"],
  [{ allowedActions: ["NEXTACTIONSTART"] }, true, "leftbutton actionstart arrive"],
  [
    { allowedActions: ["NEXTACTIONSTART", "ACTIONSTOP"] },
    true,
    "leftbutton complete-action arrive",
  ],
])("buttons of %j, direct entry: %s", (fields, entersDirectly, expected) => {
  const buttons = deliveryActionButtons(
    truck(fields),
    modelOf(null),
    { entersDirectly, callsNextPosition: false },
    [],
  );
  expect(buttons.map(({ id }) => id).join(" ")).toBe(expected);
});

test.each<[DeliveryAction["actionState"], Partial<Delivery>, boolean, string]>([
  ["OPEN", { locked: true }, true, "dark-orange"],
  ["OPEN", { locked: true }, false, "light-grey"],
  ["OPEN", { deliveryState: "CALLED" }, true, "light-blue"],
  ["OPEN", { deliveryState: "ATPOSITION" }, true, "light-purple"],
  ["OPEN", {}, true, "light-grey"],
  ["INPROGRESS", {}, true, "dark-blue"],
  ["INPROGRESS", {}, false, "light-grey"],
  ["COMPLETED", {}, false, "green"],
])("a card that is %s, %j, current: %s", (actionState, fields, isCurrent, color) => {
  expect(deliveryActionColor({ ...unload, actionState }, truck(fields), isCurrent)).toBe(color);
});
