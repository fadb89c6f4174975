import {
  orderOnScreen,
  pageButtons,
  pageSubtitle,
  pagesOf,
  showOneOrder,
} from "#library/orders/detail/paging.ts";
import {
  followResourceInformation,
  leaveWhenEmpty,
  readAgain,
} from "#library/orders/detail/resource.ts";
import { initReloadOrderTimerObserves } from "#library/orders/detail/timers.ts";
import { changeQuantityAction } from "#library/orders/menu/quantity.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import { forgetScans, unlessScanning } from "#library/orders/scan/confirmation-scan.ts";
import { loadRouteMap } from "#library/orders/sections/route-map.ts";
import { isResourceWaiting } from "#library/shell/status-routing.ts";
import {
  type Action,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  localStorageValue,
  observe,
  observeActive,
  openStartDialog,
  reloadDialogValue,
  reportFailure,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  setGlobalValues,
  showToast,
  startGpsTracking,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { openDialogForResourceStatus, refreshOnResourceInformationUpdate } from "../../routing.ts";
import { assignedOrdersCallOrderRouting } from "../call-order-routing.ts";
import { orderDetailMenu } from "../menu/order-menu.ts";
import { serviceOrderCompleteOrCancel } from "../service-order.ts";
import { currentOrderLoadAction, resetConfirmed } from "./current-order.ts";
import { orderDetailContent } from "./order-detail-content.ts";
import { finishWhenConfirmed } from "./order-detail-finish.ts";
import { orderDetailFooter } from "./order-detail-footer.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

export interface OrderDetailParameters {
  /** The order to begin with, by its key or its number. */
  orderKey?: string;
  /** Shows the orders of one unit in place of those of the resource. */
  vinInformationView?: boolean;
  selectedHandlingUnit?: HandlingUnit;
  /** Of the unit: finished ones, too. */
  allOrders?: boolean;
  resourceInformation?: ResourceInformation;
}
type Values = DialogValues<OrderDetailValues>;

/** Where a driver spends his day: the order that is due, and everything that can be done with it. */
export function OrderDetailDialog(values: Values, parameters: OrderDetailParameters): DialogView {
  const { vinInformationView = false } = parameters;
  const { assignedOrders, currentOrder } = values;
  const rights = roleAccessItemsModel();
  const pages = pagesOf(values, assignedOrders);
  const shown = orderOnScreen(pages);

  values.vinInformationView.value = vinInformationView;
  // First, because the driver waits for them.
  values.assignedOrders = requestModel(ordersToShow(parameters), { showsLastAnswer: true });
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}), {
    showsLastAnswer: true,
  });
  values.operationsResponse = requestModel(ResourceApi.getOperations({}), {
    dependsOn: [featureFlagModel("CALLORDEROPERATION")],
    loadDataCondition: (isUsed) => isUsed,
  });
  values.orderKey.value = parameters.orderKey;
  forgetScans(values);

  observeActive([rights], (items) => {
    if (!hasAccessRight(items, "ZIB.YMT.ORDER_DETAIL.GPS")) return;
    startGpsTracking(values);
    return setDialogValue(values.isGpsEnabled, true);
  });
  followResourceInformation(values, {
    isNeeded: localStorageValue<boolean>("needsResource"),
    leave: (information) =>
      isResourceWaiting(information) && openDialogForResourceStatus(information),
  });
  initReloadOrderTimerObserves(values, readAgain(values));
  loadRouteMap(values);
  observe([values.newQuantity, currentOrder], (quantity, order) =>
    changeQuantityAction(values, order, quantity),
  );
  showOneOrder(pages, {
    whenGone: "first",
    onEmpty: () => leaveWithoutOrder(values),
    onOther: () => forgetScans(values),
  });
  observe([currentOrder, assignedOrders, globalValues.orderCheckLists], keepCheckLists);
  observe(
    [currentOrder],
    (order) =>
      order && setDialogValue(localStorageValue<string>("currentOrderDetailKey"), order.key),
  );
  observe([currentOrder], () => currentOrderLoadAction(values));
  finishWhenConfirmed(values);
  observe([values.confirmedCps, currentOrder], (confirmed, order) => {
    if (confirmed === undefined || !order) return;
    return [
      confirmed
        ? serviceOrderCompleteOrCancel(order, "COMPLETE", { assignedOrders })
        : showToast({ message: "zib.incorrectScanCode", type: "ERROR" }),
      setDialogValue(values.confirmedCps, undefined),
    ];
  });

  return dialogView({
    id: "detailorderdialog",
    markForGoBackAction: true,
    refreshAction: orderDetailRefreshAction(values),
    onShow: (isFirst, hint) =>
      !isFirst && [hint === "RELOAD" && reloadDialogValue(assignedOrders), resetConfirmed(values)],
    onResume: () =>
      unlessScanning(values, [reloadDialogValue(assignedOrders), currentOrderLoadAction(values)]),
    onEntityUpdate: (entity) => {
      if (entity === "RESOURCEINFORMATION")
        return refreshOnResourceInformationUpdate(["BUSY", "FREE"], refresh(values));
      if (entity === "CALLORDER")
        return runRequest({
          request: ResourceApi.callOrder({}),
          onSuccess: (answer) => assignedOrdersCallOrderRouting(answer, assignedOrders),
        });
    },
    header: {
      title: bound([shown, assignedOrders], (order, orders) =>
        orders && !orders.length ? "zib.noOrders" : order?.nr,
      ),
      subTitle: pageSubtitle(pages),
      ribbon: bound([shown], formatOrderRibbon),
      right: pageButtons(pages),
      contextMenu: orderDetailMenu(values),
    },
    content: bound(
      [
        shown,
        rights,
        values.handlingUnitDamages,
        values.getHoldOfHandlingUnitResponse,
        values.loaditemInformation,
        values.orderDamages,
        globalValues.orderCheckLists,
        featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER"),
      ],
      (
        order,
        roleAccessItems,
        handlingUnitDamages,
        holds,
        items,
        orderDamages,
        checkLists,
        hides,
      ) =>
        orderDetailContent(values, {
          order,
          roleAccessItems,
          handlingUnitDamages,
          holds: holds?.holds,
          loaditemInformation: items,
          orderDamages,
          orderCheckLists: checkLists,
          vinInformationView,
          hidesTransportDetailHeader: hides,
        }),
    ),
    footer: orderDetailFooter(values),
  });
}

