// The phone's dialogs that menu and routing open, each fetched with its first use. To add one, put in its line
//     export const EndBreakDialog = lazyDialog(async () => (await import("./session/end-break-dialog.ts")).EndBreakDialog);

import { lazyDialog } from "#platform";

// Breaks, waiting and small tools
export const StartBreakDialog = lazyDialog(
  async () => (await import("./session/start-break-dialog.ts")).StartBreakDialog,
);
export const EndBreakDialog = lazyDialog(
  async () => (await import("./session/end-break-dialog.ts")).EndBreakDialog,
);
export const StartWaitingDialog = lazyDialog(
  async () => (await import("./tools.ts")).StartWaitingDialog,
);
export const EndWaitDialog = lazyDialog(async () => (await import("./tools.ts")).EndWaitDialog);
export const YmtHomeDialog = lazyDialog(
  async () => (await import("./session/ymt-home-dialog.ts")).YmtHomeDialog,
);
export const UserStatusDialog = lazyDialog(
  async () => (await import("./session/user-status-dialog.ts")).UserStatusDialog,
);
export const SelectProfileDialog = lazyDialog(
  async () => (await import("./session/select-profile-dialog.ts")).SelectProfileDialog,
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
export const FreeLoadOrdersDialog = lazyDialog(
  async () => (await import("./orders/available/free-load-orders-dialog.ts")).FreeLoadOrdersDialog,
);
export const AssignOrderScanHuDialog = lazyDialog(
  async () =>
    (await import("./orders/available/assign-order-scan-hu-dialog.ts")).AssignOrderScanHuDialog,
);
export const StorageDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).StorageDialog,
);
export const CreateWorkOrderDialog = lazyDialog(
  async () => (await import("./orders/create/create-work-order-dialog.ts")).CreateWorkOrderDialog,
);
export const ChooseCreateOrderTypeDialog = lazyDialog(
  async () =>
    (await import("./orders/create/choose-create-order-type-dialog.ts"))
      .ChooseCreateOrderTypeDialog,
);
export const ServiceOrderVinInformationDialog = lazyDialog(
  async () =>
    (await import("./orders/create/service-order-vin-information-dialog.ts"))
      .ServiceOrderVinInformationDialog,
);
export const LoadCargoScanMasterDialog = lazyDialog(
  async () => (await import("./orders/loading/load-cargo-dialogs.ts")).LoadCargoScanMasterDialog,
);
export const SelectOrderListsDialog = lazyDialog(
  async () => (await import("./orders/lists/order-lists.ts")).SelectOrderListsDialog,
);
export const PrioritizeOrderDialog = lazyDialog(
  async () => (await import("#library/orders/prioritize-order-dialog.ts")).PrioritizeOrderDialog,
);
export const ContentOrderSelectDialog = lazyDialog(
  async () => (await import("./orders/contents/content-order-dialogs.ts")).ContentOrderSelectDialog,
);
export const StandingOrderGroupSelectDialog = lazyDialog(
  async () => (await import("./orders/standing-order-groups.ts")).StandingOrderGroupSelectDialog,
);
export const CurrentPickingTourDialog = lazyDialog(
  async () => (await import("./orders/picking/picking-tour-dialogs.ts")).CurrentPickingTourDialog,
);
export const NextPickingTourListDialog = lazyDialog(
  async () => (await import("./orders/picking/picking-tour-dialogs.ts")).NextPickingTourListDialog,
);
export const PickingItemInfoDialog = lazyDialog(
  async () => (await import("./orders/picking/picking-tour-dialogs.ts")).PickingItemInfoDialog,
);
export const CollectiveOrderStartDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).CollectiveOrderStartDialog,
);
export const StartLoadingHandlingUnitDialog = lazyDialog(
  async () =>
    (await import("./orders/loading/start-loading-dialogs.ts")).StartLoadingHandlingUnitDialog,
);
export const StartUnloadingHandlingUnitDialog = lazyDialog(
  async () =>
    (await import("./orders/loading/start-loading-dialogs.ts")).StartUnloadingHandlingUnitDialog,
);
export const TruckLoadingOverviewDialog = lazyDialog(
  async () =>
    (await import("./orders/loading/truck-loading-dialogs.ts")).TruckLoadingOverviewDialog,
);

