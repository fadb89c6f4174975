// From the user's confirmation of the shown order to the next one.

import { delayButton } from "#library/orders/detail/timers.ts";
import type { EndPositionType } from "#library/orders/end-position/end-position.ts";
import {
  afterFinish,
  type FinishHandler,
  type FinishRoutes,
  finishSingleOrder,
  openConfirmPositionPopover,
} from "#library/orders/finish/finish-order.ts";
import {
  forgetScans,
  forgetScansAction,
  takeScans,
} from "#library/orders/scan/confirmation-scan.ts";
import { byStatus, openInformed, statusOf } from "#library/shell/status-routing.ts";
import {
  type Action,
  actionSequence,
  callbackAction,
  type DialogValues,
  does,
  globalValues,
  observe,
  openStartDialog,
  reportFailure,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { EndBreakDialog, EndWaitDialog } from "../../openers.ts";
import { openSelection } from "../../routing.ts";
import { additionalFieldsPage } from "../finish-pages/complete-info-dialog.ts";
import { openFinishPage } from "../finish-pages/finish-pages.ts";
import { orderDataFieldsPage } from "../finish-pages/order-data-field-dialog.ts";
import { retourPage } from "../finish-pages/order-retour-dialogs.ts";
import { signaturePage } from "../finish-pages/order-signature-dialog.ts";
import { refuelPage } from "../finish-pages/refuel-input-dialog.ts";
import { afterLastOrder } from "../next-order.ts";
import { currentOrderLoadAction } from "./current-order.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";
import { reloadOrders } from "./reload-orders.ts";

type Values = DialogValues<OrderDetailValues>;

const pagesElsewhere = [additionalFieldsPage, orderDataFieldsPage, signaturePage];
const pages = [...pagesElsewhere, retourPage, refuelPage];

const isOpen = ({ checkListState }: CheckList) => checkListState === "OPEN";

/** The observer of `confirmed`, which buttons and scans set. */
export function finishWhenConfirmed(values: Values) {
  observe(
    [values.confirmed, values.currentOrder, globalValues.orderCheckLists],
    (confirmed, order, checkLists) => {
      if (confirmed === undefined || !order) return;
      if (!confirmed)
        return [
          showToast({ message: "zib.incorrectScanCode", type: "ERROR" }),
          setDialogValue(values.confirmed, undefined),
        ];
      const finish = [delayButton(values), startOrderFinish(values, order)];
      if (!checkLists?.[order.key]?.some(isOpen)) return finish;
      let isAgreed = false;
      const agree = does(() => {
        isAgreed = true;
      });
      return [
        actionSequence([agree, finish], {
          confirmation: {
            title: "zib.detailorderdialog.confirm-open-check-lists.title",
            message: "zib.detailorderdialog.confirm-open-check-lists.message",
            confirmLabel: "zib.detailorderdialog.confirm-open-check-lists.button.ok",
            cancelLabel: "zib.detailorderdialog.confirm-open-check-lists.button.cancel",
          },
        }),
        callbackAction(() => !isAgreed && startAnew(values)),
      ];
    },
  );
}

/** Ready for another try. A finish that is under way keeps what it took along. */
export const resetConfirmed = (values: Values): Action => [
  setDialogValue(values.confirmed, undefined),
  currentOrderLoadAction(values),
];
/** Nothing was finished: the codes have to be scanned again. */
const startAnew = (values: Values): Action => [
  does(() => {
    forgetScans(values);
    values.reportsFull.value = false;
  }),
  resetConfirmed(values),
];

/** Takes along what was scanned, asks for what the order still wants to know, and finishes it. */
const startOrderFinish = (values: Values, order: Order): Action =>
  callbackAction(() => {
    const reportsFull = values.reportsFull.value;
    const finishOrderData = {
      key: order.key,
      ...takeScans(values),
      vehicleSwapConfirmation: values.vehicleSwapConfirmation.value,
    };
    values.reportsFull.value = false;
    return openFinishPage(
      pages,
      { order, finishOrderData, page: 0, finalAction: afterDetailFinishRouting(values, { order }) },
      finishSingleOrder(
        order,
        finishOrderData,
        afterDetailFinishRouting(values, { order, reportsFull }),
      ),
    );
  });

/** Finishes the order at a place that has just been told; the dialog that has asked for it closes with the pages. */
export const finishElsewhere = (
  values: Values,
  order: Order,
  end: Partial<FinishOrderData>,
  endPositionType?: EndPositionType,
): Action =>
  openFinishPage(pagesElsewhere, {
    order,
    finishOrderData: { key: order.key, ...end },
    page: 1,
    finalAction: afterDetailFinishRouting(values, { order, endPositionType }),
  });

interface FinishAttempt {
  order: Order;
  /** Reports the unit full that the order ends in. */
  reportsFull?: boolean;
  /** The order ends elsewhere than planned, or goes on from there. */
  endPositionType?: EndPositionType;
}

/** Where the answer to a finish of the shown order leads. */
function afterDetailFinishRouting(
  values: Values,
  { order, reportsFull, endPositionType }: FinishAttempt,
): FinishHandler {
  let isReportedFull = false;
  const fullUnit = reportsFull && order.endPosition?.handlingUnit;
  const finished = callbackAction(() => finishedOrderToast(order, isReportedFull, endPositionType));
  const reload = [reloadOrders(values), setDialogValue(values.confirmed, undefined)];

  const routes: FinishRoutes = {
    order,
    confirm: openConfirmPositionPopover(order, { onDismissed: startAnew(values) }),
    refused: [startAnew(values), reloadOrders(values)],
    accepted: [
      forgetScansAction(values),
      setDialogValue(values.finishedOrder, order),
      fullUnit &&
        runRequest({
          request: HandlingUnitApi.setHandlingUnitFull({ key: fullUnit }),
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
    withoutOrders: (answer) =>
      afterLastOrder(answer, "detail order", {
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
      }),
  };
  return { answered: (answer) => afterFinish(answer, routes), failed: startAnew(values) };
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
