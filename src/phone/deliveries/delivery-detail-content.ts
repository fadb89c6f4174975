import type { DeliveryValues } from "#library/deliveries/delivery-page.ts";
import {
  asRelativeTime,
  deliveryStateColor,
  minutesLeft,
} from "#library/deliveries/presentation.ts";
import { displayNameOf, formatDateTimeOrDash } from "#library/formatters.ts";
import { getColor, getIcon } from "#library/icons.ts";
import {
  badge,
  bound,
  type Control,
  captionText,
  type DialogValues,
  featureFlagModel,
  heading,
  listItem,
  type Nothing,
  navigationTile,
  openDialog,
  outputField,
  type Readable,
  row,
  type Source,
  type TextSource,
  text,
  textLabel,
} from "#platform";
import { currentDeliveryAction } from "#services/deliveries/allowed-actions.ts";
import type {
  Delivery,
  DeliveryAction,
  DeliveryActionType,
  ResourceAction,
} from "#services/deliveries/deliveries.ts";
import type { CheckList } from "#services/orders/check-lists.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { ChecklistOverviewDialog, ResourceActionOverviewDialog } from "../openers.ts";
import { GateTaskStep } from "./delivery-rows.ts";
import {
  DynamicUnloadingManualConfirmDialog,
  dynamicUnloadingMaterialsItem,
  isDynamicUnloadingInProgress,
  takesOtherMaterial,
} from "./dynamic-unloading.ts";
import { deliveryRelevantTime, getRelevantTime, translateDeliveryState } from "./presentation.ts";

export interface DeliveryDetailValues extends DeliveryValues {
  checkLists?: CheckList[];
  resourceActions?: ResourceAction[];
}
type Controls = (Control | Nothing)[];

export const deliveryDetailContent = (
  { delivery, checkLists, resourceActions }: DialogValues<DeliveryDetailValues>,
  clientState: GateTaskStep,
): Readable<Controls> =>
  bound(
    [
      delivery,
      checkLists,
      resourceActions,
      featureFlagModel(FeatureFlag.DELIVERYDETAILACTIONTIMES),
      featureFlagModel(FeatureFlag.DELIVERYDYNAMICUNLOADING),
    ],
    (shown, lists, resources, showsActionTimes, unloadsDynamically) => {
      if (!shown) return [];
      const action = currentDeliveryAction(shown.actions);
      return [
        stateAndTimes(shown, clientState, showsActionTimes),
        ...truckFields(shown),
        heading({
          id: "delivery-loading-details",
          text: "zib.loadingDetails",
          style: "form-header",
        }),
        nextAction(action),
        dynamicUnloading(shown, action, unloadsDynamically),
        action && openCheckLists(shown, lists),
        heading({
          id: "delivery-otherloading",
          text: "zib.otherLoadingActivities",
          style: "form-header",
        }),
        ...otherActions(shown, action, unloadsDynamically),
        ...resourcesAtWork(shown, resources),
      ];
    },
  );

const field = (id: string, label: string, value: TextSource): Control =>
  outputField({ id, label, value });
const inMinutes = (id: string, label: string, minutes: Source<number> | null | undefined) =>
  field(id, label, minutes != null && text("zib.timeMinutes", minutes));

/** What counts now may be the end of the action at work. */
function relevantTimeLabel(delivery: Delivery): string {
  const ends = [delivery.plannedEnd, currentDeliveryAction(delivery.actions)?.plannedEnd];
  const time = getRelevantTime(delivery);
  return time && ends.includes(time) ? "zib.plannedEnd" : "zib.plannedStart";
}

function stateAndTimes(
  delivery: Delivery,
  clientState: GateTaskStep,
  showsActionTimes: boolean,
): Control {
  const { depositPayed, priority, plannedEnd, plannedExit, plannedDuration } = delivery;
  return row({
    content: [
      badge({
        id: "delivery-state",
        label: "zib.state",
        value: translateDeliveryState(delivery),
        color: deliveryStateColor(delivery),
      }),
      clientState === GateTaskStep.EXIT
        ? field("delivery-planned-end", "zib.plannedEnd", asRelativeTime(plannedEnd))
        : field(
            "delivery-planned-start",
            relevantTimeLabel(delivery),
            deliveryRelevantTime(delivery),
          ),
      showsActionTimes
        ? inMinutes(
            "delivery-remaining-action-duration",
            "zib.delivery-detail.remaining-action-duration.label",
            delivery.currentActionDuration != null ? minutesLeft(delivery) : undefined,
          )
        : badge({
            id: "delivery-priority",
            label: "zib.priority",
            value: priority && `zib.priority.${priority}`,
            color: getColor("Priority", priority),
            icon: { id: "delivery-priority-icon", glyph: getIcon("Priority", priority) },
          }),
      showsActionTimes
        ? field(
            "delivery-planned-exit",
            "zib.delivery-detail.planned-exit.label",
            formatDateTimeOrDash(plannedExit),
          )
        : inMinutes(
            "delivery-planned-duration",
            "zib.plannedDuration",
            plannedDuration || undefined,
          ),
      depositPayed != null &&
        badge({
          id: "delivery-deposit",
          label: "zib.deposit",
          value: depositPayed ? "zib.payed" : "zib.notPayed",
          color: depositPayed ? "green" : "red",
          icon: { id: "delivery-deposit-icon", glyph: "coin" },
        }),
    ],
  });
}

