// The phone's dialogs that menu and routing open, each fetched with its first use. To add one, put in its line
//     export const { EndBreakDialog } = lazyDialogs(() => import("./session/end-break-dialog.ts"));

import { lazyDialogs } from "#platform";

// Breaks, waiting and small tools
export const { StartBreakDialog } = lazyDialogs(() => import("./session/start-break-dialog.ts"));
export const { EndBreakDialog } = lazyDialogs(() => import("./session/end-break-dialog.ts"));
export const {
  StartWaitingDialog,
  EndWaitDialog,
  ChangePositionDialog,
  SendMessageDialog,
  NumberOfResourcesPerLocationDialog,
} = lazyDialogs(() => import("./session/shared-dialogs.ts"));
export const { YmtHomeDialog } = lazyDialogs(() => import("./session/ymt-home-dialog.ts"));
export const { UserStatusDialog } = lazyDialogs(() => import("./session/user-status-dialog.ts"));
export const { SelectProfileDialog } = lazyDialogs(
  () => import("./session/select-profile-dialog.ts"),
);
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
export const { FreeLoadOrdersDialog } = lazyDialogs(
  () => import("./orders/available/free-load-orders-dialog.ts"),
);
export const { AssignOrderScanHuDialog } = lazyDialogs(
  () => import("./orders/available/assign-order-scan-hu-dialog.ts"),
);
export const { StorageDialog, CollectiveOrderStartDialog } = lazyDialogs(
  () => import("./orders/shared-dialogs.ts"),
);
export const { CreateWorkOrderDialog } = lazyDialogs(
  () => import("./orders/create/create-work-order-dialog.ts"),
);
export const { ChooseCreateOrderTypeDialog } = lazyDialogs(
  () => import("./orders/create/choose-create-order-type-dialog.ts"),
);
export const { ServiceOrderVinInformationDialog } = lazyDialogs(
  () => import("./orders/create/service-order-vin-information-dialog.ts"),
);
export const { LoadCargoScanMasterDialog } = lazyDialogs(
  () => import("./orders/loading/load-cargo-dialogs.ts"),
);
export const { SelectOrderListsDialog } = lazyDialogs(
  () => import("./orders/lists/order-lists.ts"),
);
export const { PrioritizeOrderDialog } = lazyDialogs(
  () => import("#library/orders/prioritize-order-dialog.ts"),
);
export const { ContentOrderSelectDialog } = lazyDialogs(
  () => import("./orders/contents/content-order-dialogs.ts"),
);
export const { StandingOrderGroupSelectDialog } = lazyDialogs(
  () => import("./orders/shared-dialogs.ts"),
);
export const { CurrentPickingTourDialog, NextPickingTourListDialog, PickingItemInfoDialog } =
  lazyDialogs(() => import("./orders/picking/picking-tour-dialogs.ts"));
export const { StartLoadingHandlingUnitDialog, StartUnloadingHandlingUnitDialog } = lazyDialogs(
  () => import("./orders/loading/start-loading-dialogs.ts"),
);
export const { TruckLoadingOverviewDialog } = lazyDialogs(
  () => import("./orders/loading/truck-loading-dialogs.ts"),
);

// What else can be done with the order on screen
export const { ChangeTrailerDialog } = lazyDialogs(() => import("./orders/shared-dialogs.ts"));
export const { BookAdHocJobsDialog } = lazyDialogs(
  () => import("./orders/documents/book-ad-hoc-jobs-dialog.ts"),
);
export const { PartPickingListDialog } = lazyDialogs(
  () => import("./orders/picking/part-picking-dialogs.ts"),
);
export const { LoadItemListDialog } = lazyDialogs(
  () => import("./orders/load-items/load-item-dialogs.ts"),
);
export const { OrderCheckListsDialog, OrderCheckListConfirmDialog } = lazyDialogs(
  () => import("./orders/check-lists/order-check-list-dialogs.ts"),
);
export const { OrderDocumentationSignatureDialog, OrderPhotoDialog, OrderBarcodeDialog } =
  lazyDialogs(() => import("./orders/documents/order-documentation-dialogs.ts"));
export const { DamageListDialog } = lazyDialogs(() => import("./damages/damage-list-dialog.ts"));
export const { VinHoldsDialog } = lazyDialogs(() => import("./holds/vin-holds-dialog.ts"));
export const { VinDetailsDialog } = lazyDialogs(() => import("./vehicles/vin-details-dialog.ts"));
export const { FindHandlingUnitDialog } = lazyDialogs(
  () => import("./find-unit/find-handling-unit-dialog.ts"),
);
export const { ChangeBlockingVehiclePositionsDialog, MoveBlockingVehicleDialog } = lazyDialogs(
  () => import("./orders/blocking-vehicles/blocking-vehicle-dialogs.ts"),
);

