import { expect, test } from "vitest";
import type { BackendRequest } from "#platform/backend/request.ts";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import type { TrainInspection } from "#services/trains/train-inspections.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { enlarge } from "./first/large.ts";
import { vin } from "./first/units.ts";
import { ordersOf, whereabouts } from "./records.ts";
import { type ScenarioYard, yard } from "./scenario.ts";

const finish = (key: string, more = {}) =>
  ResourceApi.finishOrder({ key, finishOrderRequest: [{ key, ...more }] });
const lunch = ResourceApi.startBreak({ startBreakRequest: { breakReason: "LUNCH" } });

test("a driver loads, puts down, and goes home when the last order is done", async () => {
  const backend = yard({ resource: "TRK-1" });
  const place = () => backend.terminal.units[0]!.place;
  expect(await backend.send(lunch)).toMatchObject({ answer: { startBreakResult: "later" } });
  expect(await backend.send(ResourceApi.contextLogOut({}))).toEqual({
    answer: { logoutResult: "LATER" },
  });

  await backend.send(finish("501"));
  expect(place()).toEqual({ resource: "TRK-1" });
  expect(await backend.send(finish("501", { alternativeSlot: 9 }))).toMatchObject({
    answer: { result: [{ code: 1, message: "B1 has no slot 9" }] },
  });
  expect(place()).toEqual({ resource: "TRK-1" });

  const last = await backend.send(finish("501", { alternativeSlot: 2 }));
  expect(place()).toEqual({ position: "B1", slot: 2 });
  expect((last as { answer: OrderCommandAnswer }).answer).toEqual({ result: [{ code: 0 }] });
  expect(await backend.send(ResourceApi.getResourceInformation({}))).toEqual({ answer: null });
});

test("a break begins at once without orders, and no other user is told of it but the one concerned", async () => {
  const backend = yard({ resource: "TRK-2" });
  const updates: unknown[] = [];
  backend.onUpdate((...update) => updates.push(update));
  expect(await backend.send(lunch)).toMatchObject({ answer: { startBreakResult: "now" } });
  expect(backend.status()).toBe("PAUSED");
  expect(updates).toEqual([]);
  backend.change(({ resources }) => {
    resources[1]!.break = undefined;
  });
  expect(updates).toEqual([["RESOURCEINFORMATION", "TRK-2"]]);
});

test("a command without the right is refused, and an operation that nobody plays is named", async () => {
  const backend = yard({ rights: ["ZIB.BREAK"] });
  const message = { sendMessageRequest: { receiver: "GATE", message: "Late" } };
  expect(await backend.send(ResourceApi.sendMessage(message))).toEqual({
    failure: {
      message: "ResourceApi.sendMessage needs ZIB.SEND_MESSAGE or ZIB_TERMINAL_TAB_MESSAGES",
      code: 403,
      forbidden: true,
    },
  });
  const unknown = { service: "BedApi", operation: "sleep", record: {} };
  expect(await backend.send(unknown)).toEqual({
    failure: { message: "This yard does not play BedApi.sleep" },
  });
});

test("a driver does what the app offers him, and nothing else", async () => {
  const backend = yard({ user: "driver" });
  const key = vin(5);
  const scan = ResourceApi.reportPositionScan({
    reportedPositionScans: [{ newPosition: "A2", newSlot: "3", handlingUnit: key }],
  });
  const damage = { key: "D1", released: false };
  for (const command of [
    scan,
    HandlingUnitApi.setHandlingUnitLeft({ key, request: {} }),
    HandlingUnitApi.handlingUnitPositionChange({ key, positionChangeParameter: {} }),
    DamageApi.saveDamage({ key, damage }),
  ])
    expect(await backend.send(command as BackendRequest<unknown>)).toMatchObject({
      failure: { forbidden: true },
    });
  backend.change(({ orders }) => {
    orders[0]!.orderType = { name: "Position scan", orderMask: "POSITIONSCAN" };
  });
  expect(await backend.send(scan)).toMatchObject({ answer: [{ key, slot: 3 }] });
});