const truckFields = ({ vehicleType, supplier, description, remark }: Delivery): Controls => [
  field("delivery-vehicle-type", "zib.vehicleType", vehicleType),
  field("delivery-supplier", "zib.supplier", supplier),
  !!description && field("delivery-description", "zib.description", description),
  field("delivery-remark", "zib.remark", remark),
];

// ---- Actions

function nextAction(action: DeliveryAction | undefined): Control {
  if (!action) return heading({ id: "no-action", text: "zib.noNextAction", style: "note" });
  const { name, position, loadingQuantity, loadingUnit, remark } = action;
  return listItem({
    title: text("zib.actionAtPosition", name, displayNameOf(position)),
    shortText:
      loadingQuantity && loadingUnit
        ? text("zib.loadingUnitQuantityAndRemark", loadingQuantity, loadingUnit, remark)
        : remark,
  });
}

function dynamicUnloading(
  delivery: Delivery,
  next: DeliveryAction | undefined,
  isSwitchedOn: boolean,
): Control | Nothing {
  const { currentAction } = delivery;
  if (currentAction && isDynamicUnloadingInProgress(delivery, currentAction, isSwitchedOn))
    return dynamicUnloadingMaterialsItem({ action: currentAction, delivery }, true);
  return (
    isSwitchedOn &&
    next?.actionState === "OPEN" &&
    takesOtherMaterial(next) &&
    dynamicUnloadingMaterialsItem({ action: next, delivery }, false)
  );
}

/** What is open beside the next action, and where. */
function otherActions(
  delivery: Delivery,
  next: DeliveryAction | undefined,
  unloadsDynamically: boolean,
): Controls {
  const { actions = [], currentAction } = delivery;
  const open = (type: DeliveryActionType) =>
    actions.filter(
      ({ key, actionType, actionState }) =>
        key !== next?.key && actionType === type && actionState === "OPEN",
    );
  const [unloading, loading] = [open("Unloading"), open("Loading")];
  if (!unloading.length && !loading.length)
    return [captionText({ id: "no-action", text: "zib.noOtherActions" })];
  const positionsOf = (others: DeliveryAction[]) =>
    others
      .map(({ position }) => displayNameOf(position))
      .filter(Boolean)
      .join(",");
  const takeOver =
    unloadsDynamically && currentAction?.actionType === "Unloading"
      ? openDialog({
          dialog: DynamicUnloadingManualConfirmDialog,
          parameter: { action: currentAction, delivery },
        })
      : undefined;
  return [
    unloading.length > 0 &&
      listItem({
        id: "delivery-detail-other-unloading-action",
        title: text("zib.moreUnLoadingActions", unloading.length),
        shortText: positionsOf(unloading),
        action: takeOver,
      }),
    loading.length > 0 &&
      listItem({
        title: text("zib.moreLoadingActions", loading.length),
        shortText: positionsOf(loading),
      }),
  ];
}

// ---- Pages that belong to the delivery

function openCheckLists({ key }: Delivery, lists: CheckList[] | undefined): Control | Nothing {
  const open = lists?.filter(({ checkListState }) => checkListState === "OPEN").length ?? 0;
  return (
    !!lists?.length &&
    navigationTile({
      id: "checklist-quantity-item",
      title: text("zib.delivery-detail.quantity-item.check-lists", open),
      quantity: open,
      state: open > 0 ? "UNREAD_MANDATORY" : "READ",
      action: openDialog({ dialog: ChecklistOverviewDialog, parameter: { delivery: key } }),
    })
  );
}

function resourcesAtWork({ key }: Delivery, resources: ResourceAction[] | undefined): Controls {
  if (!resources?.length) return [];
  return [
    textLabel({
      id: "resource-action-form-header",
      text: "zib.delivery-detail.form-header.resource-actions",
    }),
    navigationTile({
      id: "resource-action-quantity-item",
      title: "zib.delivery-detail.quantity-item.resource-actions",
      quantity: resources.length,
      state: "UNREAD",
      action: openDialog({ dialog: ResourceActionOverviewDialog, parameter: { delivery: key } }),
    }),
  ];
}
