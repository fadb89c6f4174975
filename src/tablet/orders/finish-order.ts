// How orders end on the tablet: what is asked before, and where the answer leads.

import { withoutResource } from "#library/orders/detail/resource.ts";
import { delayButton } from "#library/orders/detail/timers.ts";
import {
  callOrderAfterFinish,
  type FinishHandler,
  type FinishRoutes,
  finishHandler,
  finishOrRepeat,
  finishSingleOrder,
  openConfirmPositionPopover,
  wayElsewhere,
} from "#library/orders/finish/finish-order.ts";
import { unlessNews } from "#library/orders/news.ts";
import { forgetScansAction, takeScans } from "#library/orders/scan/confirmation-scan.ts";
import {
  type Action,
  callbackAction,
  closeDialog,
  conditionalAction,
  type DialogValues,
  hasAccessRight,
  reloadDialogValue,
  roleAccessItemsModel,
  setDialogValue,
  showToast,
  unlessUnsent,
} from "#platform";
import type { FinishOrderData, Order, OrderActionLabel } from "#services/orders/orders.ts";
import {
  afterRefusedCommand,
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
type ListValues = DialogValues<{ assignedOrders?: Order[] }>;

const plannedEnd = "planned end";

/** Finishes an order where it was planned to end, once it knows what it wants to know. */
export const confirmBeforeFinish = (values: Values, order: Order): Action =>
  unlessUnsent(
    finishOrRepeat(values.assignedOrders, order, plannedEnd, (same) =>
      same ? [forgetScansAction(values), same] : finishAt(values, order, {}, plannedEnd),
    ),
  );

/** The same at another end. */
export const finishAt = (
  values: Values,
  order: Order,
  end: Partial<FinishOrderData>,
  way = wayElsewhere(order, plannedEnd),
): Action =>
  unlessUnsent(
    askForOrderData(order, (orderDataFields) => {
      const finish = finishOrderCondition(values, order, { ...end, orderDataFields }, way);
      // He may have taken his time to choose it, or to enter them.
      return end.alternativeTarget || orderDataFields
        ? unlessNews(values.assignedOrders, [order], finish)
        : finish;
    }),
  );

/** While it is under way, `confirmed` is true. */
const finishOrderCondition = (
  values: Values,
  order: Order,
  gathered: Partial<FinishOrderData>,
  way?: string,
): Action => [
  setDialogValue(values.confirmed, true),
  delayButton(values),
  callbackAction(() => {
    const { scannedCodes, giveBack } = takeScans(values);
    const record = { key: order.key, ...gathered, ...(scannedCodes.length && { scannedCodes }) };
    return finishSingleOrder(
      order,
      record,
      tabletFinishHandler(values, order, { way, unanswered: giveBack }),
    );
  }),
  setDialogValue(values.confirmed, undefined),
];

/** For an order whose exact end has just been told. The dialog that asked closes before the command goes out. */
export const finishWithAlternativeTarget =
  (values: Values, order: Order) =>
  (finishOrderData: FinishOrderData): Action =>
    askForOrderData(order, (orderDataFields) =>
      unlessNews(
        values.assignedOrders,
        [order],
        [
          closeDialog({ closeModalSession: true }),
          finishSingleOrder(
            order,
            { ...finishOrderData, orderDataFields },
            tabletFinishHandler(values, order),
          ),
        ],
      ),
    );

interface FinishOptions {
  /** The first of several speaks for all. */
  finished?: Order;
  /** Follows when the orders have been read again. */
  reloaded?: Action;
  way?: string;
  unanswered?: Action;
}
export const tabletFinishHandler = (
  values: ListValues,
  order: Order,
  options: FinishOptions = {},
): FinishHandler => finishHandler(afterFinishOrderRouting(values, order, options), options.way);

function afterFinishOrderRouting(
  values: ListValues,
  listed: Order,
  { finished: order = listed, reloaded, unanswered }: FinishOptions,
): FinishRoutes {
  const finished = finishSuccessToast(order);
  const reload = [reloadDialogValue(values.assignedOrders), reloaded];
  return {
    order,
    confirm: openConfirmPositionPopover(order, { hidesSlot: true, onDismissed: reload }),
    afterRefusal: afterRefusedCommand("BUSY", "FREE"),
    unanswered,
    finished,
    reload,
    leave: (information) =>
      isResourcePaused(information)
        ? pushEndBreakActions([], information)
        : isResourceWaiting(information) && openDialogForResourceStatus(information),
    withoutOrders: ({ resourceInformation, result, message }) => {
      if (message) return [showToast({ message, type: "ERROR" }), reload];
      if (!resourceInformation)
        return withoutResource(
          "Trigger logout because of missing resourceInformation in finish order reponse",
          [!!result?.length && finished, reload],
        );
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
