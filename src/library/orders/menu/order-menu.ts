// What can be done with an order besides finishing it, for the menu of both builds.
import {
  type Action,
  actionBar,
  answeredAsIs,
  type ButtonOptions,
  type Control,
  callNumber,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  hasAccessRight,
  openStartDialog,
  type RoleAccessItem,
  radioList,
  reloadDialogValue,
  returnToDialog,
  runRequest,
  type Step,
  showToast,
  text,
  textInput,
} from "#platform";
import type { CodeAndName, GenericResult, ResponseType } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { Contact } from "#services/resources/resources.ts";
import { showSuccessToast } from "../../commands.ts";
import { formatDisplayName } from "../../formatters.ts";
import { positionSelect } from "../../selects.ts";
import { hasStatus } from "../presentation.ts";

type Maybe = Order | null | undefined;

export const canChangeQuantity = (order: Maybe): boolean => (order?.quantity ?? 0) > 1;
export const canChangeTrailer = (
  roleItems: readonly RoleAccessItem[] | undefined,
  order: Maybe,
): boolean =>
  hasAccessRight(roleItems, "ZIB.TRAILER_CHANGE") && order?.handlingUnit?.type === "TRAILER";
/** An empty list shows the entry, but off. */
export const canReportProblem = (order: Maybe): boolean => !!order?.possibleProblems;

/** Calls who knows more about the order. */
export const contactDetailsEntry = (
  contact: Contact | null | undefined,
): ButtonOptions | undefined =>
  contact?.contactPhone
    ? {
        id: "call-contact",
        label: text("zib.callPhoneContact", contact.contactName),
        action: callNumber(contact.contactPhone),
      }
    : undefined;

/** Makes the order that brings things back. `nr` is the number of this one. */
export const retourOrderEntry = (
  nr: string,
  { assignedOrders }: { assignedOrders: DataModel<Order[] | undefined> },
): ButtonOptions => ({
  id: "create-retour",
  label: "zib.createRetour",
  action: runRequest({
    request: ResourceApi.createRetourOrder({ key: nr }),
    onSuccess: [
      reloadDialogValue(assignedOrders),
      showToast({ message: "zib.createRetour.success" }),
    ],
  }),
});

// ---- Assistance

export const canCallAssist = (order: Maybe): boolean =>
  !order?.hasReinforcement && hasStatus(order, "assigned", "started");
export const callAssistDisabledDescription = (order: Maybe): string =>
  order?.hasReinforcement ? "zib.callAssistRequested" : "zib.callAssistNotPossible";

/** Tells the outcome. Only an error brings words of its own. */
const resultAction =
  (outcomes: Record<ResponseType, string>) =>
  (answer: GenericResult | null): Step => {
    const type = answer?.responsetype ?? "SUCCESS";
    return showToast({ message: (type === "ERROR" && answer?.message) || outcomes[type], type });
  };
const callAssistResultAction = resultAction({
  SUCCESS: "zib.callAssistRequested",
  WARNING: "zib.maxCallAssistReached",
  ERROR: "zib.callAssistNotPossible",
});
const cancelAssistResultAction = resultAction({
  SUCCESS: "zib.allAssistCancelled",
  WARNING: "zib.noAssists",
  ERROR: "zib.cancelAllAssistNotPossible",
});

/** Calls colleagues to help with the order, and tells whether they come. */
export const callAssistAction = (key: string): Step =>
  runRequest({
    request: answeredAsIs(ResourceApi.callAssist({ key })),
    onSuccess: callAssistResultAction,
  });
export const cancelAssistAction = (key: string): Step =>
  runRequest({
    request: answeredAsIs(ResourceApi.cancelAssist({ key })),
    onSuccess: cancelAssistResultAction,
  });

/** Calls colleagues to the place where they are needed: for a dialog or a popover, which `close` closes. */
export const callAssistView = (
  { selectedPosition }: DialogValues<{ selectedPosition?: Position | null }>,
  { key }: Order,
  close: Action,
): Pick<DialogView, "id" | "header" | "content" | "footer"> => ({
  id: "call-assist-dialog",
  header: { title: "zib.call-assist.dialog.title" },
  content: positionSelect({
    id: "call-assist-position",
    label: "zib.call-assist.position.label",
    data: selectedPosition,
    required: true,
  }),
  footer: actionBar({
    id: "call-assist-actionbar",
    actions: [
      {
        id: "call-assist-action",
        label: "zib.call-assist.dialog.call-assist.button",
        primary: true,
        isEnabled: selectedPosition,
        action: conditionalAction([selectedPosition], (position) => [
          callAssistAtPositionAction(position?.code ?? "", key),
          openStartDialog(),
          close,
        ]),
      },
    ],
  }),
});
/** A refusal is a failure here: the steps after it lead away from the order. */
const callAssistAtPositionAction = (position: string, orderKey: string): Step =>
  runRequest({
    request: ResourceApi.callAssistAtPosition({ key: orderKey, callAssistRequest: { position } }),
    onSuccess: callAssistResultAction,
  });

// ---- Problems

export interface ReportProblemValues {
  selectedProblem?: CodeAndName | null;
  remark?: string | null;
}
export const reportProblemContent = (
  values: DialogValues<ReportProblemValues>,
  order: Maybe,
): Control[] => [
  radioList({
    id: "report-problem-list",
    items: order?.possibleProblems,
    title: formatDisplayName,
    data: values.selectedProblem,
    required: true,
  }),
  textInput({ id: "report-problem-remark", label: "zib.remark", data: values.remark }),
];
/** Sends the report and goes back to the order. */
export const reportProblemAction = (
  values: DialogValues<ReportProblemValues>,
  order: Pick<Order, "key">,
): ButtonOptions => ({
  id: "report-problem",
  label: "zib.report-problem-action",
  primary: true,
  isEnabled: values.selectedProblem,
  action: conditionalAction([values.selectedProblem, values.remark], (problem, remark) =>
    runRequest({
      request: ResourceApi.reportProblem({
        key: order.key,
        reportProblemRequest: { problem: problem?.code ?? "", remark: remark || undefined },
      }),
      onSuccess: showSuccessToast(
        undefined,
        returnToDialog({ dialogId: "detailorderdialog", reloadHint: "RELOAD" }),
      ),
    }),
  ),
});
