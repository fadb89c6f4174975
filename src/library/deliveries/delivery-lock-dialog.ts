import {
  actionBar,
  bound,
  type Control,
  checkbox,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dateTimeInput,
  dialogView,
  observe,
  requestModel,
  runRequest,
  select,
  setDialogValue,
  showToast,
  whileMissing,
} from "#platform";
import type { DateTime } from "#services/basics.ts";
import {
  type Delivery,
  type DeliveryLockInit,
  type LoadingSite,
  LockingType,
} from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { positionSelect } from "../selects.ts";
import { deliveryRibbon } from "./presentation.ts";

interface DeliveryLockValues {
  lockDialogInit?: DeliveryLockInit;
  positions?: LoadingSite[];
  lockingtype?: LockingType;
  lockPosition?: LoadingSite;
  lockedFrom?: DateTime;
  lockedUntil?: DateTime;
  automaticUnlock?: boolean;
}

/** Keeps a truck from being called, as the backend proposes it or as the user changes that. */
export function DeliveryLockDialog(
  values: DialogValues<DeliveryLockValues>,
  {
    delivery,
    transportId,
  }: { delivery: DataModel<Delivery | null | undefined>; transportId: string },
): DialogView {
  const { lockDialogInit, lockingtype, lockPosition, lockedFrom, lockedUntil, automaticUnlock } =
    values;
  values.lockDialogInit = requestModel(DeliveryApi.getDeliveryLockDialogInit({ transportId }));
  values.positions = requestModel(DeliveryApi.getLoadingSites({}));
  observe([lockDialogInit], (proposed) => [
    setDialogValue(lockingtype, proposed?.deliveryLockingType),
    setDialogValue(lockPosition, proposed?.position),
    setDialogValue(lockedFrom, proposed?.lockedFrom),
    setDialogValue(lockedUntil, proposed?.lockedUntil),
    setDialogValue(automaticUnlock, proposed?.automaticUnlock),
  ]);

  return dialogView({
    id: "delivery-lock-dialog",
    header: { title: transportId, ribbon: bound([delivery], deliveryRibbon) },
    reads: [delivery, whileMissing(lockDialogInit), whileMissing(values.positions)],
    // What is entered before the proposal has come would be lost.
    content: bound([lockDialogInit], (proposed) => proposed && lockForm(values)),
    footer: actionBar({
      id: "delivery-action-bar",
      actions: [
        {
          id: "delivery-lock-button",
          label: "zib.delivery.lock",
          isEnabled: bound([lockingtype, lockedFrom], (type, from) => !!type && !!from),
          action: runRequest({
            request: DeliveryApi.lockDelivery({
              transportId,
              deliveryLockRequest: {
                lockingType: lockingtype,
                position: lockPosition.member("code"),
                lockedFrom,
                lockedUntil,
                automaticUnlock,
              },
            }),
            onSuccess: [closeDialog(), showToast({ message: "zib.delivery.lock.Success" })],
          }),
        },
      ],
    }),
  });
}

const lockForm = (values: DialogValues<DeliveryLockValues>): Control[] => [
  select<LockingType>({
    id: "delivery-lockingtype",
    label: "zib.delivery-lock.lockingtype",
    items: Object.values(LockingType),
    title: (type) => `zib.deliverylockingtype.${type}`,
    data: values.lockingtype,
    required: true,
  }),
  positionSelect({
    id: "delivery-lock-position",
    label: "zib.delivery-lock.position",
    items: values.positions,
    data: values.lockPosition,
  }),
  dateTimeInput({
    id: "lockedFrom",
    label: "zib.delivery-lock.lockedFrom",
    data: values.lockedFrom,
    required: true,
  }),
  dateTimeInput({
    id: "lockedUntil",
    label: "zib.delivery-lock.lockedUntil",
    data: values.lockedUntil,
  }),
  checkbox({
    id: "automaticUnlock",
    label: "zib.delivery-lock.automaticUnlock",
    data: values.automaticUnlock,
  }),
];
