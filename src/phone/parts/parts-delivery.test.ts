import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { tick, tickOf } from "#platform/views/lists.ts";
import { PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { PartsDeliveryDialog } from "./parts-delivery-dialog.ts";

const rights: AccessRight[] = ["ZIB.PARTS_DELIVERY"];
const open = "purchase-order-items-list";
const edited = "purchase-order-edited-items-list";

/** Stands before the items of an order. */
async function receiver() {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(PartsDeliveryDialog);
  await app.tap("purchase-order-row");
  const parts = (list: string) => app.rows(list).map((row) => row.text("title" as never));
  const tickPart = async (list: string, part: string) => {
    tick(app.rows(list)[parts(list).indexOf(part)]!);
    await app.settle();
  };
  const ticked = () =>
    [open, edited].flatMap((list) =>
      parts(list).filter((_, row) => tickOf(app.rows(list)[row]!)?.isOn),
    );
  const stock = (partNo: string) =>
    backend.terminal.parts.stock
      .filter((one) => one.partNo === partNo)
      .map(({ position, quantity }) => `${position}: ${quantity}`);
  return { backend, app, parts, tickPart, ticked, stock };
}

test("an order that is scanned is found, whatever was looked for before", async () => {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(PartsDeliveryDialog);
  await app.type("list-filter", "PO-7");
  expect(app.controls("purchase-order-row")).toEqual([]);
  await app.scan("PO-9");
  expect(app.controls("purchase-order-row")).toHaveLength(1);
});

test("damaged parts arrive: a photo that is refused goes out again alone, and the item is counted once", async () => {
  const { backend, app, parts, tickPart, ticked, stock } = await receiver();
  expect([app.title, parts(open), parts(edited)]).toEqual(["PO-9", ["4711", "4712"], []]);
  await tickPart(open, "4711");
  await app.tap("purchase-item");

  await app.type("recieve-quantity", "10");
  expect(app.control("save-data").isEnabled).toBe(false);
  await app.choose("select-storage-position", "Shelf 1");
  await app.type("damaged-items-quantity", "1");
  expect(app.offered("select-damage-position")).toEqual(["Disposal"]);
  await app.choose("select-damage-position", "Disposal");
  await app.choose("select-damage-reason", "Wet");
  await app.type("remark", "Box lay in the rain");
  app.photo = "data:image/jpeg;base64,wet";
  await app.tap("damage-pictures-add");
  backend.next(PurchaseOrderApi.uploadDamagePhotos).fails({ message: "No room for photos" });
  await app.tap("save-data");
  expect([app.front, app.title]).toEqual(["purchase-items-list-dialog", "photos.sendAgain"]);
  await app.answer(true);
  expect(backend.sent(PurchaseOrderApi.editPurchaseItem)).toEqual([
    {
      purchaseItemNr: "90010",
      editPurchaseItemRequest: {
        actualorderedQuantitySum: 10,
        storagePosition: "S1",
        damagePosition: "S9",
        damageReason: "Wet",
        damageCount: 1,
        remark: "Box lay in the rain",
      },
    },
  ]);
  expect(backend.sent(PurchaseOrderApi.uploadDamagePhotos).length).toBe(2);
  expect(backend.terminal.parts.purchaseItems[0]?.counted?.photos).toEqual([app.photo]);
  expect([app.front, parts(open), parts(edited), ticked()]).toEqual([
    "purchase-items-list-dialog",
    ["4712"],
    ["4711"],
    [],
  ]);

  await tickPart(edited, "4711");
  await app.tap("receive-purchase-items", 1);
  await app.answer(true);
  expect(backend.sent(PurchaseOrderApi.receivePurchaseItems)).toEqual([
    { orderReference: "PO-9", receivePurchaseItemsRequest: { purchaseItemsIds: ["90010"] } },
  ]);
  expect([ticked(), stock("4711")]).toEqual([[], ["S1: 49", "S2: 15", "S9: 1"]]);
  expect(app.control("receive-purchase-items", 1).isEnabled).toBe(false);
});

test("an item that is stored without a word is stored", async () => {
  const { backend, app } = await receiver();
  await app.tap("purchase-item");
  await app.type("recieve-quantity", "10");
  await app.choose("select-storage-position", "Shelf 1");
  backend.next(PurchaseOrderApi.editPurchaseItem).answers(null);
  await app.tap("save-data");
  expect(app.front).toBe("purchase-items-list-dialog");
});

test("an item is received only after the photos of its damage; another one at once", async () => {
  const { backend, app, tickPart } = await receiver();
  await app.tap("purchase-item");
  await app.type("recieve-quantity", "10");
  await app.choose("select-storage-position", "Shelf 1");
  app.photo = "data:image/jpeg;base64,wet";
  await app.tap("damage-pictures-add");
  const arrive = backend.next(PurchaseOrderApi.uploadDamagePhotos).holds();
  await app.tap("save-data");
  const received = () => backend.sent(PurchaseOrderApi.receivePurchaseItems).length;
  const after: number[] = [];
  for (const [list, part] of [
    [open, "4712"],
    [edited, "4711"],
  ] as const) {
    await tickPart(list, part);
    await app.tap("receive-purchase-items", 1);
    await app.answer(true);
    after.push(received());
  }
  arrive();
  await app.settle();
  expect([...after, received(), app.popover]).toEqual([1, 1, 2, undefined]);
});

test("an item whose answer got lost stands among the edited ones when the user gives up", async () => {
  const { backend, app, parts } = await receiver();
  await app.tap("purchase-item");
  await app.type("recieve-quantity", "20");
  await app.choose("select-storage-position", "Shelf 1");
  backend.next(PurchaseOrderApi.editPurchaseItem).losesAnswer();
  await app.tap("save-data");
  expect(app.front).toBe("purchase-item-details-dialog");
  await app.goBack();
  expect([parts(open), parts(edited)]).toEqual([["4712"], ["4711"]]);
});

test("an item that a colleague has received meanwhile says so, and what was counted stays", async () => {
  const { backend, app } = await receiver();
  await app.tap("purchase-item");
  await app.type("recieve-quantity", "20");
  await app.choose("select-storage-position", "Shelf 1");
  backend.change(({ parts }) => {
    parts.purchaseItems[0]!.itemStatus = "RECEIVED";
  });
  await app.tap("save-data");
  expect([app.show("save-data", "disabledDescription"), app.textIn("recieve-quantity")]).toEqual([
    "parts.itemClosed|RECEIVED",
    "20",
  ]);
});

test("received twice for want of an answer, the parts are in stock once", async () => {
  const { backend, app, tickPart, ticked, stock } = await receiver();
  await tickPart(open, "4712");
  backend.next(PurchaseOrderApi.receivePurchaseItems).losesAnswer();
  await app.tap("receive-purchase-items", 1);
  await app.answer(true);
  await app.tap("receive-purchase-items", 1);
  await app.answer(true);
  expect([ticked(), stock("4712")]).toEqual([[], ["S1: 4"]]);
});

test("an item that the office withdraws before the user agrees is refused, and loses its tick", async () => {
  const { backend, app, tickPart, ticked, stock } = await receiver();
  await tickPart(open, "4711");
  await tickPart(open, "4712");
  await app.tap("receive-purchase-items", 1);
  backend.change(({ parts }) => {
    parts.purchaseItems = parts.purchaseItems.filter(({ partNr }) => partNr !== "4711");
  });
  await app.answer(true);
  expect([app.toasts, ticked(), stock("4712")]).toEqual([["Item 90010 is unknown"], ["4712"], []]);
});

test("a scanned reference narrows the orders until the user comes back", async () => {
  const { backend, app, parts } = await receiver();
  const orders = () => parts("purchase-orders-list");
  await app.goBack();
  await app.scan("PO-12");
  expect([orders(), app.textIn("purchase-order")]).toEqual([["PO-12"], "PO-12"]);
  await app.tap("purchase-order-row");
  await app.goBack();
  expect([orders(), app.textIn("purchase-order")]).toEqual([["PO-9", "PO-12"], ""]);
  expect(backend.sent(PurchaseOrderApi.getPurchaseOrders).at(-1)).toEqual({ orderReference: "" });
});