// Vehicles on the yard
export const { PositionScanDialog } = lazyDialogs(
  () => import("./position-scan/position-scan-dialog.ts"),
);
export const { CreatePositionScanDialog } = lazyDialogs(
  () => import("./position-scan/create-position-scan-dialog.ts"),
);
export const { MultipleBlockSelectionDialog } = lazyDialogs(
  () => import("./position-scan/multiple-block-selection-dialog.ts"),
);
export const { StockCheckScanVinDialog } = lazyDialogs(
  () => import("./stock-check/stock-check-scan-vin-dialog.ts"),
);
export const { DamageScanVinDialog } = lazyDialogs(
  () => import("./damages/damage-scan-vin-dialog.ts"),
);
export const { EasyDamageScanVinDialog } = lazyDialogs(
  () => import("./damages/easy-damage-report-dialog.ts"),
);
export const { ReleaseHoldDialog } = lazyDialogs(() => import("./holds/release-hold-dialog.ts"));
export const { HandlingUnitLeftScanDialog } = lazyDialogs(
  () => import("./departure/handling-unit-left-scan-dialog.ts"),
);
export const { ApplyEventMenuDialog } = lazyDialogs(
  () => import("./events/apply-event-dialogs.ts"),
);
export const { LinkVinToDriverDialog } = lazyDialogs(
  () => import("./handover/link-vin-to-driver-dialog.ts"),
);
export const { VinInformationDialog } = lazyDialogs(
  () => import("./vehicles/vin-information-dialog.ts"),
);
export const { FindHandlingUnitScanDialog } = lazyDialogs(
  () => import("./find-unit/find-handling-unit-scan-dialog.ts"),
);
export const { HuInformationSearchDialog } = lazyDialogs(() => import("./yard/shared-dialogs.ts"));
export const { TrailerMenuDialog } = lazyDialogs(() => import("./trailers/shared-dialogs.ts"));
export const { ReceiveCargoDialog } = lazyDialogs(
  () => import("./receiving/receive-cargo-dialog.ts"),
);
export const { SelectReceivingPositionDialog } = lazyDialogs(
  () => import("./receiving/select-receiving-position-dialog.ts"),
);
export const { AdvancedReceiveCargoDialog } = lazyDialogs(
  () => import("./receiving/advanced-receive-cargo-dialog.ts"),
);
export const { VpcOrdersForHandlingUnitDialog } = lazyDialogs(
  () => import("./jobs/vpc-orders-for-handling-unit-dialog.ts"),
);

// Visits, rail and trucks
export const { TallyConfigurationDialog } = lazyDialogs(
  () => import("./tally/tally-configuration-dialog.ts"),
);
export const { TallySelectVisitDialog } = lazyDialogs(
  () => import("./tally/tally-select-visit-dialog.ts"),
);
export const { InspectionOrderDialog } = lazyDialogs(
  () => import("./tally/inspection-order-dialog.ts"),
);
export const { RailLoadingDialog } = lazyDialogs(
  () => import("./trains/loading/rail-loading-dialog.ts"),
);
export const { YzfRailLoadingDialog } = lazyDialogs(
  () => import("./trains/loading/yzf-rail-loading-dialog.ts"),
);
export const { SelectTrainVisitDialog } = lazyDialogs(
  () => import("./trains/receiving/select-train-visit-dialog.ts"),
);
export const { CaptureTrainDialog } = lazyDialogs(
  () => import("./trains/capture/capture-train-dialog.ts"),
);
export const { SelectWagonDialog } = lazyDialogs(
  () => import("./trains/sorting/select-wagon-dialog.ts"),
);
export const { EditTrainSelectVisitDialog } = lazyDialogs(
  () => import("./trains/edit/edit-train-dialogs.ts"),
);
export const { ActiveRailPlanDialog } = lazyDialogs(
  () => import("./trains/spotting/rail-track-dialogs.ts"),
);
export const { TrainInspectionLoginDialog } = lazyDialogs(
  () => import("./trains/inspection/train-inspection.ts"),
);
export const { LoadVerificationTripOverviewDialog } = lazyDialogs(
  () => import("./load-lanes/load-verification-trip-overview-dialog.ts"),
);
export const { SelectTripDialog } = lazyDialogs(
  () => import("./load-lanes/load-preparation-dialogs.ts"),
);
export const { LoadPreparationYzfVehicleScanDialog } = lazyDialogs(
  () => import("./load-lanes/load-preparation-yzf-dialogs.ts"),
);
export const { TourCreationSelectLoadLaneDialog } = lazyDialogs(
  () => import("./load-lanes/tour-creation-dialogs.ts"),
);
export const { CaptureTruckDialog } = lazyDialogs(() => import("./trucks/capture-truck-dialog.ts"));
export const { ReceiveAndDepartTruckDialog } = lazyDialogs(
  () => import("./trucks/truck-gate-dialogs.ts"),
);
export const { SelectVisitAddRemoveVinDialog } = lazyDialogs(
  () => import("./trucks/add-or-remove-vin-dialogs.ts"),
);
export const { CompleteTruckSelectVisitDialog } = lazyDialogs(
  () => import("./trucks/complete-truck-dialogs.ts"),
);
export const { UnloadVinDialog } = lazyDialogs(() => import("./trucks/unload-vin-dialog.ts"));

