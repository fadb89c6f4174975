// Entries that the menus of an order share. One that does not apply to the order, or that the user has no right to,
// is left out.
import {
  type Action,
  type ButtonOptions,
  bound,
  type DataModel,
  type Dialog,
  featureFlagModel,
  hasAccessRight,
  type Nothing,
  openDialog,
  quantityInput,
  type Readable,
  type RoleAccessItem,
  reloadDialogValue,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import type { CancelReason, Order, ScannedConfirmationCode } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { WaitingReason } from "#services/resources/resources.ts";
import { mayEndElsewhere } from "../end-position/end-position.ts";
import { hasChangeEndpositionOption } from "../presentation.ts";
import { groupsBeforeOtherEnd } from "../scan/confirmation-codes.ts";
import { scanGroupLabel } from "../scan/scan-types.ts";
import {
  callAssistAction,
  callAssistDisabledDescription,
  canCallAssist,
  canChangeQuantity,
  cancelAssistAction,
  canReportProblem,
} from "./order-menu.ts";
import { ReportProblemDialog } from "./report-problem-dialog.ts";

type Entry = ButtonOptions | Nothing;
type Rights = readonly RoleAccessItem[];
type AssignedOrders = DataModel<Order[] | undefined>;

/** The reason that takes the place of the whole menu. */
export function onlyOptionOf({ cancelReasons }: Order): CancelReason | undefined {
  const [only, ...others] = cancelReasons?.filter((one) => one.onlyOptionForOrder) ?? [];
  return others.length ? undefined : only;
}

// ---- Quantity

/** Asks how many there are; `changeQuantityAction` follows what is entered. */
export const changeQuantityEntry = (
  newQuantity: DataModel<number | undefined>,
  order: Order,
): Entry =>
  canChangeQuantity(order) && {
    id: "changequantity-button",
    label: "zib.changeLoadedQuantity",
    action: [
      setDialogValue(newQuantity, order.quantity),
      quantityInput({
        id: "changequantity-input",
        label: "zib.changeQuantity.label",
        instruction: "zib.changeQuantity.instruction",
        data: newQuantity,
        decimals: 0,
        min: 1,
        max: order.quantity,
      }),
    ],
  };

/** The reaction to `newQuantity`. */
export const changeQuantityAction = (
  { assignedOrders }: { assignedOrders: AssignedOrders },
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

// ---- Another end

/** Where scans are forced, everything but the end itself has to be scanned first. */
export function changeEndPositionEntry(
  order: Order,
  scanned: Readable<readonly ScannedConfirmationCode[]>,
  action: Action,
): Entry {
  if (!hasChangeEndpositionOption(order)) return;
  if (!mayEndElsewhere(order, "FINAL") && !mayEndElsewhere(order, "INTERIM")) return;
  const openGroups = bound(
    [featureFlagModel("FORCEPOSITIONSCANATCHANGEENDPOSITION"), scanned],
    (forcesScan, codes) => (forcesScan ? groupsBeforeOtherEnd(order, codes) : []),
  );
  return {
    id: "changeendposition",
    label: "zib.changeEndPosition",
    isEnabled: bound([openGroups], (groups) => !groups.length),
    disabledDescription: text(
      "zib.changeEndPosition.disabledDescription",
      bound([openGroups], ([group]) => group && scanGroupLabel(group)),
    ),
    action,
  };
}

// ---- Assistance

/** Calls colleagues, to the order or to a place that `callAtPosition` asks for, and sends them away again. */
export function assistEntries(
  order: Order,
  rights: Rights,
  { assignedOrders, callAtPosition }: { assignedOrders: AssignedOrders; callAtPosition: Action },
): Entry[] {
  if (!hasAccessRight(rights, "ZIB.CALL_ASSIST")) return [];
  const whenPossible = {
    isEnabled: canCallAssist(order),
    disabledDescription: callAssistDisabledDescription(order),
  };
  return [
    hasAccessRight(rights, "ZIB.CALL_ASSIST.AT_POSITION")
      ? {
          ...whenPossible,
          id: "call-assist-with-position",
          label: "zib.callAssistWithPosition",
          action: callAtPosition,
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
}

// ---- Waiting, problems and data

/** What a user may wait for, read for those who may wait. */
export const waitingReasonsOfUser = () =>
  requestModel(ResourceApi.getWaitingReasons({}), {
    dependsOn: [roleAccessItemsModel()],
    loadDataCondition: (rights) => hasAccessRight(rights, "ZIB.START_WAITING"),
  });
export const startWaitingEntry = (
  { nr }: Order,
  rights: Rights,
  waitingReasons: Readable<WaitingReason[] | undefined>,
  startWaitingDialog: Dialog<{ currentWorkOrder?: string }>,
): Entry =>
  hasAccessRight(rights, "ZIB.START_WAITING") && {
    id: "wait",
    label: "zib.start-wait.action",
    isEnabled: bound([waitingReasons], (reasons) => !!reasons?.length),
    disabledDescription: "zib.start-wait.action.disabled.description",
    action: openDialog({ dialog: startWaitingDialog, parameter: { currentWorkOrder: nr } }),
  };

export const reportProblemEntry = (order: Order): Entry =>
  canReportProblem(order) && {
    id: "report-problem-action",
    label: "zib.report-problem-action",
    isEnabled: !!order.possibleProblems?.length,
    action: openDialog({ dialog: ReportProblemDialog, parameter: { order } }),
  };

/** For data that must be there before the order may end. */
export const additionalDataEntry = (order: Order, action: Action): Entry =>
  order.orderDataFields?.some(({ enterBeforeFinish }) => enterBeforeFinish) && {
    id: "record-additional-data",
    label: "zib.record-additional-data.title",
    action,
  };