// What else can be done with the order on screen
export const ChangeTrailerDialog = lazyDialog(
  async () => (await import("./orders/shared-dialogs.ts")).ChangeTrailerDialog,
);
export const BookAdHocJobsDialog = lazyDialog(
  async () => (await import("./orders/documents/book-ad-hoc-jobs-dialog.ts")).BookAdHocJobsDialog,
);
export const PartPickingListDialog = lazyDialog(
  async () => (await import("./orders/picking/part-picking-dialogs.ts")).PartPickingListDialog,
);
export const LoadItemListDialog = lazyDialog(
  async () => (await import("./orders/load-items/load-item-dialogs.ts")).LoadItemListDialog,
);
export const OrderCheckListsDialog = lazyDialog(
  async () =>
    (await import("./orders/check-lists/order-check-list-dialogs.ts")).OrderCheckListsDialog,
);
export const OrderCheckListConfirmDialog = lazyDialog(
  async () =>
    (await import("./orders/check-lists/order-check-list-dialogs.ts")).OrderCheckListConfirmDialog,
);
export const OrderDocumentationSignatureDialog = lazyDialog(
  async () =>
    (await import("./orders/documents/order-documentation-dialogs.ts"))
      .OrderDocumentationSignatureDialog,
);
export const OrderPhotoDialog = lazyDialog(
  async () => (await import("./orders/documents/order-documentation-dialogs.ts")).OrderPhotoDialog,
);
export const OrderBarcodeDialog = lazyDialog(
  async () =>
    (await import("./orders/documents/order-documentation-dialogs.ts")).OrderBarcodeDialog,
);
export const DamageListDialog = lazyDialog(
  async () => (await import("./damages/damage-list-dialog.ts")).DamageListDialog,
);
export const VinHoldsDialog = lazyDialog(
  async () => (await import("./holds/vin-holds-dialog.ts")).VinHoldsDialog,
);
export const VinDetailsDialog = lazyDialog(
  async () => (await import("./vehicles/vin-details-dialog.ts")).VinDetailsDialog,
);
export const FindHandlingUnitDialog = lazyDialog(
  async () => (await import("./find-unit/find-handling-unit-dialog.ts")).FindHandlingUnitDialog,
);
export const ChangeBlockingVehiclePositionsDialog = lazyDialog(
  async () =>
    (await import("./orders/blocking-vehicles/blocking-vehicle-dialogs.ts"))
      .ChangeBlockingVehiclePositionsDialog,
);
export const MoveBlockingVehicleDialog = lazyDialog(
  async () =>
    (await import("./orders/blocking-vehicles/blocking-vehicle-dialogs.ts"))
      .MoveBlockingVehicleDialog,
);

// Vehicles on the yard
export const PositionScanDialog = lazyDialog(
  async () => (await import("./position-scan/position-scan-dialog.ts")).PositionScanDialog,
);
export const CreatePositionScanDialog = lazyDialog(
  async () =>
    (await import("./position-scan/create-position-scan-dialog.ts")).CreatePositionScanDialog,
);
export const MultipleBlockSelectionDialog = lazyDialog(
  async () =>
    (await import("./position-scan/multiple-block-selection-dialog.ts"))
      .MultipleBlockSelectionDialog,
);
export const StockCheckScanVinDialog = lazyDialog(
  async () =>
    (await import("./stock-check/stock-check-scan-vin-dialog.ts")).StockCheckScanVinDialog,
);
export const DamageScanVinDialog = lazyDialog(
  async () => (await import("./damages/damage-scan-vin-dialog.ts")).DamageScanVinDialog,
);
export const EasyDamageScanVinDialog = lazyDialog(
  async () => (await import("./damages/easy-damage-report-dialog.ts")).EasyDamageScanVinDialog,
);
export const ReleaseHoldDialog = lazyDialog(
  async () => (await import("./holds/release-hold-dialog.ts")).ReleaseHoldDialog,
);
export const HandlingUnitLeftScanDialog = lazyDialog(
  async () =>
    (await import("./departure/handling-unit-left-scan-dialog.ts")).HandlingUnitLeftScanDialog,
);
export const ApplyEventMenuDialog = lazyDialog(
  async () => (await import("./events/apply-event-dialogs.ts")).ApplyEventMenuDialog,
);
export const LinkVinToDriverDialog = lazyDialog(
  async () => (await import("./handover/link-vin-to-driver-dialog.ts")).LinkVinToDriverDialog,
);
export const VinInformationDialog = lazyDialog(
  async () => (await import("./vehicles/vin-information-dialog.ts")).VinInformationDialog,
);
export const FindHandlingUnitScanDialog = lazyDialog(
  async () =>
    (await import("./find-unit/find-handling-unit-scan-dialog.ts")).FindHandlingUnitScanDialog,
);
export const HuInformationSearchDialog = lazyDialog(
  async () => (await import("./units.ts")).HuInformationSearchDialog,
);
export const TrailerMenuDialog = lazyDialog(
  async () => (await import("./trailers/shared-dialogs.ts")).TrailerMenuDialog,
);
export const ReceiveCargoDialog = lazyDialog(
  async () => (await import("./receiving/receive-cargo-dialog.ts")).ReceiveCargoDialog,
);
export const SelectReceivingPositionDialog = lazyDialog(
  async () =>
    (await import("./receiving/select-receiving-position-dialog.ts")).SelectReceivingPositionDialog,
);
export const AdvancedReceiveCargoDialog = lazyDialog(
  async () =>
    (await import("./receiving/advanced-receive-cargo-dialog.ts")).AdvancedReceiveCargoDialog,
);
export const VpcOrdersForHandlingUnitDialog = lazyDialog(
  async () =>
    (await import("./jobs/vpc-orders-for-handling-unit-dialog.ts")).VpcOrdersForHandlingUnitDialog,
);