// Deliveries, parcels and parts
export const { CurrentDeliveriesDialog } = lazyDialogs(
  () => import("./deliveries/current-deliveries-dialog.ts"),
);
export const { EntryExitDeliveriesDialog } = lazyDialogs(
  () => import("./deliveries/gate/entry-exit-deliveries-dialog.ts"),
);
export const { CurrentGateTasksDialog } = lazyDialogs(
  () => import("./deliveries/gate/gate-task-dialogs.ts"),
);
export const { SelectWorkingAreasDialog } = lazyDialogs(
  () => import("./deliveries/working-areas.ts"),
);
export const { DeliveryCommentsDialog } = lazyDialogs(
  () => import("./deliveries/site/comment-dialogs.ts"),
);
export const { ChecklistOverviewDialog } = lazyDialogs(
  () => import("./deliveries/check-lists/checklist-dialogs.ts"),
);
export const { ResourceActionOverviewDialog } = lazyDialogs(
  () => import("./deliveries/site/resource-actions-dialog.ts"),
);
export const { PalletUnloadingDialog } = lazyDialogs(
  () => import("./deliveries/site/pallet-dialogs.ts"),
);
export const { SelectLoadingSiteGroupDialog } = lazyDialogs(
  () => import("./deliveries/site/loading-site-dialogs.ts"),
);
export const { ShuttleMenuDialog } = lazyDialogs(() => import("./shuttles/shuttle-menu-dialog.ts"));
export const { PerformShuttleRouteDialog } = lazyDialogs(
  () => import("./shuttles/perform-shuttle-route-dialog.ts"),
);
export const { SelectShuttleRouteDialog } = lazyDialogs(
  () => import("./shuttles/select-shuttle-route-dialog.ts"),
);
export const { PrepareBundleDialog } = lazyDialogs(() => import("./parcels/bundle-dialogs.ts"));
export const { SelectAddOrRemovePackageDialog } = lazyDialogs(
  () => import("./parcels/select-add-or-remove-package-dialog.ts"),
);
export const { ReceiveContainerPrepareDialog } = lazyDialogs(
  () => import("./parcels/receive-container-dialogs.ts"),
);
export const { CaptureDeliveryNoteDialog } = lazyDialogs(
  () => import("./parcels/capture-delivery-note-dialog.ts"),
);
export const { UpdateContainerPositionDialog, UpdateContainerReportClearingDialog } = lazyDialogs(
  () => import("./containers/container-updates.ts"),
);
export const { ChangeRemarkDialog } = lazyDialogs(
  () => import("./parcels/change-remark-dialog.ts"),
);
export const { SelectInformationScanDialog } = lazyDialogs(
  () => import("#library/information/information-scan.ts"),
);
export const { ContainerSearchForShipmentDialog } = lazyDialogs(
  () => import("./yard/shared-dialogs.ts"),
);
export const { CrossCheckDialog } = lazyDialogs(() => import("./parts/cross-check-dialog.ts"));
export const { BedHandlingMenuDialog } = lazyDialogs(
  () => import("./beds/bed-handling-menu-dialog.ts"),
);
export const { ReceiveGeneralCargoDialog } = lazyDialogs(
  () => import("./cargo/receive-general-cargo-dialog.ts"),
);
export const { SplitGeneralCargoDialog } = lazyDialogs(
  () => import("./cargo/split-general-cargo-dialog.ts"),
);
export const { PrintLabelDialog } = lazyDialogs(() => import("./labels/print-label-dialog.ts"));
export const { PartsDeliveryDialog } = lazyDialogs(
  () => import("./parts/parts-delivery-dialog.ts"),
);
export const { PartStorageDialog } = lazyDialogs(() => import("./parts/part-storage-dialog.ts"));
