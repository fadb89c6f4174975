import { expect, test } from "vitest";
import { modelOf, type Tag } from "#platform";
import { app as layer } from "#platform/app.ts";
import { textOf } from "#platform/models/bound.ts";
import { drive } from "#platform/testing/drive.ts";
import { tick } from "#platform/views/lists.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../yard/terminal.ts";
import phone from "../../texts/phone/en.json";
import shared from "../../texts/shared/en.json";
import { CurrentDeliveriesDialog } from "./current-deliveries-dialog.ts";
import { type DeliveryFeatures, deliveryActionButtons } from "./delivery-action-bar.ts";
import { GateTaskStep } from "./delivery-rows.ts";
import { SelectWorkingAreasDialog, selectedWorkingAreas } from "./working-areas.ts";

/** A loader with a phone. */
function loader({
  flags = ["DELVIERYCALLNEXTPOSITION"],
  rights: more = [],
  change,
}: {
  flags?: FeatureFlag[];
  rights?: AccessRight[];
  change?: (terminal: Terminal) => void;
} = {}) {
  const rights: AccessRight[] = ["ZIB.LOADINGSITE", ...more];
  const backend = yard({ rights, flags, change });
  const app = drive({ send: backend.send, rights, flags, catalogues: [phone, shared] });
  const buttons = () =>
    app
      .control("delivery-action-bar")
      .allInside()
      .map(({ id }) => id);
  const truck = (key = "DL-2") => backend.terminal.deliveries.find((one) => one.key === key)!;
  return { backend, app, buttons, truck };
}

test("a truck is called, arrives, is unloaded, and loaded elsewhere", async () => {
  const { backend, app, buttons, truck } = loader();
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
  expect(buttons()).toEqual(["delivery-call-nextpos", "start-action"]);

  await app.tap("delivery-call-nextpos");
  expect(app.textIn("next-position")).toBe("Dock 1");
  await app.tap("call-next-pos-button");
  expect(backend.sent(DeliveryApi.callNextPos)).toEqual([
    { key: "DL-2", deliveryCallRequest: { nextPosition: "D1", nextAction: "A1" } },
  ]);
  await app.tap("confirm-arrival");
  await app.tapAgain("start-action"); // it has taken the place of the arrival
  expect([
    backend.sent(DeliveryApi.deliveryArrived),
    backend.sent(DeliveryApi.deliveryActionStarted),
  ]).toMatchObject([[{ key: "DL-2" }], []]);
  await app.tap("start-action");
  await app.tap("complete-action");
  expect([app.show("delivery-state"), buttons()]).toEqual([
    "Action finished at D1",
    ["delivery-call-nextpos"],
  ]);

  await app.tap("delivery-call-nextpos");
  await app.tap("call-next-pos-button");
  await app.tap("confirm-arrival");
  await app.tap("start-action");
  await app.tap("complete-action");
  expect([app.front, app.control("action-complete-button").isEnabled]).toEqual([
    "inner-delivery-loading-dialog",
    false,
  ]);
  await app.choose("loading-state-select", "Full");
  await app.tap("action-complete-button");
  expect(backend.sent(DeliveryApi.deliveryActionCompleted)).toEqual([
    { key: "A1" },
    { key: "A2", newLoadingState: "FULL" },
  ]);
  expect(app.dialogs).toEqual(["current-deliveries-dialog"]);
  expect(truck().deliveryState).toBe("ACTIONFINISHED");
  const states = app
    .rows("deliveries-overview")
    .map((row) => (row.get("tags" as never) as Tag[])[0]);
  expect(states.map((state) => state && textOf(state.value))).toContain("Action finished at D2");
});

test("what a colleague has done meanwhile is said, and the buttons follow it", async () => {
  const { backend, app, buttons, truck } = loader();
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
  backend.change(() => {
    truck().deliveryState = "ACTIONINPROGRESS";
    truck().actions[0]!.actionState = "INPROGRESS";
  });
  await app.tap("start-action");
  expect([app.toasts, buttons()]).toEqual([
    ["DL-2 is being worked at"],
    ["cancel-action", "complete-action"],
  ]);
  backend.next(DeliveryApi.deliveryActionCompleted).losesAnswer();
  await app.tap("complete-action");
  expect(app.toasts).toHaveLength(1);
  await app.tap("complete-action");
  expect([app.toasts, buttons()]).toEqual([
    ["Unload successfully finished"],
    ["delivery-call-nextpos"],
  ]);
});

