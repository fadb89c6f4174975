// Three buttons whose meaning follows what the backend allows: further options, the next step, and the arrival.

import { callNextPositionDialog } from "#library/deliveries/call-next-position-dialog.ts";
import { completeAction, directEntryButton, furtherEntries } from "#library/deliveries/steps.ts";
import {
  actionSheet,
  type ButtonOptions,
  type DataModel,
  openDialog,
  type RoleAccessItem,
  runRequest,
  showToast,
  type TextSource,
} from "#platform";
import {
  currentDeliveryAction,
  isDeliveryActionAllowed,
} from "#services/deliveries/allowed-actions.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

export interface DeliveryFeatures {
  entersDirectly: boolean;
  callsNextPosition: boolean;
}

/** Words are read from the other side of the desk. */
const duration = 6000;

export const DeliveryCallNextPositionDialog = callNextPositionDialog("zib.DeliveryCall");

export function deliveryActionButtons(
  delivery: Delivery,
  model: DataModel<Delivery | null | undefined>,
  features: DeliveryFeatures,
  rights: RoleAccessItem[],
): ButtonOptions[] {
  if (delivery.deliveryState === "PLANNED" && features.entersDirectly)
    return [directEntryButton(delivery, duration)];
  return [
    {
      id: "leftbutton",
      label: "zib.otherOption",
      action: actionSheet({
        title: "zib.otherOption",
        entries: furtherEntries(model, delivery, rights),
      }),
    },
    nextStep(delivery, features),
    {
      id: "arrive",
      label: "zib.confirmArrival",
      isEnabled: isDeliveryActionAllowed(delivery, "ARRIVEPOSITION"),
      action: runRequest({
        request: DeliveryApi.deliveryArrived({ key: delivery.key, deliveryArrivedRequest: {} }),
        onSuccess: told("zib.DeliveryArriveSuccess"),
      }),
    },
  ];
}

const told = (message: TextSource) => showToast({ message, duration });

/** Keeps the place between the other two while there is no step to take. */
const nothingNext: ButtonOptions = { id: "middleButton", label: "", isEnabled: false };

function nextStep(delivery: Delivery, features: DeliveryFeatures): ButtonOptions {
  const action = currentDeliveryAction(delivery.actions);
  if (!action) return nothingNext;
  if (isDeliveryActionAllowed(delivery, "CALL")) return callButton(delivery, action, features);
  if (isDeliveryActionAllowed(delivery, "ACTIONSTOP")) return stopButton(delivery, action);
  if (isDeliveryActionAllowed(delivery, "NEXTACTIONSTART")) return startButton(action);
  return nothingNext;
}

const callButton = (
  { key }: Delivery,
  nextAction: DeliveryAction,
  { callsNextPosition }: DeliveryFeatures,
): ButtonOptions => ({
  id: "call",
  label: "zib.DeliveryCall",
  action: callsNextPosition
    ? openDialog({
        dialog: DeliveryCallNextPositionDialog,
        transition: "modal",
        parameter: { deliveryKey: key, nextAction },
      })
    : runRequest({
        request: DeliveryApi.callDelivery({ key, deliveryCallRequest: {} }),
        onSuccess: told("zib.DeliveryCallSuccess"),
      }),
});

const startButton = ({ key, actionType }: DeliveryAction): ButtonOptions => ({
  id: "actionstart",
  label: "zib.ActionStart",
  action: runRequest({
    request: DeliveryApi.deliveryActionStarted({ key, deliveryActionStartedRequest: {} }),
    onSuccess: told(`zib.ActionStart.${actionType}.Success`),
  }),
});

const stopButton = (delivery: Delivery, action: DeliveryAction): ButtonOptions => {
  const others = delivery.actions?.filter(({ key }) => key !== action.key);
  return {
    id: "complete-action",
    label: "zib.ActionStop",
    action: completeAction({
      delivery,
      action,
      done: { message: `zib.ActionStop.${action.actionType}.Success`, duration },
      isLast: !currentDeliveryAction(others),
    }),
  };
};
