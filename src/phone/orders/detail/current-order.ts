import {
  loadDamagesForInspector,
  loadHoldsForInspector,
  loadOrderDamageDocumentations,
} from "#library/orders/sections/damages-and-holds.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  hasAccessRight,
  openDialog,
  type RoleAccessItem,
  roleAccessItemsModel,
  setDialogValue,
  setGlobalValues,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { AssignedOrdersDialog } from "../../openers.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

/** A tour goes on at its next stop: there the driver first looks over all that is to be done. */
const beginsNextStep = (order: Order | undefined, finished: Order | undefined) => {
  const step = order?.routeInformations?.currentStep;
  return !!step && !!finished && step !== (finished.routeInformations?.currentStep ?? "");
};

export const hasLoadItems = (order: Order | undefined, rights: readonly RoleAccessItem[]) =>
  !!order?.hasLoaditemInformation && hasAccessRight(rights, "ZIB.ORDER_LOADITEMS");

/** Reads what belongs to the order on screen. */
export const currentOrderLoadAction = (values: Values): Action =>
  conditionalAction(
    [values.currentOrder, values.finishedOrder, roleAccessItemsModel()],
    (order, finished, rights) => {
      if (beginsNextStep(order, finished))
        return [
          // Once: who comes back from the list wants to see the order.
          setDialogValue(values.finishedOrder, undefined),
          openDialog({ dialog: AssignedOrdersDialog }),
        ];
      return [
        loadDamagesForInspector(values, order, rights),
        loadHoldsForInspector(values, order, rights),
        setDialogValue(
          values.loaditemInformation,
          order && hasLoadItems(order, rights)
            ? TransportOrderApi.getLoadItem({ key: order.key })
            : undefined,
        ),
        loadOrderDamageDocumentations(values, order),
      ];
    },
  );

/** The check lists of all orders that are still in the list, for the dialogs that work on them. */
export function keepCheckLists(
  order: Order | undefined,
  orders: readonly Order[] | undefined,
  known: Record<string, CheckList[]> = {},
): Action {
  const kept = Object.entries(known).filter(([key]) => orders?.some((one) => one.key === key));
  const own: [string, CheckList[]][] = order?.checkLists?.length
    ? [[order.key, order.checkLists]]
    : [];
  return setGlobalValues({ orderCheckLists: Object.fromEntries([...kept, ...own]) });
}
