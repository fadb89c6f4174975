import { expect, test } from "vitest";
import { openDialog, runRequest, setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { noteOf } from "#platform/views/why-off.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { ServiceOrderApi } from "#services/orders/service-order-api.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { unit, vin } from "../../../../yard/first/units.ts";
import {
  ChooseCreateOrderTypeDialog,
  CreateWorkOrderDialog,
  ServiceOrderVinInformationDialog,
} from "../../openers.ts";

async function creator(rights: AccessRight[] = [], flags: FeatureFlag[] = []) {
  const held: AccessRight[] = ["ZIB.CREATE_ORDER", "ZIB.CREATE_HANDLING_ORDER", ...rights];
  const backend = yard({ rights: held, flags });
  const app = drive({ send: backend.send, rights: held, flags });
  await app.run(setLocalStorageValues({ needsResource: true }));
  const before = backend.terminal.orders.length;
  return {
    backend,
    app,
    requests: () =>
      backend.sent(ResourceApi.createOrder).map(({ orderCreateRequest }) => orderCreateRequest),
    created: () => backend.terminal.orders.slice(before),
  };
}

test("an order begins with the scans that a role makes, takes contents and is created once", async () => {
  const { app, backend, requests } = await creator([
    "ZIB.CREATE_ORDER.CONTENT",
    "ZIB.CREATE_ORDER.QUICKSCAN.STARTPOSITION",
    "ZIB.CREATE_ORDER.QUICKSCAN.ENDPOSITION",
  ]);
  backend.next(MasterDataApi.getAllPositions).waits(5);
  await app.open(CreateWorkOrderDialog);
  expect(app.front).toBe("create-order-quickscan-dialog");
  await app.scan("a1");
  expect(app.sounds).toEqual(["ERROR"]);
  await app.pass(5);
  await app.scan("nowhere");
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  await app.scan("a1");
  await app.scan("b1");
  expect(app.front).toBe("createworkorder");
  expect([app.textIn("start-position"), app.textIn("end-position")]).toEqual([
    "Lane A1",
    "Lane B1",
  ]);

  await app.scan(vin(5));
  await app.choose("transport-type", "Move");
  await app.tap("content-orderdetail-item");
  await app.scan(" P-1 ");
  await app.scan("P-2");
  await app.scan("p-1");
  expect(app.toasts).toEqual(["zib.content-orderedit.dialog.error.alreadyAssigned|p-1"]);
  expect(app.rows("content-orderedit-list")).toHaveLength(2);
  await app.goBack();
  expect(app.show("content-orderdetail-item", "quantity")).toBe("2");

  await app.tap("save");
  expect(requests()).toHaveLength(1);
  expect(requests()[0]).toMatchObject({
    handlingUnit: vin(5),
    start: "A1",
    end: "B1",
    quantity: 1,
    selfAssign: false,
    contentInformation: [{ code: "P-1" }, { code: "P-2" }],
  });
  for (const name of ["priority", "earliestStart", "orderCreateOptions"])
    expect(requests()[0]).not.toHaveProperty(name);
});

test.each<[mandatory: AccessRight[], missing: string]>([
  [[], ""],
  [["ZIB.CREATE_ORDER.CONTACT"], ""],
  [["ZIB.CREATE_ORDER.CONTACT.MANDATORY"], "zib.create-order.contact.label"],
  [["ZIB.CREATE_ORDER.EXTERNALID.MANDATORY"], "zib.create-order.externalId.label"],
  [["ZIB.CREATE_ORDER.CONTENT.MANDATORY"], "zib.content-orderdetail.dialog.content.title"],
])("with the rights %j the form still asks for %j", async (rights, missing) => {
  const { app } = await creator(rights);
  await app.open(CreateWorkOrderDialog);
  await app.choose("end-position", "Lane B1");
  expect(app.control("save").isEnabled).toBe(false);
  await app.choose("transport-type", "Move");
  expect(app.control("save").isEnabled).toBe(!missing);
  expect(noteOf(app.control("save"))).toBe(missing && `form.missing|${missing}`);
  await app.type("quantity", "0");
  expect(app.control("save").isEnabled).toBe(false);
});

test("whoever creates one order after the other gets an empty form each time", async () => {
  const { app, created } = await creator([], ["ORDERCREATIONSTAYINDIALOG"]);
  await app.open(CreateWorkOrderDialog);
  await app.choose("end-position", "Lane B1");
  await app.choose("transport-type", "Move");
  await app.type("remark", "By noon");
  await app.tap("save");
  expect([app.front, app.toasts]).toEqual([
    "createworkorder",
    ["zib.create-order.save.toast.success.message"],
  ]);
  expect([app.textIn("remark"), app.control("save").isEnabled]).toEqual(["", false]);
  expect(created()).toHaveLength(1);
});

test("an order is created once: its answer was lost, and its form is left and filled in again", async () => {
  const { app, backend, created } = await creator(["ZIB.SEND_MESSAGE"]);
  const message = { sendMessageRequest: { receiver: "GATE", message: "Late" } };
  const say = runRequest({ request: ResourceApi.sendMessage(message) });
  await app.open(page("menu", { create: openDialog({ dialog: CreateWorkOrderDialog }), say }));
  backend.next(ResourceApi.createOrder).losesAnswer();
  for (const _ of ["lost", "again"]) {
    await app.tap("create");
    await app.choose("end-position", "Lane B1");
    await app.choose("transport-type", "Move");
    await app.tap("save");
    if (app.front !== "createworkorder") continue;
    await app.goBack();
    await app.tap("say");
  }
  expect(created()).toHaveLength(1);
});

test("an order is created once: nobody could read what comes next, and its form still stands there", async () => {
  const { app, backend, created } = await creator();
  await app.open(CreateWorkOrderDialog);
  await app.choose("end-position", "Lane B1");
  await app.choose("transport-type", "Move");
  backend.next(ResourceApi.getResourceInformation).losesAnswer();
  await app.tap("save");
  expect(app.toasts).toEqual(["bxl.notLoaded", "zib.create-order.save.toast.success.message"]);
  await app.tap("save");
  expect(created()).toHaveLength(1);
});

test("an order begins where its vehicle stands, else where its creator was last; what he chooses stays", async () => {
  const { app, backend } = await creator();
  backend.change(({ resources }) => {
    for (const resource of resources) resource.position = "B2";
  });
  await app.open(CreateWorkOrderDialog);
  const seen = () => [app.textIn("vin"), app.textIn("start-position")];
  for (const [code, start] of [
    [vin(5), "Lane A2"],
    ["Pump 7", "Lane B2"],
  ]) {
    await app.scan(code!);
    expect([seen(), app.toasts]).toEqual([[code, start], []]);
  }
  backend.next(HandlingUnitApi.searchHandlingUnitsCreateOrder).fails();
  await app.scan(vin(5));
  expect([seen(), app.toasts]).toEqual([[vin(5), "Lane B2"], []]);
  await app.choose("start-position", "Lane B1");
  await app.scan(vin(5));
  expect(seen()).toEqual([vin(5), "Lane B1"]);
});

test("a move begins where the scanned vehicle stands, and is created once though its answer is lost", async () => {
  const { app, backend, created, requests } = await creator();
  backend.change(({ units }) => units.push(unit({ key: vin(77), type: "VEHICLE" })));
  await app.open(ChooseCreateOrderTypeDialog);
  await app.tap("create-move-order");
  await app.scan(vin(5));
  expect(app.textIn("start-position")).toBe("Lane A2");
  await app.type("vin", vin(6));
  expect(app.textIn("start-position")).toBe("");
  await app.scan(vin(5));
  await app.scan(vin(77));
  expect([app.textIn("vin"), app.textIn("start-position")]).toEqual([vin(77), ""]);
  await app.scan("X");
  expect(app.toasts).toEqual(["zib.unknownVin"]);
  await app.choose("start-position", "Lane B1");
  await app.choose("end-position", "Lane B2");
  backend.next(ResourceApi.createOrder).losesAnswer();
  await app.tap("save");
  expect(app.front).toBe("create-move-order-dialog");
  expect(["save", "self-assign"].map((id) => app.control(id).isEnabled)).toEqual([true, false]);
  await app.type("remark", "Another one");
  await app.tap("save");
  await app.tapAgain("create-move-order");
  expect(app.front).toBe("choose-create-order-type-dialog");
  expect(created()).toHaveLength(1);
  expect(requests().at(-1)).not.toHaveProperty("handlingUnit");
});

test("an order that is answered with words alone was not created, and its form stays", async () => {
  const { app, backend } = await creator(["ZIB.CREATE_ORDER.PHOTO"]);
  await app.open(CreateWorkOrderDialog);
  await app.choose("end-position", "Lane B1");
  await app.choose("transport-type", "Move");
  for (const button of ["save", "self-assign"]) {
    backend.next(ResourceApi.createOrder).answers({ message: "Lane B1 is closed" } as object);
    await app.tap(button);
    expect([app.front, app.toasts]).toEqual(["createworkorder", ["Lane B1 is closed"]]);
  }
});

test("all photos of a new order are sent, though one is refused and one gets no answer", async () => {
  const { app, backend, created } = await creator(["ZIB.CREATE_ORDER.PHOTO"]);
  await app.open(CreateWorkOrderDialog);
  await app.choose("end-position", "Lane B1");
  await app.choose("transport-type", "Move");
  for (const photo of ["data:,1", "data:,2", "data:,3"]) {
    app.photo = photo;
    await app.tap("create-order-pictures-add");
  }
  backend.next(TransportOrderApi.createDocumentationForOrder).fails({ message: "Too large" });
  backend.next(TransportOrderApi.createDocumentationForOrder).losesAnswer();
  await app.tap("self-assign");
  const done = "zib.create-order.self-assign.toast.success.message";
  expect([app.toasts, app.title]).toEqual([[done], "photos.sendAgain"]);
  await app.answer(true);
  const [order] = created();
  expect(order).toMatchObject({
    resource: "TRK-1",
    documents: [{ content: "data:,2" }, { content: "data:,1" }, { content: "data:,3" }],
  });
  expect([app.dialogs, app.title]).toEqual([["detailorderdialog"], order!.nr]);
});

test("a vehicle that needs a service is scanned, and the order for it opens", async () => {
  const { app, backend, created } = await creator(["ZIB.SERVICE_ORDER_HANDLING"]);
  await app.open(ServiceOrderVinInformationDialog);
  await app.scan(vin(5));
  await app.tap("create-service-order");
  await app.choose("service-type", "Wash");
  await app.tap("create");
  expect(backend.sent(ServiceOrderApi.createServiceOrder)).toEqual([
    {
      useCase: "ADHOC_SERVICE_ORDER_HANDLING",
      serviceOrderCreateRequest: { service: { code: "WASH", name: "Wash" }, handlingUnit: vin(5) },
    },
  ]);
  expect([app.dialogs, app.title]).toEqual([["detailorderdialog"], created()[0]!.nr]);
});
