import {
  type Action,
  type BackendRequest,
  type ButtonOptions,
  bound,
  type ContextMenu,
  conditionalAction,
  connectionTypeModel,
  type DialogValues,
  featureFlagModel,
  hasAccessRight,
  localStorageValue,
  logoutAction,
  type Nothing,
  openDialog,
  openStartDialog,
  quantityInput,
  type Readable,
  reloadDialogValue,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import type {
  AssignAnswer,
  Order,
  OrderCommandAnswer,
} from "#platform/backend/services/records/orders.ts";
import { ResourceApi } from "#platform/backend/services/resource-api.ts";
import { TransportOrderApi } from "#platform/backend/services/transport-order-api.ts";
import {
  callAssistAction,
  callAssistDisabledDescription,
  canCallAssist,
  canChangeQuantity,
  canChangeTrailer,
  cancelAssistAction,
  canReportProblem,
  contactDetailsEntry,
  retourOrderEntry,
} from "../../library/orders/order-menu.ts";
import { hasChangeEndpositionOption } from "../../library/orders/order-presentation.ts";
import { scanGroupLabel } from "../../library/orders/order-scan.ts";
import { isYzfSystem } from "../../library/session/system-type.ts";
import { isMissing } from "../../shell/missing-dialog.ts";
import {
  BookAdHocJobsDialog,
  ChangeTrailerDialog,
  FindHandlingUnitDialog,
  LoadCargoScanMasterDialog,
  SaveOrderDataFieldValueDialog,
  StartWaitingDialog,
  VinDetailsDialog,
} from "../../shell/openers.ts";
import { afterCancelOrderRouting } from "../../shell/routing.ts";
import { CancelOrderDialog, cancelOrder } from "./cancel-order-dialog.ts";
import { openChangeEndPositionDialog } from "./change-end-position-dialog.ts";
import { groupsBeforeOtherEnd } from "./confirmation-scan.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";
import {
  CallAssistDialog,
  canMoveBlockingVehicle,
  ReportProblemDialog,
  VehicleBlockedModal,
} from "./order-dialogs.ts";
import { serviceOrderCompleteOrCancel } from "./service-order.ts";
import { vehicleSwapDisturbancePopover } from "./vehicle-swap.ts";

type Values = DialogValues<OrderDetailValues>;
type Entry = ButtonOptions | Nothing;

/** Everything that can be done with the order on screen besides finishing it. */
export function orderDetailMenu(values: Values): Readable<ContextMenu | undefined> {
  const { currentOrder, scannedConfirmationCodes, vinInformationView } = values;
  const rights = roleAccessItemsModel();
  const waitingReasons = requestModel(ResourceApi.getWaitingReasons({}), {
    dependsOn: [rights],
    loadDataCondition: (items) => hasAccessRight(items, "ZIB.START_WAITING"),
  });
  const forcesScan = featureFlagModel("FORCEPOSITIONSCANATCHANGEENDPOSITION");
  const mayEndElsewhere = (order: Order) =>
    bound([forcesScan, scannedConfirmationCodes], (forces, scanned) =>
      forces ? groupsBeforeOtherEnd(order, scanned) : [],
    );

  return bound(
    [currentOrder, rights, vinInformationView, connectionTypeModel()],
    (order, items, isVinView, systemType) => {
      if (!order) return;
      const onlyOptions = order.cancelReasons?.filter((one) => one.onlyOptionForOrder) ?? [];
      const [onlyOption] = onlyOptions;
      if (onlyOption && onlyOptions.length === 1)
        return {
          actions: [
            {
              id: "cancel-order-option",
              label: onlyOption.displayText,
              action: cancelOrder(order.key, { code: onlyOption.code }, (answer) =>
                detailCancelRouting(answer, values),
              ),
            },
          ],
        };

      const holds = (right: string) => hasAccessRight(items, right);
      const isYzf = isYzfSystem(systemType);
      const unit = order.handlingUnit;
      const isVehicle = unit?.type === "VEHICLE";
      const { assignedOrders } = values;
      const options = order.orderDisplayOptions ?? [];
      const openGroups = mayEndElsewhere(order);
      const actions: Entry[] = [
        canChangeQuantity(order) && changeQuantityEntry(values, order),
        canChangeTrailer(items, order) &&
          !isMissing(ChangeTrailerDialog) && {
            id: "changetrailer-button",
            label: "zib.changeTrailer",
            action: openDialog({
              dialog: ChangeTrailerDialog,
              transition: "modal",
              parameter: { order },
            }),
          },
        hasChangeEndpositionOption(order) &&
          !isYzf &&
          !(
            options.includes("DISABLEFINISHATFINALEND") &&
            options.includes("DISABLEFINISHATINTERMEDIATEEND")
          ) && {
            id: "changeendposition",
            label: "zib.changeEndPosition",
            isEnabled: bound([openGroups], (groups) => !groups.length),
            disabledDescription: text(
              "zib.changeEndPosition.disabledDescription",
              bound([openGroups], ([group]) => group && scanGroupLabel(group)),
            ),
            action: openChangeEndPositionDialog(values, order),
          },
        isVehicle &&
          holds("ZIB.ORDER_DETAIL.BOOK_AD_HOC_JOBS") &&
          !isMissing(BookAdHocJobsDialog) && {
            id: "book-ad-hoc-jobs",
            label: "zib.order-detail.context-menu.book-ad-hoc-jobs.label",
            action: openDialog({
              dialog: BookAdHocJobsDialog,
              transition: "modal",
              parameter: { handlingUnit: unit },
            }),
          },
        isVinView &&
          !isYzf &&
          holds("ZIB.ASSIGN_ORDER") && {
            id: "assign-order",
            label: "zib.assign-order",
            action: [
              runRequest({
                request: ResourceApi.assignSelf({
                  assignSelfRequest: { orderkey: order.key, orderScanned: false },
                }),
                onSuccess: assignedToast,
              }),
              reloadDialogValue(assignedOrders),
            ],
          },
        isVinView &&
          !isYzf &&
          holds("ZIB.BLOCK_ORDER") && {
            id: "block-order",
            label: "zib.block-order",
            action: thenReload(
              values,
              ResourceApi.blockOrder({ key: order.key }),
              "zib.block-order.toast.success.message",
            ),
          },
        ...assistEntries(values, order, holds),
        contactDetailsEntry(order.contactDetails),
        order.vehicleSwapOrder && {
          id: "vehicle-swap-disturbance",
          label: "zib.vehicle-swap-disturbance",
          action: vehicleSwapDisturbancePopover(values, order, (answer) =>
            detailCancelRouting(answer, values),
          ),
        },
        order.orderRetourOption &&
          holds("ORDER.RETOUR_CREATE_OPTION") &&
          retourOrderEntry(order.nr, values),
        {
          id: "cancel",
          label: "zib.dialog.workOrderCancel.title",
          destructive: true,
          action: isYzf
            ? serviceOrderCompleteOrCancel(order, "CANCEL", { assignedOrders })
            : cancelCurrentOrderAction(order, values),
        },
        order.orderDataFields?.some((field) => field.enterBeforeFinish) &&
          !isMissing(SaveOrderDataFieldValueDialog) && {
            id: "record-additional-data",
            label: "zib.record-additional-data.title",
            action: openDialog({
              dialog: SaveOrderDataFieldValueDialog,
              transition: "modal",
              parameter: { order },
            }),
          },
        holds("ZIB.WKD.FIND_VEHICLE") &&
          !isMissing(FindHandlingUnitDialog) && {
            id: "finde_vehicle",
            label: "zib.findHandlingUnit",
            action: openDialog({
              dialog: FindHandlingUnitDialog,
              parameter: { handlingUnit: unit },
            }),
          },
        holds("ZIB.START_WAITING") &&
          !isMissing(StartWaitingDialog) && {
            id: "wait",
            label: "zib.start-wait.action",
            isEnabled: bound([waitingReasons], (reasons) => !!reasons?.length),
            disabledDescription: "zib.start-wait.action.disabled.description",
            action: openDialog({
              dialog: StartWaitingDialog,
              parameter: { currentWorkOrder: order.nr },
            }),
          },
        holds("ZIB.PARK_BLOCKED_VEHICLE") &&
          canMoveBlockingVehicle() && {
            id: "blocked-vehicle-actions",
            label: "zib.blocked-vehicle-action",
            action: openDialog({ dialog: VehicleBlockedModal }),
          },
        canReportProblem(order) && {
          id: "report-problem-action",
          label: "zib.report-problem-action",
          isEnabled: !!order.possibleProblems?.length,
          action: openDialog({ dialog: ReportProblemDialog, parameter: { order } }),
        },
        order.orderType?.orderMask === "LOADCARGO" &&
          !isMissing(LoadCargoScanMasterDialog) && {
            id: "load-cargo-action",
            label: "zib.load-cargo-action",
            action: openLoadCargo(order),
          },
        isVehicle &&
          holds("ZIB.GLOBAL_CONTEXT_MENU.VIN_INFO") &&
          !isMissing(VinDetailsDialog) && {
            id: "show-vin-details",
            label: "zib.vin-details-dialog.title",
            action: openDialog({ dialog: VinDetailsDialog, parameter: { handlingUnit: unit } }),
          },
      ];
      return { title: order.nr, actions };
    },
  );
}

/** A command that changes the list of orders. */
const thenReload = (
  { assignedOrders }: Values,
  request: BackendRequest<unknown>,
  message: string,
): Action => [
  runRequest({ request, onSuccess: showToast({ message }) }),
  reloadDialogValue(assignedOrders),
];
const assignedToast = (answer: AssignAnswer | null): Action =>
  answer?.assignResult === "FAILED"
    ? showToast({ message: answer.assignResultDisplay || "zib.orderNotAssigned", type: "ERROR" })
    : showToast({ message: "zib.assign-order.toast.success.message" });

const assistEntries = (
  { assignedOrders }: Values,
  order: Order,
  holds: (right: string) => boolean,
): Entry[] => {
  if (!holds("ZIB.CALL_ASSIST")) return [];
  const whenPossible = {
    isEnabled: canCallAssist(order),
    disabledDescription: callAssistDisabledDescription(order),
  };
  return [
    holds("ZIB.CALL_ASSIST.AT_POSITION")
      ? {
          ...whenPossible,
          id: "call-assist-with-position",
          label: "zib.callAssistWithPosition",
          action: openDialog({
            dialog: CallAssistDialog,
            transition: "modal",
            parameter: { order },
          }),
        }
      : {
          ...whenPossible,
          id: "call-assist",
          label: "zib.callAssist",
          action: [callAssistAction(order.key), reloadDialogValue(assignedOrders)],
        },
    order.hasReinforcement && {
      id: "cancel-assist",
      label: "zib.cancelAllAssist",
      action: [cancelAssistAction(order.key), reloadDialogValue(assignedOrders)],
    },
  ];
};

// ---- Quantity

const changeQuantityEntry = ({ newQuantity }: Values, { quantity }: Order): ButtonOptions => ({
  id: "changequantity-button",
  label: "zib.changeLoadedQuantity",
  action: [
    setDialogValue(newQuantity, quantity),
    quantityInput({
      id: "changequantity-input",
      label: "zib.changeQuantity.label",
      instruction: "zib.changeQuantity.instruction",
      data: newQuantity,
      decimals: 0,
      min: 1,
      max: quantity,
    }),
  ],
});

/** The reaction to `newQuantity`. */
export const changeQuantityAction = (
  { assignedOrders }: Pick<Values, "assignedOrders">,
  order: Order | undefined,
  newQuantity: number | undefined,
): Action | Nothing =>
  order &&
  (newQuantity ?? 0) > 0 &&
  newQuantity !== order.quantity &&
  runRequest({
    request: TransportOrderApi.changeQuantity({
      key: order.key,
      changeQuantityRequest: { newQuantity: newQuantity!, reason: "FULL" },
    }),
    onSuccess: [
      showToast({ message: "zib.changeQuantity.successMessage" }),
      reloadDialogValue(assignedOrders),
    ],
    onError: showToast({ message: "zib.changeQuantity.errorMessage", type: "ERROR" }),
  });

// ---- Cancel

const cancelCurrentOrderAction = ({ key, cancelReasons }: Order, values: Values): Action => {
  const onCancelled = (answer: OrderCommandAnswer | null) => detailCancelRouting(answer, values);
  return cancelReasons?.length
    ? openDialog({
        dialog: CancelOrderDialog,
        transition: "modal",
        parameter: { workOrderKey: key, cancelReasons, onCancelled },
      })
    : runRequest({
        request: ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason: {} }] }),
        onSuccess: onCancelled,
        onError: showToast({ message: "zib.serverError", type: "ERROR" }),
      });
};

/** Only who needs a resource is signed out for want of one. */
const detailCancelRouting = (
  answer: OrderCommandAnswer | null,
  { assignedOrders }: Values,
): Action =>
  afterCancelOrderRouting(answer, assignedOrders) ??
  conditionalAction([localStorageValue<boolean>("needsResource")], (needsResource) =>
    needsResource && !answer?.resourceInformation ? logoutAction : openStartDialog(),
  );

// ---- Cargo

function openLoadCargo({ handlingUnit }: Order): Action {
  const master = handlingUnit?.type === "TRAILER" ? handlingUnit : handlingUnit?.parentHandlingUnit;
  return master
    ? openDialog({
        dialog: LoadCargoScanMasterDialog,
        transition: "root",
        parameter: { handlingunitKey: master.key },
      })
    : showToast({ message: "zib.load-cargo.notLinked", type: "ERROR" });
}
