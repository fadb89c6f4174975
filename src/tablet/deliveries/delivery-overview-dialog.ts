import type { ReloadIntervals } from "#library/session/session-values.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  positionOverview,
  requestModel,
  whileMissing,
} from "#platform";
import type { Delivery, LoadingSite } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import {
  deliveryRelevantTimeText,
  deliveryStateIcon,
  logoutHeaderButton,
  placeOnBoard,
  switchToList,
  titles,
} from "./board.ts";
import { DeliveryDetailDialog } from "./delivery-detail-dialog.ts";
import { PositionOverviewDialog } from "./position-overview-dialog.ts";

export interface DeliveryOverviewParameters {
  reloadInfo?: ReloadIntervals;
}

/** All loading sites with the trucks that stand there or were called to them. */
export function DeliveryOverviewDialog(
  values: DialogValues<{ deliveries?: Delivery[]; loadingSites?: LoadingSite[] }>,
  { reloadInfo }: DeliveryOverviewParameters,
): DialogView {
  values.deliveries = requestModel(
    DeliveryApi.getDeliveries(
      { restrictedPosition: true, showUncompletedLoadingActionsOnly: false },
      reloadInfo?.DELIVERYOVERVIEW ?? 300,
    ),
  );
  values.loadingSites = requestModel(DeliveryApi.getLoadingSites({}));
  const { deliveries, loadingSites } = values;

  return dialogView({
    id: "delivery-overview",
    disableMenu: true,
    header: { title: titles.overview, left: switchToList(), right: logoutHeaderButton() },
    reads: [deliveries, whileMissing(loadingSites)],
    content: positionOverview<LoadingSite, Delivery>({
      id: "position-overview",
      positions: loadingSites,
      actions: deliveries,
      positionInfo: ({ code, name, group, groupName, slots, positionSlotControl }) => ({
        code,
        name,
        group,
        groupName,
        slotCount: slots,
        slotControl: positionSlotControl,
      }),
      actionInfo: (delivery) => ({
        ...placeOnBoard(delivery),
        title: delivery.licensePlate,
        subtitle: deliveryRelevantTimeText(delivery),
        icon: deliveryStateIcon(delivery),
      }),
      action: (selection, positionInfo, slot) =>
        "key" in selection
          ? openDialog({
              dialog: DeliveryDetailDialog,
              parameter: { deliveryKey: selection.key, loadingSites },
            })
          : openDialog({
              dialog: PositionOverviewDialog,
              parameter: { deliveries, loadingSites, positionInfo, slot },
            }),
    }),
  });
}
