import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { checkList, order } from "../../../../yard/first/orders.ts";
import { OrderDetailDialog } from "../../openers.ts";

const place = (location: string, material: string) => ({
  location,
  confirmationCodes: {
    codes: [
      { code: location, group: "LOCATION" as const, type: "FIX" as const },
      { code: material, group: "MATERIAL" as const, type: "FIX" as const },
    ],
  },
});

async function driver() {
  const rights: AccessRight[] = ["ZIB.ORDER_LOADITEMS"];
  const backend = yard({
    rights,
    change(terminal) {
      terminal.orders = [
        order({
          key: "1",
          nr: "N1",
          unit: "TRL-1",
          end: "D2",
          resource: "TRK-1",
          loadItems: [
            { ...place("L1", "M-9"), expected: "M-9", status: "UNCHECKED" },
            { ...place("L2", "M-8"), status: "EMPTY" },
          ],
          checkLists: [
            checkList(1, "Doors", [{ name: "Closed" }]),
            checkList(2, "Straps", [{ name: "Tight" }, { name: "Whole" }]),
          ],
        }),
      ];
    },
  });
  const app = drive({ send: backend.send, rights });
  backend.onUpdate((entity, id) => app.push(entity, id));
  await app.open(OrderDetailDialog);
  const openList = async (row: number) => {
    await app.tap("process-detail-order-check-lists");
    await app.tap(`order-check-list-${row}`);
  };
  const saved = () =>
    backend
      .sent(JobApi.saveChecklistForJob)
      .map(({ request: { checkList, complete } }) => [
        checkList.code,
        ...checkList.checkListItems.map((item) => item.checkListItemState),
        complete,
      ]);
  return { app, backend, openList, saved };
}

test("an order ends once its load is checked and its check lists are confirmed", async () => {
  const { app, backend, openList, saved } = await driver();
  expect(app.control("complete").isEnabled).toBe(false);
  await app.tap("process-detail-loaditems");
  expect(app.control("loaditem-list-check").isEnabled).toBe(false);
  await app.tap("loaditem-0");
  await app.scan("L1");
  await app.scan("M-9");
  expect(app.front).toBe("loaditem-list-dialog");
  expect(app.show("loaditem-0", "longText")).toBe("zib.loaditemStatus.READY_TO_CHECK");
  await app.tap("loaditem-list-check");
  expect(backend.sent(TransportOrderApi.setLoadItem)).toEqual([
    { key: "1", loaditems: { loaditems: [{ location: "L1", ident: "M-9" }, { location: "L2" }] } },
  ]);
  expect(app.front).toBe("detailorderdialog");
  expect(app.control("process-detail-loaditems").get("highlightColor")).toBe("green");

  await app.tapAgain("complete");
  expect(app.popover).toBeUndefined();
  await app.tap("complete");
  await app.answer(false);
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([]);

  await openList(2);
  expect(app.title).toBe("Straps");
  await app.tap("check-list-item-1");
  await app.tap("check-list-item-2");
  app.photo = "data:,straps";
  await app.tap("photo-button-check-list-item-2");
  await app.tap("checklist-item-photos-add");
  await app.tap("save-item-data");
  expect(app.title).toBe("Straps");
  expect(
    ["check-list-item-1", "check-list-item-2"].map((id) => app.control(id).data.value),
  ).toEqual(["YES", "YES"]);
  expect(saved()).toEqual([
    ["Straps", "OK", "OK", false],
    ["Straps", "OK", "OK", false],
  ]);
  expect(backend.terminal.orders[0]?.checkLists?.[1]?.checkListItems[1]?.photos).toEqual([
    "data:,straps",
  ]);
  await app.tap("confirm-check-list");
  expect(app.control("confirm-check-list").isEnabled).toBe(false);
  await app.goBack();
  await app.tap("order-check-list-1");
  await app.tap("check-list-item-1");
  await app.tap("confirm-check-list");
  await app.goBack();
  await app.goBack();
  expect(app.show("process-detail-order-check-lists", "subTitle")).toBe(
    "zib.OpenClosedChecklists|0|2",
  );
  await app.tap("complete");
  expect(backend.sent(ResourceApi.finishOrder)).toHaveLength(1);
});

test("what was scanned outlasts a look at the order, and is done only once the backend says so", async () => {
  const { app, backend } = await driver();
  backend.change(({ orders }) => {
    orders[0]!.loadItems![1]!.status = "UNCHECKED";
  });
  await app.refresh();
  await app.tap("process-detail-loaditems");
  await app.tap("loaditem-0");
  await app.scan("M-9");
  expect(app.toasts).toEqual(["bxl.actionScan.wrongSequence"]);
  await app.scan("L1");
  await app.scan("m-9");
  expect(app.textIn("loaditem-detail-location-text")).toBe("L2");
  await app.type("loaditem-detail-empty-switch", false);
  await app.goBack();
  await app.goBack();
  expect(app.control("complete").isEnabled).toBe(false);
  await app.tap("process-detail-loaditems");
  expect([0, 1].map((row) => app.show(`loaditem-${row}`, "longText"))).toEqual([
    "zib.loaditemStatus.READY_TO_CHECK",
    "zib.loaditemStatus.EMPTY",
  ]);

  await app.tap("loaditem-list-check");
  expect([app.front, app.toasts, app.show("loaditem-0", "longText")]).toEqual([
    "loaditem-list-dialog",
    ["zib.loaditem.toastmessage.failedInspection"],
    "M-9 belongs here",
  ]);
  await app.tap("loaditem-0");
  await app.scan("L1");
  await app.scan("M-9");
  expect(app.show("loaditem-0", "longText")).toBe("zib.loaditemStatus.READY_TO_CHECK");
  await app.tap("loaditem-list-check");
  expect(app.control("complete").isEnabled).toBe(true);
});

