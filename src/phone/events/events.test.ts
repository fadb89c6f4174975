import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { ApplyEventMenuDialog } from "./apply-event-dialogs.ts";

const rights: AccessRight[] = ["ZIB.YMT.VIN_EVENT_APPLIER"];
const first = "WTARV000000000001";

test("an event is told with what it asks for, vehicle after vehicle", async () => {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  const unit = backend.terminal.units.find(({ key }) => key === first)!;
  await app.open(ApplyEventMenuDialog);
  await app.tap("FUELLED");
  await app.scan("WTARV999");
  expect([app.front, app.toasts]).toEqual(["eventTypes-dialog", ["zib.eventTypes.toast.notfound"]]);
  await app.scan(first);
  expect(app.control("confirm").isEnabled).toBe(false);
  await app.type("litres", "40");
  backend.next(HandlingUnitApi.applyEventToHandlingUnit).fails({ message: "The tank is full" });
  await app.tap("confirm");
  expect([app.front, app.toasts]).toEqual(["applyEventDetail-dialog", ["The tank is full"]]);
  await app.tap("confirm");
  expect([app.title, app.toasts]).toEqual([
    "Fuelled",
    ["zib.applyEventDetail.dialog.toast.success"],
  ]);
  expect(unit.events).toMatchObject([
    { event: "FUELLED", values: [{ key: "litres", value: "40" }] },
  ]);

  await app.scan(first);
  await app.type("litres", "20");
  backend.next(HandlingUnitApi.applyEventToHandlingUnit).losesAnswer();
  await app.tap("confirm");
  expect(app.control("litres").isReadonly).toBe(true);
  await app.tap("confirm");
  expect(unit.events?.length).toBe(2);

  await app.goBack();
  await app.tap("WASHED");
  await app.scan(first);
  await app.tap("confirm");
  expect(unit.events?.[2]).toMatchObject({ event: "WASHED", values: [] });
});
