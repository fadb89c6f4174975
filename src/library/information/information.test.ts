import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { unit } from "../../../yard/first/units.ts";
import { SelectInformationScanDialog } from "./information-scan.ts";

const notAvailable = "zib.select-information-scan.toast.notAvailable";

async function asker() {
  const backend = yard({
    resource: "TRK-1",
    change({ units, shuttles, orders }) {
      // A parcel that bears the code of a shelf.
      units.push(unit({ key: "S1", type: "GENERAL_CARGO", place: { parent: "CON-2" } }));
      units.push(unit({ key: "CON-3", type: "CONTAINER", place: { position: "S2" } }));
      shuttles[0]!.resource = "TRK-1";
      Object.assign(orders[0]!, { shuttle: "SH-1", status: "started", unit: "CON-2" });
    },
  });
  const app = drive({ send: backend.send });
  await app.open(SelectInformationScanDialog);
  const rows = () => app.rows("linkedpackage-list").map((row) => row.text("title" as never));
  return { backend, app, rows };
}

test.each([
  ["PKG-1", "packet", "PKG-1", "Shelf 1"],
  ["CON-2", "container", "CON-2", "Shelf 1"],
  ["SH-1", "shuttle", "SH-1", "Shelf 1"],
  ["A2", "position", "A2", "Lane A2"],
  ["TRL-1", "generic", "TRL-1", ""],
])("%s is a %s", async (code, kind, title, description) => {
  const { app } = await asker();
  await app.scan(code);
  expect([app.front, app.ribbon]).toEqual([
    `information-${kind}-detail-dialog`,
    { title, description },
  ]);
  await app.goBack();
  expect([app.front, app.textIn("information-scan")]).toEqual([
    "select-information-scan-dialog",
    "",
  ]);
});

test("from a shuttle or a position the way leads to containers, from a container to its parcels", async () => {
  const { backend, app, rows } = await asker();
  await app.scan("SH-1");
  expect(rows()).toEqual(["CON-2"]);
  await app.tap("linkedpackage");
  expect([app.front, rows()]).toEqual(["information-container-detail-dialog", ["PKG-1", "S1"]]);
  await app.tap("linkedpackage");
  expect([app.front, app.show("current-packet-parent")]).toEqual([
    "information-packet-detail-dialog",
    "CON-2",
  ]);

  await app.goBack();
  await app.tap("information-container-detail-printlist");
  expect(backend.sent(ResourceApi.printLoadingList)).toEqual([
    { request: { container: { key: "CON-2" } } },
  ]);
  expect(app.toasts).toEqual(["zib.receive-container-package-list.dialog.printlist.toast.success"]);

  await app.open(SelectInformationScanDialog);
  await app.scan("S2");
  await app.tap("linkedpackage");
  expect([app.ribbon?.title, app.show("linkedpackage-list-header", "count")]).toEqual([
    "CON-3",
    "0",
  ]);
  expect(app.control("information-container-detail-printlist").isEnabled).toBe(false);
});

test("a unit that the office has withdrawn since the scan is not shown as if it were there", async () => {
  const { backend, app, rows } = await asker();
  await app.scan("CON-2");
  backend.change(({ units }) => {
    units.splice(
      units.findIndex(({ key }) => key === "PKG-1"),
      1,
    );
  });
  await app.tap("linkedpackage", rows().indexOf("PKG-1"));
  expect([app.ribbon?.title, app.controls("current-packet-target")]).toEqual(["PKG-1", []]);
  await app.goBack();
  expect(rows()).toEqual(["S1"]);
});

test("of several things that a code stands for the user picks one", async () => {
  const { backend, app } = await asker();
  await app.scan("S1");
  const cards = ["select-popover-item-packet", "select-popover-item-position"];
  const said = (option: string) => cards.map((id) => app.show(id, option));
  expect(said("title")).toEqual(
    ["PACKET", "POSITION"].map(
      (type) =>
        `zib.select-information-scan-select-popover.item-desciption|zib.informationobject.enum.${type}|S1`,
    ),
  );
  expect(said("shortText")).toEqual(["", "Shelf 1"]);
  await app.tap("select-popover-item-position");
  expect([app.popover, app.front]).toEqual([undefined, "information-position-detail-dialog"]);

  await app.goBack();
  backend
    .next(ResourceApi.getTypeOfBarcode)
    .answers([{ informationObjectType: "TRUCK" }, { informationObjectType: "PACKET" }]);
  await app.scan("S1");
  await app.tap("select-popover-item-truck");
  expect([app.popover, app.front, app.toasts]).toEqual([
    undefined,
    "select-information-scan-dialog",
    [notAvailable],
  ]);
});

test("a code without details is refused aloud, and an empty one not asked for", async () => {
  const { backend, app } = await asker();
  for (const code of ["NOBODY", "1002"]) {
    await app.scan(code);
    expect([app.toasts, app.sounds]).toEqual([[notAvailable], ["ERROR"]]);
  }
  await app.typeCode("information-scan", "");
  expect([app.toasts, backend.sent(ResourceApi.getTypeOfBarcode).length]).toEqual([["Empty "], 2]);

  backend.next(ResourceApi.getTypeOfBarcode).fails({ message: "Lists are being updated" });
  await app.scan("PKG-1");
  expect([app.toasts, app.front]).toEqual([
    ["Lists are being updated"],
    "select-information-scan-dialog",
  ]);
});
