import {
  numberOfPages,
  orderOnScreen,
  pageButton,
  pagesOf,
  showOneOrder,
} from "#library/orders/detail/paging.ts";
import { followResourceInformation, leaveWhenEmpty } from "#library/orders/detail/resource.ts";
import { initReloadOrderTimerObserves } from "#library/orders/detail/timers.ts";
import { tellChanges, tellWithdrawn } from "#library/orders/news.ts";
import { formatOrderRibbon, subOrderTypeText } from "#library/orders/presentation.ts";
import { forgetScans, forOneOrder } from "#library/orders/scan/confirmation-scan.ts";
import { loadRouteMap } from "#library/orders/sections/route-map.ts";
import {
  type Action,
  bound,
  button,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  type Nothing,
  type RoleAccessItem,
  readAgain,
  requestModel,
  roleAccessItemsModel,
  unlessHeld,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  isResourceInSelection,
  isResourcePaused,
  isResourceWaiting,
  openAssignedOrdersDialog,
  openDialogForResourceStatus,
  pushEndBreakActions,
  refreshOnResourceInformationUpdate,
} from "../../routing.ts";
import { orderDetailContent } from "./order-detail-content.ts";
import { orderDetailFooter } from "./order-detail-footer.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

/** The work screen in the cab: one assigned order at a time. */
export function OrderDetailDialog(
  values: Values,
  { orderKey }: { orderKey?: string; resourceInformation?: ResourceInformation },
): DialogView {
  const { assignedOrders, currentOrder } = values;
  const rights = roleAccessItemsModel();
  const pages = pagesOf(values, assignedOrders);
  const shown = orderOnScreen(pages);
  values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}), {
    showsLastAnswer: true,
  });
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}), {
    showsLastAnswer: true,
  });
  values.orderKey.value = orderKey;
  forgetScans(values);

  const refreshQuietly = unlessHeld(readAgain);
  initReloadOrderTimerObserves(values, refreshQuietly);
  tellWithdrawn(assignedOrders, currentOrder);
  showOneOrder(pages, {
    whenGone: "neighbour",
    onEmpty: () => leaveWhenEmpty(values, leaveForStatus, () => openAssignedOrdersDialog(true)),
    ...forOneOrder(values),
  });
  tellChanges(currentOrder, assignedOrders);
  loadRouteMap(values);
  followResourceInformation(values, leaveForStatus);

  return dialogView({
    id: "detailorderdialog",
    about: { record: shown, list: assignedOrders },
    reads: [assignedOrders, values.resourceInformation],
    onEntityUpdate: (entity) =>
      entity === "RESOURCEINFORMATION" &&
      refreshOnResourceInformationUpdate(["BUSY", "FREE"], refreshQuietly),
    header: {
      title: bound([shown, rights], orderHeaderText),
      ribbon: bound([shown], formatOrderRibbon),
      left: [
        pageButton(pages, "previous-order-button", "previous"),
        button({
          id: "orderlist-button",
          label: "zib.assignedorders.title",
          style: "light",
          icon: {
            id: "orderlist",
            glyph: "list",
            count: numberOfPages(pages),
            countColor: "orange",
          },
          action: openAssignedOrdersDialog(),
        }),
      ],
      right: pageButton(pages, "nextorderbutton", "next"),
    },
    content: bound(
      [shown, rights, featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER")],
      (order, items, hidesTitle) => orderDetailContent(values, order, items, hidesTitle),
    ),
    footer: orderDetailFooter(values, shown),
  });
}

const orderHeaderText = (order: Order | undefined, roleAccessItems: readonly RoleAccessItem[]) => {
  if (!order?.key) return "";
  // Without tags nothing else tells what is to be done.
  return hasAccessRight(roleAccessItems, "ZIB.ORDER_DETAIL_NO_TAGROW")
    ? subOrderTypeText(order)
    : order.nr;
};

/** The office may send the resource into a break, let it wait or choose. */
function leaveForStatus(information: ResourceInformation): Action | Nothing {
  if (isResourcePaused(information)) return pushEndBreakActions([], information);
  return (
    (isResourceWaiting(information) || isResourceInSelection(information)) &&
    openDialogForResourceStatus(information)
  );
}