test("two items in one place are told apart, and stay so when the order is read again", async () => {
  const { app, backend } = await driver();
  backend.change(({ orders }) => {
    orders[0]!.loadItems = ["M-8", "M-9"].map((material) => ({
      ...place("L1", material),
      status: "UNCHECKED",
    }));
  });
  await app.refresh();
  await app.tap("process-detail-loaditems");
  await app.tap("loaditem-1");
  for (const code of ["L1", "M-9"]) await app.scan(code);
  await app.goBack();
  await app.tap("process-detail-loaditems");
  const items = () => [0, 1].map((row) => app.show(`loaditem-${row}`, "title"));
  expect(items()).toEqual(["zib.emptyCode", "M-9"]);
  await app.tap("loaditem-0");
  for (const code of ["L1", "M-8"]) await app.scan(code);
  expect(items()).toEqual(["M-8", "M-9"]);
});

test("answers and photos that come before those of the backend stay, and a confirmation counts once", async () => {
  const { app, backend, openList } = await driver();
  backend.change(({ orders }) => {
    orders[0]!.checkLists![1]!.checkListItems[0]!.photos = ["data:,before"];
  });
  const lists = backend.next(JobApi.getChecklistsForJob).holds();
  await openList(2);
  await app.tap("check-list-item-1");
  lists();
  await app.settle();
  expect(app.control("check-list-item-1").data.value).toBe("YES");

  const photos = backend.next(DeliveryApi.getCheckListItemPhotos).holds();
  await app.tap("photo-button-check-list-item-1");
  app.photo = "data:,new";
  await app.tap("checklist-item-photos-add");
  photos();
  await app.settle();
  await app.tap("save-item-data");
  const [, straps] = backend.terminal.orders[0]!.checkLists!;
  expect(straps!.checkListItems[0]!.photos).toEqual(["data:,before", "data:,new"]);

  await app.tap("check-list-item-2");
  await app.tap("check-list-item-2");
  backend.next(JobApi.saveChecklistForJob).losesAnswer();
  await app.tap("confirm-check-list");
  expect([straps!.checkListState, app.subTitle]).toEqual(["FAILED", "zib.zbCheckListState.FAILED"]);
  expect(app.control("confirm-check-list").isEnabled).toBe(false);
  await app.goBack();
  expect(app.show("order-check-list-2", "shortText")).toBe("zib.zbCheckListState.FAILED");
});

test("reads that come late, or not at all, wipe out nothing", async () => {
  const { app, backend, openList } = await driver();
  const load = backend.next(TransportOrderApi.getLoadItem).holds();
  await app.refresh();
  await app.tap("process-detail-loaditems");
  await app.tap("loaditem-0");
  await app.scan("L1");
  await app.scan("M-9");
  load();
  await app.settle();
  expect(app.show("loaditem-0", "title")).toBe("M-9");
  await app.goBack();

  await openList(2);
  await app.tap("photo-button-check-list-item-1");
  await app.type("checklist-item-remark", "Worn");
  for (const _ of ["before", "behind"])
    backend.next(JobApi.getChecklistsForJob).fails({ message: "No connection" });
  await app.tap("save-item-data");
  expect(app.toasts).toEqual(["No connection"]);
  await app.tap("check-list-item-2");
  await app.tap("save-check-list");
  const straps = backend.terminal.orders[0]!.checkLists![1]!;
  expect(straps.checkListItems).toMatchObject([{ remark: "Worn" }, { checkListItemState: "OK" }]);

  await app.tap("check-list-item-1");
  await app.goBack();
  await app.tap("order-check-list-2");
  expect(app.control("check-list-item-1").data.value).toBe("YES");
  expect(straps.checkListItems[0]!.checkListItemState).toBe("NOTCHECKED");

  // Another order has a list with the same number.
  await app.goBack();
  await app.goBack();
  const checkLists = [1, 2].map((nr) => checkList(nr, "Straps", [{ name: "Tight" }]));
  backend.change(({ orders }) =>
    orders.push(order({ key: "2", nr: "N2", end: "D2", resource: "TRK-1", checkLists })),
  );
  await app.refresh();
  await app.tap("nextorderbutton");
  await openList(2);
  expect(app.control("check-list-item-1").data.value).toBe("UNKNOWN");
});
