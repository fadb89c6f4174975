import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { noteOf } from "#platform/views/why-off.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { VpcBlackboxDialog } from "../openers.ts";

const [first, second] = ["WTARV000000000010", "WTARV000000000011"] as const;

async function atBlackbox() {
  const backend = yard({ rights: ["ZIB.YMT.VPC_BLACKBOX"], resource: "TEC-1" });
  const app = drive({ send: backend.send });
  const placeOf = (vin: string) => backend.terminal.units.find(({ key }) => key === vin)!.place;
  await app.open(VpcBlackboxDialog);
  return { app, backend, placeOf };
}

test("vehicles go in one after the other, and none of them twice", async () => {
  const { app, placeOf } = await atBlackbox();
  app.scanNow(first);
  await app.scan(second);
  expect([placeOf(first), placeOf(second)]).toEqual([{ position: "VB" }, { position: "VB" }]);
  expect(app.textIn("entrance-scan")).toBe("");
  expect(new Set(app.toasts)).toEqual(
    new Set(["zib.vpc-blackbox.entrance-tab.entrance-scan.on-success.message"]),
  );
  await app.scan(first);
  expect(app.toasts).toEqual([`${first} is in the blackbox already`]);
});

test("the vehicle that a position was named for leaves, and no other that is being typed", async () => {
  const { app, backend, placeOf } = await atBlackbox();
  await app.scan(first);
  await app.scan(second);
  await app.openTab("exit-tab");
  expect(app.control("confirm-position").isEnabled).toBe(false);
  await app.scan(first);
  const title = "zib.vpc-blackbox.exit-tab.next-position-with-slot.title|Lane A2|3";
  expect([app.show("next-position", "title"), app.show("next-position", "subTitle")]).toEqual([
    title,
    first,
  ]);
  await app.type("exit-scan", second);
  const { isEnabled } = app.control("confirm-position");
  const note = noteOf(app.control("confirm-position"));
  expect([isEnabled, note]).toEqual([false, `scan.notSent|${second}`]);
  await app.scan(first);
  await app.tap("confirm-position");
  expect(backend.sent(HandlingUnitApi.vpcBlackboxExit)).toEqual([
    { vin: first, request: { position: { code: "A2" } } },
  ]);
  expect([placeOf(first), placeOf(second)]).toEqual([
    { position: "A2", slot: 3 },
    { position: "VB" },
  ]);
  expect(app.control("confirm-position").isEnabled).toBe(false);
});

test("the position of the vehicle before is gone as soon as the next one is scanned", async () => {
  const { app, backend } = await atBlackbox();
  await app.scan(first);
  await app.openTab("exit-tab");
  await app.scan(first);
  const request = backend.next(HandlingUnitApi.vpcBlackboxGetNextPosition);
  request.fails({ message: "No lane has room" });
  await app.scan(first);
  expect([app.controls("next-position"), app.control("confirm-position").isEnabled]).toEqual([
    [],
    false,
  ]);
});
