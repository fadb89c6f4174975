import { expect, test, vi } from "vitest";
import { type Action, dialogView, localStorageValue, setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  openDialogForResourceStatus,
  openOrder,
  refreshOnResourceInformationUpdate,
  startWithBestOrder,
} from "./routing.ts";

vi.mock("./openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

const orders: Order[] = [{ key: "1", nr: "1", status: "assigned" }];

async function lead(
  action: Action,
  information: ResourceInformation | null = null,
  rights: string[] = [],
) {
  const backend = new ScriptedBackend({
    getResourceInformation: information,
    getAssignedOrders: information?.assignedOrders ?? [],
    getPositionScanInformation: {},
    logout: null,
  });
  const app = drive({ send: backend.send, rights });
  await app.open(() => dialogView({ id: "here", header: {} }));
  await app.run(action);
  return app;
}

test.each<[information: ResourceInformation | null, dialog: string]>([
  [{ resourceStatus: "WAITING", assignedOrders: orders }, "EndWaitDialog"],
  [{ resourceStatus: "PAUSED", assignedOrders: orders }, "EndBreakDialog"],
  [{ resourceStatus: "SELECTION", selectionInformation: { type: "STORAGE" } }, "StorageDialog"],
  [
    { resourceStatus: "SELECTION", selectionInformation: { type: "MOVE" } },
    "AvailableOrdersDialog",
  ],
  [{ resourceStatus: "SELECTION", assignedOrders: orders }, "AvailableOrdersDialog"],
  [{ resourceStatus: "BUSY", assignedOrders: orders }, "OrderDetailDialog"],
  [{ resourceStatus: "FREE" }, "AssignedOrdersDialog"],
  [{ resourceStatus: "Paused" as "PAUSED" }, "AssignedOrdersDialog"], // letter for letter
])("%j opens %s", async (information, dialog) => {
  expect((await lead(openDialogForResourceStatus(information))).front).toBe(dialog);
});

test.each([
  [true, "logindialog", "zib.resourceWithdrawn"],
  [false, "here", "zib.withoutResource"],
])("no resource, where one is needed: %s, leads to %s", async (needsResource, dialog, told) => {
  const app = await lead([
    setLocalStorageValues({ needsResource }),
    openDialogForResourceStatus(null),
  ]);
  expect([app.front, app.toasts]).toEqual([dialog, [told]]);
});

test("a break that the office ends leads to the orders", async () => {
  const update = refreshOnResourceInformationUpdate(["PAUSED"]);
  expect((await lead(update, { resourceStatus: "PAUSED" })).front).toBe("here");
  const app = await lead(update, { resourceStatus: "BUSY", assignedOrders: orders });
  expect([app.front, localStorageValue("ispaused").value]).toEqual(["OrderDetailDialog", false]);
});

test.each<[information: ResourceInformation, rights: string[], dialog: string]>([
  [{ resourceStatus: "PAUSED" }, ["ZIB.ZJ.BEST_ORDER"], "EndBreakDialog"],
  [{ assignedOrders: orders }, ["ZIB.ZJ.BEST_ORDER"], "OrderDetailDialog"],
  [{}, ["ZIB.ZJ.BEST_ORDER"], "AssignedOrdersDialog"],
  [{ assignedOrders: orders }, [], "start-dialog"],
])("after a wait: %j with %j opens %s", async (information, rights, dialog) => {
  await lead(setLocalStorageValues({ currentOrderDetailKey: undefined }));
  expect((await lead(startWithBestOrder(), information, rights)).front).toBe(dialog);
});

test("a position scan can't be done here", async () => {
  const scan = { ...orders[0]!, orderType: { orderMask: "POSITIONSCAN" as const } };
  const app = await lead(openOrder(scan, true));
  expect([app.front, app.toasts]).toEqual(["here", ["Show me the Position Scan"]]);
});
