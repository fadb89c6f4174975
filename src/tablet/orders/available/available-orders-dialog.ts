import { refuseScan } from "#library/commands.ts";
import type { Assignment } from "#library/orders/assignment.ts";
import {
  type AvailableOrdersParameters,
  type AvailableOrdersValues,
  asksBeforeLoading,
  availableOrdersHeader,
  availableOrdersReads,
  prepareAvailableOrders,
} from "#library/orders/available/available-orders.ts";
import { threeColumnOrderRow } from "#library/orders/lists/order-rows.ts";
import { blockedIcon, priorityIcon } from "#library/orders/presentation.ts";
import { findOrderByScannedCode, isManualEntry } from "#library/orders/scan/confirmation-codes.ts";
import {
  type Action,
  actionBar,
  type ButtonOptions,
  badge,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  hasAccessRight,
  list,
  type Nothing,
  observe,
  type RoleAccessItem,
  readAgain,
  roleAccessItemsModel,
  row,
  type ScanInputType,
  type SelectInfo,
  scanInput,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import type { AvailableOrders, FreeLoadingOption, Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { refreshOnResourceInformationUpdate } from "../../routing.ts";
import { enterOrderData } from "../order-data.ts";
import {
  assignMarkedOrders,
  assignOrderToSelf,
  finishSelectionAction,
  type MarkedOrder,
} from "./taking.ts";

interface SelectionValues extends AvailableOrdersValues {
  /** The marks, in their order. Those of the list follow them. */
  selectedOrderKeys: MarkedOrder[];
  selectedItems?: Order[];
  scannedValue?: string | null;
  scanInputType?: ScanInputType;
}
type Values = DialogValues<SelectionValues>;
type Answer = AvailableOrders | undefined;

const offers = (answer: Answer, option: FreeLoadingOption) =>
  !!answer?.freeLoadingOptions?.includes(option);
const hasMultiSelectOption = (answer: Answer) => offers(answer, "WITHSELECT");
const hasScanOption = (answer: Answer) => offers(answer, "WITHSCAN");
const allowsManualSelection = (answer: Answer) =>
  !hasScanOption(answer) || offers(answer, "ALLOWMANUALSELECT");
const isFull = (answer: Answer, { length }: readonly unknown[]) =>
  !!answer?.maxOrders && length >= answer.maxOrders;

/** The orders that a driver may take: one at a touch, or several that he marks and confirms together. */
export function AvailableOrdersDialog(
  values: Values,
  parameters: AvailableOrdersParameters & { resourceInformation?: ResourceInformation },
): DialogView {
  const { availableOrders, resourceInformation, selectedOrderKeys, selectedItems } = values;
  const interval = globalValues.reloadInfo.value?.AVAILABLEORDERS ?? 60;
  prepareAvailableOrders(values, parameters, interval);
  selectedOrderKeys.value = [];

  // A tap in the list changes the marks, and leaves those that were scanned as they are.
  observe([selectedItems, selectedOrderKeys], (items, marked) => {
    if (!items) return;
    return [
      setDialogValue(
        selectedOrderKeys,
        items.map(({ key }) => marked.find((one) => one.key === key) ?? { key }),
      ),
      items.length !== marked.length && markedOrdersToast(items.length),
    ];
  });

  return dialogView({
    id: "availableorders-dialog",
    header: {
      ...availableOrdersHeader(values, AvailableOrdersDialog, parameters),
      left: bound(
        [availableOrders, resourceInformation, selectedOrderKeys],
        (answer, information, marked) =>
          hasMultiSelectOption(answer) &&
          row({ content: countBadges(answer, marked, information?.assignedOrders) }),
      ),
    },
    reads: availableOrdersReads(values),
    onEntityUpdate: (entity) => {
      if (entity === "CALLORDER") return readAgain;
      if (entity === "RESOURCEINFORMATION")
        return refreshOnResourceInformationUpdate(
          parameters.isFurther ? ["SELECTION", "BUSY"] : ["SELECTION"],
          readAgain,
        );
    },
    content: bound([availableOrders], (answer) => orderList(values, answer)),
    footer: actionBar({
      id: "availableorders-action-bar",
      scanPosition: 0,
      actions: bound(
        [availableOrders, selectedOrderKeys, roleAccessItemsModel()],
        (answer, marked, rights) => selectionButtons(values, answer, marked, rights),
      ),
      scan: bound(
        [availableOrders],
        (answer) => hasScanOption(answer) && orderScan(values, answer),
      ),
    }),
  });
}

/** For a resource that may take further orders. */
const chooseOn = ({ selectedOrderKeys }: Values): Action => [
  setDialogValue(selectedOrderKeys, []),
  readAgain,
];

const markedOrdersToast = (count: number): Action => {
  const key = "zib.numberMarkedOrders";
  return showToast({ message: text(count === 1 ? key : `${key}.plural`, count), duration: 300 });
};

/** How many are marked, of how many; and how many the resource has already. */
const countBadges = (
  answer: Answer,
  marked: readonly MarkedOrder[],
  assigned: readonly Order[] = [],
): (Control | Nothing)[] => [
  badge({
    id: "count_selected",
    label: "zib.selectedOrders",
    value: `${marked.length ? "+" : ""}${marked.length}${answer?.maxOrders ? `/${answer.maxOrders}` : ""}`,
    color: isFull(answer, marked) ? "dark-orange" : "light-green",
  }),
  !!assigned.length &&
    badge({ id: "count_assigned", label: "zib.assignedorders.title", value: assigned.length }),
];

// ---- The list

const orderList = (values: Values, answer: Answer): Control => {
  const takesOne = !hasMultiSelectOption(answer) && allowsManualSelection(answer);
  return list<Order>({
    id: "availableorderslist",
    data: values.availableOrders.member("orders"),
    noDataInfo: {
      title: "zib.noAvailableOrders",
      subTitle: "zib.pullForAUpdating",
      icon: { id: "clip_board_icon", glyph: "order", color: "light-grey" },
    },
    selectable: hasMultiSelectOption(answer),
    selectedItems: values.selectedItems,
    selectInfo: bound(
      [values.selectedOrderKeys],
      (marked): SelectInfo<Order> => ({
        allowsSelection: allowsManualSelection(answer),
        of: ({ key }) => ({
          selected: marked.some((one) => one.key === key),
          selectable: !isFull(answer, marked),
        }),
      }),
    ),
    listItem: (order) =>
      threeColumnOrderRow(order, {
        id: "available-order",
        titleIcon: priorityIcon(order),
        subtitleIcon: blockedIcon(order),
        action: takesOne
          ? assignOrderToSelf(
              order.key,
              { scanValue: "", context: answer?.context },
              chooseOn(values),
            )
          : undefined,
      }),
  });
};

// ---- Scans

const orderScan = (values: Values, answer: Answer): Control => {
  const { selectedOrderKeys, scannedValue, scanInputType } = values;
  return scanInput({
    id: "scan-control",
    label: "zib.scangroup.load",
    data: scannedValue,
    scanInputType,
    keepFocus: true,
    readonly: !answer?.orders?.length,
    disabledDescription: "zib.noAvailableOrders",
    action: conditionalAction(
      [scannedValue, scanInputType, selectedOrderKeys],
      (code, scannedBy, marked) => {
        const order = findOrderByScannedCode(code, answer?.orders);
        if (!code || !order) return refuseScan("bxl.actionScan.unknownValue");
        return hasMultiSelectOption(answer)
          ? markScanned(values, answer, marked, { key: order.key, scanInfo: { code } })
          : takeScanned(
              order,
              {
                scanValue: code,
                orderScanned: !isManualEntry(scannedBy),
                context: answer?.context,
              },
              chooseOn(values),
            );
      },
    ),
  });
};

/** The same code read once more does not take the mark away. */
const markScanned = (
  { selectedOrderKeys }: Values,
  answer: Answer,
  marked: readonly MarkedOrder[],
  scanned: MarkedOrder,
): Action => {
  if (marked.some(({ key }) => key === scanned.key))
    return showToast({ message: "zib.orderAlreadyMarked", type: "WARNING" });
  if (isFull(answer, marked)) return refuseScan("zib.noMoreOrdersToMark");
  return [
    markedOrdersToast(marked.length + 1),
    setDialogValue(selectedOrderKeys, [...marked, scanned]),
  ];
};

/** Who scans a unit stands before it, and tells at once what has to be known of its load. */
const takeScanned = (order: Order, how: Assignment, goOn: Action): Action =>
  asksBeforeLoading(order)
    ? enterOrderData(
        order,
        (orderDataFields) => assignOrderToSelf(order.key, { ...how, orderDataFields }, goOn),
        "LOAD",
      )
    : assignOrderToSelf(order.key, how, goOn);

// ---- Buttons

/** Each keeps its place, so that nobody who confirms ends the selection. */
function selectionButtons(
  values: Values,
  answer: Answer,
  marked: readonly MarkedOrder[],
  rights: readonly RoleAccessItem[],
): (ButtonOptions | Nothing)[] {
  const selectsSeveral = hasMultiSelectOption(answer);
  const may = (what: "FINISH" | "CANCEL" | "CONFIRM") =>
    hasAccessRight(rights, `ZIB.AVAILABLE_ORDER.${what}_SELECTION`, "READONLY");
  return [
    may("FINISH") && !selectsSeveral
      ? {
          id: "availableorders-finish-load",
          label: "zib.finishLoading",
          primary: true,
          action: finishSelectionAction,
        }
      : may("CANCEL") && {
          id: "availableorders-cancel",
          label: "zib.cancelOrderSelect",
          isEnabled: !hasScanOption(answer) || !marked.length,
          action: finishSelectionAction,
        },
    may("CONFIRM") &&
      selectsSeveral && {
        id: "availableorders-select-load",
        label: "zib.confirmOrderSelectLoad",
        primary: true,
        isEnabled: marked.length > 0,
        action: assignMarkedOrders(marked, answer?.context, chooseOn(values)),
      },
  ];
}
