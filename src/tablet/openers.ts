// The tablet's dialogs that menu and routing open, each fetched with its first use. To add one, put in its line
//     export const EndBreakDialog = lazyDialog(async () => (await import("./end-break-dialog.ts")).EndBreakDialog);
// Its menu entry appears by itself. While a dialog is missing, the start dialog opens in its place.
import type { Popover } from "#platform";
import { missingDialog } from "../shell/missing-dialog.ts";

// Breaks, waiting and small tools
/** No dialog of its own, but a popover above the one in front. */
export const startBreakPopover = undefined as Popover<object> | undefined;
export const EndBreakDialog = missingDialog();
export const StartWaitingDialog = missingDialog();
export const EndWaitDialog = missingDialog();
export const StatusDialog = missingDialog();
export const ChangePositionDialog = missingDialog();
export const PositionCheckDialog = missingDialog();
export const CallContactDialog = missingDialog();
export const SendMessageDialog = missingDialog();
export const ActionButtonsDialog = missingDialog();
export const NumberOfResourcesPerLocationDialog = missingDialog();
export const OfflineSettingDialog = missingDialog();

// Orders
export const OrderDetailDialog = missingDialog();
export const AssignedOrdersDialog = missingDialog();
export const AvailableOrdersDialog = missingDialog();
export const StorageDialog = missingDialog();
export const ChooseCreateOrderTypeDialog = missingDialog();
export const SelectOrderListsDialog = missingDialog();
export const PrioritizeOrderDialog = missingDialog();
export const StandingOrderGroupSelectDialog = missingDialog();
export const CollectiveOrderStartDialog = missingDialog();
export const StartLoadingHandlingUnitDialog = missingDialog();
export const StartUnloadingHandlingUnitDialog = missingDialog();

// Jobs and vehicle processing
export const JobSelectionDialog = missingDialog();
export const VehicleScanDialog = missingDialog();
export const NextBestVehicleDialog = missingDialog();
export const VpcVehicleSelectionDialog = missingDialog();
export const VpcBlackboxDialog = missingDialog();

// Yard, rail and deliveries
export const HuInformationSearchDialog = missingDialog();
export const TrailerMenuDialog = missingDialog();
export const TrainInspectionLoginDialog = missingDialog();
export const ContainerSearchForShipmentDialog = missingDialog();
export const SelectInformationScanDialog = missingDialog();
export const DeliveryListDialog = missingDialog();
