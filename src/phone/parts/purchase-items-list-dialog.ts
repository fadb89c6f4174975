import { getColor } from "#library/icons.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  type ListItemOptions,
  list,
  listItem,
  matchesSearch,
  openDialog,
  requestModel,
  runRequest,
  searchField,
  setDialogValue,
  type Tag,
  textLabel,
} from "#platform";
import { PurchaseOrderApi, type PurchaseOrderItem } from "#services/parts/purchase-order-api.ts";
import { openPurchaseQuantity, PurchaseItemDetailsDialog } from "./purchase-item-details-dialog.ts";

export const purchaseStatusTag = (status: string | undefined): Tag => ({
  id: `state-${status}`,
  value: status,
  color: getColor("PurchaseOrderStatus", status),
});

interface PurchaseItemsListValues {
  purchaseItemsResponse?: { purchaseOrderItems: PurchaseOrderItem[] };
  search?: string | null;
  selectedNonEditedItems?: PurchaseOrderItem[];
  selectedEditedItems?: PurchaseOrderItem[];
}
type Values = DialogValues<PurchaseItemsListValues>;

/** The items of an order: each is opened and counted, then those that are ticked are received together. */
export function PurchaseItemsListDialog(
  values: Values,
  { orderReference }: { orderReference: string },
): DialogView {
  const { search, selectedNonEditedItems, selectedEditedItems } = values;
  values.purchaseItemsResponse = requestModel(
    PurchaseOrderApi.getPurchaseOrderItems({ orderReference }),
  );
  const items = values.purchaseItemsResponse.member("purchaseOrderItems");
  const itemsThat = (areEdited: boolean) =>
    bound([items], (all) => all?.filter(({ changed }) => changed === areEdited));
  return dialogView({
    id: "purchase-items-list-dialog",
    header: { title: orderReference },
    reads: [values.purchaseItemsResponse],
    content: [
      textLabel({
        id: "purchase-items-list",
        text: "zib.dialog.purchase-items-list.purchaseItems.header",
      }),
      searchField({ id: "list-filter", data: search }),
      list({
        id: "purchase-order-items-list",
        data: itemsThat(false),
        filter: bound(
          [search],
          (words) =>
            ({ nr }: PurchaseOrderItem) =>
              matchesSearch(words, nr),
        ),
        noDataInfo: { title: "zib.NoPurchaseItems" },
        selectable: true,
        selectedItems: selectedNonEditedItems,
        listItem: (item) =>
          itemRow(items, item, { identifier: item.purchaseOrderNumber, readState: "UNREAD" }),
      }),
      textLabel({
        id: "edited-purchase-items",
        text: "zib.dialog.purchase-items-list.editedPurchaseItems.header",
      }),
      list({
        id: "purchase-order-edited-items-list",
        data: itemsThat(true),
        noDataInfo: { title: "zib.NoEditedPurchaseItems" },
        selectable: true,
        selectedItems: selectedEditedItems,
        listItem: (item) => itemRow(items, item, { readState: "READ" }),
      }),
    ],
    footer: actionBar({
      id: "receive-purchase-items",
      actions: [
        {
          id: "receive-purchase-items",
          label: "zib.dialog.purchase-items-list.button.receiveItems",
          primary: true,
          isEnabled: bound(
            [selectedEditedItems, selectedNonEditedItems],
            (edited, others) => !!edited?.length || !!others?.length,
          ),
          disabledDescription: "parts.selectItems",
          action: callbackAction(() => receiveSelected(values, orderReference)),
        },
      ],
    }),
  });
}

const itemRow = (
  items: DataModel<PurchaseOrderItem[] | undefined>,
  item: PurchaseOrderItem,
  more: ListItemOptions,
) =>
  listItem({
    id: "purchase-item",
    title: item.partNr,
    subTitle: item.nr,
    quantity: openPurchaseQuantity(item),
    tags: [purchaseStatusTag(item.itemStatus)],
    action: openDialog({
      dialog: PurchaseItemDetailsDialog,
      parameter: { items, purchaseItem: item },
    }),
    ...more,
  });

/** Those that are ticked when the user is asked. */
function receiveSelected(
  { selectedEditedItems, selectedNonEditedItems }: Values,
  orderReference: string,
) {
  const selected = [...(selectedEditedItems.value ?? []), ...(selectedNonEditedItems.value ?? [])];
  return runRequest({
    confirmation: {
      title: "zib.dialog.purchase-items-list.confirm-action.title",
      message: "zib.dialog.purchase-items-list.confirm-action.message",
      confirmLabel: "zib.dialog.purchase-items-list.confirm-action.ok",
      cancelLabel: "zib.dialog.purchase-items-list.confirm-action.cancel",
    },
    request: PurchaseOrderApi.receivePurchaseItems({
      orderReference,
      receivePurchaseItemsRequest: { purchaseItemsIds: selected.map(({ nr }) => nr) },
    }),
    onSuccess: [
      setDialogValue(selectedEditedItems, []),
      setDialogValue(selectedNonEditedItems, []),
    ],
  });
}
