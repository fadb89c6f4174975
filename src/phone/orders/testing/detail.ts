import { order } from "#library/orders/testing/samples.ts";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";
import { OrderDetailDialog, type OrderDetailParameters } from "../detail/order-detail-dialog.ts";

export const [one, two, three] = ["1", "2", "3"].map((key) => order({ key, nr: `N${key}` })) as [
  Order,
  Order,
  Order,
];
export const codes = (...all: [code: string, group: string][]) => ({
  codes: all.map(([code, group]) => ({ code, group }) as never),
});

export interface World {
  orders?: Order[];
  answers?: Record<string, unknown>;
  rights?: AccessRight[];
  flags?: string[];
  connectionType?: string;
  stored?: Record<string, unknown>;
  parameters?: OrderDetailParameters;
}
/** The orders can be changed while the dialog is open; an accepted finish takes the order out. */
export async function openDetail({
  orders = [one, two, three],
  answers = {},
  rights,
  flags,
  connectionType,
  stored = {},
  parameters = {},
}: World = {}) {
  const information = () => ({ resourceStatus: "BUSY", assignedOrders: [...orders] });
  const backend = new ScriptedBackend({
    getResourceInformation: information,
    getAssignedOrders: () => [...orders],
    getOrderCompleteButtonDelay: { duration: 0 },
    getAllPositions: [{ code: "P" }, { code: "Q" }],
    finishOrder: ({ key }: { key: string }) => {
      orders.splice(
        orders.findIndex((each) => each.key === key),
        1,
      );
      return { result: [{ code: 0 }], resourceInformation: information() };
    },
    callOrder: {},
    logout: null,
    ...answers,
  });
  const app = drive({ send: backend.send, rights, flags, connectionType });
  await app.run(setLocalStorageValues(stored));
  await app.open(OrderDetailDialog, parameters);
  return { app, backend, orders };
}
export const records = (backend: ScriptedBackend) =>
  backend
    .sent("finishOrder")
    .flatMap((request) => (request as { finishOrderRequest: object[] }).finishOrderRequest);

/** An accepted finish or cancel, and the orders that the resource has then. */
export const left = (assignedOrders: Order[], more: object = {}): OrderCommandAnswer => ({
  result: [{ code: 0 }],
  resourceInformation: { resourceStatus: "BUSY", assignedOrders, ...more },
});
