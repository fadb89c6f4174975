// From the user's confirmation of the shown order to the next one.

import { delayButton } from "#library/orders/detail/timers.ts";
import type { EndPositionType } from "#library/orders/end-position/end-position.ts";
import {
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
import { byStatus, openInformed, statusOf } from "#library/shell/status-routing.ts";
import {
  type Action,
  actionSequence,
  callbackAction,
  conditionalAction,
  type DialogValues,
  does,
  globalValues,
  openStartDialog,
  reportFailure,
  runRequest,
  setDialogValue,
  showToast,
  unlessUnsent,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { EndBreakDialog, EndWaitDialog } from "../../openers.ts";
import { openSelection } from "../../routing.ts";
import { backToUnit } from "../create/save-bar.ts";
import { additionalFieldsPage } from "../finish-pages/complete-info-dialog.ts";
import { openFinishPage } from "../finish-pages/finish-pages.ts";
import { orderDataFieldsPage } from "../finish-pages/order-data-field-dialog.ts";
import { retourPage } from "../finish-pages/order-retour-dialogs.ts";
import { signaturePage } from "../finish-pages/order-signature-dialog.ts";
import { refuelPage } from "../finish-pages/refuel-input-dialog.ts";
import { afterLastOrder } from "../next-order.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";
import { afterRefusedOrderCommand, reloadOrders } from "./reload-orders.ts";

type Values = DialogValues<OrderDetailValues>;

const pagesElsewhere = [additionalFieldsPage, orderDataFieldsPage, signaturePage];
const pages = [...pagesElsewhere, retourPage, refuelPage];

const isOpen = ({ checkListState }: CheckList) => checkListState === "OPEN";

/** What the user says with his confirmation. */
export interface Told extends Pick<FinishOrderData, "vehicleSwapConfirmation"> {
  /** The unit is full that the order ends in. */
  reportsFull?: boolean;
}

/** Finishes an order that a button or its codes have confirmed. Whatever is asked on the way is about this one. */
export const confirmOrder = (values: Values, order: Order, told: Told = {}): Action =>
  unlessUnsent(
    finishOrRepeat(workOf(values), order, wayOf(told), (same) => [
      setDialogValue(values.confirmed, true),
      delayButton(values),
      same
        ? [forgetScansAction(values), same]
        : callbackAction(() => {
            // Taken before anybody is asked: the answer may come when other orders have been read.
            const finish = startOrderFinish(values, order, told, takeScans(values));
            return conditionalAction([globalValues.orderCheckLists], (checkLists) =>
              checkLists?.[order.key]?.some(isOpen)
                ? confirmOpenCheckLists(values, order, finish)
                : finish,
            );
          }),
    ]),
  );
/** The orders of a vehicle are nobody's. */
const workOf = ({ vinInformationView, assignedOrders }: Values) =>
  vinInformationView.value ? undefined : assignedOrders;
const wayOf = ({ reportsFull, vehicleSwapConfirmation }: Told) =>
  [reportsFull && "full", vehicleSwapConfirmation?.type].join(" ");

function confirmOpenCheckLists(values: Values, order: Order, finish: Action): Action {
  let isAgreed = false;
  const agree = does(() => {
    isAgreed = true;
  });
  return [
    actionSequence([unlessNews(workOf(values), [order], [agree, finish])], {
      confirmation: {
        title: "zib.detailorderdialog.confirm-open-check-lists.title",
        message: "zib.detailorderdialog.confirm-open-check-lists.message",
        confirmLabel: "zib.detailorderdialog.confirm-open-check-lists.button.ok",
        cancelLabel: "zib.detailorderdialog.confirm-open-check-lists.button.cancel",
      },
    }),
    callbackAction(() => !isAgreed && startAnew(values)),
  ];
}

/** Ready for another try. A finish that is under way keeps what it took along. */
export const resetConfirmed = (values: Values): Action =>
  setDialogValue(values.confirmed, undefined);
/** Nothing was finished: the codes have to be scanned again. */
const startAnew = (values: Values): Action => [forgetScansAction(values), resetConfirmed(values)];

/** Asks for what the order still wants to know, and finishes it. */
function startOrderFinish(
  values: Values,
  order: Order,
  { reportsFull, vehicleSwapConfirmation }: Told,
  { giveBack, ...scans }: ReturnType<typeof takeScans>,
): Action {
  const way = wayOf({ reportsFull, vehicleSwapConfirmation });
  const finishOrderData = { key: order.key, ...scans, vehicleSwapConfirmation };
  const attempt = { order, way, giveBack };
  return openFinishPage(
    pages,
    {
      order,
      list: workOf(values),
      finishOrderData,
      page: 0,
      finalAction: afterDetailFinishRouting(values, attempt),
    },
    finishSingleOrder(
      order,
      finishOrderData,
      afterDetailFinishRouting(values, { ...attempt, reportsFull }),
    ),
  );
}

/** Finishes the order at a place that has just been told; the dialog that has asked for it closes with the pages. */
export const finishElsewhere = (
  values: Values,
  order: Order,
  end: Partial<FinishOrderData>,
  endPositionType?: EndPositionType,
): Action =>
  openFinishPage(pagesElsewhere, {
    order,
    list: workOf(values),
    finishOrderData: { key: order.key, ...end },
    page: 1,
    finalAction: afterDetailFinishRouting(values, {
      order,
      endPositionType,
      way: wayElsewhere(order, wayOf({})),
    }),
  });

interface FinishAttempt {
  order: Order;
  way?: string;
  /** Brings the scans back that it has taken along. */
  giveBack?: Action;
  /** Reports the unit full that the order ends in. */
  reportsFull?: boolean;
  /** The order ends elsewhere than planned, or goes on from there. */
  endPositionType?: EndPositionType;
}

/** Where the answer to a finish of the shown order leads. */
function afterDetailFinishRouting(
  values: Values,
  { order, way, giveBack, reportsFull, endPositionType }: FinishAttempt,
): FinishHandler {
  let isReportedFull = false;
  const fullUnit = reportsFull && order.endPosition?.handlingUnit;
  const finished = callbackAction(() => finishedOrderToast(order, isReportedFull, endPositionType));
  const reload = [reloadOrders(values), setDialogValue(values.confirmed, undefined)];

  const routes: FinishRoutes = {
    order,
    confirm: openConfirmPositionPopover(order, { onDismissed: startAnew(values) }),
    afterRefusal: afterRefusedOrderCommand(values),
    refused: startAnew(values),
    unanswered: [giveBack, setDialogValue(values.confirmed, undefined)],
    accepted: [
      forgetScansAction(values),
      setDialogValue(values.finishedOrder, order),
      fullUnit &&
        runRequest({
          request: HandlingUnitApi.setHandlingUnitFull({ key: fullUnit }),
          isByItself: true,
          onSuccess: does(() => {
            isReportedFull = true;
          }),
          onError: reportFailure,
        }),
    ],
    finished,
    reload,
    leave: (information) =>
      byStatus<Action | undefined>(statusOf(information), {
        PAUSED: [openInformed(EndBreakDialog, information), finished],
        WAITING: [openInformed(EndWaitDialog, information), finished],
        otherwise: undefined,
      }),
    withoutOrders: (answer) => {
      // The orders of a vehicle are nobody's list of work: he goes back to it, and is given no other one.
      const isOfVehicle = values.vinInformationView.value;
      if (isOfVehicle && answer.resourceInformation && !answer.message)
        return [backToUnit, finished];
      return afterLastOrder(answer, "detail order", {
        finished,
        unknown: [startAnew(values), reloadOrders(values)],
        withoutCall: [openStartDialog(), finished],
        nextOrder: {
          selection: (information) => [
            openSelection(information),
            !isChosenByScan(information) && finished,
          ],
          none: [openStartDialog(), finished],
          otherwise: [finished, reload],
        },
      });
    },
  };
  return finishHandler(routes, way);
}

/** The dialog that opens then says by itself what comes next. */
const isChosenByScan = ({ selectionInformation }: ResourceInformation) =>
  !!selectionInformation?.type;

function finishedOrderToast(
  { key: about, actionLabel, subOrderType }: Order,
  isReportedFull: boolean,
  endPositionType: FinishAttempt["endPositionType"],
): Action {
  const done = actionLabel
    ? `zib.detail-order.${actionLabel}.success.toast.message`
    : subOrderType === "LOAD"
      ? "zib.orderIsLoaded"
      : "zib.orderIsFinished";
  // At an interim position the order is not finished.
  if (endPositionType === "INTERIM")
    return showToast({ message: "zib.setInterimPositionMessage", about });
  return [
    showToast({ message: isReportedFull ? "zib.orderIsFinishedReportedFull" : done, about }),
    endPositionType === "FINAL" && showToast({ message: "zib.setEndPositionMessage" }),
  ];
}
