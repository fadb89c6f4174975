import { expect, test } from "vitest";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { OrderDetailDialog, StorageDialog } from "../../openers.ts";
import { type CabOptions, cab } from "../testing/cab.ts";

async function choose(option: string, fields: Parameters<typeof cab>[0][0], options?: CabOptions) {
  const { backend, app } = cab([{ cancelReasons: [], ...fields }], options);
  await app.open(OrderDetailDialog, {});
  await app.tap("oderdetail-options");
  await app.tap(option);
  return { backend, app };
}
const options: CabOptions = { rights: ["ZIB.START_WAITING"] };
const freeLoading: CabOptions = { rights: ["ZIB.START_FREELOADING"] };

test("a wait needs a reason, a place and a remark, and takes the place of the order", async () => {
  const { backend, app } = await choose("wait", {}, options);
  await app.choose("waiting-reason", backend.terminal.waitingReasons[0]!.name!);
  expect(app.chosen("waiting-position")).toEqual(["Lane A1"]);
  expect(app.control("start-wait-action").isEnabled).toBe(false);
  await app.type("waiting-remark", "Crane");
  await app.tap("start-wait-action");
  expect([app.dialogs, backend.resource?.wait?.order]).toEqual([["end-wait-dialog"], "N1"]);
});

test("a problem is reported, and the order is there again", async () => {
  const possibleProblems = [{ code: "NOKEY", name: "Key is missing" }];
  const { backend, app } = await choose("report-problem-action", { possibleProblems }, options);
  expect(app.chosen("report-problem-list")).toEqual(["Key is missing"]); // the only one
  await app.tap("report-problem");
  expect(backend.terminal.orders[0]!.problem).toMatchObject({ code: "NOKEY" });
  expect(app.front).toBe("detailorderdialog");
});

test("data that must be there before the finish are recorded, and no others asked for", async () => {
  const seal = { key: "S", label: "Seal", type: "TEXT", mandatory: true } as const;
  const orderDataFields = [
    { ...seal, enterBeforeFinish: true },
    { ...seal, key: "KM" },
  ];
  const { backend, app } = await choose("record-additional-data", { orderDataFields }, options);
  expect(app.controls("order-data-field-KM")).toEqual([]);
  await app.tap("save-order-data-field-value");
  expect(backend.sent(ResourceApi.saveOrderDataFields)).toEqual([]);
  await app.type("order-data-field-S", "A-7");
  await app.tap("save-order-data-field-value");
  expect(backend.sent(ResourceApi.saveOrderDataFields)).toEqual([
    { key: "1", orderDataFields: [{ key: "S", value: "A-7" }] },
  ]);
  expect(app.front).toBe("detailorderdialog");
});

test("colleagues are called to a place; when that is refused, the order stays", async () => {
  const { backend, app } = await choose(
    "call-assist-with-position",
    {},
    {
      rights: ["ZIB.CALL_ASSIST", "ZIB.CALL_ASSIST.AT_POSITION"],
    },
  );
  await app.choose("call-assist-position", "Lane A2");
  backend
    .next(ResourceApi.callAssistAtPosition)
    .answers({ responsetype: "ERROR", message: "Busy" });
  await app.tap("call-assist-action");
  expect([app.toasts, app.popover]).toEqual([["Busy"], "call-assist-dialog"]);
  await app.tap("call-assist-action");
  expect([app.front, app.popover]).toEqual(["start-dialog", undefined]);
});

test("colleagues are called to a place once, though the answer got lost and it was pressed again", async () => {
  const { backend, app } = await choose(
    "call-assist-with-position",
    {},
    { rights: ["ZIB.CALL_ASSIST", "ZIB.CALL_ASSIST.AT_POSITION"] },
  );
  await app.choose("call-assist-position", "Lane A2");
  backend.next(ResourceApi.callAssistAtPosition).losesAnswer();
  await app.tap("call-assist-action");
  await app.tap("call-assist-action");
  expect(backend.sent(ResourceApi.callAssistAtPosition)).toHaveLength(1);
  expect(app.toasts.at(-1)).toBe("zib.callAssistRequested");
});

test("storage ends when the loading is finished, and needs an order", async () => {
  const { app } = cab([{}]);
  await app.open(StorageDialog);
  await app.tap("finish-loading");
  expect(app.dialogs).toEqual(["assignedordersdialog"]);
  const { app: idle } = cab([]);
  await idle.open(StorageDialog);
  expect(idle.control("finish-loading").isEnabled).toBe(false);
});

test("who looks for another order stays there, whatever the office does with his own; a break calls him away", async () => {
  const { backend, app } = await choose("orderdetail-select", {}, freeLoading);
  await app.push("RESOURCEINFORMATION");
  expect(app.front).toBe("availableorders-dialog");
  backend.change(({ resources }) => {
    resources[0]!.break = { reason: "LUNCH" } as never;
  });
  await app.push("RESOURCEINFORMATION");
  expect(app.front).toBe("end-break-dialog");
});
