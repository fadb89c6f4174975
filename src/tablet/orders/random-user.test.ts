import { expect, test } from "vitest";
import { faultsOfShifts } from "#library/orders/testing/random-shifts.ts";
import { openDialog } from "#platform";
import { AssignedOrdersDialog, OrderDetailDialog } from "../openers.ts";
import { startWithBestOrder } from "../routing.ts";

test("whatever a driver does in his cab, he can go on working", async () => {
  const faults = await faultsOfShifts({
    rights: [
      "ZIB.ZJ.BEST_ORDER",
      "ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG",
      "ZIB.CALL_ASSIST",
      "ZIB.START_WAITING",
      "ORDER.RETOUR_CREATE_OPTION",
      "ZIB.TRAILER_CHANGE",
    ],
    openings: [
      (app) => app.open(OrderDetailDialog, {}),
      (app) => app.run(openDialog({ dialog: AssignedOrdersDialog, transition: "root" })),
      (app) => app.run(startWithBestOrder()),
    ],
    flags: ["CHANGEENDPOSITIONTABLETOLDSTYLE"],
    waysToFinish: ["scan-control", "orderdetail-complete", "finish-and-set-endposition"],
  });
  expect(faults).toEqual([]);
}, 600_000);
