import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { ReleaseHoldDialog } from "./release-hold-dialog.ts";
import { VinHoldsDialog } from "./vin-holds-dialog.ts";

const rights: AccessRight[] = [
  "ZIB.ALLOW_RELEASE_HOLDS",
  "ZIB.CREATE_HOLDS",
  "ZIB.GLOBAL_CONTEXT_MENU.VIN_INFO",
  "ZIB.WKD.RELEASE_HOLD",
];
const [second, third] = ["WTARV000000000002", "WTARV000000000003"] as const;
const customs = { code: "CUSTOMS", name: "Customs" };

/** Vehicle 3 has hold H1, which wants the code 4711, and H2, which wants none. */
function checker() {
  const backend = yard({ rights });
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  backend.change(() => {
    unit(third).holds.push({
      key: "H2",
      type: customs,
      released: false,
      isReleaseHoldAllowed: true,
    });
  });
  const app = drive({ send: backend.send, rights });
  const released = () => backend.sent(HandlingUnitApi.releaseHold);
  const listed = (list = "hold-list") => app.rows(list).map((row) => row.text("title" as never));
  return { backend, app, unit, released, listed };
}

test("of two holds one is refused and one released, each with what it wants", async () => {
  const { app, released, listed, backend } = checker();
  await app.open(ReleaseHoldDialog);
  await app.scan(third);
  expect(listed()).toEqual(["Quality", "Customs"]);
  await app.tick("hold", 0);
  await app.tick("hold", 1);
  await app.tap("release-hold");
  expect([app.popover, released()]).toEqual(["need-confirmation-code", []]);
  await app.scan("0815");
  await app.tap("confirnationCode-popover-confirm");
  const hukey = third;
  expect(released()).toEqual([
    { hukey, holdkey: "H1", request: { confirmationCode: "0815" } },
    { hukey, holdkey: "H2", request: {} },
  ]);
  expect([app.popover, app.toasts, listed()]).toEqual([
    undefined,
    ["The confirmation code is wrong"],
    ["Quality"],
  ]);

  await app.tap("release-hold");
  await app.scan("4711");
  await app.tap("confirnationCode-popover-confirm");
  expect([listed(), app.toasts]).toEqual([
    [],
    ["zib.release-hold-dialog.release-holds.toast.success.message"],
  ]);
  app.openContextMenu();
  await app.chooseEntry("show-vin-details");
  expect([app.front, app.show("holds-details", "quantity")]).toEqual(["vin-details-dialog", "0"]);
  expect(backend.terminal.units.find(({ key }) => key === third)!.holds).toMatchObject([
    { released: true },
    { released: true },
  ]);
});

test("no hold of the vehicle before is released while the next one is looked up", async () => {
  const { app, backend, released } = checker();
  await app.open(ReleaseHoldDialog);
  await app.scan(third);
  await app.tick("hold", 1);
  backend.next(HandlingUnitApi.searchHandlingUnitsReleaseHold).holds();
  await app.scan(second);
  await app.tap("release-hold");
  expect([released(), app.sounds]).toEqual([[], ["ERROR"]]);
});

test("a yes that got lost on its way shows as one, though another hold came through after it", async () => {
  const { app, backend, unit, listed } = checker();
  unit(third).holds.push({ key: "H3", type: customs, released: false });
  await app.open(ReleaseHoldDialog);
  await app.scan(third);
  await app.tick("hold", 0);
  await app.tick("hold", 1);
  await app.tap("release-hold");
  backend.next(HandlingUnitApi.releaseHold).losesAnswer();
  await app.scan("4711");
  await app.tap("confirnationCode-popover-confirm");
  expect([app.toasts, listed()]).toEqual([["bxl.connection.lost"], ["Customs"]]);
  expect(app.control("release-hold").isEnabled).toBe(false);
});

test("the holds of the vehicle before are not there to be released for the next one", async () => {
  const { app, backend, listed } = checker();
  await app.open(ReleaseHoldDialog);
  await app.scan(third);
  await app.tick("hold", 1);
  backend.next(HandlingUnitApi.getHoldsForHandlingUnit).fails({ message: "Down" });
  await app.scan(second);
  expect([app.toasts, listed()]).toEqual([["Down"], []]);
  expect(app.control("release-hold").isEnabled).toBe(false);
});

test("a denied code says nothing, and the next hold is still released", async () => {
  const { app, released, listed } = checker();
  await app.open(ReleaseHoldDialog);
  await app.scan(third);
  await app.tick("hold", 0);
  await app.tick("hold", 1);
  await app.tap("release-hold");
  await app.scan("4711");
  await app.tap("confirnationCode-popover-deny");
  expect(released()).toEqual([{ hukey: third, holdkey: "H2", request: {} }]);
  expect(listed()).toEqual(["Quality"]);
});

test("a hold is placed on a known vehicle, and several go with one code, the second time the right one", async () => {
  const { backend, app, unit, released, listed } = checker();
  await app.open(VinHoldsDialog, { handlingUnit: { key: third } });
  await app.tap("create-hold");
  expect(app.control("create-hold-create").isEnabled).toBe(false);
  await app.choose("hold-type", "Customs");
  await app.type("remark", "Papers are missing");
  backend.next(HandlingUnitApi.createHold).losesAnswer();
  await app.tap("create-hold-create");
  expect(app.control("remark").isReadonly).toBe(true);
  await app.tap("create-hold-create");
  expect(app.toasts).toEqual(["zib.create-hold-dialog.create-hold.toast.success"]);
  expect(unit(third).holds.at(-1)).toMatchObject({ type: customs, remark: "Papers are missing" });
  expect(listed("hold-list-unreleased")).toEqual(["Quality", "Customs", "Customs"]);

  await app.tick("hold", 1);
  await app.tick("hold", 0);
  await app.tap("release-hold");
  await app.goBack();
  expect([app.toasts, released()]).toEqual([["popover cancelled"], []]);
  await app.tap("release-hold");
  await app.type("Confirmation-code", "0815");
  await app.tap("Confirm-Release");
  expect([app.popover, app.toasts]).toEqual([
    "confirmation-code-popover",
    ["The confirmation code is wrong"],
  ]);
  await app.type("Confirmation-code", "4711");
  await app.tap("Confirm-Release");
  expect(released().map(({ holdkey, request }) => [holdkey, request.confirmationCode])).toEqual([
    ["H2", "0815"],
    ["H1", "0815"],
    ["H1", "4711"],
  ]);
  expect([app.popover, listed("hold-list-unreleased"), listed("hold-list-released")]).toEqual([
    undefined,
    ["Customs"],
    ["Quality", "Customs"],
  ]);
});
