import { expect, test, vi } from "vitest";
import { faultsOfShifts } from "#library/orders/testing/random-shifts.ts";
import { openDialog } from "#platform";
import { AssignedOrdersDialog, OrderDetailDialog } from "../openers.ts";
import { goToWorkHome } from "../routing.ts";

// The dialogs of other families only say their name.
vi.mock("../openers.ts", async (original) => {
  const all = await original<typeof import("../openers.ts")>();
  const { namedDialogs } = await import("#library/shell/testing/named-dialogs.ts");
  const { lazyDialog } = await import("#platform");
  const { EndBreakDialog, EndWaitDialog, StartWaitingDialog } = all;
  return {
    ...namedDialogs(all),
    EndBreakDialog,
    EndWaitDialog,
    StartWaitingDialog,
    OrderDetailDialog: lazyDialog(
      async () => (await import("./detail/order-detail-dialog.ts")).OrderDetailDialog,
    ),
    AssignedOrdersDialog: lazyDialog(
      async () => (await import("./lists/assigned-orders-dialog.ts")).AssignedOrdersDialog,
    ),
  };
});

test("whatever a driver does with his orders, he can go on working", async () => {
  const faults = await faultsOfShifts({
    rights: [
      "ZIB.ZJ.BEST_ORDER",
      "ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG",
      "ZIB.CALL_ASSIST",
      "ZIB.START_WAITING",
      "ZIB.ORDER_LOADITEMS",
      "ZIB.DAMAGEINSPECTOR",
    ],
    openings: [
      (app) => app.open(OrderDetailDialog, {}),
      (app) => app.run(openDialog({ dialog: AssignedOrdersDialog, transition: "root" })),
      (app) => app.run(goToWorkHome),
    ],
    waysToFinish: ["scan-control", "scan-swap-vehicle", "complete", "finish-and-set-endposition"],
    flags: ["CALLORDEROPERATION"],
  });
  expect(faults).toEqual([]);
}, 600_000);
