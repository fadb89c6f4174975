import { entry, logoutResultAction, menuFooter, menuHeader, opens } from "#library/shell/menu.ts";
import { isTrailerMenuHidden } from "#library/trailers/trailer-menu.ts";
import {
  type AppMenu,
  conditionalAction,
  type DialogValues,
  type GlobalValues,
  hasAccessRight,
  openPopover,
  type RoleAccessItem,
  runRequest,
  setGlobalValues,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import * as dialogs from "./openers.ts";
import { openDialogForResourceStatus } from "./routing.ts";
import { trailerTasks } from "./trailers/trailer-tasks.ts";

/** Where the resource stands. */
const orders = conditionalAction(
  [ResourceApi.getResourceInformation({})],
  openDialogForResourceStatus,
);

const sendsMessages = (rights: RoleAccessItem[]) =>
  hasAccessRight(rights, "ZIB_TERMINAL_TAB_MESSAGES") || hasAccessRight(rights, "ZIB.SEND_MESSAGE");

const worksWithTrailers = (rights: RoleAccessItem[]) => !isTrailerMenuHidden(trailerTasks, rights);

// biome-ignore format: a table is read by its lines
const work = [
  entry("motion-detection-test", "Motion Detection Test", "bolt", "ZIB.MOTION_DETECTION_TEST", dialogs.MotionDetectionTestDialog),
  entry("orders", "zib.orders", "order", "ZIB_TERMINAL_TAB_ORDER", orders),
  entry("collective-order-start", "zib.mainmenu.collective-order-start.label", "order", "ZIB.COLLECTIVE_ORDER", dialogs.CollectiveOrderStartDialog),
  entry("start-loading-handlingunit", "zib.mainmenu.start-loading-handlingunit.label", "up", "ZIB.START_LOADING_HU", dialogs.StartLoadingHandlingUnitDialog),
  entry("start-unloading-handlingunit", "zib.mainmenu.start-unloading-handlingunit.label", "down", "ZIB.START_UNLOADING_HU", dialogs.StartUnloadingHandlingUnitDialog),
  entry("traininspection", "zib.traininspection", "train", "ZIB_TERMINAL_TAB_TRAININSPECTION", dialogs.TrainInspectionLoginDialog),
  entry("action-buttons", "zib.mainmenu.action-buttons-menu.label", "bolt", "ZIB.ACTION_BUTTONS", dialogs.ActionButtonsDialog),
  entry("loadingsite", "zib.loadingsite", "board", "ZIB_TERMINAL_TAB_LOADINGSITE", dialogs.DeliveryListDialog),
  entry("job-selection", "zib.menu-item.job-selection.label", "wrench", "ZIB.YMT.JOBS", dialogs.JobSelectionDialog),
  entry("vehicle-scan", "zib.menu-item.vehicle-scan.label", "scan", "ZIB.YMT.VEHICLE_SCAN", dialogs.VehicleScanDialog),
  entry("vpc-vehicle-selection", "zib.main-menu.use-cases-menu.vpc-vehicle-selection", "car", "ZIB.YMT.VPC_VEHICLE_SELECTION", opens(dialogs.VpcVehicleSelectionDialog, { isTechnician: false, isMoveOutAndNextVin: false })),
  entry("vpc-technician-vehicle-selection", "zib.main-menu.use-cases-menu.vpc-vehicle-selection", "car", "ZIB.YMT.TECHNICIAN.VPC_VEHICLE_SELECTION", opens(dialogs.VpcVehicleSelectionDialog, { isTechnician: true, isMoveOutAndNextVin: false })),
  entry("vpc-blackbox", "zib.main-menu.use-cases-menu.vpc-blackbox", "box", "ZIB.YMT.VPC_BLACKBOX", dialogs.VpcBlackboxDialog),
  entry("call-standingordergroup", "zib.mainmenu.call-standingordergroup.label", "order", "ZIB.CALL_STANDINGORDERGROUP", dialogs.StandingOrderGroupSelectDialog),
  entry("create-orders", "zib.main-menu.use-cases-menu.create-orders.menu-entry", "plus", "ZIB_TERMINAL_TAB_CREATE_ORDER", dialogs.ChooseCreateOrderTypeDialog),
  entry("order-lists", "zib.mainmenu.order-lists.label", "list", "ZIB.ORDER_LISTS", dialogs.SelectOrderListsDialog),
  entry("prioritize-order", "zib.mainmenu.prioritize-order.label", "priority", "ZIB.PRIORITIZE_ORDER", dialogs.PrioritizeOrderDialog),
  entry("trailer", "zib.trailer", "trailer", worksWithTrailers, dialogs.TrailerMenuDialog),
  entry("position-check", "zib.main-menu.use-cases-menu.position-check", "place", "ZIB.CHECK_POSITION", dialogs.PositionCheckDialog),
  entry("container-shipment", "zib.main-menu.use-cases-menu.container-shipment", "container", "ZIB.CONTAINER_SHIPMENT", dialogs.ContainerSearchForShipmentDialog),
  entry("HU-Information", "zib.main-menu.use-cases-menu.HU-Information", "info", "ZIB.HU_INFORMATION", dialogs.HuInformationSearchDialog),
  entry("storage", "zib.main-menu.use-cases-menu.storage", "box", "ZIB.MANUAL_STORAGE", dialogs.StorageDialog),
  entry("select-information-scan", "zib.main-menu.use-cases-menu.select-information-scan", "info", "ZIB.SELECT_INFORMATION_SCAN", dialogs.SelectInformationScanDialog),
  entry("next-best-vehicle", "zib.menu-item.next-best-vehicle.label", "car", "ZIB.YMT.NEXT_BEST_VEHICLE", dialogs.NextBestVehicleDialog),
  entry("number-of-resources-per-locations", "zib.mainmenu.number-of-resources-per-locations.label", "user", "ZIB.NUMBER_OF_RESOURCES_PER_LOCATION", dialogs.NumberOfResourcesPerLocationDialog),
];

// biome-ignore format: a table is read by its lines
const ownMatters = [
  entry("messages", "zib.sendMessage", "message", sendsMessages, dialogs.SendMessageDialog),
  entry("startbreak", "zib.startBreak", "break", "ZIB.BREAK", dialogs.startBreakPopover && openPopover({ popover: dialogs.startBreakPopover })),
  entry("offline-setting", "zib.offlineSetting", "offline", "ZIB.OFFLINE_SETTING", dialogs.OfflineSettingDialog),
  entry("status", "zib.status", "user", "ZIB_TERMINAL_TAB_STATUS", dialogs.StatusDialog),
  entry("change-position", "zib.changePosition", "place", "ZIB.CHANGE_POSITION", dialogs.ChangePositionDialog),
  entry("call-contact", "zib.main-menu.use-cases-menu.call-contact", "call", "ZIB.CALL_CONTACT", dialogs.CallContactDialog),
];

const logout = runRequest({
  request: ResourceApi.contextLogOut({}),
  onSuccess: (answer) => logoutResultAction(answer, setGlobalValues({ leavesLater: true })),
});

export const appMenu = (globals: DialogValues<GlobalValues>): AppMenu => ({
  header: menuHeader(globals, logout),
  items: [{ items: work }],
  additionalItems: [{ items: ownMatters }],
  footer: menuFooter,
});
