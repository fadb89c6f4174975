// What an order carries along, found by a code on it.
import { OrderContentEditDialog } from "#library/orders/contents/order-content-edit-dialog.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import { transportDetailsBlock } from "#library/orders/sections/order-blocks.ts";
import {
  additionalInfoRow,
  orderDetailSections,
  remarkField,
  startEndNameRow,
} from "#library/orders/sections/order-fields.ts";
import { handlingUnitInfoCard } from "#library/orders/sections/unit-details.ts";
import {
  type Action,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  navigationTile,
  openDialog,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  scanInput,
  showToast,
  textLabel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";

export function ContentOrderSelectDialog({
  orderSearchScan,
}: DialogValues<{ orderSearchScan?: string | null }>): DialogView {
  return dialogView({
    id: "content-orderselect-dialog",
    header: { title: "zib.content-orderselect.dialog.title" },
    content: scanInput({
      id: "content-orderselect-scan",
      label: "zib.content-orderselect.dialog.scan.label",
      instruction: "zib.content-orderselect.dialog.scan.instruction",
      data: orderSearchScan,
      keepFocus: true,
      action: conditionalAction([orderSearchScan], (code) =>
        code ? openContentOrderByBarcode(code) : undefined,
      ),
    }),
  });
}

const openContentOrderByBarcode = (code: string): Action =>
  runRequest({
    request: ResourceApi.getOrdersByBarcode({ key: code }),
    onSuccess: ([order]) =>
      order
        ? openDialog({ dialog: ContentOrderDetailDialog, parameter: { orderIdent: code, order } })
        : showToast({ message: "zib.content-orderselect.dialog.toast.notfound", type: "ERROR" }),
  });

/** The order stays the one that was found, whatever else gets the same code. */
function ContentOrderDetailDialog(
  values: DialogValues<{ orders?: Order[] }>,
  { orderIdent, order: found }: { orderIdent: string; order: Order },
): DialogView {
  values.orders = requestModel(ResourceApi.getOrdersByBarcode({ key: orderIdent }));
  const shown = bound(
    [values.orders],
    (orders) => orders?.find(({ key }) => key === found.key) ?? found,
  );
  return dialogView({
    id: "content-orderdetail-dialog",
    header: { title: found.nr, ribbon: bound([shown], formatOrderRibbon) },
    reads: [values.orders],
    content: bound(
      [shown, roleAccessItemsModel(), featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER")],
      (order, rights, hidesTransportHeader) => [
        ...orderDetailSections(order, startEndNameRow, additionalInfoRow, remarkField),
        handlingUnitInfoCard(order, rights),
        transportDetailsBlock(order, hidesTransportHeader),
        textLabel({
          id: "content-orderdetail-header",
          text: "zib.content-orderdetail.dialog.content.header",
        }),
        navigationTile({
          id: "content-orderdetail-item",
          title: "zib.content-orderdetail.dialog.content.title",
          quantity: order.contentInformation?.length ?? 0,
          state: "UNREAD",
          action: openDialog({
            dialog: OrderContentEditDialog,
            parameter: { orderKey: order.key },
          }),
        }),
      ],
    ),
  });
}
