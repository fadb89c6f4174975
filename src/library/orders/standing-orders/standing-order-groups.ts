// Standing orders are kept ready. Calling their group creates the orders that are due.
import {
  type Action,
  actionBar,
  answeredAsIs,
  bound,
  type Control,
  conditionalAction,
  type Dialog,
  type DialogValues,
  dialogView,
  hiddenUnlessRight,
  list,
  openDialog,
  readBeside,
  reportFailure,
  requestModel,
  runRequest,
  scanInput,
  showToast,
  titleBlock,
} from "#platform";
import type { Order, StandingOrderGroup } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { type CreatingValues, creatingButton } from "../../creating-button.ts";

/**
 * The group as read by the call dialog itself, next to what the creating buttons keep in the same
 * values.
 */
interface CallValues extends CreatingValues {
  standingOrderGroup?: StandingOrderGroup | null;
}
interface CallParameters {
  found: StandingOrderGroup;
}
/**
 * What differs between the callers: how an order is drawn, and where to go after a successful
 * call.
 */
export interface StandingOrdersOptions {
  row: (order: Order) => Control;
  /** Back to the current work, once the orders are there. */
  goOn: Action;
}

/**
 * A scanned code is looked up by openGroup, and only a group that was found opens the call dialog.
 * While the field is empty there is no action.
 */
export const standingOrderGroupSelectDialog = (options: StandingOrdersOptions): Dialog<object> => {
  // Made once, outside the function that draws the select dialog, so that repeated scans open the
  // same dialog and not a new one each time.
  const callDialog = standingOrderGroupCallDialog(options);
  return ({ standingOrderGroupScan }: DialogValues<{ standingOrderGroupScan?: string | null }>) =>
    dialogView({
      id: "standingordergroup-select-dialog",
      header: { title: "zib.standingordergroup.select.dialog.title" },
      content: scanInput({
        id: "standingordergroup-select-input-scan",
        label: "zib.standingordergroup.select.dialog.scan.label",
        instruction: "bxl.contentScan.defaultDescription",
        data: standingOrderGroupScan,
        keepFocus: true,
        action: conditionalAction([standingOrderGroupScan], (code) =>
          code ? openGroup(code, callDialog) : undefined,
        ),
      }),
    });
};

/**
 * The lookup comes before the dialog is opened. An unknown code therefore leaves the user at the
 * scan field with an error message, and the call dialog can count on having a group.
 */
const openGroup = (key: string, dialog: Dialog<CallParameters>): Action =>
  runRequest({
    request: ResourceApi.getStandingOrderGroup({ key }),
    onSuccess: (group) =>
      group
        ? openDialog({ dialog, parameter: { found: group } })
        : showToast({ message: "zib.standingordergroup.select.toast.notfound", type: "ERROR" }),
  });

const standingOrderGroupCallDialog =
  ({ row, goOn }: StandingOrdersOptions): Dialog<CallParameters> =>
  (values: DialogValues<CallValues>, { found }) => {
    const { standingOrderGroup } = values;
    const { key } = found;
    // Reads the group again although one was handed over, so that the dialog has a value of its
    // own that can be read anew while it is open.
    values.standingOrderGroup = requestModel(ResourceApi.getStandingOrderGroup({ key }));
    // Until that answer is there, or if it is null, the group from the scan is shown. Name, orders
    // and selfAssignable all come from this one value, so they can't contradict each other.
    const shown = bound([standingOrderGroup], (group) => group ?? found);
    // Both buttons send the same request and differ in selfAssign alone. Assigning to oneself
    // needs the right, or the button is hidden, and a group that is selfAssignable, or it is
    // disabled; an absent flag counts as no.
    return dialogView({
      id: "standingordergroup-call-dialog",
      header: { title: "zib.standingordergroup.call.dialog.title" },
      reads: [standingOrderGroup],
      content: [
        titleBlock({
          id: "standingordergroup-header",
          identifier: key,
          title: bound([shown], ({ name }) => name),
        }),
        list<Order>({
          id: "standingorderlist",
          data: bound([shown], ({ standingOrders }) => standingOrders),
          noDataInfo: {},
          listItem: row,
        }),
      ],
      footer: actionBar({
        id: "standing-order-actions",
        actions: [
          creatingButton(values, {
            id: "standingordergroup-selfassign",
            label: "zib.standingordergroup.call.standingordergroup-selfassign.button.label",
            hidden: hiddenUnlessRight("ZIB.SELFASSIGN_STANDINGORDERGROUP"),
            isEnabled: bound([shown], ({ selfAssignable }) => !!selfAssignable),
            create: callStandingOrderGroup(key, true, goOn),
          }),
          creatingButton(values, {
            id: "standingordergroup-call",
            label: "zib.standingordergroup.call.standingordergroup-call.button.label",
            primary: true,
            create: callStandingOrderGroup(key, false, goOn),
          }),
        ],
      }),
    });
  };

/** With a warning the orders are there, but somebody else has to carry them out. */
const callStandingOrderGroup = (key: string, selfAssign: boolean, goOn: Action): Action =>
  runRequest({
    request: answeredAsIs(
      ResourceApi.callStandingOrderGroup({ key, callStandingOrderGroupRequest: { selfAssign } }),
    ),
    // Three outcomes: an error, a warning, and everything else. An empty answer has no
    // responsetype and so is told as a success.
    onSuccess: (answer) => {
      const { responsetype, message } = answer ?? {};
      const tell = (outcome: string) => `zib.standingordergroup.call.toast.${outcome}`;
      // Nothing was created, so goOn is left out and the user isn't led away. An empty message
      // from the backend falls back to the text for "notcreated", as || also replaces an empty
      // string.
      if (responsetype === "ERROR")
        return [readBeside, reportFailure({ message: message || tell("notcreated") })];
      // A warning leads on just like a success, since the orders exist. Only the warning shows the
      // backend's message; a success has its own text, "createdAndAssigned" or "created",
      // depending on selfAssign.
      return [
        goOn,
        responsetype === "WARNING"
          ? showToast({ message: message || tell("createdButNotAssigned"), type: "WARNING" })
          : showToast({ message: tell(selfAssign ? "createdAndAssigned" : "created") }),
      ];
    },
  });
