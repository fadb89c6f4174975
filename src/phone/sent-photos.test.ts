import { expect, test } from "vitest";
import { type Operation, setLocalStorageValues } from "#platform";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vin } from "../../yard/first/units.ts";
import { HandlingUnitLeftScanDialog } from "./departure/handling-unit-left-scan-dialog.ts";
import { AdvancedReceiveCargoDialog } from "./openers.ts";
import { PartStorageDialog } from "./parts/part-storage-dialog.ts";
import { PartsDeliveryDialog } from "./parts/parts-delivery-dialog.ts";

const photo = "data:,photo";
type Terminal = ReturnType<typeof yard>["terminal"];
const attachedTo = (key: string) => (terminal: Terminal) =>
  terminal.units.find((one) => one.key === key)?.attachments?.map(({ imageCode }) => imageCode);

interface Sender {
  rights: AccessRight[];
  upload: Operation<never, unknown>;
  work: (app: Driver) => Promise<unknown>;
  stored: (terminal: Terminal) => unknown;
}
const senders: Record<string, Sender> = {
  "a vehicle that has left": {
    rights: ["ZIB.YMT.HU_LEFT", "ZIB.YMT.HANDLINGUNIT_LEFT.PHOTOS"],
    upload: HandlingUnitApi.addAttachments,
    async work(app) {
      await app.open(HandlingUnitLeftScanDialog);
      await app.scan(vin(1));
      await app.tap("photos-add");
      await app.type("licensePlate", "TV 100");
      await app.tap("hu-left");
    },
    stored: attachedTo(vin(1)),
  },
  "a received vehicle": {
    rights: [
      "ZIB.WKD.ADVANCED_RECEIVE",
      "ZIB.YMT.ADVANCED_RECEIVE.DRIVERS_LICENSE",
      "ZIB.YMT.ADVANCED_RECEIVE.PHOTOS",
    ],
    upload: HandlingUnitApi.addAttachments,
    async work(app) {
      await app.run(setLocalStorageValues({ "login.position": { code: "B1", name: "Lane B1" } }));
      await app.open(AdvancedReceiveCargoDialog);
      await app.scan(vin(7));
      await app.tap("drivers-license-photos");
      await app.tap("receive-handling-unit");
    },
    stored: attachedTo(vin(7)),
  },
  "parts that came damaged": {
    rights: ["ZIB.PARTS_DELIVERY"],
    upload: PurchaseOrderApi.uploadDamagePhotos,
    async work(app) {
      await app.open(PartsDeliveryDialog);
      await app.tap("purchase-order-row");
      await app.tap("purchase-item");
      await app.type("recieve-quantity", "10");
      await app.choose("select-storage-position", "Shelf 1");
      await app.tap("damage-pictures-add");
      await app.tap("save-data");
    },
    stored: ({ parts }) => parts.purchaseItems[0]?.counted?.photos,
  },
  "parts damaged in stock": {
    rights: ["ZIB.PARTS_STORAGE"],
    upload: PurchaseOrderApi.uploadPartsDamagePhotos,
    async work(app) {
      await app.open(PartStorageDialog);
      await app.scan("4711");
      app.openContextMenu();
      await app.chooseEntry("confirm");
      await app.choose("select-position", "Shelf 2");
      await app.type("damaged-items-quantity", "3");
      await app.choose("select-damage-position", "Disposal");
      await app.choose("select-damage-reason", "Crushed");
      await app.tap("damage-pictures-add");
      await app.tap("report-damage");
    },
    stored: ({ parts }) => parts.damages[0]?.photos,
  },
};

test.each(Object.entries(senders))(
  "photos of %s are there once, though the app ends before they are",
  async (_, { rights, upload, work, stored }) => {
    const backend = yard({ rights });
    const app = drive({ send: backend.send, rights });
    app.photo = photo;
    backend.next(upload).neverArrives();
    await work(app);
    expect(stored(backend.terminal) ?? []).toEqual([]);

    backend.next(upload).losesAnswer();
    const next = drive({ send: backend.send, rights, device: app.device });
    await next.settle();
    expect([stored(backend.terminal), next.device.kept.commands.size]).toEqual([[photo], 1]);
    await next.pass(30);
    expect([stored(backend.terminal), next.device.kept.commands.size]).toEqual([[photo], 0]);
  },
);

test("photos that are accepted with a code are stored once, and nobody is asked about them", async () => {
  const { rights, work, stored } = senders["a received vehicle"]!;
  const backend = yard({ rights });
  const send: typeof backend.send = async (request) => {
    const outcome = await backend.send(request);
    const isUpload = request.operation === "addAttachments";
    return isUpload ? { answer: { responsetype: "SUCCESS", code: 201 } as never } : outcome;
  };
  const app = drive({ send, rights });
  app.photo = photo;
  await work(app);
  expect([app.popover, stored(backend.terminal)]).toEqual([undefined, [photo]]);
});