// Visits, rail and trucks
export const TallyConfigurationDialog = lazyDialog(
  async () => (await import("./tally/tally-configuration-dialog.ts")).TallyConfigurationDialog,
);
export const TallySelectVisitDialog = lazyDialog(
  async () => (await import("./tally/tally-select-visit-dialog.ts")).TallySelectVisitDialog,
);
export const InspectionOrderDialog = lazyDialog(
  async () => (await import("./tally/inspection-order-dialog.ts")).InspectionOrderDialog,
);
export const RailLoadingDialog = lazyDialog(
  async () => (await import("./trains/loading/rail-loading-dialog.ts")).RailLoadingDialog,
);
export const YzfRailLoadingDialog = lazyDialog(
  async () => (await import("./trains/loading/yzf-rail-loading-dialog.ts")).YzfRailLoadingDialog,
);
export const SelectTrainVisitDialog = lazyDialog(
  async () =>
    (await import("./trains/receiving/select-train-visit-dialog.ts")).SelectTrainVisitDialog,
);
export const CaptureTrainDialog = lazyDialog(
  async () => (await import("./trains/capture/capture-train-dialog.ts")).CaptureTrainDialog,
);
export const SelectWagonDialog = lazyDialog(
  async () => (await import("./trains/sorting/select-wagon-dialog.ts")).SelectWagonDialog,
);
export const EditTrainSelectVisitDialog = lazyDialog(
  async () => (await import("./trains/edit/edit-train-dialogs.ts")).EditTrainSelectVisitDialog,
);
export const ActiveRailPlanDialog = lazyDialog(
  async () => (await import("./trains/spotting/rail-track-dialogs.ts")).ActiveRailPlanDialog,
);
export const TrainInspectionLoginDialog = lazyDialog(
  async () => (await import("./trains/inspection/train-inspection.ts")).TrainInspectionLoginDialog,
);
export const LoadVerificationTripOverviewDialog = lazyDialog(
  async () =>
    (await import("./load-lanes/load-verification-trip-overview-dialog.ts"))
      .LoadVerificationTripOverviewDialog,
);
export const SelectTripDialog = lazyDialog(
  async () => (await import("./load-lanes/load-preparation-dialogs.ts")).SelectTripDialog,
);
export const LoadPreparationYzfVehicleScanDialog = lazyDialog(
  async () =>
    (await import("./load-lanes/load-preparation-yzf-dialogs.ts"))
      .LoadPreparationYzfVehicleScanDialog,
);
export const TourCreationSelectLoadLaneDialog = lazyDialog(
  async () =>
    (await import("./load-lanes/tour-creation-dialogs.ts")).TourCreationSelectLoadLaneDialog,
);
export const CaptureTruckDialog = lazyDialog(
  async () => (await import("./trucks/capture-truck-dialog.ts")).CaptureTruckDialog,
);
export const ReceiveAndDepartTruckDialog = lazyDialog(
  async () => (await import("./trucks/truck-gate-dialogs.ts")).ReceiveAndDepartTruckDialog,
);
export const SelectVisitAddRemoveVinDialog = lazyDialog(
  async () => (await import("./trucks/add-or-remove-vin-dialogs.ts")).SelectVisitAddRemoveVinDialog,
);
export const CompleteTruckSelectVisitDialog = lazyDialog(
  async () => (await import("./trucks/complete-truck-dialogs.ts")).CompleteTruckSelectVisitDialog,
);
export const UnloadVinDialog = lazyDialog(
  async () => (await import("./trucks/unload-vin-dialog.ts")).UnloadVinDialog,
);

