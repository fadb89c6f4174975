// Calling colleagues to help with an order.
import {
  type Action,
  actionBar,
  answeredAsIs,
  type ButtonOptions,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  type Nothing,
  openStartDialog,
  type RoleAccessItem,
  runRequest,
  type Step,
  showToast,
  whileMissing,
} from "#platform";
import type { GenericResult, ResponseType } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { type CreatingValues, creatingButton } from "../../creating-button.ts";
import { allPositions, positionSelect } from "../../selects.ts";
import { hasStatus } from "../presentation.ts";

type Maybe = Order | null | undefined;

export const canCallAssist = (order: Maybe): boolean =>
  !order?.hasReinforcement && hasStatus(order, "assigned", "started");
const callAssistDisabledDescription = (order: Maybe): string =>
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
const cancelAssistAction = (key: string): Step =>
  runRequest({
    request: answeredAsIs(ResourceApi.cancelAssist({ key })),
    onSuccess: cancelAssistResultAction,
  });

/** Calls colleagues to the place where they are needed. The phone opens it as a page, the tablet as a popover. */
export function CallAssistAtPosition(
  values: DialogValues<CreatingValues & { selectedPosition?: Position | null }>,
  { order: { key }, close }: { order: Order; close: Action },
): DialogView {
  const { selectedPosition } = values;
  const positions = allPositions();
  return dialogView({
    id: "call-assist-dialog",
    header: { title: "zib.call-assist.dialog.title" },
    reads: [whileMissing(positions)],
    readonly: values.unanswered,
    content: positionSelect({
      id: "call-assist-position",
      label: "zib.call-assist.position.label",
      items: positions,
      data: selectedPosition,
      required: true,
    }),
    footer: actionBar({
      id: "call-assist-actionbar",
      actions: [
        creatingButton(values, {
          id: "call-assist-action",
          label: "zib.call-assist.dialog.call-assist.button",
          primary: true,
          isEnabled: selectedPosition,
          create: conditionalAction([selectedPosition], (position) => [
            callAssistAtPositionAction(position?.code ?? "", key),
            openStartDialog(),
            close,
          ]),
        }),
      ],
    }),
  });
}
/** A refusal is a failure here: the steps after it lead away from the order. */
const callAssistAtPositionAction = (position: string, orderKey: string): Step =>
  runRequest({
    request: ResourceApi.callAssistAtPosition({ key: orderKey, callAssistRequest: { position } }),
    onSuccess: callAssistResultAction,
  });

/** Calls colleagues, to the order or to a place that `callAtPosition` asks for, and sends them away again. */
export function assistEntries(
  order: Order,
  rights: readonly RoleAccessItem[],
  callAtPosition: Action,
): (ButtonOptions | Nothing)[] {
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
          action: callAssistAction(order.key),
        },
    order.hasReinforcement && {
      id: "cancel-assist",
      label: "zib.cancelAllAssist",
      destructive: true,
      action: cancelAssistAction(order.key),
    },
  ];
}
