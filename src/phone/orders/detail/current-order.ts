import { forgetScans } from "#library/orders/scan/confirmation-scan.ts";
import {
  loadDamagesForInspector,
  loadHoldsForInspector,
  loadOrderDamageDocumentations,
} from "#library/orders/sections/damages-and-holds.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  does,
  hasAccessRight,
  openDialog,
  reloadDialogValue,
  roleAccessItemsModel,
  setDialogValue,
} from "#platform";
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
      const hasLoadItems =
        order?.hasLoaditemInformation && hasAccessRight(rights, "ZIB.ORDER_LOADITEMS");
      return [
        setDialogValue(values.vehicleSwapConfirmation, undefined),
        loadDamagesForInspector(values, order, rights),
        loadHoldsForInspector(values, order, rights),
        setDialogValue(
          values.loaditemInformation,
          hasLoadItems ? TransportOrderApi.getLoadItem({ key: order.key }) : undefined,
        ),
        loadOrderDamageDocumentations(values, order),
      ];
    },
  );

/** Ready for another try. A finish that is under way keeps what it took along. */
export const resetConfirmed = (values: Values): Action => [
  setDialogValue(values.confirmed, undefined),
  currentOrderLoadAction(values),
];
/** Nothing was finished: the codes have to be scanned again. */
export const startAnew = (values: Values): Action => [
  does(() => {
    forgetScans(values);
    values.reportsFull.value = false;
  }),
  resetConfirmed(values),
];

export const reloadOrders = (values: Values): Action => [
  reloadDialogValue(values.assignedOrders),
  reloadDialogValue(values.operationsResponse),
];
