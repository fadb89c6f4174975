/*
 * Drives the trailer menu and its dialogs the way a user would, against a simulated yard. Every
 * test starts from yardman, which logs a user in with the given rights and opens the menu. The
 * steps then go through the app, and the checks look at the screen, at the units the yard holds
 * and at the commands it was sent. Steps build on each other: each tap works on the dialog that
 * the one before has left.
 */
import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { unit } from "../../../yard/first/units.ts";
import { appMenu } from "../app-menu.ts";
import { TrailerMenuDialog } from "../openers.ts";

/**
 * The rights go to the yard and to the app alike, so both sides agree on what the user may do. The
 * stored setting has to be in place before the menu opens.
 */
async function yardman(...rights: AccessRight[]) {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights, definition: { appMenu } });
  await app.run(setLocalStorageValues({ needsResource: true }));
  await app.open(TrailerMenuDialog);
  return {
    backend,
    app,
    // Looks the unit up anew at each call, so a test sees its state after the last command. A key
    // that the yard does not know gives undefined.
    trailer: (key: string) => backend.terminal.units.find((one) => one.key === key),
    // The latest order sent, or undefined if there was none yet.
    sentOrder: () => backend.sent(ResourceApi.createOrder).at(-1)?.orderCreateRequest,
  };
}

/**
 * The order counts: the test below filters its list of known ids and compares the result with
 * toEqual, so the expected ids must stand in the same sequence.
 */
const allButInformation = [
  "create-trailer-move",
  "create-trailer-request",
  "trailer-full",
  "trailer-free",
  "change-trailer-position",
];
test.each<[AccessRight, string[]]>([
  ["ZIB.TRAILER", allButInformation],
  ["ZIB.TRAILER.INFORMATION", ["trailer-info"]],
  ["ZIB.RECEIVE.TRAILER", ["receive-trailer"]],
  ["ZIB.TRAILER.FREE", ["trailer-free"]],
  ["ZIB.BREAK", []],
])("with %s a user finds %j, and the way there", async (right, tasks) => {
  // The last row of the table is the counter-example: a right that has nothing to do with trailers
  // leaves no task, and then the app menu must not offer the trailer entry either.
  const { app } = await yardman(right);
  const known = [...allButInformation, "trailer-info", "receive-trailer"];
  expect(known.filter((id) => app.controls(id).length)).toEqual(tasks);
  await app.tapMenu();
  expect(app.controls("trailer")).toHaveLength(tasks.length ? 1 : 0);
});

// The lower-case scan "trl" is enough to find TRL-2. A refusal must leave its status at TO_LOAD
// and the list open, as the same row is tapped again right after.
test("a full trailer is reported once the user agrees", async () => {
  const { app, trailer } = await yardman("ZIB.TRAILER.FULL");
  await app.tap("trailer-full");
  await app.scan("trl");
  await app.tap("trailer");
  await app.answer(false);
  expect(trailer("TRL-2")?.trailerStatus).toBe("TO_LOAD");
  await app.tap("trailer");
  await app.answer(true);
  expect(trailer("TRL-2")?.trailerStatus).toBe("TO_UNLOAD");
  expect([app.front, app.toasts]).toEqual(["start-dialog", ["zib.trailerReportedFull|TRL-2"]]);
});

test("a trailer is free where the user says, though his own position comes late", async () => {
  const { app, backend, trailer } = await yardman(
    "ZIB.TRAILER.FREE",
    "ZIB.TRAILER.FREE_SELFASSIGN",
  );
  // Counted beforehand, because the yard may already hold orders; the last check compares against
  // this number.
  const before = backend.terminal.orders.length;
  await app.tap("trailer-free");
  // The delay must be set before the tap that opens the form. The user chooses a position while
  // the answer is still under way, and when it comes after the 5 have passed, his choice must
  // stand.
  backend.next(ResourceApi.getResourceInformation).waits(5);
  await app.tap("trailer");
  await app.choose("start-position", "Trailer place 2");
  await app.pass(5);
  expect(app.textIn("start-position")).toBe("Trailer place 2");
  // The answer to the first tap gets lost. The other button is then disabled, so what can be
  // repeated is the same command. Two taps must still end in one more order, not two.
  backend.next(HandlingUnitApi.setHandlingUnitFree).losesAnswer();
  await app.tap("report-free-selfassign");
  expect(app.control("report-free").isEnabled).toBe(false);
  await app.tap("report-free-selfassign");
  expect(trailer("TRL-2")).toMatchObject({ trailerStatus: "FREE", place: { position: "Y2" } });
  expect(backend.terminal.orders).toHaveLength(before + 1);
});

// The user sees names while the order carries codes: "Dock 1" goes out as "D1" and "Trailer place
// 2" as "Y2". The start is filled in from the trailer itself, so the end is all that has to be
// chosen.
test("a move begins where the trailer stands; an empty one is sent for by its type", async () => {
  const { app, sentOrder } = await yardman("ZIB.TRAILER");
  await app.tap("create-trailer-move");
  await app.type("scan-trailer", "dock");
  expect(app.rows("trailers")).toHaveLength(1);
  await app.tap("trailer");
  expect([app.textIn("handlingunit"), app.textIn("start-position")]).toEqual(["TRL-2", "Dock 1"]);
  expect(app.control("create-order").isEnabled).toBe(false);
  await app.choose("end-position", "Trailer place 2");
  await app.tap("create-order-self-assign");
  expect(sentOrder()).toEqual({
    handlingUnit: "TRL-2",
    start: "D1",
    end: "Y2",
    selfAssign: true,
    retour: false,
    contentInformation: [],
  });
  // The order's details are now the one open dialog; the form and the list are gone.
  expect([app.dialogs, app.toasts]).toEqual([
    ["detailorderdialog"],
    ["zib.orderCreatedAndAssignedToMe"],
  ]);

  // The first half ended on the order details, so the menu is opened afresh for the request of an
  // empty trailer. Its order names a type and no unit or start.
  await app.open(TrailerMenuDialog);
  await app.tap("create-trailer-request");
  await app.choose("end-position", "Dock 2");
  expect(app.control("create-order").isEnabled).toBe(false);
  await app.choose("trailer-type", "Box");
  await app.tap("create-order");
  expect(sentOrder()).toEqual({ end: "D2", trailerType: "BOX", selfAssign: false });
  expect([app.front, app.toasts]).toEqual(["start-dialog", ["zib.trailerRequested"]]);
});

