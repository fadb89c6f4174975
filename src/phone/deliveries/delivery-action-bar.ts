// The buttons below a delivery: by the step of work that the user is in, and by the state of the delivery.

import { completeAction, directEntryButton } from "#library/deliveries/steps.ts";
import {
  type Action,
  type ButtonOptions,
  closeDialog,
  conditionalAction,
  type DataModel,
  featureFlagModel,
  type Nothing,
  openDialog,
  runRequest,
  showToast,
  text,
} from "#platform";
import {
  currentDeliveryAction,
  isDeliveryActionAllowed,
} from "#services/deliveries/allowed-actions.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { PalletUnloadingDialog } from "../openers.ts";
import { ArrivalAtOtherPositionDialog } from "./arrival-at-other-position-dialog.ts";
import { GateTaskStep } from "./delivery-rows.ts";
import { isDynamicUnloadingInProgress, openUnloadingStop } from "./dynamic-unloading.ts";
import { shortActionName } from "./presentation.ts";
import { CallNextPositionDialog } from "./shared-dialogs.ts";

/** The page that the buttons stand on. */
export interface DeliveryPage {
  delivery: DataModel<Delivery | null | undefined>;
  clientState: GateTaskStep;
}
export interface DeliveryFeatures {
  assignsWaitingPosition: boolean;
  entersDirectly: boolean;
  callsNextPosition: boolean;
}
type Buttons = (ButtonOptions | Nothing)[];

export const deliveryActionButtons = (
  delivery: Delivery,
  page: DeliveryPage,
  features: DeliveryFeatures,
): Buttons =>
  page.clientState === GateTaskStep.ACTIONHANDLING
    ? [
        ...loadingSiteButtons(delivery, page, features),
        delivery.deliveryState === "PLANNED" &&
          features.entersDirectly &&
          directEntryButton(delivery),
      ]
    : gateButtons(delivery, page, features);

// ---- At the gate

function gateButtons(
  { key, deliveryState, depositPayed, inPlant }: Delivery,
  page: DeliveryPage,
  { assignsWaitingPosition }: DeliveryFeatures,
): Buttons {
  /** The lists below read themselves again when they are shown. */
  const passes = (message: string) => [closeDialog(), showToast({ message })];
  if (["COMPLETED", "DELETED", "CANCELLED", "BREAK"].includes(deliveryState)) return [];
  if (depositPayed === false)
    return [
      {
        id: "deposit-received",
        label: "zib.depositReceived",
        primary: true,
        action: runRequest({
          request: DeliveryApi.deliveryDepositPayed({ key }),
          confirmation: {
            title: "zib.deposit",
            message: "zib.warning.depositReceived",
            confirmLabel: "zib.yes",
            cancelLabel: "zib.no",
          },
          onSuccess: showToast({ message: "zib.depositReceived" }),
        }),
      },
    ];
  if (inPlant)
    return [
      {
        id: "exit",
        label: "zib.allowExit",
        primary: true,
        action: runRequest({
          request: DeliveryApi.deliveryExit({ key }),
          onSuccess: passes("zib.exitAllowed"),
        }),
      },
    ];
  return [
    assignsWaitingPosition &&
      (deliveryState === "PLANNED" || deliveryState === "CREATED") && {
        id: "assign-waitingpos",
        label: "zib.assignWaitingPosition",
        action: openArrival(page),
      },
    {
      id: "allow-entry",
      label: "zib.allowEntry",
      primary: true,
      action: runRequest({
        request: DeliveryApi.deliveryAllowEntry({ key }),
        onSuccess: passes("zib.entryAllowed"),
      }),
    },
  ];
}

// ---- At the loading site

/** Also for a truck that has nothing left to do. */
export const openArrival = (
  { delivery, clientState }: DeliveryPage,
  action?: DeliveryAction,
): Action =>
  openDialog({
    dialog: ArrivalAtOtherPositionDialog,
    transition: "modal",
    parameter: { delivery, clientState, action },
  });

function loadingSiteButtons(
  delivery: Delivery,
  page: DeliveryPage,
  { callsNextPosition }: DeliveryFeatures,
): Buttons {
  const action = currentDeliveryAction(delivery.actions);
  if (!action) return [];
  const call = callsNextPosition && callButton(delivery, action);
  const start = startButton(action);
  switch (delivery.deliveryState) {
    case "ATPLANT":
      return call
        ? [call, start]
        : [
            {
              id: "arrival-at-other-position",
              label: "zib.arrivalAtOtherPosition",
              primary: true,
              action: openArrival(page, action),
            },
          ];
    case "CALLED":
      return [arrivalButton(delivery), start];
    case "ATPOSITION":
      return [isDeliveryActionAllowed(delivery, "CALL") && call, start];
    case "ACTIONINPROGRESS":
      return [cancelButton(action), completeButton(delivery, action)];
    case "ACTIONFINISHED":
      return [call];
    default:
      return [];
  }
}

const callButton = ({ key }: Delivery, nextAction: DeliveryAction): ButtonOptions => ({
  id: "delivery-call-nextpos",
  label: "zib.DeliveryCall.callDelivery",
  action: openDialog({
    dialog: CallNextPositionDialog,
    transition: "modal",
    parameter: { deliveryKey: key, nextAction },
  }),
});

const arrivalButton = ({ key, nextPosition }: Delivery): ButtonOptions => ({
  id: "confirm-arrival",
  label: "zib.confirmArrival",
  action: runRequest({
    request: DeliveryApi.deliveryArrived({ key, deliveryArrivedRequest: {} }),
    onSuccess: showToast({ message: text("zib.confirmArrivalSuccessfull", nextPosition) }),
  }),
});

const startButton = (action: DeliveryAction): ButtonOptions => ({
  id: "start-action",
  label: text("zib.startAction", shortActionName(action)),
  primary: true,
  action: runRequest({
    request: DeliveryApi.deliveryActionStarted({
      key: action.key,
      deliveryActionStartedRequest: {},
    }),
    onSuccess: showToast({ message: text("zib.actionStartedSuccessfully", action.name) }),
  }),
});

const cancelButton = (action: DeliveryAction): ButtonOptions => ({
  id: "cancel-action",
  label: text("zib.cancelAction", shortActionName(action)),
  destructive: true,
  action: runRequest({
    request: DeliveryApi.deliveryActionCancelled({ key: action.key }),
    onSuccess: [
      closeDialog(),
      showToast({ message: text("zib.actionCancelledSuccessfully", action.name) }),
    ],
  }),
});

/** After some actions the driver's pallets are counted. */
const openPalletBalance = (action: DeliveryAction): Action | Nothing =>
  action.requiresPalletBalance &&
  openDialog({
    dialog: PalletUnloadingDialog,
    transition: "root",
    parameter: { action: action.key, delivery: null },
  });

const completeButton = (delivery: Delivery, action: DeliveryAction): ButtonOptions => ({
  id: "complete-action",
  label: text("zib.completeAction", shortActionName(action)),
  primary: true,
  action: conditionalAction(
    [
      featureFlagModel(FeatureFlag.DELIVERYDYNAMICUNLOADING),
      featureFlagModel(FeatureFlag.PALLETBALANCE),
    ],
    (unloadsDynamically, countsPallets) =>
      completeAction({
        delivery,
        action,
        done: { message: text("zib.actionCompletedSuccessfully", action.name) },
        opensInstead: () =>
          isDynamicUnloadingInProgress(delivery, action, unloadsDynamically) &&
          openUnloadingStop({ action, delivery }),
        followedBy: countsPallets && openPalletBalance(action),
      }),
  ),
});
