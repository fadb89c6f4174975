import { callNextOrder } from "#library/orders/assignment.ts";
import {
  orderOnScreen,
  pageButtons,
  pageSubtitle,
  pagesOf,
  pageTitle,
  showOneOrder,
} from "#library/orders/detail/paging.ts";
import { followResourceInformation } from "#library/orders/detail/resource.ts";
import { initReloadOrderTimerObserves } from "#library/orders/detail/timers.ts";
import { tellChanges, tellWithdrawn } from "#library/orders/news.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import { forgetScans, forOneOrder } from "#library/orders/scan/confirmation-scan.ts";
import { loadRouteMap } from "#library/orders/sections/route-map.ts";
import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  localStorageValue,
  observe,
  observeActive,
  readAgain,
  requestModel,
  roleAccessItemsModel,
  setDialogValue,
  startGpsTracking,
  unlessHeld,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { refreshOnResourceInformationUpdate } from "../../routing.ts";
import { orderDetailMenu } from "../menu/order-menu.ts";
import { assignedOrdersCallOrderRouting } from "../next-order.ts";
import { currentOrderLoadAction, keepCheckLists } from "./current-order.ts";
import { orderDetailContent } from "./order-detail-content.ts";
import { resetConfirmed } from "./order-detail-finish.ts";
import { orderDetailFooter } from "./order-detail-footer.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";
import {
  leaveForStatus,
  leaveWithoutOrder,
  orderDetailRefreshAction,
  refresh,
} from "./reload-orders.ts";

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
  followResourceInformation(values, leaveForStatus);
  initReloadOrderTimerObserves(values, unlessHeld(readAgain));
  loadRouteMap(values);
  if (!vinInformationView) tellWithdrawn(assignedOrders, currentOrder);
  showOneOrder(pages, {
    whenGone: "first",
    onEmpty: () => leaveWithoutOrder(values),
    ...forOneOrder(values),
  });
  tellChanges(currentOrder, assignedOrders);
  observe([currentOrder, assignedOrders, globalValues.orderCheckLists], keepCheckLists);
  observe(
    [currentOrder],
    (order) =>
      order && setDialogValue(localStorageValue<string>("currentOrderDetailKey"), order.key),
  );
  observe([currentOrder], () => currentOrderLoadAction(values));

  return dialogView({
    id: "detailorderdialog",
    markForGoBackAction: true,
    about: { record: shown, list: assignedOrders },
    // What belongs to the order on screen is read with it.
    reads: [assignedOrders, values.resourceInformation, values.operationsResponse],
    refreshAction: orderDetailRefreshAction(values),
    onShow: (isFirst) => !isFirst && resetConfirmed(values),
    onEntityUpdate: (entity) => {
      if (entity === "RESOURCEINFORMATION")
        return refreshOnResourceInformationUpdate(["BUSY", "FREE"], refresh(values));
      if (entity === "CALLORDER")
        return unlessHeld(
          callNextOrder({
            onSuccess: (answer) => assignedOrdersCallOrderRouting(answer, assignedOrders),
          }),
        );
    },
    header: {
      title: pageTitle(pages),
      subTitle: pageSubtitle(pages),
      ribbon: bound([shown], formatOrderRibbon),
      right: pageButtons(pages),
      contextMenu: orderDetailMenu(values),
    },
    content: orderDetailContent(values, shown, vinInformationView),
    footer: orderDetailFooter(values, shown),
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
