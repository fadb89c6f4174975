import { assignmentToast, assignSelf } from "#library/orders/assignment.ts";
import { withoutResource } from "#library/orders/detail/resource.ts";
import { changeEndPositionEntry } from "#library/orders/end-position/other-end.ts";
import { assistEntries } from "#library/orders/menu/assistance.ts";
import {
  type CancelBranches,
  cancelOrder,
  onlyOptionOf,
} from "#library/orders/menu/cancel-order.ts";
import {
  contactDetailsEntry,
  retourOrderEntry,
  startWaitingEntry,
  waitingReasonsOfUser,
} from "#library/orders/menu/entries.ts";
import { reportProblemEntry } from "#library/orders/menu/problems.ts";
import { changeQuantityEntry } from "#library/orders/menu/quantity.ts";
import { canChangeTrailer } from "#library/orders/menu/trailer.ts";
import { additionalDataEntry } from "#library/orders/order-data/order-data-dialogs.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import {
  type Action,
  type ButtonOptions,
  bound,
  type ContextMenu,
  connectionTypeModel,
  type DialogValues,
  hasAccessRight,
  type Nothing,
  openDialog,
  openStartDialog,
  type Readable,
  type RoleAccessItem,
  roleAccessItemsModel,
  runRequest,
  showToast,
} from "#platform";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { WaitingReason } from "#services/resources/resources.ts";
import {
  BookAdHocJobsDialog,
  ChangeTrailerDialog,
  FindHandlingUnitDialog,
  LoadCargoScanMasterDialog,
  StartWaitingDialog,
} from "../../openers.ts";
import { afterCancelOrderRouting } from "../../routing.ts";
import { vinInfoContextMenu } from "../../vehicles/vin-info-menu.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";
import { afterRefusedOrderCommand } from "../detail/reload-orders.ts";
import { serviceOrderCompleteOrCancel } from "../service-order.ts";
import { callAssistAtPosition, giveBack } from "../shared-dialogs.ts";
import { vehicleBlockedModal } from "./blocking-vehicle.ts";
import { openChangeEndPositionDialog } from "./change-end-position.ts";
import { vehicleSwapDisturbancePopover } from "./vehicle-swap.ts";

type Values = DialogValues<OrderDetailValues>;
type Entry = ButtonOptions | Nothing;

/** Everything that can be done with the order on screen besides finishing it. */
export function orderDetailMenu(values: Values): Readable<ContextMenu | undefined> {
  const waitingReasons = waitingReasonsOfUser();
  return bound(
    [values.currentOrder, roleAccessItemsModel(), values.vinInformationView, connectionTypeModel()],
    (order, rights, isVinView, systemType) => {
      if (!order) return;
      const onlyOption = onlyOptionOf(order);
      if (onlyOption)
        return {
          actions: [
            {
              id: "cancel-order-option",
              label: onlyOption.displayText,
              action: cancelOrder(order.key, { code: onlyOption.code }, cancelBranches(values)),
            },
          ],
        };
      const user = { rights, waitingReasons, isVinView, isYzf: isYzfSystem(systemType) };
      return { title: order.nr, actions: entriesOf(values, order, user) };
    },
  );
}

function entriesOf(
  values: Values,
  order: Order,
  {
    rights,
    waitingReasons,
    isVinView,
    isYzf,
  }: {
    rights: readonly RoleAccessItem[];
    waitingReasons: Readable<WaitingReason[] | undefined>;
    isVinView: boolean | undefined;
    isYzf: boolean;
  },
): Entry[] {
  const holds = (right: string) => hasAccessRight(rights, right);
  const unit = order.handlingUnit;
  const isVehicle = unit?.type === "VEHICLE";
  return [
    changeQuantityEntry(order, values.assignedOrders),
    canChangeTrailer(rights, order) && {
      id: "changetrailer-button",
      label: "zib.changeTrailer",
      action: openDialog({
        dialog: ChangeTrailerDialog,
        transition: "modal",
        parameter: { order },
      }),
    },
    !isYzf &&
      changeEndPositionEntry(
        order,
        values.scannedConfirmationCodes,
        openChangeEndPositionDialog(values, order),
      ),
    isVehicle &&
      holds("ZIB.ORDER_DETAIL.BOOK_AD_HOC_JOBS") && {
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
        action: runRequest({
          request: assignSelf(order.key),
          onSuccess: (answer) => assignmentToast(answer, "zib.assign-order.toast.success.message"),
        }),
      },
    isVinView &&
      !isYzf &&
      holds("ZIB.BLOCK_ORDER") && {
        id: "block-order",
        label: "zib.block-order",
        action: runRequest({
          request: ResourceApi.blockOrder({ key: order.key }),
          onSuccess: showToast({ message: "zib.block-order.toast.success.message" }),
        }),
      },
    ...assistEntries(order, rights, callAssistAtPosition(order)),
    contactDetailsEntry(order.contactDetails),
    order.vehicleSwapOrder && {
      id: "vehicle-swap-disturbance",
      label: "zib.vehicle-swap-disturbance",
      action: vehicleSwapDisturbancePopover(values, order, cancelBranches(values)),
    },
    order.orderRetourOption && holds("ORDER.RETOUR_CREATE_OPTION") && retourOrderEntry(order.nr),
    {
      id: "cancel",
      label: "zib.dialog.workOrderCancel.title",
      destructive: true,
      action: isYzf
        ? serviceOrderCompleteOrCancel(order, "CANCEL")
        : giveBack(order, cancelBranches(values)),
    },
    additionalDataEntry(order, "modal"),
    holds("ZIB.WKD.FIND_VEHICLE") && {
      id: "finde_vehicle",
      label: "zib.findHandlingUnit",
      action: openDialog({
        dialog: FindHandlingUnitDialog,
        parameter: { handlingUnit: unit },
      }),
    },
    startWaitingEntry(order, rights, waitingReasons, StartWaitingDialog),
    holds("ZIB.PARK_BLOCKED_VEHICLE") && {
      id: "blocked-vehicle-actions",
      label: "zib.blocked-vehicle-action",
      action: openDialog({ dialog: vehicleBlockedModal }),
    },
    reportProblemEntry(order),
    order.orderType?.orderMask === "LOADCARGO" && {
      id: "load-cargo-action",
      label: "zib.load-cargo-action",
      action: openLoadCargo(order),
    },
    ...(unit && isVehicle ? vinInfoContextMenu(rights, unit) : []),
  ];
}

// ---- Cancel

const cancelBranches = (values: Values): CancelBranches => ({
  onSuccess: (answer) => detailCancelRouting(answer, values),
  onError: afterRefusedOrderCommand(values),
});

/** Only who needs a resource is signed out for want of one. */
const detailCancelRouting = (
  answer: OrderCommandAnswer | null,
  { assignedOrders }: Values,
): Action =>
  afterCancelOrderRouting(answer, assignedOrders) ??
  (answer?.resourceInformation
    ? openStartDialog()
    : withoutResource(
        "Trigger logout because of missing resource information in cancel order response (detail order)",
        openStartDialog(),
      ));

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