test("how an action ends is asked when it ends: not what was true of the one before", async () => {
  const { backend, app } = loader({ change: ({ deliveries }) => deliveries[1]!.actions.shift() });
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
  await app.tap("start-action");
  backend.next(DeliveryApi.getDeliveryDetail).losesAnswer();
  await app.tap("complete-action");
  expect([app.front, backend.sent(DeliveryApi.deliveryActionCompleted)]).toEqual([
    "delivery-detail-dialog",
    [],
  ]);
  await app.tap("complete-action");
  expect(app.front).toBe("inner-delivery-loading-dialog");
  backend.next(DeliveryApi.deliveryActionCompleted).fails({ message: "It is finished" });
  backend.change(({ deliveries }) => {
    deliveries[1]!.actions[0]!.actionState = "COMPLETED";
  });
  await app.choose("loading-state-select", "Full");
  await app.tap("action-complete-button");
  expect([app.front, app.toasts]).toEqual([
    "delivery-detail-dialog",
    ["It is finished", "No longer available: Load"],
  ]);
});

test("a delivery that the office takes away closes with a word", async () => {
  const { backend, app } = loader();
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
  await app.tap("delivery-call-nextpos");
  backend.change((terminal) => {
    terminal.deliveries = terminal.deliveries.filter(({ key }) => key !== "DL-2");
  });
  await app.tap("call-next-pos-button");
  expect([app.front, app.toasts]).toEqual([
    "delivery-call-nextpos-dialog",
    ["Delivery DL-2 is unknown"],
  ]);
  await app.goBack();
  expect([app.dialogs, app.toasts]).toEqual([
    ["current-deliveries-dialog"],
    ["No longer available: DL-2"],
  ]);
});

test("a truck that stands elsewhere", async () => {
  const { backend, app, truck } = loader({ flags: [] });
  // The office has closed it since.
  await app.set(selectedWorkingAreas(), [{ code: "CLOSED", name: "Dock 9" }]);
  await app.open(SelectWorkingAreasDialog);
  await app.choose("working-areas", "Dock 2");
  await app.tap("select-working-areas");
  expect(backend.sent(DeliveryApi.selectWorkingAreas)).toEqual([
    { workingAreas: { areas: ["D2"] } },
  ]);

  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-2");
  await app.tap("arrival-at-other-position");
  await app.scan("D1");
  expect([app.toasts, app.control("confirm-arrival-at-other-pos").isEnabled]).toEqual([
    ["Scanned position is not in your working area"],
    false,
  ]);
  await app.scan("D2");
  await app.tap("confirm-arrival-at-other-pos");
  expect([app.toasts, app.show("delivery-state"), truck().currentPosition]).toEqual([
    ["Arrival at Dock 2 successfull"],
    "At Position D2",
    "D2",
  ]);
});

test("material of another place is unloaded here, and what is left needs a reason", async () => {
  const { backend, app, truck } = loader({ flags: ["DELIVERYDYNAMICUNLOADING"] });
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-3");
  expect(app.show("delivery-planned-start", "label")).toBe("Planned end");
  await app.tap("delivery-detail-other-unloading-action");
  const tickRow = async (list: string, row: number) => {
    tick(app.rows(list)[row]!);
    await app.settle();
  };
  await tickRow("dynamic-unloading-other-actions-list", 0);
  await app.tap("dynamic-unloading-manual-confirm");
  expect(app.show("dynamic-unloading-materials-item", "title")).toMatch("(2)");

  await app.tap("complete-action");
  await tickRow("dynamic-unloading-materials", 1);
  await app.tap("restunloading-confirm");
  await app.type("delivery-remark", " ");
  expect(app.control("save").isEnabled).toBe(false);
  await app.type("delivery-remark", "Pallet is broken");
  backend.next(DeliveryApi.actionStopAndMaterialRequestResolve).fails({ message: "Not now" });
  await app.tap("save");
  expect([app.toasts, app.textIn("delivery-remark")]).toEqual([["Not now"], "Pallet is broken"]);
  await app.tap("save");
  expect(app.dialogs).toEqual(["current-deliveries-dialog"]);
  expect(truck("DL-3").actions.at(-1)).toMatchObject({
    actionState: "OPEN",
    position: "D1",
    materials: [{ key: "M-101" }],
  });
});