test("trailers are found by position, status and type together, and put right", async () => {
  const { app, backend, trailer } = await yardman("ZIB.TRAILER.INFORMATION");
  // The search is for Y1, FREE and BOX, and each new unit misses in exactly one point: TRL-3 in
  // position, TRL-4 in type, TRL-5 in status. If one filter were ignored, its unit would turn up
  // beside TRL-1. The overriding values must come after the spread, or the shared ones would win.
  backend.change(({ units }) => {
    const fields = { type: "TRAILER", trailerStatus: "FREE", trailerType: "BOX" } as const;
    units.push(
      unit({ key: "TRL-3", ...fields, place: { position: "Y2" } }),
      unit({ key: "TRL-4", ...fields, trailerType: "FLAT", place: { position: "Y1" } }),
      unit({ key: "TRL-5", ...fields, trailerStatus: "LOADING", place: { position: "Y1" } }),
    );
  });
  await app.tap("trailer-info");
  await app.scan("TRL-9");
  expect([app.front, app.toasts]).toEqual([
    "trailersearch-dialog",
    ["zib.trailersearch.toast.notfound"],
  ]);
  await app.choose("select-position", "Trailer place 1");
  await app.choose("select-trailerstatus", "zib.trailerstatus.enum.FREE");
  await app.choose("select-trailertype", "Box");
  await app.tap("start-trailersearch");
  expect(app.rows("trailers").map((row) => row.text("title" as never))).toEqual(["TRL-1"]);

  await app.tap("trailer");
  app.openContextMenu();
  await app.chooseEntry("update-trailer");
  await app.choose("select-trailerstatus", "zib.trailerstatus.enum.NOT_AVAILABLE");
  await app.tap("button-update");
  expect([app.front, app.show("trailer-status")]).toEqual([
    "trailerdetail-dialog",
    "zib.trailerstatus.enum.NOT_AVAILABLE",
  ]);
  // Changing the status must not move the trailer. Since it is no longer FREE, it also drops out
  // of the list when the user goes back.
  expect(trailer("TRL-1")).toMatchObject({ place: { position: "Y1" } });
  await app.goBack();
  expect(app.rows("trailers")).toEqual([]);
});

test("a trailer that the yard knows fills the form, and takes it along when another comes", async () => {
  const { app, backend, trailer } = await yardman("ZIB.RECEIVE.TRAILER");
  await app.tap("receive-trailer");
  await app.scan("TRL-1");
  expect([app.textIn("trailer-type"), app.textIn("position")]).toEqual(["Box", "Trailer place 1"]);
  await app.type("seal", "S-1");
  await app.scan("NEW-1");
  // NEW-1 is unknown to the yard, so nothing of TRL-1 may remain, not even the seal typed by hand.
  // With type and position empty the button is disabled again.
  expect(["trailer-type", "position", "seal"].map((id) => app.textIn(id))).toEqual(["", "", ""]);
  expect(app.control("finish-reception").isEnabled).toBe(false);
  await app.choose("trailer-type", "Flatbed");
  await app.choose("position", "Trailer place 2");
  await app.tap("finish-reception");
  expect(app.toasts).toEqual(["zib.receive-trailer.dialog.success.message"]);
  expect([app.front, app.textIn("trailersearch-single-scan")]).toEqual([
    "receive-trailer-dialog",
    "",
  ]);
  // Receiving an unknown trailer makes the yard know it, at the place and with the type entered.
  expect(trailer("NEW-1")).toMatchObject({ trailerType: "FLAT", place: { position: "Y2" } });

  await app.scan("TRL-1");
  await app.tap("finish-reception");
  expect(app.popover).toBe("finish-trailer-receive-popover");
  await app.tap("cancel-trailer-receive");
  expect(app.textIn("trailer-type")).toBe("Box");
  await app.tap("finish-reception");
  await app.tap("trailer-receive");
  // Four commands in all: one for NEW-1, then TRL-1 before the cancel, TRL-1 after it, and the
  // repeat from the popover. Just the last one is forced, so a cancel must not leave the force
  // behind.
  expect(
    backend.sent(HandlingUnitApi.receiveTrailer).map(({ request }) => request.forceSetOnTerminal),
  ).toEqual([false, false, false, true]);
  expect([app.popover, app.textIn("trailersearch-single-scan")]).toEqual([undefined, ""]);
});

test("a trailer stands somewhere else: the list shows it at once", async () => {
  const { app } = await yardman("ZIB.TRAILER.CHANGE_POSITION");
  await app.tap("change-trailer-position");
  await app.scan("TRL-1");
  await app.tap("trailer");
  expect(app.control("select-new-trailer-position-action-confirm").isEnabled).toBe(false);
  await app.choose("new-position", "Trailer place 2");
  await app.tap("select-new-trailer-position-action-confirm");
  // The row must show the new position without another scan.
  expect([app.front, app.show("trailer", "subTitle"), app.toasts]).toEqual([
    "change-trailer-position-search-dialog",
    "Trailer place 2",
    ["zib.select-new-trailer-position.popover.success"],
  ]);
});
