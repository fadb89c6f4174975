// The tablet's dialogs that menu and routing open, each fetched with its first use. To add one, put in its line
//     export const EndBreakDialog = lazyDialog(async () => (await import("./session/end-break-dialog.ts")).EndBreakDialog);

import { lazyDialog, lazyPopover } from "#platform";

// Breaks, waiting and small tools
/** No dialog of its own, but a popover above the one in front. */
export const startBreakPopover = lazyPopover(
  async () => (await import("./session/start-break-popover.ts")).startBreakPopover,
);
export const EndBreakDialog = lazyDialog(
  async () => (await import("./session/end-break-dialog.ts")).EndBreakDialog,
);
export const StartWaitingDialog = lazyDialog(
  async () => (await import("./tools.ts")).StartWaitingDialog,
);
export const EndWaitDialog = lazyDialog(async () => (await import("./tools.ts")).EndWaitDialog);
export const StatusDialog = lazyDialog(
  async () => (await import("./session/status-dialog.ts")).StatusDialog,
);
export const ChangePositionDialog = lazyDialog(
  async () => (await import("./tools.ts")).ChangePositionDialog,
);
export const PositionCheckDialog = lazyDialog(
  async () => (await import("#library/tools/position-check.ts")).PositionCheckDialog,
);
export const CallContactDialog = lazyDialog(
  async () => (await import("#library/tools/contacts.ts")).CallContactDialog,
);
export const SendMessageDialog = lazyDialog(
  async () => (await import("./tools.ts")).SendMessageDialog,
);
export const ActionButtonsDialog = lazyDialog(
  async () => (await import("#library/tools/action-buttons.ts")).ActionButtonsDialog,
);
export const NumberOfResourcesPerLocationDialog = lazyDialog(
  async () => (await import("./tools.ts")).NumberOfResourcesPerLocationDialog,
);
export const OfflineSettingDialog = lazyDialog(
  async () => (await import("#library/tools/offline-switch.ts")).OfflineSettingDialog,
);
export const MotionDetectionTestDialog = lazyDialog(
  async () => (await import("#library/tools/motion-detection-test.ts")).MotionDetectionTestDialog,
);

// Orders
export const OrderDetailDialog = lazyDialog(
  async () => (await import("./orders/detail/order-detail-dialog.ts")).OrderDetailDialog,
);
export const AssignedOrdersDialog = lazyDialog(
  async () => (await import("./orders/lists/assigned-orders-dialog.ts")).AssignedOrdersDialog,
);
export const AvailableOrdersDialog = lazyDialog(
  async () => (await import("./orders/available/available-orders-dialog.ts")).AvailableOrdersDialog,
);
export const StorageDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).StorageDialog,
);
export const ChooseCreateOrderTypeDialog = lazyDialog(
  async () =>
    (await import("./orders/create/choose-create-order-type-dialog.ts"))
      .ChooseCreateOrderTypeDialog,
);
export const SelectOrderListsDialog = lazyDialog(
  async () => (await import("./orders/lists/order-lists.ts")).SelectOrderListsDialog,
);
export const PrioritizeOrderDialog = lazyDialog(
  async () => (await import("#library/orders/prioritize-order-dialog.ts")).PrioritizeOrderDialog,
);
export const StandingOrderGroupSelectDialog = lazyDialog(
  async () => (await import("./orders/standing-order-groups.ts")).StandingOrderGroupSelectDialog,
);
export const CollectiveOrderStartDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).CollectiveOrderStartDialog,
);
export const StartLoadingHandlingUnitDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).StartLoadingHandlingUnitDialog,
);
export const StartUnloadingHandlingUnitDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).StartUnloadingHandlingUnitDialog,
);

// Jobs and vehicle processing
export const JobSelectionDialog = lazyDialog(
  async () => (await import("./jobs/job-selection-dialog.ts")).JobSelectionDialog,
);
export const DamageCaptureDialog = lazyDialog(
  async () => (await import("./damages/damage-capture-dialog.ts")).DamageCaptureDialog,
);
export const VehicleScanDialog = lazyDialog(
  async () => (await import("./bay/vehicle-scan-dialog.ts")).VehicleScanDialog,
);
export const NextBestVehicleDialog = lazyDialog(
  async () => (await import("./bay/next-best-vehicle-dialog.ts")).NextBestVehicleDialog,
);
export const VpcVehicleSelectionDialog = lazyDialog(
  async () => (await import("./bay/vehicle-selection-dialog.ts")).VpcVehicleSelectionDialog,
);
export const VehicleDetailDialog = lazyDialog(
  async () => (await import("./bay/vehicle-detail-dialog.ts")).VehicleDetailDialog,
);
export const VpcBlackboxDialog = lazyDialog(
  async () => (await import("./bay/blackbox-dialog.ts")).VpcBlackboxDialog,
);

// Yard, rail and deliveries
export const HuInformationSearchDialog = lazyDialog(
  async () => (await import("./units.ts")).HuInformationSearchDialog,
);
export const TrailerMenuDialog = lazyDialog(
  async () => (await import("./trailers/shared-dialogs.ts")).TrailerMenuDialog,
);
export const TrainInspectionLoginDialog = lazyDialog(
  async () => (await import("./trains/train-inspection.ts")).TrainInspectionLoginDialog,
);
export const ContainerSearchForShipmentDialog = lazyDialog(
  async () => (await import("./units.ts")).ContainerSearchForShipmentDialog,
);
export const SelectInformationScanDialog = lazyDialog(
  async () =>
    (await import("#library/information/information-scan.ts")).SelectInformationScanDialog,
);
export const DeliveryListDialog = lazyDialog(
  async () => (await import("./deliveries/delivery-list-dialog.ts")).DeliveryListDialog,
);
export const DeliveryOverviewDialog = lazyDialog(
  async () => (await import("./deliveries/delivery-overview-dialog.ts")).DeliveryOverviewDialog,
);