test("who has work in hand is led back to it, and gets no more", async () => {
  const backend = yard({ resource: "TRK-1" });
  for (let call = 0; call < 2; call++)
    expect(await backend.send(ResourceApi.callOrder({}))).toMatchObject({
      answer: {
        assignResult: "ASSIGNED",
        resourceInformation: { resourceStatus: "BUSY", assignedOrders: [{ key: "501" }] },
      },
    });
});

test("a kept command is carried out once, for who gave it, with the rights of who sends it", async () => {
  const backend = yard({ user: "checker", rights: ["ZIB.SEND_MESSAGE"] });
  const message = (text: string) => ({
    service: "ResourceApi",
    operation: "sendMessage",
    request: { sendMessageRequest: { receiver: "GATE", message: text } },
    user: "driver",
  });
  const send = (command: object) => backend.answer(command as never, backend.session?.id);
  for (let time = 0; time < 2; time++) await send({ ...message("Late"), commandId: "1" });
  await send(message("Here"));
  expect(backend.terminal.messages).toEqual([
    { from: "driver", to: "GATE", text: "Late" },
    { from: "checker", to: "GATE", text: "Here" },
  ]);
  expect(backend.log.map(({ user, sentBy }) => [user, sentBy])).toEqual([
    ["driver", "checker"],
    ["checker", undefined],
  ]);
  const assist = { service: "ResourceApi", operation: "callAssist", request: { key: "501" } };
  expect(await send({ ...assist, commandId: "2", user: "chief" })).toMatchObject({ status: 403 });
});

test("nobody works in a role that is not theirs", async () => {
  const backend = yard({ user: "driver" });
  const request = { userRole: "ALL", position: "A1" };
  expect(await backend.send(LoginApi.loginResource({ key: "TRK-2", request }))).toMatchObject({
    failure: { message: "You do not have the role ALL" },
  });
});

test("a unit moves into an occupied slot only when the user confirms it", async () => {
  const backend = yard();
  const move = (confirmationCode?: "CONFIRMOCCUPIED") =>
    backend.send(
      HandlingUnitApi.handlingUnitPositionChange({
        key: vin(5),
        positionChangeParameter: { newPosition: "A1", newSlot: "2", confirmationCode },
      }),
    );
  expect(await move()).toMatchObject({ failure: { code: "CONFIRMOCCUPIED" } });
  expect(await move("CONFIRMOCCUPIED")).toEqual({ answer: null });
  const [, second, , , fifth] = backend.terminal.units;
  expect([second!.place, fifth!.place]).toEqual([{ position: "A1" }, { position: "A1", slot: 2 }]);
});

test("a vehicle that comes by sea stands at the quay, and an order leads it to the slot that is kept for it", async () => {
  const backend = yard({ resource: "TRK-2" });
  const unit = backend.terminal.units.find(({ key }) => key === vin(8))!;
  const scan = { handlingunit: vin(8), visit: "VS1" };
  await backend.send(VisitApi.handleIncomingTallyScan({ tallyScanRequest: scan }));
  expect(unit.place).toEqual({ position: "Q1" });
  const order = backend.terminal.orders.at(-1)!;
  expect(order).toMatchObject({ unit: vin(8), start: "Q1", end: "A2", status: "new" });
  await backend.send(
    ResourceApi.assignSelf({ assignSelfRequest: { orderkey: order.key, orderScanned: false } }),
  );
  for (let step = 0; step < 2; step++) await backend.send(finish(order.key));
  expect(unit.place).toEqual({ position: "A2", slot: 3 });
});

test("a truck waits for what is planned on it, and once it has left nothing more is loaded", async () => {
  const backend = yard();
  const depart = { visitKey: "TK2", departure: "2027-01-01T09:00:00Z", additionalData: [] };
  const load = (visit: string, handlingunit = vin(12)) =>
    backend.send(VisitApi.handleOutgoingTallyScan({ tallyScanRequest: { handlingunit, visit } }));
  const leave = () => backend.send(VisitApi.departVisit({ request: depart }));
  expect(await leave()).toMatchObject({
    failure: { message: `${vin(12)} is still to be loaded` },
  });
  await load("TK2");
  expect(await leave()).toEqual({ answer: null });
  expect(await load("TK2", vin(2))).toMatchObject({ failure: { message: "TK2 has departed" } });
  expect(await load("VS1")).toMatchObject({
    answer: { displayIcon: "ERROR", displayMessage: `${vin(12)} has left the yard` },
  });
});

