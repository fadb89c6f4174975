/*
 * Drives the parcel dialogs through a simulated app against a simulated backend, and checks both
 * what the user sees and what the backend holds or was sent. Each test builds its own pair with
 * sorter, so no state passes from one test to another. Faults are queued with backend.next before
 * the step that is to meet them, which makes the order of those lines matter. Several tests lose
 * an answer after the backend has done its work, to show that repeating a step does not do the
 * work twice.
 */
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { parcel } from "../../../yard/first/units.ts";
import { PrepareBundleDialog } from "./bundle-dialogs.ts";
import { CaptureDeliveryNoteDialog } from "./capture-delivery-note-dialog.ts";
import { ChangeRemarkDialog } from "./change-remark-dialog.ts";
import { RemovePackageDialog, SelectContainerDialog } from "./package-dialogs.ts";
import { ReceiveContainerPrepareDialog } from "./receive-container-dialogs.ts";

/**
 * Backend and app get the same rights, so what a dialog shows and what the backend allows fit
 * together. The unit helper looks up the backend's own record at each call: a test can change it
 * before a scan, or read what a request did to it. A key that is not in the yard gives undefined,
 * despite the assertion.
 */
function sorter(...rights: AccessRight[]) {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  const listed = (list: string) => app.rows(list).map((row) => row.text("title" as never));
  return { backend, app, unit, listed };
}

// ---- Bundles

test("a parcel without its number is listed once that is stored; a doubtful number has to be confirmed", async () => {
  const { backend, app, unit, listed } = sorter("ZIB.ACCEPT_BUNDLE");
  await app.open(PrepareBundleDialog, { useCase: "ACCEPT" });
  const list = () => listed("prepare-bundle-list");
  await app.scan("PKG-3");
  // PKG-3 wants a number and has none, so the popover comes before the parcel is listed.
  expect([app.popover, app.askedAbout]).toEqual(["update-externalid-popover", "PKG-3"]);
  expect(app.sounds).toEqual(["ALERT"]);
  // Leaving the popover is no success, so the step that waits behind it does not run, and the
  // parcel stays off the list.
  await app.goBack();
  expect(list()).toEqual([]);

  await app.scan("PKG-3");
  await app.scan("12-A");
  // The question has the scanned number as its title, which shows that 12-A was doubted and not
  // just stored.
  expect([app.title, app.askedAbout]).toEqual(["12-A", "PKG-3"]);
  await app.answer(false);
  expect([app.popover, unit("PKG-3").externalId]).toEqual(["update-externalid-popover", undefined]);
  // Confirming 12-B sends it a second time, now marked as confirmed. Only then is it stored, the
  // popover closed and the parcel listed.
  await app.scan("12-B");
  await app.answer(true);
  expect([app.popover, list(), unit("PKG-3").externalId]).toEqual([undefined, ["PKG-3"], "12-B"]);
  await app.scan("PKG-2");
  expect(list()).toEqual(["PKG-3", "PKG-2"]);
  // Three scans got as far as this request: PKG-3 twice, as the first round was given up, and then
  // PKG-2. The list was still empty for the first two, hence true, true, false.
  const firsts = backend
    .sent(HandlingUnitApi.prepareHandling)
    .map(({ request }) => request.startPreparing);
  expect(firsts).toEqual([true, true, false]);
});

test("a parcel that can't be handed over is not listed, and the next one still is", async () => {
  const { backend, app, listed } = sorter("ZIB.DELIVER_BUNDLE");
  await app.open(PrepareBundleDialog, { useCase: "DELIVER" });
  await app.scan("X");
  expect(app.toasts).toEqual(["zib.prepare-bundle.toast.error|X"]);
  // This request succeeds, yet its answer is a warning. The parcel must be refused all the same,
  // with the backend's message as the toast.
  backend
    .next(HandlingUnitApi.prepareHandling)
    .answers({ responsetype: "WARNING", message: "Customs" });
  await app.scan("PKG-1");
  // The sounds add up over the test, one ERROR for X and one for PKG-1, while the toasts hold just
  // the latest.
  expect([app.toasts, app.sounds]).toEqual([["Customs"], ["ERROR", "ERROR"]]);
  // The answer for PKG-4 is held back while PKG-2 is scanned. Both must be listed in the order of
  // their scans once it is released, and neither may get lost.
  const answer = backend.next(HandlingUnitApi.prepareHandling).holds();
  app.scanNow("PKG-4");
  app.scanNow("PKG-2");
  await app.settle();
  answer();
  await app.settle();
  expect(listed("prepare-bundle-list")).toEqual(["PKG-4", "PKG-2"]);
});

