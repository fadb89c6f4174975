import {
  onceRead,
  orderOnScreen,
  type PageValues,
  pageButtons,
  pageSubtitle,
  pagesOf,
  pageTitle,
  showOneOrder,
} from "#library/orders/detail/paging.ts";
import {
  finishHandler,
  finishSingleOrder,
  openConfirmPositionPopover,
} from "#library/orders/finish/finish-order.ts";
import {
  documentationIsMissing,
  formatOrderRibbon,
  hasStatus,
} from "#library/orders/presentation.ts";
import {
  loadDamagesForInspector,
  loadHoldsForInspector,
  loadOrderDamageDocumentations,
} from "#library/orders/sections/damages-and-holds.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import {
  type Action,
  type ButtonOptions,
  bound,
  button,
  type Control,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  noAction,
  observe,
  readAgain,
  reloadDialogValue,
  reportFailure,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  setDialogValue,
  setGlobalValues,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type OrderContentValues,
  orderDetailContent,
} from "../orders/detail/order-detail-content.ts";
import { callOrder } from "../orders/detail/reload-orders.ts";
import { serviceOrderCompleteOrCancel } from "../orders/service-order.ts";
import type { InspectionOrderParameters } from "./inspection.ts";

type Values = DialogValues<OrderContentValues & PageValues & { assignedOrders?: Order[] }>;

const isDone = (order: Order) => hasStatus(order, "completed", "cancelled");

/** What must be looked at before the vehicle moves. Once it is done, the tally goes on with the vehicle. */
export function InspectionOrderDialog(
  values: Values,
  { selectedHandlingUnit, dialogId, vinInformationView, orderKey }: InspectionOrderParameters,
): DialogView {
  const { assignedOrders, currentOrder } = values;
  const unit = selectedHandlingUnit.value;
  const pages = pagesOf(values, assignedOrders);
  const shown = orderOnScreen(pages);
  values.orderKey.value = orderKey;
  values.assignedOrders = requestModel(
    HandlingUnitApi.getOrdersForHandlingunit({
      key: unit?.key ?? "",
      workOrderType: "INSPECTION",
    }),
    { showsLastAnswer: true },
  );
  beginWithOpenOrder(values);
  showOneOrder(pages, { whenGone: "first" });
  observe([currentOrder, roleAccessItemsModel()], (order, rights) => [
    loadDamagesForInspector(values, order, rights),
    loadHoldsForInspector(values, order, rights),
    loadOrderDamageDocumentations(values, order),
  ]);

  return dialogView({
    id: "inspection-order-dialog",
    markForGoBackAction: true,
    about: { record: shown, list: assignedOrders },
    // What belongs to the order on screen is read with it.
    reads: [assignedOrders],
    refreshAction: reloadDialogValue(assignedOrders, {
      onSuccess: (orders) => !orders?.length && callOrder(values),
    }),
    header: {
      title: pageTitle(pages),
      subTitle: pageSubtitle(pages),
      ribbon: bound([shown], formatOrderRibbon),
      right: pageButtons(pages),
    },
    content: orderDetailContent(values, shown, vinInformationView),
    footer: bound(
      [shown, connectionTypeModel()],
      (order, systemType) =>
        order && unit && completeButton(values, order, unit, dialogId, isYzfSystem(systemType)),
    ),
  });
}

/** Also when the office has withdrawn the one on the screen. Those that were done before are in the list, too. */
const beginWithOpenOrder = ({ assignedOrders, orderKey }: Values) =>
  observe([assignedOrders, orderKey], (orders, key) => {
    const isThere = orders?.some((order) => order.key === key);
    const open = orders?.find((order) => !isDone(order));
    return !isThere && open && setDialogValue(orderKey, open.key);
  });

function completeButton(
  values: Values,
  order: Order,
  unit: HandlingUnit,
  dialogId: string,
  isYzf: boolean,
): Control | undefined {
  const isOffered = isYzf
    ? !isDone(order)
    : hasStatus(order, "assigned") && !documentationIsMissing(order);
  if (!isOffered) return;
  return button(
    onceRead<ButtonOptions>(values, {
      id: "complete",
      label: "zib.actionLabel.EXECUTE.button",
      primary: true,
      action: isYzf
        ? serviceOrderCompleteOrCancel(order, "COMPLETE", dialogId)
        : finishInspection(order, unit, dialogId),
    }),
  );
}

/** The caller scans the vehicle again by itself. */
const finishInspection = (order: Order, unit: HandlingUnit, dialogId: string): Action =>
  finishSingleOrder(
    order,
    { key: order.key },
    finishHandler({
      order,
      confirm: openConfirmPositionPopover(order),
      afterRefusal: reportFailure,
      accepted: [setGlobalValues({ inspectionOrderVin: unit }), returnToDialog({ dialogId })],
      finished: noAction,
      reload: noAction,
      leave: () => undefined,
      // Not a word about the order: perhaps it is done.
      withoutOrders: ({ result, message }) =>
        !result?.length && [message && showToast({ message, type: "ERROR" }), readAgain],
    }),
  );
