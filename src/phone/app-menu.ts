import { callNextOrder } from "#library/orders/assignment.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import { entry, logoutResultAction, menuFooter, menuHeader, opens } from "#library/shell/menu.ts";
import { isTrailerMenuHidden } from "#library/trailers/trailer-menu.ts";
import {
  type AppMenu,
  conditionalAction,
  connectionTypeModel,
  type DialogContext,
  type DialogValues,
  featureFlagModel,
  type GlobalValues,
  globalValues,
  hasAccessRight,
  type RoleAccessItem,
  roleAccessItemsModel,
  runRequest,
  setLocalStorageValues,
  showToast,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { BundleUseCase } from "#services/units/unit-requests.ts";
import { LoadingDirection, TransportMeans } from "#services/visits/visits.ts";
import * as dialogs from "./openers.ts";
import { afterRefusedCall, menuCallOrderRouting, openFreeLoadOrders } from "./routing.ts";
import { StockCheckUseCase } from "./stock-check/use-case.ts";
import { trailerTasks } from "./trailers/trailer-tasks.ts";

const nextOrder = conditionalAction([roleAccessItemsModel()], (rights) =>
  hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
    ? menuCallOrderRouting(null)
    : callNextOrder({
        onSuccess: menuCallOrderRouting,
        onError: afterRefusedCall,
      }),
);
const availableOrdersMenuAction = conditionalAction(
  [ResourceApi.getAvailableOrders({})],
  (answer) =>
    answer?.orders?.length
      ? openFreeLoadOrders
      : showToast({ message: "zib.noOrders", type: "WARNING" }),
);

const startsFreeLoading = (rights: RoleAccessItem[]) =>
  hasAccessRight(rights, "ZIB.ZJ.BEST_ORDER") && hasAccessRight(rights, "ZIB.START_FREELOADING");
const assignedOrders = conditionalAction([globalValues.reloadInfo], (reloadInfo) =>
  opens(dialogs.AssignedOrdersDialog, { reloadInfo }),
);
const positionScanWithDamage = conditionalAction(
  [featureFlagModel(FeatureFlag.MULTIPLEBLOCKSELECTIONFORPOSITIONSCAN)],
  (hasBlocks) =>
    hasBlocks
      ? opens(dialogs.MultipleBlockSelectionDialog, { withDamage: true })
      : opens(dialogs.CreatePositionScanDialog, {
          withDamage: true,
          isMultipleBlockSelectionEnabled: false,
        }),
);
const receiveCargo = conditionalAction([connectionTypeModel()], (type) =>
  opens(isYzfSystem(type) ? dialogs.ReceiveCargoDialog : dialogs.SelectReceivingPositionDialog, {}),
);
const forAdhocMove = (context: DialogContext) => {
  context.useCase = StockCheckUseCase.ADHOC_MOVE;
};

const worksWithTrailers = (rights: RoleAccessItem[]) => !isTrailerMenuHidden(trailerTasks, rights);

// biome-ignore format: a table is read by its lines
const work = [
  entry("motion-detection-test", "Motion Detection Test", "bolt", "ZIB.MOTION_DETECTION_TEST", dialogs.MotionDetectionTestDialog),
  entry("zj-next-order", "zib.nextOrder", "order", "ZIB.ZJ.BEST_ORDER", nextOrder),
  entry("start-free-loading", "zib.startfreeloading", "list", startsFreeLoading, availableOrdersMenuAction),
  entry("home", "Home", "board", "ZIB.SHOW_MENU", dialogs.YmtHomeDialog),
  entry("next-picking-tourlist", "zib.mainmenu.next-picking-tour-list.label", "list", "ZIB.PICKINGTOUR.SHOWTOUR", dialogs.NextPickingTourListDialog),
  entry("current-picking-tour", "zib.mainmenu.current-picking-tour.label", "checklist", "ZIB.PICKINGTOUR.ADDITEM", dialogs.CurrentPickingTourDialog),
  entry("perform-shuttle-route", "zib.mainmenu.perform-shuttle-route.label", "truck", "ZIB.SELECT-SHUTTLE-ROUTE", dialogs.PerformShuttleRouteDialog),
  entry("select-shuttle-route", "zib.mainmenu.select-shuttle-route.label", "map", "ZIB.SELECT-SHUTTLE-ROUTE", dialogs.SelectShuttleRouteDialog),
  entry("start-loading-handlingunit", "zib.mainmenu.start-loading-handlingunit.label", "up", "ZIB.START_LOADING_HU", dialogs.StartLoadingHandlingUnitDialog),
  entry("start-unloading-handlingunit", "zib.mainmenu.start-unloading-handlingunit.label", "down", "ZIB.START_UNLOADING_HU", dialogs.StartUnloadingHandlingUnitDialog),
  entry("collective-order-start", "zib.mainmenu.collective-order-start.label", "order", "ZIB.COLLECTIVE_ORDER", dialogs.CollectiveOrderStartDialog),
  entry("order-lists", "zib.mainmenu.order-lists.label", "list", "ZIB.ORDER_LISTS", dialogs.SelectOrderListsDialog),
  entry("prioritize-order", "zib.mainmenu.prioritize-order.label", "priority", "ZIB.PRIORITIZE_ORDER", dialogs.PrioritizeOrderDialog),
  entry("bedhandling-menu", "zib.mainmenu.bedhandling-menu.label", "box", "ZIB.BEDHANDLING", dialogs.BedHandlingMenuDialog),
  entry("number-of-resources-per-locations", "zib.mainmenu.number-of-resources-per-locations.label", "user", "ZIB.NUMBER_OF_RESOURCES_PER_LOCATION", dialogs.NumberOfResourcesPerLocationDialog),
  entry("cross-check", "zib.mainmenu.cross-check-menu.label", "check", "ZIB.CROSS_CHECK", dialogs.CrossCheckDialog),
];

// biome-ignore format: a table is read by its lines
const useCases = [
  entry("damage-capture", "zib.damageCapture", "damage", "ZIB.DAMAGEINSPECTOR", dialogs.DamageScanVinDialog),
  entry("rail-spotting", "zib.railspotting", "train", "ZIB.RAIL_SPOTTER", dialogs.ActiveRailPlanDialog),
  entry("shuttle", "zib.shuttle-menu", "truck", "ZIB.SHUTTLE", dialogs.ShuttleMenuDialog),
  entry("create-work-order", "zib.createOrder", "plus", "ZIB.CREATE_ORDER", dialogs.CreateWorkOrderDialog),
  entry("vin-information", "zib.vin-information", "car", "ZIB.VIN_INFORMATION", dialogs.VinInformationDialog),
  entry("call-standingordergroup", "zib.mainmenu.call-standingordergroup.label", "order", "ZIB.CALL_STANDINGORDERGROUP", dialogs.StandingOrderGroupSelectDialog),
  entry("new-create-work-order", "zib.main-menu.use-cases-menu.new-create-order.menu-entry", "plus", "ZIB.NEW_CREATE_ORDER", opens(dialogs.ChooseCreateOrderTypeDialog, { selectedHandlingUnit: null, vinInformationView: false })),
  entry("create-service-order", "zib.main-menu.use-cases-menu.new-create-serviceOrder.menu-entry", "wrench", "ZIB.SERVICE_ORDER_HANDLING", dialogs.ServiceOrderVinInformationDialog),
  entry("create-position-scan", "zib.positionScan", "lane", "ZIB.YMT.POSITIONSCAN", opens(dialogs.CreatePositionScanDialog, { withDamage: false, isMultipleBlockSelectionEnabled: false })),
  entry("create-position-scan_with_damage", "zib.positionScanWithDamage", "lane", "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE", positionScanWithDamage),
  entry("accept-bundle", "zib.mainmenu.prepare-bundle.ACCEPT.label", "box", "ZIB.ACCEPT_BUNDLE", opens(dialogs.PrepareBundleDialog, { useCase: BundleUseCase.ACCEPT })),
  entry("select-add-or-remove-package", "zib.mainmenu.select-add-or-remove-package.label", "box", "ZIB.ADD_OR_REMOVE_PACKAGE", dialogs.SelectAddOrRemovePackageDialog),
  entry("receive-container", "zib.mainmenu.receive-container.label", "container", "ZIB.RECEIVE_CONTAINER", dialogs.ReceiveContainerPrepareDialog),
  entry("capture-delivery-note", "zib.mainmenu.capute-delivery-note.label", "document", "ZIB.CAPTURE_DELIVERY", dialogs.CaptureDeliveryNoteDialog),
  entry("update-container-position", "zib.mainmenu.update-container-position.label", "place", "ZIB.UPDATE_CONTAINER_POSITION", dialogs.UpdateContainerPositionDialog),
  entry("report-clearing", "zib.select-add-or-remove-package.dialog.report-clearing.button", "container", "ZIB.REPORT_CLEARING", opens(dialogs.UpdateContainerReportClearingDialog, {}, { transition: "forward" })),
  entry("change-remark", "zib.mainmenu.change-remark.label", "edit", "ZIB.CHANGE_REMARK", dialogs.ChangeRemarkDialog),
  entry("capture-yzf-train", "zib.main-menu.use-cases-menu.capture-train-yzf", "train", "ZIB.YZF.CAPTURETRAIN", dialogs.SelectWagonDialog),
  entry("tally-in-out-yzf", "zib.tally", "checklist", "ZIB.YZF.TALLY", opens(dialogs.TallyConfigurationDialog, { isYzf: true })),
  entry("tally-in-out", "zib.tally", "checklist", "ZIB.YMT.TALLY", opens(dialogs.TallyConfigurationDialog, { isYzf: false })),
  entry("receive-train", "zib.receive-train.select-train-visit.dialog.title", "train", "ZIB.YMT.RECEIVE_TRAIN", dialogs.SelectTrainVisitDialog),
  entry("applyEvent", "zib.main-menu.applyEvent.label", "flag", "ZIB.YMT.VIN_EVENT_APPLIER", dialogs.ApplyEventMenuDialog),
  entry("stock-check", "zib.stockCheck", "scan", "ZIB.YMT.STOCKCHECK", opens(dialogs.StockCheckScanVinDialog, { enableBatteryCheck: false, dialogTitle: "zib.dialog.stockCheck.title" })),
  entry("technical-check", "zib.technicalCheck", "wrench", "ZIB.YMT.TECHNICAL_CHECK", opens(dialogs.StockCheckScanVinDialog, { enableTechnicalCheck: true, enableBatteryCheck: false, dialogTitle: "zib.dialog.technicalCheck.title" })),
  entry("adhoc-move", "zib.adhocMove", "forward", "ZIB.YMT.ADHOC_MOVE", opens(dialogs.StockCheckScanVinDialog, { enableBatteryCheck: true, dialogTitle: "zib.dialog.adhocMove.title" }, { contextManipulator: forAdhocMove })),
  entry("load-cargo", "zib.loadCargo", "box", "ZIB.LOADCARGO", dialogs.LoadCargoScanMasterDialog),
  entry("current-deliveries", "zib.currentDeliveries", "truck", "ZIB.LOADINGSITE", dialogs.CurrentDeliveriesDialog),
  entry("entry-exit-deliveries", "zib.entryExitDelivery", "truck", "ZIB.LOADINGSITE_ENTRY_EXIT", dialogs.EntryExitDeliveriesDialog),
  entry("current-gate-tasks", "zib.main-menu.action-menu.current-gate-tasks.menu-emtry", "checklist", "ZIB.LOADINGSITE_ENTRY_EXIT_TASKS", dialogs.CurrentGateTasksDialog),
  entry("assigned-orders", "zib.orders", "order", "ZIB.LOADINGSITE_ORDERS", assignedOrders),
  entry("trailer", "zib.trailer", "trailer", worksWithTrailers, dialogs.TrailerMenuDialog),
  entry("order-content-management", "zib.order-content-management", "edit", "ZIB.ORDER_CONTENT_MANAGEMENT", dialogs.ContentOrderSelectDialog),
  entry("finde_vehicle", "zib.findHandlingUnit", "search", "ZIB.WKD.FIND_VEHICLE", dialogs.FindHandlingUnitScanDialog),
  entry("receive_cargo", "zib.receiveCargo", "car", "ZIB.WKD.RECEIVE_CARGO", receiveCargo),
  entry("advanced_receive", "zib.main-menu.use-cases-menu.advanced-receive.menu-entry", "car", "ZIB.WKD.ADVANCED_RECEIVE", dialogs.AdvancedReceiveCargoDialog),
  entry("receive-general-cargo", "zib.main-menu.use-cases-menu.receive-general-cargo.menu-entry", "box", "ZIB.WKD.RECEIVE_GENERAL_CARGO", dialogs.ReceiveGeneralCargoDialog),
  entry("split-general-cargo", "zib.main-menu.use-cases-menu.split-general-cargo.menu-entry", "box", "ZIB.WKD.SPLIT_GENERAL_CARGO", dialogs.SplitGeneralCargoDialog),
  entry("vpc", "zib.vpc.menu.entry", "wrench", "ZIB.YMT.VPC", dialogs.VpcOrdersForHandlingUnitDialog),
  entry("hu-left", "zib.vehicleDeparture", "flag", "ZIB.YMT.HU_LEFT", dialogs.HandlingUnitLeftScanDialog),
  entry("easy-damage-report", "zib.easyDamageReport", "damage", "ZIB.WKD.EASY_DAMAGE", dialogs.EasyDamageScanVinDialog),
  entry("picking-item-info", "zib.mainmenu.picking-item-info.label", "info", "ZIB.PICKINGTOUR.SHOWITEM", dialogs.PickingItemInfoDialog),
  entry("link-vin-to-driver", "zib.main-menu.use-cases-menu.link-vin-to-driver.menu-entry", "user", "ZIB.WKD.LINKVINTODRIVER", dialogs.LinkVinToDriverDialog),
  entry("capture-train", "zib.main-menu.use-cases-menu.capture-train.menu-entry", "train", "ZIB.YMT.CAPTURETRAIN", dialogs.CaptureTrainDialog),
  entry("load-verification", "zib.main-menu.use-cases-menu.load-verification.menu-entry", "check", "ZIB.YMT.LOAD_VERIFICATION", dialogs.LoadVerificationTripOverviewDialog),
  entry("receive-and-depart-truck", "zib.main-menu.use-cases-menu.receive-and-depart-truck.menu-entry", "truck", "ZIB.YMT.RECEIVEANDDEPARTTRUCK", dialogs.ReceiveAndDepartTruckDialog),
  entry("add-or-remove-vin-from-truck", "zib.main-menu.use-cases-menu.add-or-remove-vin.menu-entry", "truck", "ZIB.YMT.ADDORREMOVEVIN", dialogs.SelectVisitAddRemoveVinDialog),
  entry("truck-loading", "zib.main-menu.use-cases-menu.truck.loading.menu-entry", "truck", "ZIB.YMT.TRUCKLOADING", dialogs.TruckLoadingOverviewDialog),
  entry("tally-receiving", "zib.main-menu.use-cases-menu.tally-receiving.menu-entry", "ship", "ZIB.YMT.TALLYRECEIVING", opens(dialogs.TallySelectVisitDialog, { isYzf: false, isTallyReceiving: true, direction: LoadingDirection.UNLOADING, transportMeans: TransportMeans.VESSEL })),
  entry("complete-truck", "zib.main-menu.use-cases-menu.complete-truck.menu-entry", "truck", "ZIB.YMT.COMPLETETRUCK", dialogs.CompleteTruckSelectVisitDialog),
  entry("unload-vin", "zib.main-menu.use-cases-menu.unload-vin.menu-entry", "down", "ZIB.YMT.UNLOADVIN", dialogs.UnloadVinDialog),
  entry("edit-train", "zib.main-menu.use-cases-menu.edit-train.menu-entry", "train", "ZIB.YMT.EDITTRAIN", dialogs.EditTrainSelectVisitDialog),
  entry("release-hold", "zib.main-menu.use-cases-menu.release-hold.menu-entry", "unlock", "ZIB.WKD.RELEASE_HOLD", dialogs.ReleaseHoldDialog),
  entry("load-preparation", "zib.main-menu.use-cases-menu.load-preparation.menu-entry", "lane", "ZIB.YMT.LOAD_PREPARATION", dialogs.SelectTripDialog),
  entry("capture-truck", "zib.main-menu.use-cases-menu.capture-truck.menu-entry", "truck", "ZIB.YMT.CAPTURE_TRUCK", dialogs.CaptureTruckDialog),
  entry("select-information-scan", "zib.main-menu.use-cases-menu.select-information-scan", "info", "ZIB.SELECT_INFORMATION_SCAN", dialogs.SelectInformationScanDialog),
  entry("load-preparation-yzf", "zib.main-menu.use-cases-menu.load-preparation-yzf", "lane", "ZIB.YZF.LOAD_PREPARATION", dialogs.LoadPreparationYzfVehicleScanDialog),
  entry("label-printing", "zib.main-menu.use-cases-menu.label-printing", "print", "ZIB.YMT.LABEL_PRINTING", dialogs.PrintLabelDialog),
  entry("tour-creation", "zib.main-menu.use-cases-menu.tour-creation", "map", "ZIB.YZF.TOUR_CREATION", dialogs.TourCreationSelectLoadLaneDialog),
  entry("position-check", "zib.main-menu.use-cases-menu.position-check", "place", "ZIB.CHECK_POSITION", dialogs.PositionCheckDialog),
  entry("container-shipment", "zib.main-menu.use-cases-menu.container-shipment", "container", "ZIB.CONTAINER_SHIPMENT", dialogs.ContainerSearchForShipmentDialog),
  entry("HU-Information", "zib.main-menu.use-cases-menu.HU-Information", "info", "ZIB.HU_INFORMATION", dialogs.HuInformationSearchDialog),
  entry("action-buttons", "zib.mainmenu.action-buttons-menu.label", "bolt", "ZIB.ACTION_BUTTONS", dialogs.ActionButtonsDialog),
  entry("storage", "zib.main-menu.use-cases-menu.storage", "box", "ZIB.MANUAL_STORAGE", dialogs.StorageDialog),
  entry("traininspection", "zib.traininspection", "train", "ZIB.TRAININSPECTION", dialogs.TrainInspectionLoginDialog),
  entry("parts-delivery", "zib.main-menu.use-cases-menu.parts-delivery", "tyre", "ZIB.PARTS_DELIVERY", dialogs.PartsDeliveryDialog),
  entry("parts-storage", "zib.main-menu.use-cases-menu.parts-storage", "tyre", "ZIB.PARTS_STORAGE", dialogs.PartStorageDialog),
];

// biome-ignore format: a table is read by its lines
const breaks = [
  entry("startbreak", "zib.startBreak", "break", "ZIB.BREAK", dialogs.StartBreakDialog),
];

// biome-ignore format: a table is read by its lines
const ownMatters = [
  entry("user-status", "zib.showUserStatus", "user", "ZIB.USER_STATUS", dialogs.UserStatusDialog),
  entry("offline-setting", "zib.offlineSetting", "offline", "ZIB.OFFLINE_SETTING", dialogs.OfflineSettingDialog),
  entry("send-message", "zib.sendMessage", "message", "ZIB.SEND_MESSAGE", dialogs.SendMessageDialog),
  entry("change-position", "zib.changePosition", "place", "ZIB.CHANGE_POSITION", dialogs.ChangePositionDialog),
  entry("select-working-areas", "zib.selectWorkingAreas", "map", "ZIB.LOADINGSITE", dialogs.SelectWorkingAreasDialog),
  entry("slot-settings", "zib.slotSettings", "settings", "ZIB.LOADINGSITE", dialogs.SelectLoadingSiteGroupDialog),
  entry("changeprofile", "zib.changeProfile", "user", "ZIB.CHANGE_PROFILE", dialogs.SelectProfileDialog),
  entry("call-contact", "zib.main-menu.use-cases-menu.call-contact", "call", "ZIB.CALL_CONTACT", dialogs.CallContactDialog),
];

const logout = runRequest({
  request: ResourceApi.contextLogOut({}),
  blocking: true,
  // The orders' last finish then signs out.
  onSuccess: (answer) =>
    logoutResultAction(answer, setLocalStorageValues({ "logout.request": true })),
});

export const appMenu = (globals: DialogValues<GlobalValues>): AppMenu => ({
  header: menuHeader(globals, logout),
  items: [work, useCases, breaks, ownMatters].map((items) => ({ items })),
  footer: menuFooter,
});