// Save is tapped four times: the first request fails, the second loses its answer, the third
// succeeds but the dialog can't be left, and the fourth leads to the start dialog.
test("parcels go over once, though the answer is lost and the way home is closed", async () => {
  const mandatory = "ZIB.HANDLE_BUNDLE.DELIVER.SIGNATURENAME.MANDATORY";
  const { backend, app, unit } = sorter("ZIB.DELIVER_BUNDLE", mandatory);
  await app.open(PrepareBundleDialog, { useCase: "DELIVER" });
  expect(app.control("prepare-bundle-signature").isEnabled).toBe(false);
  await app.scan("PKG-2");
  await app.tap("prepare-bundle-signature");
  // With the mandatory right, saving has to wait for a name.
  expect(app.control("handle-bundle-save").isEnabled).toBe(false);
  await app.type("handle-bundle-signature-name", "Ada");
  const handOver = HandlingUnitApi.handleBundle;
  backend.next(handOver).fails();
  await app.tap("handle-bundle-save");
  expect(app.toasts).toEqual(["zib.handle-bundle.DELIVER.toast.error"]);

  backend.next(handOver).losesAnswer();
  await app.tap("handle-bundle-save");
  // After a lost answer the parcels may have been handed over already. The name is locked so that
  // the repeated request says the same as the first.
  expect(app.control("handle-bundle-signature-name").isReadonly).toBe(true);
  // Fails a read that is needed for leaving, not the handing over: the success toast appears and
  // PKG-2 has left, but the dialog stays.
  backend.next(ResourceApi.getResourceInformation).fails({ message: "Not now" });
  await app.tap("handle-bundle-save");
  expect([app.toasts.at(-1), unit("PKG-2").handlingUnitStatus]).toEqual([
    "zib.handle-bundle.DELIVER.toast.success",
    "LEFT",
  ]);
  await app.tap("handle-bundle-save"); // is answered as before, and leads on
  expect([app.dialogs, app.errors]).toEqual([["start-dialog"], []]);
  expect(backend.sent(handOver).at(-1)).toMatchObject({
    request: {
      bundles: [{ key: "PKG-2" }],
      signatureName: "Ada",
      signature: "",
      usecase: "DELIVER",
    },
  });
});

test("whoever looks at the list again after a lost answer still hands over the same, once", async () => {
  const { backend, app, listed } = sorter("ZIB.DELIVER_BUNDLE");
  await app.open(PrepareBundleDialog, { useCase: "DELIVER" });
  await app.scan("PKG-2");
  await app.tap("prepare-bundle-signature");
  await app.type("handle-bundle-signature-name", "Ada");
  backend.next(HandlingUnitApi.handleBundle).losesAnswer();
  await app.tap("handle-bundle-save");
  await app.goBack();
  // The list is locked too. Another parcel scanned now would make the repeated request differ from
  // the one that may have been carried out.
  expect(app.control("prepare-bundle-input-scan").isReadonly).toBe(true);
  expect(listed("prepare-bundle-list")).toEqual(["PKG-2"]);
  await app.tap("prepare-bundle-signature");
  await app.tap("handle-bundle-save");
  expect(app.toasts).toContain("zib.handle-bundle.DELIVER.toast.success");
});

// ---- Containers

const sorting: AccessRight[] = ["ZIB.ADD_OR_REMOVE_PACKAGE"];

