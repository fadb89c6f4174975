import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { PartStorageDialog } from "./part-storage-dialog.ts";

const rights: AccessRight[] = ["ZIB.PARTS_STORAGE"];

/** Has looked part 4711 up: 40 pieces lie at S1, 15 at S2. */
async function storekeeper() {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(PartStorageDialog);
  await app.scan("4711");
  return { backend, app };
}

test("parts move to the shelf that was scanned, and as many once more, also when they can't be read again", async () => {
  const { backend, app } = await storekeeper();
  expect([app.title, app.show("storage-positions"), app.show("quantity")]).toEqual([
    "4711",
    "S1,S2",
    "55",
  ]);
  await app.choose("select-storage-position", "Shelf 1");
  expect(app.show("part-quanity-storage-position")).toBe("40");
  await app.type("new-quantity", "5");
  await app.scan("X1");
  await app.tap("store-parts");
  expect([app.toasts, app.textIn("part-scan")]).toEqual([["Storage position X1 is unknown"], "X1"]);

  await app.scan("S2");
  backend.next(PurchaseOrderApi.getStoragePart).fails({ message: "Not now" });
  await app.tap("store-parts");
  expect([app.toasts, app.textIn("part-scan")]).toEqual([["Not now"], ""]);
  expect(app.control("store-parts").isEnabled).toBe(false);
  await app.scan("S2"); // as many once more
  await app.tap("store-parts");
  expect(app.show("part-quanity-storage-position")).toBe("30");
  expect(backend.terminal.parts.stock).toContainEqual({
    partNo: "4711",
    position: "S2",
    quantity: 25,
  });
});

test("a move whose answer got lost can't be changed, only sent again", async () => {
  const { backend, app } = await storekeeper();
  await app.choose("select-storage-position", "Shelf 1");
  await app.type("new-quantity", "5");
  await app.scan("S2");
  backend.next(PurchaseOrderApi.changePartsStoragePosition).losesAnswer();
  await app.tap("store-parts");
  await app.type("new-quantity", "6");
  await app.tap("store-parts");
  expect([app.textIn("part-scan"), app.show("part-quanity-storage-position")]).toEqual(["", "35"]);
  expect(app.control("new-quantity").isReadonly).toBe(false);
});

test("a damage is reported once, though its answer gets lost, and that to its second photo", async () => {
  const { backend, app } = await storekeeper();
  app.openContextMenu();
  await app.chooseEntry("confirm");
  await app.choose("select-position", "Shelf 2");
  await app.choose("select-damage-position", "Disposal");
  await app.choose("select-damage-reason", "Crushed");
  expect(app.control("report-damage").isEnabled).toBe(false);
  await app.type("damaged-items-quantity", "3");
  for (const photo of ["near", "whole"]) {
    app.photo = `data:image/jpeg;base64,${photo}`;
    await app.tap("damage-pictures-add");
  }
  backend.next(PurchaseOrderApi.uploadPartsDamagePhotos).waits(0);
  backend.next(PurchaseOrderApi.uploadPartsDamagePhotos).losesAnswer();
  backend.next(PurchaseOrderApi.reportPartsDamage).losesAnswer();
  await app.tap("report-damage");
  expect(app.control("damaged-items-quantity").isReadonly).toBe(true);
  await app.tap("report-damage");
  expect([app.front, app.toasts.at(-1), app.show("storage-positions")]).toEqual([
    "part-details-dialog",
    "zib.dialog.parts-report-damage.reportDamage.message",
    "S1,S2,S9",
  ]);
  await app.pass(30);
  expect(backend.terminal.parts.damages).toMatchObject([
    {
      damageCount: 3,
      photos: ["data:image/jpeg;base64,near", "data:image/jpeg;base64,whole"],
    },
  ]);
});

test("a part that nobody knows opens nothing", async () => {
  const { backend, app } = await storekeeper();
  await app.goBack();
  await app.scan("0815");
  expect([app.front, app.toasts]).toEqual(["part-storage-dialog", ["Part 0815 is unknown"]]);
  backend.next(PurchaseOrderApi.getStoragePart).answers(null as never);
  await app.scan("4711");
  expect([app.front, app.toasts]).toEqual(["part-storage-dialog", ["bxl.actionScan.unknownValue"]]);
});
