import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { unit } from "../../../yard/first/units.ts";
import { ContainerSearchForShipmentDialog } from "../yard/shared-dialogs.ts";

const rights: AccessRight[] = ["ZIB.CONTAINER_SHIPMENT"];

async function shipper() {
  const backend = yard({
    rights,
    change: ({ units }) => {
      units.push(unit({ key: "RC-2", type: "RAILCAR", place: { position: "R2" } }));
    },
  });
  const app = drive({ send: backend.send, rights });
  await app.open(ContainerSearchForShipmentDialog);
  const place = (key: string) => backend.terminal.units.find((one) => one.key === key)!.place;
  return { backend, app, place };
}

test("a container is found, put on another railcar and leaves, once", async () => {
  const { backend, app, place } = await shipper();
  await app.tap("containersearchforshipment-search-button");
  expect(app.toasts).toEqual(["zib.searchKeyToShort"]);
  await app.typeCode("containersearchforshipment-single-scan", "CON-");
  const rows = app.rows("containersearchforshipmentresult-containers");
  expect(rows.map((row) => [row.text("title" as never), !!row.get("icon" as never)])).toEqual([
    ["CON-1", true],
    ["CON-2", false],
  ]);
  await app.tap("unit");
  expect([app.ribbon?.title, app.textIn("link-to-railcar")]).toEqual(["CON-1", "RC-1"]);

  await app.scan("RC-9");
  expect([app.toasts, app.textIn("link-to-railcar"), place("CON-1")]).toEqual([
    ["Unit RC-9 is unknown"],
    "RC-1",
    { parent: "RC-1" },
  ]);
  await app.scan("RC-2");
  expect([app.textIn("link-to-railcar"), place("CON-1")]).toEqual(["RC-2", { parent: "RC-2" }]);

  backend.next(HandlingUnitApi.setHandlingUnitLeft).losesAnswer();
  await app.tap("confirm-shipment");
  await app.tap("confirm-shipment");
  expect([app.front, app.toasts, place("CON-1")]).toEqual([
    "containersearchforshipment-dialog",
    ["zib.handlingUnitSetLeftSuccessfully|CON-1"],
    undefined,
  ]);
});

test("no container leaves while another railcar stands in the field than the one it is on", async () => {
  const { backend, app } = await shipper();
  await app.scan("CON-1");
  await app.type("link-to-railcar", "RC-2");
  expect(app.control("confirm-shipment").isEnabled).toBe(false);
  backend.next(HandlingUnitApi.unlinkHandlingUnit).fails({ message: "Train is leaving" });
  await app.typeCode("link-to-railcar", "RC-2");
  expect(app.control("confirm-shipment").isEnabled).toBe(true);
  await app.tap("confirm-shipment");
  expect([app.front, backend.sent(HandlingUnitApi.setHandlingUnitLeft).length]).toEqual([
    "containersearchforshipment-dialog",
    1,
  ]);
});

test("a railcar that is being typed outlives a pull; a refused one gives way to where the container stands", async () => {
  const { app, backend, place } = await shipper();
  await app.scan("CON-1");
  await app.type("link-to-railcar", "RC-");
  await app.refresh();
  expect(app.textIn("link-to-railcar")).toBe("RC-");
  backend.change(({ units }) => {
    units.find(({ key }) => key === "CON-1")!.place = { parent: "RC-2" };
  });
  backend.next(HandlingUnitApi.unlinkHandlingUnit).fails({ message: "It has left RC-1" });
  await app.typeCode("link-to-railcar", "RC-9");
  expect([app.toasts, app.control("link-to-railcar").data.value, place("CON-1")]).toEqual([
    ["It has left RC-1"],
    "RC-2",
    { parent: "RC-2" },
  ]);
});

test("a container that stands elsewhere is put right before it is linked", async () => {
  const { app, place } = await shipper();
  await app.scan("CON-2");
  expect([app.front, app.control("confirm-shipment").isEnabled]).toEqual([
    "containershipment-dialog",
    false,
  ]);
  app.openContextMenu();
  await app.chooseEntry("update-position-container");
  await app.choose("actual-position", "Track 1");
  await app.tap("update-position");
  expect([app.show("hu-position"), place("CON-2")]).toEqual(["Track 1", { position: "R1" }]);
});