test("parcels go into a container and out again", async () => {
  const { backend, app, unit, listed } = sorter(
    ...sorting,
    "ZIB.ADD_OR_REMOVE_PACKAGE.USE_QEPHU_PREFIX",
    "ZIB.ADD_OR_REMOVE_PACKAGE.SHOW_FINISH_BUTTON",
  );
  // Without a destination the container would take every parcel, and the question about PKG-2
  // further down would never come.
  unit("CON-2").finalDestination = { code: "D1" };
  await app.open(SelectContainerDialog);
  await app.scan("X");
  expect(app.toasts).toEqual(["zib.select-container.dialog.container-scan.Error"]);
  await app.scan("CON-2");
  // PKG-1 lies in CON-2 from the start, so the list isn't empty before the first parcel is
  // scanned.
  expect([app.front, listed("linkedpackage-list")]).toEqual(["add-package-dialog", ["PKG-1"]]);
  await app.scan("PKG-2");
  expect(app.title).toBe("zib.add-package.dialog.confirm-destination.title");
  // Declining sends no link, so PKG-2 keeps its place and can be scanned again.
  await app.answer(false);
  expect(unit("PKG-2").place).toEqual({ position: "S1" });
  await app.scan("PKG-2");
  await app.answer(true);
  expect([listed("linkedpackage-list"), app.sounds.at(-1)]).toEqual([
    ["PKG-1", "PKG-2"],
    "SUCCESS",
  ]);
  expect(app.control("parcel").get("highlighted" as never)).toBe(true);
  // The prefix is added to the scanned code for the lookup. The container is read by the same
  // request, so the parcel's lookup is just one among several.
  expect(backend.sent(HandlingUnitApi.getHandlingUnit)).toContainEqual({ key: "QEPHU:PKG-2" });
  await app.tap("add-package-dialog-finish-button");
  // Finishing closes only the front dialog, which uncovers the one for choosing a container.
  expect([app.front, unit("CON-2").loadingCompleted]).toEqual(["select-container-dialog", true]);

  await app.open(RemovePackageDialog);
  await app.scan("PKG-2");
  expect([listed("remove-package-list"), unit("PKG-2").place]).toEqual([
    ["PKG-2"],
    { position: "S1" },
  ]);
  // The parcel is read again and has no parent now, so the second scan is refused.
  await app.scan("PKG-2");
  expect(app.toasts).toEqual(["zib.remove-package.dialog.toast.error.noParentHandlingUnit"]);
});

test.each([
  ["unknownPackage", "X"],
  ["noManualOption", "P1"],
  ["noFinalDestination", "P2"],
  ["packageAlreadyLinked", "PKG-1"],
  ["FinalDestinationReached", "P3"],
])("a parcel is not put into a container: %s", async (reason, code) => {
  const { backend, app } = sorter(...sorting);
  // Each added parcel breaks one rule: P1 has no MANUAL entry, P2 no destination, and P3 already
  // stands where it is to go. The other two cases need no setup, as X doesn't exist and PKG-1 lies
  // in CON-2.
  backend.change(({ units }) =>
    units.push(
      parcel("P1", { additionalData: [] }),
      parcel("P2", { finalDestination: undefined }),
      parcel("P3", { place: { position: "D2" } }),
    ),
  );
  await app.open(SelectContainerDialog);
  await app.scan("CON-2");
  await app.scan(code);
  // The refusal has to come before any link is sent, not from the backend's answer to one.
  expect([app.toasts, backend.sent(HandlingUnitApi.linkHandlingUnit)]).toEqual([
    [`zib.add-package.dialog.toast.error.${reason}`],
    [],
  ]);
});

test("a parcel that got in is seen in its container, though the answer or the next read got lost", async () => {
  const { backend, app, listed } = sorter(...sorting);
  await app.open(SelectContainerDialog);
  await app.scan("CON-2");
  // The link is made, but the app can't know. Reading the container again brings PKG-2 into the
  // list without another scan.
  backend.next(HandlingUnitApi.linkHandlingUnit).losesAnswer();
  await app.scan("PKG-2");
  await app.pass(5);
  expect([listed("linkedpackage-list"), app.toasts]).toEqual([["PKG-1", "PKG-2"], []]);

  // One scan causes two of these reads: first the parcel, then the container after the link. The
  // first entry lets the parcel's read through, so the failure meets the container's. PKG-4 is
  // then linked but not listed.
  backend.next(HandlingUnitApi.getHandlingUnit).waits(0);
  backend.next(HandlingUnitApi.getHandlingUnit).fails({ message: "Not now" });
  await app.scan("PKG-4");
  await app.pass(0);
  expect(listed("linkedpackage-list")).toEqual(["PKG-1", "PKG-2"]);
  // PKG-4 is refused as already linked, but its parent is the open container, so that is read
  // again and the row appears.
  await app.scan("PKG-4");
  expect(listed("linkedpackage-list")).toEqual(["PKG-1", "PKG-2", "PKG-4"]);
});

// ---- Receiving

test.each([["PKG-2"], ["PKG-3"]])(
  "a parcel that was taken out is listed, though its answer got lost: %s is scanned next",
  async (next) => {
    const { backend, app, listed, unit } = sorter(...sorting);
    // Both parcels are put into the container beforehand, so either of them can be the one scanned
    // next.
    for (const key of ["PKG-2", "PKG-3"]) unit(key).place = { parent: "CON-2" };
    await app.open(RemovePackageDialog);
    const { unlinkHandlingUnit } = HandlingUnitApi;
    backend.next(unlinkHandlingUnit).losesAnswer();
    await app.scan("PKG-2");
    expect(listed("remove-package-list")).toEqual([]);
    await app.scan(next);
    // The Set drops a repeated key and keeps the order: one row is expected when PKG-2 is scanned
    // twice, two when PKG-3 follows.
    expect(listed("remove-package-list")).toEqual([...new Set(["PKG-2", next])]);
  },
);

