// What can be done with a delivery. A build says in which words the user hears of it, and what follows.

import {
  type Action,
  type ButtonOptions,
  callbackAction,
  closeDialog,
  type DataModel,
  hasAccessRight,
  type Nothing,
  openDialog,
  type RoleAccessItem,
  reportFailure,
  runRequest,
  type Step,
  showToast,
  type ToastOptions,
  toRepeat,
} from "#platform";
import { isDeliveryActionAllowed } from "#services/deliveries/allowed-actions.ts";
import type {
  ActionCompleteDialog,
  Delivery,
  DeliveryAction,
} from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { DeliveryLockDialog } from "./delivery-lock-dialog.ts";
import { DeliveryEventListDialog } from "./events.ts";
import { InnerDeliveryLoadingDialog } from "./inner-delivery-loading-dialog.ts";

/** `duration`: how long the word stands that it is done. */
export const directEntryButton = ({ key }: Delivery, duration?: number): ButtonOptions => ({
  id: "direct-entry",
  label: "zib.delivery-detail.footer.direct-entry.button",
  action: runRequest({
    request: DeliveryApi.directDeliveryEntry({ transportId: key }),
    onSuccess: showToast({ message: "zib.entryAllowed", duration }),
  }),
});

// ---- The end of an action

export interface Completion {
  delivery: Delivery;
  action: DeliveryAction;
  done: ToastOptions;
  /** What the build opens in place of the command, by what the backend wants to be told. */
  opensInstead?: (dialog: ActionCompleteDialog | null) => Action | Nothing;
  /** What comes in place of the word that it is done. */
  followedBy?: Action | Nothing;
  /** The delivery has no other action, whatever the backend says. */
  isLast?: boolean;
}
/**
 * Completes an action in the way that the backend wants for it. That is asked at the tap, so it fits this very action. After a
 * lost answer the backend would speak of the next one.
 */
export const completeAction = (completion: Completion): Step =>
  callbackAction(() => {
    const { delivery, action } = completion;
    const same = toRepeat(action);
    if (same) return same;
    const end = (dialog: ActionCompleteDialog | null) => completeBy(dialog, completion);
    return runRequest({
      request: DeliveryApi.getDeliveryDetail({ transportId: delivery.key, currentAction: null }),
      onSuccess: (detail) => end(detail?.actionCompleteDialog ?? null),
      // A backend that can't say it wants nothing more. Without a connection nobody knows.
      onError: (failure) => (failure.unreachable ? reportFailure(failure) : end(null)),
    });
  });

function completeBy(dialog: ActionCompleteDialog | null, completion: Completion): Action {
  const { delivery, action, done, opensInstead, followedBy, isLast } = completion;
  if (dialog === "INNERDELIVERYLOADING")
    return openDialog({
      dialog: InnerDeliveryLoadingDialog,
      transition: "modal",
      parameter: { delivery, action },
    });
  const goOn = (isAllFinished?: boolean): Action =>
    followedBy || [(isAllFinished || isLast) && closeDialog(), showToast(done)];
  return (
    opensInstead?.(dialog) ||
    runRequest({
      request: DeliveryApi.deliveryActionCompleted({ key: action.key }),
      deed: action,
      onSuccess: (answer) => goOn(answer?.allActionFinished),
      onLook: ({ actions }: Delivery) =>
        actions?.some(
          ({ key, actionState }) => key === action.key && actionState === "COMPLETED",
        ) && goOn(),
    })
  );
}

// ---- What can be done at any time

/** Locking, unlocking and events, as far as the delivery and the user's role allow them. */
export function furtherEntries(
  model: DataModel<Delivery | null | undefined>,
  delivery: Delivery,
  rights: readonly RoleAccessItem[],
): (ButtonOptions | Nothing)[] {
  const { key: transportId } = delivery;
  const lock = isDeliveryActionAllowed(delivery, "SHOWLOCKDIALOG")
    ? openDialog({ dialog: DeliveryLockDialog, parameter: { delivery: model, transportId } })
    : runRequest({
        request: DeliveryApi.lockDelivery({ transportId, deliveryLockRequest: {} }),
        onSuccess: showToast({ message: "zib.delivery.lock.Success" }),
      });
  const unlock = runRequest({
    request: DeliveryApi.unlockDelivery({ transportId }),
    onSuccess: showToast({ message: "zib.delivery.unlock.success" }),
  });
  return [
    hasAccessRight(rights, "ZIB.DELIVERY.LOCK") &&
      isDeliveryActionAllowed(delivery, "ENABLELOCK") && {
        id: "delivery-lock",
        label: "zib.delivery.lock",
        action: lock,
      },
    hasAccessRight(rights, "ZIB.DELIVERY.UNLOCK") &&
      isDeliveryActionAllowed(delivery, "ENABLEUNLOCK") && {
        id: "delivery-unlock",
        label: "zib.delivery.unlock",
        action: unlock,
      },
    {
      id: "delivery-create-event",
      label: "zib.delivery-detail-dialog.delivery-create-event.label",
      action: openDialog({ dialog: DeliveryEventListDialog, parameter: { delivery } }),
    },
  ];
}
