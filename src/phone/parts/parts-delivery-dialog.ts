import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  matchesSearch,
  openDialog,
  readAgain,
  requestModel,
  scanInput,
  searchField,
  setDialogValue,
  splitLayout,
  textLabel,
} from "#platform";
import { type PurchaseOrder, PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import { PurchaseItemsListDialog, purchaseStatusTag } from "./purchase-items-list-dialog.ts";

interface PartsDeliveryValues {
  /** Of the orders that are asked for; empty for all. */
  orderReference?: string | null;
  purchaseOrdersResponse?: { purchaseOrders: PurchaseOrder[] };
  search?: string | null;
}

/** Which order have the parts come for? */
export function PartsDeliveryDialog(values: DialogValues<PartsDeliveryValues>): DialogView {
  const { orderReference, search } = values;
  values.purchaseOrdersResponse = requestModel(
    PurchaseOrderApi.getPurchaseOrders({
      orderReference: bound([orderReference], (reference) => reference ?? ""),
    }),
  );
  const askForAll = setDialogValue(orderReference, "");
  return dialogView({
    id: "parts-delivery-dialog",
    header: { title: "zib.dialog.parts-delivery.title" },
    reads: [values.purchaseOrdersResponse],
    onShow: () => askForAll,
    refreshAction: [askForAll, readAgain],
    content: [
      scanInput({
        id: "purchase-order",
        label: "zib.dialog.parts-delivery.purchase-order-id.scan.label",
        data: orderReference,
        keepScannedValue: true,
        action: [setDialogValue(search, ""), readAgain],
      }),
      splitLayout({
        fixedContentTop: [
          textLabel({ id: "order-list", text: "zib.dialog.parts-delivery.ordersList" }),
          searchField({ id: "list-filter", data: search }),
        ],
        content: list({
          id: "purchase-orders-list",
          data: values.purchaseOrdersResponse.member("purchaseOrders"),
          filter: bound(
            [search],
            (words) => (order: PurchaseOrder) => matchesSearch(words, order.orderReference),
          ),
          noDataInfo: { title: "zib.NoPurchaseOrders" },
          listItem: orderRow,
        }),
      }),
    ],
  });
}

const orderRow = ({ orderReference, pendingOrderedQuantity, orderStatus }: PurchaseOrder) =>
  listItem({
    id: "purchase-order-row",
    title: orderReference,
    quantity: pendingOrderedQuantity,
    readState: "UNREAD",
    tags: [purchaseStatusTag(orderStatus)],
    action: openDialog({ dialog: PurchaseItemsListDialog, parameter: { orderReference } }),
  });
