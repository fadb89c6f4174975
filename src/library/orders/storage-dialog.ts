import {
  actionBar,
  type Branch,
  bound,
  type Dialog,
  type DialogValues,
  dialogView,
  type Failure,
  openDialog,
  outputField,
  requestModel,
  runRequest,
} from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { orderRow } from "./lists/order-rows.ts";

interface StorageValues {
  assignedOrders?: Order[];
  transportDetailResponse?: DialogConfiguration;
}

/**
 * What the resource has to store. When that is done, its orders show in `assignedOrdersDialog`; `refused` leads on from
 * what was done before.
 */
export const storageDialog =
  (assignedOrdersDialog: Dialog<object>, refused: Branch<[Failure]>): Dialog<object> =>
  (values: DialogValues<StorageValues>) => {
    values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}));
    values.transportDetailResponse = requestModel(
      TransportOrderApi.getTransportDetailsForStorage({}),
      { fallbackValue: { tabs: [], actions: [], dynamicControls: [] } },
    );
    return dialogView({
      id: "storage-dialog",
      header: { title: "zib.dialog.storage.title" },
      reads: [values.assignedOrders, values.transportDetailResponse],
      content: storageDialogContent(values),
      footer: actionBar({
        id: "storage-actionbar",
        actions: [
          {
            id: "finish-loading",
            label: "zib.dialog.storage.finish-loading.button",
            primary: true,
            isEnabled: bound([values.assignedOrders], (orders) => !!orders?.length),
            action: runRequest({
              request: ResourceApi.finishLoading({ finishLoadingRequest: { reason: "FULL" } }),
              onSuccess: openDialog({ dialog: assignedOrdersDialog, transition: "root" }),
              onError: refused,
            }),
          },
        ],
      }),
    });
  };

/** What is to be stored, with the details that the backend wants shown; it names none to show all. */
const storageDialogContent = (values: DialogValues<StorageValues>) =>
  bound([values.assignedOrders, values.transportDetailResponse], (orders, configuration) => {
    const wanted = configuration?.dynamicControls ?? [];
    return (orders ?? []).flatMap((order) => [
      orderRow(order),
      ...(order.transportDetails?.displayFields ?? [])
        .filter(({ label }) => !wanted.length || wanted.includes(label))
        .map(({ label, value }) => outputField({ label, value })),
    ]);
  });
