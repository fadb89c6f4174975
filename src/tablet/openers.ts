// The tablet's dialogs that menu and routing open, each fetched with its first use. To add one, put in its line
//     export const { EndBreakDialog } = lazyDialogs(() => import("./session/end-break-dialog.ts"));

import { lazyDialogs, lazyPopover } from "#platform";

// Breaks, waiting and small tools
/** No dialog of its own, but a popover above the one in front. */
export const startBreakPopover = lazyPopover(
  async () => (await import("./session/start-break-popover.ts")).startBreakPopover,
);
export const { EndBreakDialog } = lazyDialogs(() => import("./session/end-break-dialog.ts"));
export const {
  StartWaitingDialog,
  EndWaitDialog,
  ChangePositionDialog,
  SendMessageDialog,
  NumberOfResourcesPerLocationDialog,
} = lazyDialogs(() => import("./session/shared-dialogs.ts"));
export const { StatusDialog } = lazyDialogs(() => import("./session/status-dialog.ts"));
export const { PositionCheckDialog } = lazyDialogs(
  () => import("#library/tools/position-check.ts"),
);
export const { CallContactDialog } = lazyDialogs(() => import("#library/tools/contacts.ts"));
export const { ActionButtonsDialog } = lazyDialogs(
  () => import("#library/tools/action-buttons.ts"),
);
export const { OfflineSettingDialog } = lazyDialogs(
  () => import("#library/tools/offline-switch.ts"),
);
export const { MotionDetectionTestDialog } = lazyDialogs(
  () => import("#library/tools/motion-detection-test.ts"),
);

// Orders
export const { OrderDetailDialog } = lazyDialogs(
  () => import("./orders/detail/order-detail-dialog.ts"),
);
export const { AssignedOrdersDialog } = lazyDialogs(
  () => import("./orders/lists/assigned-orders-dialog.ts"),
);
export const { AvailableOrdersDialog } = lazyDialogs(
  () => import("./orders/available/available-orders-dialog.ts"),
);
export const {
  StorageDialog,
  CollectiveOrderStartDialog,
  StartLoadingHandlingUnitDialog,
  StartUnloadingHandlingUnitDialog,
} = lazyDialogs(() => import("./orders/shared-dialogs.ts"));
export const { ChooseCreateOrderTypeDialog } = lazyDialogs(
  () => import("./orders/create/create-work-order-dialog.ts"),
);
export const { SelectOrderListsDialog } = lazyDialogs(
  () => import("./orders/lists/order-lists.ts"),
);
export const { PrioritizeOrderDialog } = lazyDialogs(
  () => import("#library/orders/prioritize-order-dialog.ts"),
);
export const { StandingOrderGroupSelectDialog } = lazyDialogs(
  () => import("./orders/shared-dialogs.ts"),
);

// Jobs and vehicle processing
export const { JobSelectionDialog } = lazyDialogs(() => import("./jobs/job-selection-dialog.ts"));
export const { DamageCaptureDialog } = lazyDialogs(
  () => import("./damages/damage-capture-dialog.ts"),
);
export const { VehicleScanDialog } = lazyDialogs(() => import("./bay/vehicle-scan-dialog.ts"));
export const { NextBestVehicleDialog } = lazyDialogs(
  () => import("./bay/next-best-vehicle-dialog.ts"),
);
export const { VpcVehicleSelectionDialog } = lazyDialogs(
  () => import("./bay/vehicle-selection-dialog.ts"),
);
export const { VehicleDetailDialog } = lazyDialogs(() => import("./bay/vehicle-detail-dialog.ts"));
export const { VpcBlackboxDialog } = lazyDialogs(() => import("./bay/blackbox-dialog.ts"));

// Yard, rail and deliveries
export const { HuInformationSearchDialog, ContainerSearchForShipmentDialog } = lazyDialogs(
  () => import("./yard/shared-dialogs.ts"),
);
export const { TrailerMenuDialog } = lazyDialogs(() => import("./trailers/shared-dialogs.ts"));
export const { TrainInspectionLoginDialog } = lazyDialogs(
  () => import("./trains/train-inspection.ts"),
);
export const { SelectInformationScanDialog } = lazyDialogs(
  () => import("#library/information/information-scan.ts"),
);
export const { DeliveryListDialog } = lazyDialogs(
  () => import("./deliveries/delivery-list-dialog.ts"),
);
export const { DeliveryOverviewDialog } = lazyDialogs(
  () => import("./deliveries/delivery-overview-dialog.ts"),
);
