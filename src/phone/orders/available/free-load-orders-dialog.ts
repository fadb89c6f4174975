import {
  type AvailableOrdersParameters,
  availableOrdersHeader,
  availableOrdersReads,
  prepareAvailableOrders,
} from "#library/orders/available/available-orders.ts";
import { matchesOrderSearch, orderRow } from "#library/orders/lists/order-rows.ts";
import { blockedIcon, priorityIcon } from "#library/orders/presentation.ts";
import {
  actionBar,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  list,
  observe,
  openDialog,
  readAgain,
  roleAccessItemsModel,
  runRequest,
  scanInput,
  searchField,
  textLabel,
} from "#platform";
import type { AvailableOrders, Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { AssignedOrdersDialog } from "../../openers.ts";
import {
  afterFinishLoadingRouting,
  afterRefusedCommand,
  refreshOnResourceInformationUpdate,
} from "../../routing.ts";
import { assignOrderToSelf } from "../next-order.ts";
import { FreeOrderDetailDialog } from "./free-order-detail-dialog.ts";
import { type FreeScanValues, freeLoadScanAction } from "./free-scan.ts";

interface FreeLoadValues extends FreeScanValues {
  search?: string | null;
}
type Values = DialogValues<FreeLoadValues>;

/** The orders that a driver may choose from, by scan or from the list. */
export function FreeLoadOrdersDialog(
  values: Values,
  parameters: AvailableOrdersParameters,
): DialogView {
  const { availableOrders } = values;
  prepareAvailableOrders(values, parameters, parameters.reloadInfo?.AVAILABLEORDERS);
  observe([availableOrders], (answer) => answer?.ordersAssigned && openOrdersOfOffice);

  return dialogView({
    id: "free-load-orders-dialog",
    header: availableOrdersHeader(values, FreeLoadOrdersDialog, parameters),
    reads: availableOrdersReads(values),
    onEntityUpdate: (entity) => {
      if (entity === "CALLORDER") return readAgain;
      if (entity === "RESOURCEINFORMATION")
        return refreshOnResourceInformationUpdate(["SELECTION"], readAgain);
    },
    content: bound(
      [
        roleAccessItemsModel(),
        featureFlagModel("FREELOADINGSEARCHVIASCAN"),
        featureFlagModel("FREELOADINGHIDESEARCH"),
        featureFlagModel("FREELOADINGHIDELIST"),
      ],
      (rights, searchesByScan, hidesSearch, hidesList) => {
        const scans = !hasAccessRight(rights, "ZIB.AVAILABLE_ORDER.NO_SCAN");
        return [
          ...(searchesByScan
            ? [searchScan(values)]
            : [scans && orderScan(values), ...(hidesSearch ? [] : searchControls(values, !scans))]),
          !hidesList && orderList(values),
        ];
      },
    ),
    footer: bound(
      [featureFlagModel("ORDERHIDEFINISHLOADING")],
      (isHidden) => !isHidden && finishLoadingBar,
    ),
  });
}

/** While he was still choosing, the office has given him work. */
const openOrdersOfOffice = openDialog({
  dialog: AssignedOrdersDialog,
  transition: "root",
  userFeedback: { message: "zib.pushMessage.orderAssigned.title", type: "INFO" },
});

// ---- Scan and search

/** Only filters the list, and shows by what. */
const searchScan = ({ search }: Values): Control =>
  scanInput({
    id: "free-load-search-scan",
    label: "zib.scanBarcodeOfOrder",
    data: search,
    keepFocus: true,
    keepScannedValue: true,
  });
const orderScan = (values: Values): Control =>
  scanInput({
    id: "scan-order",
    label: "zib.scanBarcodeOfOrder",
    instruction: bound([values.availableOrders], scanInstruction),
    data: values.scanorder,
    scanInputType: values.scanInputType,
    keepFocus: true,
    fillsList: true,
    action: freeLoadScanAction(values),
  });
const scanInstruction = (answer: AvailableOrders | undefined) =>
  (answer?.freeLoadingOptions?.includes("LOADINGHU") && answer.additionalInfo) ||
  "bxl.contentScan.defaultDescription";

const searchControls = ({ search }: Values, autoFocus: boolean): Control[] => [
  searchField({
    id: "free-load-search",
    data: search,
    placeholder: "select.filterItems",
    autoFocus,
  }),
  textLabel({ id: "available-orders-header", text: "zib.availableOrders.header" }),
];

// ---- The list

const orderList = (values: Values): Control =>
  list({
    id: "available-orders-list",
    data: values.availableOrders.member("orders"),
    listItem: (order) =>
      orderRow(order, {
        id: "available-order",
        icon: [blockedIcon(order), priorityIcon(order)].filter((icon) => !!icon),
        action: openDialog({
          dialog: FreeOrderDetailDialog,
          parameter: { availableOrders: values.availableOrders, order },
        }),
        rightAction: {
          id: "right",
          icon: { id: "icon-assign", glyph: "plus" },
          label: "zib.assignOrder",
          action: conditionalAction([values.availableOrders], (answer) =>
            assignOrderToSelf(order.key, { scanValue: "", context: answer?.context }),
          ),
        },
      }),
    filter: bound([values.search], (search) => (order: Order) => matchesOrderSearch(search, order)),
    noDataInfo: { title: "zib.callorderhint" },
  });

// ---- The end

const finishLoadingBar = actionBar({
  id: "free-load-actionbar",
  actions: [
    {
      id: "finish-loading",
      label: "zib.finishLoading",
      primary: true,
      action: runRequest({
        request: ResourceApi.finishLoading({ finishLoadingRequest: { reason: "FULL" } }),
        onSuccess: afterFinishLoadingRouting,
        onError: afterRefusedCommand("SELECTION"),
      }),
    },
  ],
});