test("the next inspection of a train knows the damages of the last one, and looks at the rest again", async () => {
  const backend = yard();
  const start = () =>
    backend.send(TrainInspectionApi.startInspection({ request: { track: "R2" } })) as Promise<{
      answer: TrainInspection;
    }>;
  const { key, railcars } = (await start()).answer;
  const [first, second] = railcars;
  const found = { inspectionStatus: "damaged", damages: [{ nr: 1, remark: "Brake" }] };
  for (const railcar of [
    { ...first!, ...found },
    { ...second!, inspectionStatus: "checked" },
  ])
    await backend.send(TrainInspectionApi.saveRailcar({ key, railcar }));
  await backend.send(TrainInspectionApi.finishInspection({ key }));
  const { answer } = await start();
  expect(answer.railcars[0]).toMatchObject(found);
  expect(answer.railcars[1]).not.toHaveProperty("inspectionStatus");
});

/** The same numbers at each run. */
function dice(seed: number) {
  return (sides: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % sides;
  };
}

function expectOrder({ terminal }: ScenarioYard) {
  const slots = terminal.units.flatMap(({ place }) =>
    place && "position" in place && place.slot ? [`${place.position}-${place.slot}`] : [],
  );
  expect(new Set(slots).size).toBe(slots.length);
  for (const { key, place } of terminal.units)
    if (place && "resource" in place) {
      const isCarried = terminal.orders.some(
        (order) =>
          order.unit === key && order.status === "started" && order.resource === place.resource,
      );
      expect(isCarried, `${key} is on ${place.resource} for an order`).toBe(true);
    }
  for (const { status, resource } of terminal.orders)
    if (status === "assigned") expect(resource).toBeDefined();
}

test("whatever two drivers do, the terminal stays in order", async () => {
  const roll = dice(7);
  const backend = yard({ resource: "TRK-1" });
  const anyOf = <Item>(items: readonly Item[]) => items[roll(items.length)]!;
  const { terminal } = backend;
  const commands = [
    () => ResourceApi.callOrder({}),
    () => finish(anyOf(terminal.orders).key, { alternativeSlot: roll(8) }),
    () =>
      finish(anyOf(ordersOf(terminal, backend.resource!).concat(terminal.orders)).key, {
        alternativeTarget: anyOf(terminal.positions).code,
        lastStep: roll(2) === 0,
      }),
    () => {
      const { key } = anyOf(terminal.orders);
      return ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason: {} }] });
    },
    () =>
      ResourceApi.assignSelf({
        assignSelfRequest: { orderkey: anyOf(terminal.orders).key, orderScanned: false },
      }),
    () =>
      ResourceApi.createOrder({
        orderCreateRequest: {
          handlingUnit: anyOf(terminal.units).key,
          end: anyOf(terminal.positions).code,
          selfAssign: roll(2) === 0,
        },
      }),
    () =>
      ResourceApi.reportPositionScan({
        reportedPositionScans: [
          {
            newPosition: "A1",
            newSlot: String(roll(5) + 1),
            handlingUnit: anyOf(terminal.units).key,
          },
        ],
      }),
  ];
  for (let step = 0; step < 600; step++) {
    if (roll(20) === 0) backend.workWith(anyOf(["TRK-1", "TRK-2"]));
    await backend.send(anyOf(commands)());
    expectOrder(backend);
  }
});

test("the large yard has its lanes full and ten orders for the driver", async () => {
  const backend = yard({ change: enlarge });
  const assigned = await backend.send(ResourceApi.getAssignedOrders({}));
  expect(assigned).toHaveProperty("answer.length", 10);
  const last = backend.terminal.units.at(-1)!;
  expect(whereabouts(backend.terminal, last)).toEqual({ position: "C100", slot: 50 });
});
