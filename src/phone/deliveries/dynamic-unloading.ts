// Unloading here what was planned for other places of the plant.

import { displayNameOf } from "#library/formatters.ts";
import { isBlankText } from "#library/search.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  cancelPopover,
  captionText,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  openPopover,
  outputField,
  paragraph,
  popoverView,
  requestModel,
  returnToDialog,
  runRequest,
  type TextSource,
  text,
  textArea,
  textLabel,
} from "#platform";
import type {
  Delivery,
  DeliveryAction,
  DeliveryMaterial,
  OtherUnloadingAction,
} from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { CurrentDeliveriesDialog } from "../openers.ts";

/** An action that may take over material of others. */
export const takesOtherMaterial = (action: DeliveryAction | null | undefined): boolean =>
  action?.actionType === "Unloading" &&
  !!action.actionProperties?.includes("CONTAINSDYNAMICUNLOADING");

export const isDynamicUnloadingInProgress = (
  delivery: Delivery | null | undefined,
  action: DeliveryAction | null | undefined,
  isSwitchedOn: boolean,
): boolean =>
  delivery?.deliveryState === "ACTIONINPROGRESS" &&
  action?.actionState === "INPROGRESS" &&
  takesOtherMaterial(action) &&
  isSwitchedOn;

/** What is to be unloaded here but belongs elsewhere. */
export const materialsOfOtherBookObjects = ({
  bookObject,
  materials = [],
}: DeliveryAction): DeliveryMaterial[] =>
  bookObject
    ? materials.filter((one) => one.bookObject && one.bookObject.code !== bookObject.code)
    : [];

interface UnloadingParameters {
  action: DeliveryAction;
  delivery: Delivery;
}

/** Tells how much that is. Once the action is at work, a tap ends it. */
export function dynamicUnloadingMaterialsItem(
  { action, delivery }: UnloadingParameters,
  clickable: boolean,
): Control {
  const materials = materialsOfOtherBookObjects(action);
  return listItem({
    id: "dynamic-unloading-materials-item",
    title: text("zib.delivery.dynamicunloading.plannedUnloadingWithNumber", materials.length),
    shortText: materials
      .map(({ bookObject }) => displayNameOf(bookObject))
      .filter(Boolean)
      .join(","),
    action: clickable ? openUnloadingStop({ action, delivery }) : undefined,
  });
}
export const openUnloadingStop = (parameter: UnloadingParameters): Action =>
  openDialog({ dialog: DynamicUnloadingStopDialog, parameter });

const transportId = ({ key }: Delivery): TextSource => text("zib.delivery.transportId", key);

// ---- Taking over

/** Takes the material of other actions over into the one at work. */
export function DynamicUnloadingManualConfirmDialog(
  values: DialogValues<{
    otherUnloadingActions?: OtherUnloadingAction[];
    multiSelectedItems?: OtherUnloadingAction[];
  }>,
  { action, delivery }: UnloadingParameters,
): DialogView {
  const { otherUnloadingActions, multiSelectedItems } = values;
  values.otherUnloadingActions = requestModel(
    DeliveryApi.getOtherUnloadingActions({ action: action.key }),
  );
  return dialogView({
    id: "dynamic-unloading-manual-confirm-dialog",
    header: { title: "zib.delivery.otherunloading", subTitle: transportId(delivery) },
    reads: [otherUnloadingActions],
    content: [
      textLabel({
        id: "primary-header",
        text: "zib.delivery.dynamicunloading.plannedUnloading",
      }),
      list<OtherUnloadingAction>({
        id: "dynamic-unloading-other-actions-list",
        data: otherUnloadingActions,
        selectable: "several",
        selectedItems: multiSelectedItems,
        listItem: ({ bookObject, loadingQuantity, loadingUnit, materials = [] }) =>
          listItem({
            title: displayNameOf(bookObject),
            shortText: text(
              "zib.delivery.loadingUnitQuantityAndMaterialNrs",
              loadingQuantity,
              loadingUnit,
              materials.map(({ key }) => key).join(","),
            ),
          }),
      }),
    ],
    footer: actionBar({
      id: "delivery-action-bar",
      actions: [
        {
          id: "dynamic-unloading-manual-confirm",
          label: text("zib.delivery.delegateUnloading", displayNameOf(action.position)),
          primary: true,
          isEnabled: bound([multiSelectedItems], (chosen) => !!chosen?.length),
          action: conditionalAction([multiSelectedItems], (chosen) =>
            runRequest({
              request: DeliveryApi.actionDelegateMaterialRequest({
                actionDelegateMaterialRequestRequest: {
                  preventDynamicUnloadingRules: true,
                  source: (chosen ?? []).map(({ key }) => key),
                  target: action.key,
                },
              }),
              onSuccess: returnToDialog({ dialogId: "delivery-detail-dialog" }),
            }),
          ),
        },
      ],
    }),
  });
}

