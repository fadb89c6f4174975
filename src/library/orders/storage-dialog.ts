/*
 * Shows the assigned orders with their transport details and lets the driver report that loading
 * is finished. Two requests fill the dialog: the orders, and a configuration that names the
 * details to show. Both feed the content, while the button depends on the orders alone. Finishing
 * opens the dialog of assigned orders as the new root, and a failure goes to the branch that the
 * build supplies.
 */
import {
  type Action,
  actionBar,
  type Branch,
  bound,
  type Control,
  type Dialog,
  type DialogValues,
  dialogView,
  emptyState,
  type Failure,
  openDialog,
  outputField,
  readAgain,
  requestModel,
  runRequest,
} from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceStatus } from "#services/resources/resources.ts";
import { assignedOrdersNoDataInfo, orderRow } from "./lists/order-rows.ts";

interface StorageValues {
  assignedOrders?: Order[];
  transportDetailResponse?: DialogConfiguration;
}

/** How a build leads on from here. */
interface StorageRoutes {
  /** Shows the orders when they are stored. */
  assignedOrdersDialog: Dialog<object>;
  /** After a push: away when the resource has something else to do. */
  follow: (kept: readonly ResourceStatus[], refresh: Action) => Action;
  /** Leads on from what was done before. */
  refused: Branch<[Failure]>;
}

/** What the resource has to store. */
export const storageDialog =
  ({ assignedOrdersDialog, follow, refused }: StorageRoutes): Dialog<object> =>
  (values: DialogValues<StorageValues>) => {
    const { assignedOrders, transportDetailResponse } = values;
    values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}));
    // The fallback names no details, and detailsOf takes an empty list to mean all of them. Once
    // the configuration names, say, "Ramp", only fields with exactly that label remain.
    values.transportDetailResponse = requestModel(
      TransportOrderApi.getTransportDetailsForStorage({}),
      { fallbackValue: { tabs: [], actions: [], dynamicControls: [] } },
    );
    // An empty list and a missing one are kept apart: with no orders the empty state appears, but
    // while the answer is still to come there is no content yet. Likewise the button is disabled
    // in both cases, but gives its reason only when the list is known.
    return dialogView({
      id: "storage-dialog",
      header: { title: "zib.dialog.storage.title" },
      reads: [assignedOrders, transportDetailResponse],
      // Only news about the resource matters here. The build's follow decides what happens, and
      // gets SELECTION as the status to keep and reading again as its refresh.
      onEntityUpdate: (entity) =>
        entity === "RESOURCEINFORMATION" && follow(["SELECTION"], readAgain),
      content: bound([assignedOrders, transportDetailResponse], (orders, wanted) =>
        orders?.length === 0
          ? emptyState(assignedOrdersNoDataInfo)
          : orders?.flatMap((order) => [
              orderRow(order),
              ...detailsOf(order, wanted?.dynamicControls),
            ]),
      ),
      footer: actionBar({
        id: "storage-actionbar",
        actions: [
          {
            id: "finish-loading",
            label: "zib.dialog.storage.finish-loading.button",
            primary: true,
            isEnabled: bound([assignedOrders], (orders) => !!orders?.length),
            disabledDescription: bound(
              [assignedOrders],
              (orders) => orders && assignedOrdersNoDataInfo.title,
            ),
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

/** The backend names those that it wants shown, or none to show all. */
const detailsOf = ({ transportDetails }: Order, wanted: readonly string[] = []): Control[] =>
  (transportDetails?.displayFields ?? [])
    .filter(({ label }) => !wanted.length || wanted.includes(label))
    .map(({ label, value }) => outputField({ label, value }));