test("material that a colleague has unloaded meanwhile is no longer offered", async () => {
  const { backend, app, truck } = loader({ flags: ["DELIVERYDYNAMICUNLOADING"] });
  await app.open(CurrentDeliveriesDialog);
  await app.scan("DL-3");
  await app.tap("delivery-detail-other-unloading-action");
  tick(app.rows("dynamic-unloading-other-actions-list")[0]!);
  backend.change(() => {
    for (const action of truck("DL-3").actions)
      if (action.actionState === "OPEN") action.actionState = "COMPLETED";
  });
  await app.tap("dynamic-unloading-manual-confirm");
  expect([app.toasts.length, app.rows("dynamic-unloading-other-actions-list")]).toEqual([1, []]);
  expect(app.control("dynamic-unloading-manual-confirm").isEnabled).toBe(false);
});

test("the list of the backend's own making follows the user's step at once, and time goes on by itself", async () => {
  const { backend, app } = loader({ flags: ["DELIVERYLIST"] });
  const inFive = new Date(layer.clock.now() + 5.5 * 60_000).toISOString();
  backend.change(({ deliveries }) => {
    deliveries[0]!.plannedStart = inFive;
  });
  await app.open(CurrentDeliveriesDialog);
  const first = () => app.rows("deliveries-overview")[0]!;
  const asked = backend.log.length;
  expect(first().text("timeInfo")).toBe("in 5 Min");
  await app.pass(60);
  expect([first().text("timeInfo"), backend.log.length]).toEqual(["in 4 Min", asked]);
  await app.type("delivery-search", "railco");
  expect(app.rows("deliveries-overview")).toHaveLength(1);
  await app.scan("DL-1");
  await app.goBack();
  expect(backend.sent(DeliveryApi.getPhoneDeliveryList)).toHaveLength(2);
  expect(backend.sent(DeliveryApi.getDeliveries)).toEqual([]);
});

// ---- Rules

const page = (clientState: GateTaskStep) => ({ clientState, delivery: modelOf(null), reload: [] });
const all = { assignsWaitingPosition: true, entersDirectly: true, callsNextPosition: true };
const none = { assignsWaitingPosition: false, entersDirectly: false, callsNextPosition: false };
const unload = {
  key: "1",
  name: "Unload",
  actionState: "OPEN",
  actionType: "Unloading",
  position: { code: "D1" },
} as const;

test.each<[keyof typeof GateTaskStep, Partial<Delivery>, DeliveryFeatures, string]>([
  ["ENTRY", { deliveryState: "PLANNED" }, all, "assign-waitingpos allow-entry"],
  ["ENTRY", { deliveryState: "ATPLANT" }, all, "allow-entry"],
  ["ENTRY", { depositPayed: false, inPlant: true }, all, "deposit-received"],
  ["EXIT", { inPlant: true }, all, "exit"],
  ["EXIT", { deliveryState: "BREAK", inPlant: true }, all, ""],
  ["ACTIONHANDLING", { deliveryState: "ATPLANT" }, none, "arrival-at-other-position"],
  ["ACTIONHANDLING", { deliveryState: "ATPLANT" }, all, "delivery-call-nextpos start-action"],
  ["ACTIONHANDLING", { deliveryState: "CALLED" }, none, "confirm-arrival start-action"],
  [
    "ACTIONHANDLING",
    { deliveryState: "ATPOSITION", currentPosition: "D2" },
    all,
    "delivery-call-nextpos start-action",
  ],
  ["ACTIONHANDLING", { deliveryState: "ATPOSITION", currentPosition: "D1" }, all, "start-action"],
  ["ACTIONHANDLING", { deliveryState: "ATPOSITION", allowedActions: [] }, all, "start-action"],
  ["ACTIONHANDLING", { deliveryState: "PLANNED", actions: [] }, all, "direct-entry"],
  ["ACTIONHANDLING", { deliveryState: "ACTIONFINISHED", actions: [] }, all, ""],
])("%s of %j", (step, fields, features, expected) => {
  const delivery = {
    key: "DL",
    deliveryState: "PLANNED",
    actions: [unload],
    ...fields,
  } as Delivery;
  const buttons = deliveryActionButtons(delivery, page(GateTaskStep[step]), features);
  expect(
    buttons
      .map((one) => (one ? one.id : ""))
      .filter(Boolean)
      .join(" "),
  ).toBe(expected);
});