// ---- The end of the action

/** Ends the action at work. What was not unloaded needs a reason. */
export function DynamicUnloadingStopDialog(
  values: DialogValues<{ materials?: DeliveryMaterial[]; multiSelectedItems?: DeliveryMaterial[] }>,
  { action, delivery }: UnloadingParameters,
): DialogView {
  const { materials, multiSelectedItems } = values;
  values.materials = requestModel(DeliveryApi.getMaterialsForActionStop({ action: action.key }));
  const stop = conditionalAction([materials, multiSelectedItems], (all, chosen) => {
    const handled = chosen?.map(({ key }) => key) ?? [];
    const keys = all?.map(({ key }) => key) ?? [];
    const unhandled = keys.filter((key) => !handled.includes(key));
    const stopWith = (reason: string | null) => stopAction(action.key, reason, handled, unhandled);
    return unhandled.length
      ? openPopover({ popover: restUnloadingReasonPopover, parameters: { stopWith } })
      : stopWith(null);
  });
  return dialogView({
    id: "dynamic-unloading-stop-dialog",
    header: {
      title: "zib.delivery.dynamicunloading.plannedUnloading",
      subTitle: transportId(delivery),
    },
    reads: [materials],
    content: [
      outputField({
        id: "centered",
        label: "zib.message",
        value: "zib.delivery.dynamicunloading.confirmunloading",
      }),
      textLabel({
        id: "primary-header",
        text: "zib.delivery.dynamicunloading.plannedUnloading",
      }),
      list<DeliveryMaterial>({
        id: "dynamic-unloading-materials",
        data: materials,
        selectable: "several",
        selectedItems: multiSelectedItems,
        listItem: ({ key, bookObject, loadingQuantity, loadingUnit }) =>
          listItem({
            title: displayNameOf(bookObject),
            shortText: text(
              "zib.delivery.loadingUnitQuantityAndMaterialNr",
              loadingQuantity,
              loadingUnit?.description || loadingUnit?.code,
              key,
            ),
          }),
      }),
    ],
    footer: actionBar({
      id: "delivery-action-bar",
      actions: [
        {
          id: "restunloading-confirm",
          label: "zib.delivery.dynamicunloading.confirmRest",
          primary: true,
          // Without the list nobody knows what is left in the truck.
          isEnabled: bound([materials], (all) => !!all),
          action: stop,
        },
      ],
    }),
  });
}

const stopAction = (
  action: string,
  reason: string | null,
  dynamicUnloadingMaterialsHandled: string[],
  dynamicUnloadingMaterialsUnhandled: string[],
): Action =>
  runRequest({
    request: DeliveryApi.actionStopAndMaterialRequestResolve({
      actionStopAndMaterialRequestResolveRequest: {
        action,
        reason,
        dynamicUnloadingMaterialsHandled,
        dynamicUnloadingMaterialsUnhandled,
      },
    }),
    onSuccess: openDialog({ dialog: CurrentDeliveriesDialog, transition: "root" }),
  });

const restUnloadingReasonPopover = (
  { reason }: DialogValues<{ reason?: string | null }>,
  { stopWith }: { stopWith: (reason: string) => Action },
) =>
  popoverView({
    id: "restunloading-reason",
    header: {},
    content: [
      paragraph({
        id: "output-header",
        text: "zib.delivery.dynamicunloading.plannedUnloading",
      }),
      captionText({
        id: "output-header",
        text: "zib.delivery.dynamicunloading.unselectedmaterialinfo",
      }),
      textArea({
        id: "delivery-remark",
        label: "zib.delivery.dynamicunloading.reason",
        data: reason,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "popover-action",
      actions: [
        { id: "cancel", label: "zib.cancel", action: cancelPopover() },
        {
          id: "save",
          label: "zib.save",
          primary: true,
          isEnabled: bound([reason], (words) => !isBlankText(words)),
          // Goes with the dialog once that is done; after a refusal the reason is still there.
          action: conditionalAction([reason], (words) => stopWith(words ?? "")),
        },
      ],
    }),
  });