// Deliveries, parcels and parts
export const CurrentDeliveriesDialog = lazyDialog(
  async () => (await import("./deliveries/current-deliveries-dialog.ts")).CurrentDeliveriesDialog,
);
export const EntryExitDeliveriesDialog = lazyDialog(
  async () =>
    (await import("./deliveries/gate/entry-exit-deliveries-dialog.ts")).EntryExitDeliveriesDialog,
);
export const CurrentGateTasksDialog = lazyDialog(
  async () => (await import("./deliveries/gate/gate-task-dialogs.ts")).CurrentGateTasksDialog,
);
export const SelectWorkingAreasDialog = lazyDialog(
  async () => (await import("./deliveries/working-areas.ts")).SelectWorkingAreasDialog,
);
export const DeliveryCommentsDialog = lazyDialog(
  async () => (await import("./deliveries/site/comment-dialogs.ts")).DeliveryCommentsDialog,
);
export const ChecklistOverviewDialog = lazyDialog(
  async () =>
    (await import("./deliveries/check-lists/checklist-dialogs.ts")).ChecklistOverviewDialog,
);
export const ResourceActionOverviewDialog = lazyDialog(
  async () =>
    (await import("./deliveries/site/resource-actions-dialog.ts")).ResourceActionOverviewDialog,
);
export const PalletUnloadingDialog = lazyDialog(
  async () => (await import("./deliveries/site/pallet-dialogs.ts")).PalletUnloadingDialog,
);
export const SelectLoadingSiteGroupDialog = lazyDialog(
  async () =>
    (await import("./deliveries/site/loading-site-dialogs.ts")).SelectLoadingSiteGroupDialog,
);
export const ShuttleMenuDialog = lazyDialog(
  async () => (await import("./shuttles/shuttle-menu-dialog.ts")).ShuttleMenuDialog,
);
export const PerformShuttleRouteDialog = lazyDialog(
  async () =>
    (await import("./shuttles/perform-shuttle-route-dialog.ts")).PerformShuttleRouteDialog,
);
export const SelectShuttleRouteDialog = lazyDialog(
  async () => (await import("./shuttles/select-shuttle-route-dialog.ts")).SelectShuttleRouteDialog,
);
export const PrepareBundleDialog = lazyDialog(
  async () => (await import("./parcels/bundle-dialogs.ts")).PrepareBundleDialog,
);
export const SelectAddOrRemovePackageDialog = lazyDialog(
  async () =>
    (await import("./parcels/select-add-or-remove-package-dialog.ts"))
      .SelectAddOrRemovePackageDialog,
);
export const ReceiveContainerPrepareDialog = lazyDialog(
  async () =>
    (await import("./parcels/receive-container-dialogs.ts")).ReceiveContainerPrepareDialog,
);
export const CaptureDeliveryNoteDialog = lazyDialog(
  async () => (await import("./parcels/capture-delivery-note-dialog.ts")).CaptureDeliveryNoteDialog,
);
export const UpdateContainerPositionDialog = lazyDialog(
  async () => (await import("./containers/container-updates.ts")).UpdateContainerPositionDialog,
);
export const UpdateContainerReportClearingDialog = lazyDialog(
  async () =>
    (await import("./containers/container-updates.ts")).UpdateContainerReportClearingDialog,
);
export const ChangeRemarkDialog = lazyDialog(
  async () => (await import("./parcels/change-remark-dialog.ts")).ChangeRemarkDialog,
);
export const SelectInformationScanDialog = lazyDialog(
  async () =>
    (await import("#library/information/information-scan.ts")).SelectInformationScanDialog,
);
export const ContainerSearchForShipmentDialog = lazyDialog(
  async () => (await import("./units.ts")).ContainerSearchForShipmentDialog,
);
export const CrossCheckDialog = lazyDialog(
  async () => (await import("./parts/cross-check-dialog.ts")).CrossCheckDialog,
);
export const BedHandlingMenuDialog = lazyDialog(
  async () => (await import("./beds/bed-handling-menu-dialog.ts")).BedHandlingMenuDialog,
);
export const ReceiveGeneralCargoDialog = lazyDialog(
  async () => (await import("./cargo/receive-general-cargo-dialog.ts")).ReceiveGeneralCargoDialog,
);
export const SplitGeneralCargoDialog = lazyDialog(
  async () => (await import("./cargo/split-general-cargo-dialog.ts")).SplitGeneralCargoDialog,
);
export const PrintLabelDialog = lazyDialog(
  async () => (await import("./labels/print-label-dialog.ts")).PrintLabelDialog,
);
export const PartsDeliveryDialog = lazyDialog(
  async () => (await import("./parts/parts-delivery-dialog.ts")).PartsDeliveryDialog,
);
export const PartStorageDialog = lazyDialog(
  async () => (await import("./parts/part-storage-dialog.ts")).PartStorageDialog,
);
