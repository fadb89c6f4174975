import { expect, test } from "vitest";
import type { Dialog } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { unit } from "../../../yard/first/units.ts";
import {
  UpdateContainerCreateOrderDialog,
  UpdateContainerPositionDialog,
  UpdateContainerReportClearingDialog,
} from "./container-updates.ts";

/** Has scanned the containers C1, C2 and C3. */
async function mover(dialog: Dialog<object>, right: AccessRight) {
  const backend = yard({
    rights: [right],
    change: ({ units }) => {
      for (const key of ["C1", "C2", "C3"])
        units.push(unit({ key, type: "CONTAINER", place: { position: "A1" } }));
    },
  });
  const app = drive({ send: backend.send, rights: [right] });
  await app.open(dialog);
  for (const code of ["C1", "C2", "C3"]) await app.scan(code);
  const listed = () =>
    app
      .rows("container-list")
      .map((row) => [row.text("title" as never), row.text("subTitle" as never)].join(" ").trim());
  const places = () =>
    backend.terminal.units.flatMap(({ key, place }) =>
      /^C\d$/.test(key) && place && "position" in place ? place.position : [],
    );
  return { backend, app, listed, places };
}
const moveToB1 = (key: string) => ({
  key,
  request: { handlingUnit: { position: { code: "B1" } } },
});

test("three containers move one after the other; the one that is refused stays with its reason, and goes with the next choice", async () => {
  const { backend, app, listed, places } = await mover(
    UpdateContainerPositionDialog,
    "ZIB.UPDATE_CONTAINER_POSITION",
  );
  expect(app.control("update-container-position").isEnabled).toBe(false);
  await app.choose("update-container-select-position", "B1");
  const mark = () => app.control("container").get("highlightColor" as never);
  expect(mark()).toBeUndefined();
  const update = HandlingUnitApi.updateHandlingUnit;
  const answerFirst = backend.next(update).holds();
  backend.next(update).fails({ message: "locked" });
  await app.tap("update-container-position");
  expect(backend.sent(update)).toEqual([moveToB1("C1")]);
  answerFirst();
  await app.settle();
  expect(backend.sent(update)).toEqual(["C1", "C2", "C3"].map(moveToB1));
  expect([listed(), app.toasts, places()]).toEqual([
    ["C2 locked"],
    ["zib.update-container-position.dialog.toast.error"],
    ["B1", "A1", "B1"],
  ]);
  expect(mark()).toBe("error");
  expect(app.control("update-container-position").isEnabled).toBe(false);

  await app.choose("update-container-select-position", "B1");
  backend.next(update).fails({ message: "still locked" });
  await app.tap("update-container-position");
  expect(listed()).toEqual(["C2 still locked"]);
  await app.choose("update-container-select-position", "B1");
  await app.tap("update-container-position");
  expect([app.toasts, places()]).toEqual([
    ["zib.update-container-position.dialog.toast.success"],
    ["B1", "B1", "B1"],
  ]);
  expect(app.controls("container")).toEqual([]);
});

test("a container that was still being looked up at the press is not told as moved", async () => {
  const { backend, app, listed, places } = await mover(
    UpdateContainerPositionDialog,
    "ZIB.UPDATE_CONTAINER_POSITION",
  );
  await app.choose("update-container-select-position", "B1");
  const answer = backend.next(HandlingUnitApi.getHandlingUnit).holds();
  backend.next(HandlingUnitApi.updateHandlingUnit).waits(5);
  app.scanNow("CON-2");
  await app.settle();
  await app.tap("update-container-position");
  answer();
  await app.pass(5);
  expect([listed(), places(), app.toasts]).toEqual([
    ["CON-2"],
    ["B1", "B1", "B1"],
    ["zib.update-container-position.dialog.toast.error"],
  ]);
});

test("a container is taken once, and not out of another one", async () => {
  const { app, listed } = await mover(
    UpdateContainerPositionDialog,
    "ZIB.UPDATE_CONTAINER_POSITION",
  );
  for (const code of ["C1", "nowhere", "PKG-1"]) await app.scan(code);
  expect([listed(), app.sounds]).toEqual([
    ["C1", "C2", "C3"],
    ["ERROR", "ERROR", "ERROR"],
  ]);
  expect(app.toasts).toEqual(
    ["alreadyScanned", "notAvailable", "hasParent"].map(
      (why) => `zib.update-container.toast.${why}`,
    ),
  );
});

test("an order whose answer got lost in the middle of a run is not created again", async () => {
  const { backend, app, listed } = await mover(
    UpdateContainerCreateOrderDialog,
    "ZIB.CREATE_ORDER_FROM_CONTAINER",
  );
  const before = backend.terminal.orders.length;
  backend.next(ResourceApi.createOrder).waits(0);
  backend.next(ResourceApi.createOrder).losesAnswer();
  await app.tap("update-container-create-order");
  await app.pass(0);
  expect(listed()).toEqual([expect.stringMatching(/^C2 bxl.connection/)]);
  await app.refresh(); // the list is the user's own, and tells nothing of orders
  await app.tap("update-container-create-order");
  expect(backend.terminal.orders.slice(before).map((order) => order.unit)).toEqual([
    "C1",
    "C2",
    "C3",
  ]);
});

test("unclear containers go to the places that are kept for them", async () => {
  const { app, places } = await mover(UpdateContainerReportClearingDialog, "ZIB.REPORT_CLEARING");
  expect(app.offered("update-container-select-clearing-position")).toEqual(["C0"]);
  await app.choose("update-container-select-clearing-position", "C0");
  await app.tap("update-container-report-clearing");
  expect(places()).toEqual(["C0", "C0", "C0"]);
});
