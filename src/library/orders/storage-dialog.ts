import {
  actionBar,
  bound,
  type Dialog,
  type DialogValues,
  dialogView,
  openDialog,
  requestModel,
  runRequest,
} from "#platform";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { type StorageValues, storageDialogContent } from "./sections/order-fields.ts";

/** What the resource has to store. When that is done, its orders show in `assignedOrdersDialog`. */
export const storageDialog =
  (assignedOrdersDialog: Dialog<object>): Dialog<object> =>
  (values: DialogValues<StorageValues>) => {
    values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}));
    values.transportDetailResponse = requestModel(
      TransportOrderApi.getTransportDetailsForStorage({}),
      { fallbackValue: { tabs: [], actions: [], dynamicControls: [] } },
    );
    return dialogView({
      id: "storage-dialog",
      header: { title: "zib.dialog.storage.title" },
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
            }),
          },
        ],
      }),
    });
  };
