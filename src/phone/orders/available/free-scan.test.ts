import { expect, test, vi } from "vitest";
import { order } from "#library/orders/testing/samples.ts";
import { dialogView, openDialog } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { afterFreeScanFinishRouting } from "./free-scan.ts";

vi.mock("../../openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

test.each<[answer: OrderCommandAnswer | null, toasts: string[], dialogs: string[]]>([
  [{ resourceInformation: { resourceStatus: "SELECTION" } }, [], ["free-load-orders-dialog"]],
  [{ resourceInformation: { assignedOrders: [order()] } }, [], ["OrderDetailDialog"]],
  [
    {
      result: [{ code: 1, message: "Taken" }],
      resourceInformation: { assignedOrders: [order(), order()] },
    },
    ["zib.finishNotPossible|Taken"],
    ["AssignedOrdersDialog"],
  ],
  [null, [], ["AssignedOrdersDialog"]],
])("%j leads on", async (answer, toasts, dialogs) => {
  const app = drive({ send: new ScriptedBackend().send });
  await app.open(() => dialogView({ id: "free-load-orders-dialog", header: {} }));
  await app.run(openDialog({ dialog: () => dialogView({ id: "page", header: {} }) }));
  await app.run(afterFreeScanFinishRouting(answer));
  expect([app.toasts, app.dialogs]).toEqual([toasts, dialogs]);
});
