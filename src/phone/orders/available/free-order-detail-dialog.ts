import {
  type PageValues,
  pageButtons,
  pageSubtitle,
  pagesOf,
  pageTitle,
  showOneOrder,
} from "#library/orders/detail/paging.ts";
import { contactDetailsEntry } from "#library/orders/menu/entries.ts";
import { formatOrderRibbon, hasStatus } from "#library/orders/presentation.ts";
import { patientInfoBlock, transportDetailsBlock } from "#library/orders/sections/order-blocks.ts";
import {
  additionalInfoRow,
  orderDetailSections,
  remarkField,
  startEndNameRow,
  subOrderBadgeRow,
} from "#library/orders/sections/order-fields.ts";
import { handlingUnitInfoCard } from "#library/orders/sections/unit-details.ts";
import {
  bound,
  button,
  type Control,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  outputField,
  roleAccessItemsModel,
  text,
} from "#platform";
import type { AvailableOrders, Order } from "#services/orders/orders.ts";
import { assignOrderToSelf } from "../next-order.ts";

interface FreeOrderParameters {
  /** The list that it was chosen from, which goes on being read. */
  availableOrders: DataModel<AvailableOrders | undefined>;
  order: Order;
}

/** One order that can be taken. When somebody else takes it, it stays here, and can only be looked at. */
export function FreeOrderDetailDialog(
  values: DialogValues<PageValues>,
  { availableOrders, order }: FreeOrderParameters,
): DialogView {
  const { currentOrder } = values;
  const orders = availableOrders.member("orders");
  const pages = pagesOf(values, orders, () => false);
  currentOrder.value = order;
  values.orderKey.value = order.key;
  showOneOrder(pages, { whenGone: "itself" });

  return dialogView({
    id: "detailfreeorderdialog",
    about: { record: currentOrder, list: orders },
    reads: [availableOrders],
    header: {
      title: pageTitle(pages),
      subTitle: pageSubtitle(pages),
      ribbon: bound([currentOrder], formatOrderRibbon),
      right: pageButtons(pages),
      contextMenu: bound([currentOrder], (shown) => {
        const contact = contactDetailsEntry(shown?.contactDetails);
        return contact && { actions: [contact] };
      }),
    },
    content: bound(
      [
        currentOrder,
        roleAccessItemsModel(),
        featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER"),
      ],
      (shown, rights, hidesTransportHeader) =>
        shown && [
          ...orderDetailSections(
            shown,
            subOrderBadgeRow,
            startEndNameRow,
            activityField,
            additionalInfoRow,
            freeOrderDetailSection,
            remarkField,
          ),
          handlingUnitInfoCard(shown, rights),
          patientInfoBlock(shown),
          transportDetailsBlock(shown, hidesTransportHeader),
        ],
    ),
    footer: bound(
      [currentOrder],
      (shown) =>
        hasStatus(shown, "new", "blocked") && assignButton(shown!, { availableOrders, orders }),
    ),
  });
}

const activityField = ({ activity }: Order) =>
  !!activity?.name &&
  outputField({ id: "activity", label: "zib.activityName", value: activity.name });
const freeOrderDetailSection = ({ contentInformation }: Order) =>
  !!contentInformation?.length &&
  outputField({
    id: "order-contents",
    label: "zib.content-orderdetail.dialog.content.title",
    value: contentInformation.map((one) => one.contentDescription || one.code).join("\n"),
  });

const assignButton = (
  { key, nr }: Order,
  {
    availableOrders,
    orders,
  }: Pick<FreeOrderParameters, "availableOrders"> & { orders: DataModel<Order[] | undefined> },
): Control =>
  button({
    id: "assign",
    label: "zib.assignOrder",
    primary: true,
    isEnabled: bound([orders], (all) => all?.some((one) => one.key === key)),
    disabledDescription: text("zib.noLongerAvailable", nr),
    action: conditionalAction([availableOrders], (answer) =>
      assignOrderToSelf(key, { scanValue: "", context: answer?.context }),
    ),
  });
