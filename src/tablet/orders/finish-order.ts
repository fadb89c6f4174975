// How orders end on the tablet: what is asked before, and where the answer leads.

import { Logger } from "#library/logger.ts";
import { delayButton } from "#library/orders/detail/timers.ts";
import {
  afterFinish,
  callOrderAfterFinish,
  type FinishRoutes,
  finishOrdersAction,
  openConfirmPositionPopover,
} from "#library/orders/finish/finish-order.ts";
import { forgetScansAction } from "#library/orders/scan/confirmation-scan.ts";
import {
  type Action,
  callbackAction,
  closeDialog,
  conditionalAction,
  type DialogValues,
  hasAccessRight,
  logoutAction,
  reloadDialogValue,
  roleAccessItemsModel,
  setDialogValue,
  showToast,
} from "#platform";
import type { FinishOrderData, Order, OrderActionLabel } from "#services/orders/orders.ts";
import {
  isResourcePaused,
  isResourceWaiting,
  openAssignedOrdersDialog,
  openDialogForResourceStatus,
  openSelection,
  pushEndBreakActions,
} from "../routing.ts";
import type { OrderDetailValues } from "./detail/order-detail-values.ts";
import { askForOrderData } from "./order-data.ts";

type Values = DialogValues<OrderDetailValues>;

/** Finishes the order on screen, once it knows what it wants to know. `end` names another end than the planned one. */
export const confirmBeforeFinish = (
  values: Values,
  order: Order,
  end?: Partial<FinishOrderData>,
): Action =>
  askForOrderData(order, (orderDataFields) =>
    finishOrderCondition(values, order, { ...end, orderDataFields }),
  );

/** While it is under way, `confirmed` is true. */
const finishOrderCondition = (
  values: Values,
  order: Order,
  gathered: Partial<FinishOrderData>,
): Action => [
  setDialogValue(values.confirmed, true),
  delayButton(values),
  callbackAction(() => {
    const scannedCodes = values.scannedConfirmationCodes.value;
    const record = { key: order.key, ...gathered, ...(scannedCodes.length && { scannedCodes }) };
    // The scans are kept until there is an answer: after a lost one it takes one of them to send all again.
    const reload = [forgetScansAction(values), reloadDialogValue(values.assignedOrders)];
    return tabletFinishOrderAction(order, [record], reload);
  }),
  setDialogValue(values.confirmed, undefined),
];

/** For an order whose exact end has just been told. The dialog that asked closes before the command goes out. */
export const finishWithAlternativeTarget =
  ({ assignedOrders }: Values) =>
  (order: Order, finishOrderData: FinishOrderData): Action =>
    askForOrderData(order, (orderDataFields) => [
      closeDialog({ closeModalSession: true }),
      tabletFinishOrderAction(
        order,
        [{ ...finishOrderData, orderDataFields }],
        reloadDialogValue(assignedOrders),
      ),
    ]);

/**
 * `order` gives its key to the command, and `reload` reads the orders again. The first that is `finished` speaks
 * for all.
 */
export const tabletFinishOrderAction = (
  order: Order,
  finishOrderData: FinishOrderData[],
  reload: Action,
  finished = order,
): Action =>
  finishOrdersAction(order, finishOrderData, {
    answered: (answer) => afterFinish(answer, afterFinishOrderRouting(finished, reload)),
  });

function afterFinishOrderRouting(order: Order, reload: Action): FinishRoutes {
  const finished = finishSuccessToast(order);
  return {
    order,
    confirm: openConfirmPositionPopover(order, { hidesSlot: true, onDismissed: reload }),
    refused: reload,
    finished,
    reload,
    leave: (information) =>
      isResourcePaused(information)
        ? pushEndBreakActions([], information)
        : isResourceWaiting(information) && openDialogForResourceStatus(information),
    withoutOrders: ({ resourceInformation }) => {
      if (!resourceInformation) {
        Logger.warn(
          "Trigger logout because of missing resourceInformation in finish order reponse",
        );
        return logoutAction;
      }
      return conditionalAction([roleAccessItemsModel()], (rights) => [
        finished,
        hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
          ? reload
          : callOrderAfterFinish({
              selection: openSelection,
              none: openAssignedOrdersDialog(true),
              otherwise: reload,
            }),
      ]);
    },
  };
}

const labelsWithToast: readonly (OrderActionLabel | undefined)[] = [
  "COUPLE",
  "DECOUPLE",
  "ARRIVE",
  "READ",
  "CALLED",
  "START_LOADING",
  "END_LOADING",
  "WAIT",
  "PICK",
  "DELIVER",
  "START",
  "EXECUTE",
];
const finishSuccessToast = ({ key, actionLabel, subOrderType }: Order): Action =>
  showToast({
    about: key,
    message: labelsWithToast.includes(actionLabel)
      ? `zib.finishSuccessMessage.${actionLabel}`
      : subOrderType === "LOAD"
        ? "zib.orderIsLoaded"
        : "zib.orderIsFinished",
  });
