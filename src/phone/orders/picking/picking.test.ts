import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { PartPickingListApi } from "#services/parts/part-picking-list-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import {
  CurrentPickingTourDialog,
  NextPickingTourListDialog,
  OrderDetailDialog,
  PickingItemInfoDialog,
} from "../../openers.ts";

async function picker() {
  const backend = yard({
    rights: [],
    change(terminal) {
      const order = terminal.orders.find(({ nr }) => nr === "1005")!;
      terminal.orders = [{ ...order, resource: "TRK-1", status: "assigned" }];
    },
  });
  const app = drive({ send: backend.send });
  await app.open(OrderDetailDialog);
  const [order] = backend.terminal.orders;
  const statuses = () => order!.pickingList!.items.map(({ status }) => status);
  return { app, backend, order: order!, statuses };
}

test("parts are picked into a bin, put back and reported missing; the rest is finished", async () => {
  const { app, backend, order, statuses } = await picker();
  const answer = backend.next(PartPickingListApi.getPartPickingList).holds();
  await app.tap("start-part-picking");
  expect(app.front).toBe("part-picking-list");
  answer();
  await app.settle();
  expect(app.front).toBe("change-container-bin-modal");
  await app.choose("container-selection", "BIN-2");
  await app.tap("save-container-bin");
  expect([order.pickingList?.containerBinToSet?.key, app.subTitle]).toEqual(["BIN-2", "BIN-2"]);

  await app.tick("unpicked-item-0");
  await app.tick("unpicked-item-1");
  backend.next(PartPickingListApi.pickPartPickingItems).losesAnswer();
  await app.tap("pick-action");
  await app.tap("pick-action");
  expect(app.rows("picked-list")).toHaveLength(2);
  expect(app.control("pick-action").isEnabled).toBe(false);
  await app.tap("trash");
  expect(statuses()).toEqual(["IN_STORAGE", "PICKED", "IN_STORAGE"]);

  for (const [row, found] of [
    [0, 1],
    [1, 0],
  ] as const) {
    expect(app.control("complete-action").isEnabled).toBe(false);
    await app.tap(`part-missing-${row}`);
    await app.type("quantity-input", String(found));
    await app.tap("confirm-action");
  }
  expect(statuses()).toEqual(["MISSING", "PICKED", "MISSING"]);
  await app.tick("unpicked-item-0");
  expect(app.control("pick-action").isEnabled).toBe(false);
  await app.tap("complete-action");
  expect([order.status, app.front, app.toasts]).toEqual([
    "completed",
    "start-dialog",
    ["zib.part-picking-list.partially-complete-action.success.message"],
  ]);
});

test("what somebody else has picked meanwhile is refused, and shows as picked", async () => {
  const { app, backend, order } = await picker();
  order.pickingList!.couldSetContainerBin = false;
  await app.tap("start-part-picking");
  await app.tick("unpicked-item-2");
  backend.change(() => {
    order.pickingList!.items[2]!.status = "PICKED";
  });
  await app.tap("pick-action");
  expect(app.toasts).toEqual(["Control unit is in the bin"]);
  expect(app.rows("picked-list")).toHaveLength(1);
});

test("scanned items join the tour of the resource, unless another one has them", async () => {
  const rights: AccessRight[] = ["ZIB.PICKINGTOUR.ADDITEM"];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(CurrentPickingTourDialog);
  await app.scan("PI-3");
  await app.scan("PI-1");
  expect([app.rows("current-picking-tour").length, app.toasts]).toEqual([
    1,
    ["PI-1 is on tour PT-1"],
  ]);

  await app.open(NextPickingTourListDialog);
  expect(app.control("tourlist-0").get("tags")).toMatchObject([{ color: "orange" }]);
  expect(
    ["tourlist-0-0", "tourlist-0-1"].map((id) => app.control(id).get("highlightColor")),
  ).toEqual([undefined, "orange"]);

  await app.open(PickingItemInfoDialog);
  await app.scan("PI-2");
  await app.scan("PI-9");
  expect(app.toasts).toEqual(["Picking item PI-9 is unknown"]);
  expect(["number", "startposition", "endposition"].map((id) => app.textIn(id))).toEqual([
    "PI-2",
    "-",
    "Processing 1",
  ]);
});