test("parcels are received into the container of their carrier, and their list is printed", async () => {
  const { backend, app, unit, listed } = sorter("ZIB.RECEIVE_CONTAINER");
  await app.open(ReceiveContainerPrepareDialog);
  await app.choose("carrier-select", "RAILCO");
  await app.scan("CON-2");
  // The quantity is 1 before any scan, for PKG-1.
  expect([app.show("carrier-name"), app.show("packages-quantity-item", "quantity")]).toEqual([
    "C2",
    "1",
  ]);
  await app.scan("PKG-4");
  await app.scan("X");
  // X is not looked up first: the link request itself fails, and the toast is the backend's own
  // message.
  expect([app.sounds, app.toasts]).toEqual([["SUCCESS", "ERROR"], ["Unit X is unknown"]]);
  expect(unit("PKG-4").place).toEqual({ parent: "CON-2" });
  await app.tap("packages-quantity-item");
  expect(listed("linkedpackage-list")).toEqual(["PKG-1", "PKG-4"]);
  await app.tap("receive-container-printlist");
  expect(backend.sent(ResourceApi.printLoadingList)).toEqual([
    { request: { container: { key: "CON-2" } } },
  ]);
  // Two steps back, over the list and the parcel scan. The container field was emptied on the way
  // in, so the button is disabled.
  await app.goBack();
  await app.goBack();
  expect(app.control("receive-container-prepare").isEnabled).toBe(false);
});

test("a delivery note is registered once, and the form is ready for the next", async () => {
  const { backend, app } = sorter("ZIB.CAPTURE_DELIVERY");
  await app.open(CaptureDeliveryNoteDialog);
  await app.type("capture-delivery-note-quantity-input", "12");
  await app.choose("carrier-select", "Nordline");
  await app.choose("delivery-mode-select", "zib.deliveryMode.enum.EXPRESS");
  expect(app.control("capture-delivery-note").isEnabled).toBe(false);
  await app.scan("N-1");
  // The note is registered although the answer is lost, so the second tap must not create another.
  backend.next(ResourceApi.captureDeliveryNote).losesAnswer();
  await app.tap("capture-delivery-note");
  await app.type("capture-delivery-note-quantity-input", "13");
  await app.tap("capture-delivery-note");
  // An array has to match in length as well, so this proves a single note. Its quantity is still
  // 12: the 13 typed after the lost answer was not taken.
  expect(backend.terminal.deliveryNotes).toMatchObject([
    { key: "N-1", quantity: 12, deliveryMode: "EXPRESS", carrier: { key: "C1" } },
  ]);
  expect([
    app.textIn("capture-delivery-note-input-scan"),
    app.textIn("capture-delivery-note-quantity-input"),
    app.chosen("delivery-mode-select"),
    app.chosen("carrier-select"),
  ]).toEqual(["", "", ["zib.deliveryMode.enum.NORMAL"], []]);
  // The lock ends once the answer has come.
  expect(app.control("capture-delivery-note-quantity-input").isReadonly).toBe(false);
});

test("a remark goes to the parcel that stands in the field, and stays until another one is found", async () => {
  const { app, unit } = sorter("ZIB.CHANGE_REMARK");
  unit("PKG-1").remark = "Glass";
  await app.open(ChangeRemarkDialog);
  await app.scan("X");
  expect([app.toasts, app.control("change-remark-save").isEnabled]).toEqual([
    ["zib.change-remark.toast.error.notfound|X"],
    false,
  ]);
  await app.scan("PKG-1");
  expect(app.textIn("change-remark-input")).toBe("Glass");
  await app.type("change-remark-input", "Glass, one side broken");
  // Typed but not scanned: the field now names a parcel other than the one found, and saving would
  // put the remark on the wrong one.
  await app.type("change-remark-input-scan", "PKG-2");
  expect(app.control("change-remark-save").isEnabled).toBe(false);
  // Finding the same parcel again keeps the text typed so far; it is not replaced by the stored
  // "Glass".
  await app.scan("PKG-1");
  await app.tap("change-remark-save");
  expect([unit("PKG-1").remark, unit("PKG-2").remark]).toEqual([
    "Glass, one side broken",
    undefined,
  ]);
  expect(app.front).not.toBe("change-remark-dialog");
});