const ordersToShow = ({
  vinInformationView,
  selectedHandlingUnit,
  allOrders,
}: OrderDetailParameters) =>
  vinInformationView
    ? HandlingUnitApi.getOrdersForHandlingunit({
        key: selectedHandlingUnit?.key ?? "",
        workOrderType: null,
        orderStatus: allOrders ? null : "new",
      })
    : ResourceApi.getAssignedOrders({});

// ---- Reading the orders again

/** Reads the orders and asks for the next one when there is none. The list read after that decides. */
const orderDetailRefreshAction = (values: Values): Action => [
  setDialogValue(values.awaitsOrder, true),
  reloadDialogValue(values.assignedOrders, {
    onSuccess: (orders) => [
      reloadDialogValue(values.operationsResponse),
      !orders?.length &&
        !values.vinInformationView.value &&
        runRequest({
          request: ResourceApi.callOrder({}),
          onSuccess: reloadDialogValue(values.assignedOrders),
          onError: reportFailure,
        }),
    ],
  }),
  setDialogValue(values.awaitsOrder, false),
  leaveWithoutOrder(values),
];
const refresh = (values: Values): Action =>
  unlessScanning(
    values,
    conditionalAction([roleAccessItemsModel()], (rights) =>
      hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
        ? reloadDialogValue(values.assignedOrders)
        : orderDetailRefreshAction(values),
    ),
  );

/** Without an order there is nothing to do here. */
const leaveWithoutOrder = ({ assignedOrders, awaitsOrder, vinInformationView }: Values): Action =>
  leaveWhenEmpty({ assignedOrders }, () => {
    if (awaitsOrder.value) return;
    return vinInformationView.value
      ? returnToDialog({ dialogId: "vin-details-orders-dialog" })
      : openStartDialog();
  });

/** The check lists of all orders that are still in the list, for the dialogs that work on them. */
function keepCheckLists(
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
