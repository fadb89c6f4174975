// Entries of an order's menu that stand alone. One that does not apply to the order, or that the user has no right
// to, is left out.
import {
  type ButtonOptions,
  bound,
  callNumber,
  type Dialog,
  hasAccessRight,
  type Nothing,
  openDialog,
  type Readable,
  type RoleAccessItem,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  showToast,
  text,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { Contact, WaitingReason } from "#services/resources/resources.ts";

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
export const retourOrderEntry = (nr: string): ButtonOptions => ({
  id: "create-retour",
  label: "zib.createRetour",
  action: runRequest({
    request: ResourceApi.createRetourOrder({ key: nr }),
    onSuccess: showToast({ message: "zib.createRetour.success" }),
  }),
});

/** What a user may wait for, read for those who may wait. */
export const waitingReasonsOfUser = () =>
  requestModel(ResourceApi.getWaitingReasons({}), {
    dependsOn: [roleAccessItemsModel()],
    loadDataCondition: (rights) => hasAccessRight(rights, "ZIB.START_WAITING"),
  });
export const startWaitingEntry = (
  { nr }: Order,
  rights: readonly RoleAccessItem[],
  waitingReasons: Readable<WaitingReason[] | undefined>,
  startWaitingDialog: Dialog<{ currentWorkOrder?: string }>,
): ButtonOptions | Nothing =>
  hasAccessRight(rights, "ZIB.START_WAITING") && {
    id: "wait",
    label: "zib.start-wait.action",
    isEnabled: bound([waitingReasons], (reasons) => !!reasons?.length),
    disabledDescription: "zib.start-wait.action.disabled.description",
    action: openDialog({ dialog: startWaitingDialog, parameter: { currentWorkOrder: nr } }),
  };
