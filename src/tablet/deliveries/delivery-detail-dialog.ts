import { type DeliveryValues, followDelivery } from "#library/deliveries/delivery-page.ts";
import { deliveryRibbon, deliveryStateColor } from "#library/deliveries/presentation.ts";
import { displayNameOf } from "#library/formatters.ts";
import {
  actionBar,
  badge,
  bound,
  type CardEntry,
  type Control,
  cardList,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  formatDateTime,
  type Icon,
  outputField,
  roleAccessItemsModel,
  row,
  type TextSource,
  text,
} from "#platform";
import type { Color } from "#services/basics.ts";
import { currentDeliveryAction } from "#services/deliveries/allowed-actions.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { FeatureFlag } from "#services/session/session.ts";
import {
  deliveryStateWithPositionText,
  type LoadingSites,
  switchToList,
  switchToOverview,
} from "./board.ts";
import { deliveryActionButtons } from "./delivery-action-bar.ts";

/** One delivery of the board: its actions side by side, and what can be done next. */
export function DeliveryDetailDialog(
  values: DialogValues<DeliveryValues>,
  { deliveryKey, loadingSites }: { deliveryKey: string; loadingSites: LoadingSites },
): DialogView {
  const reads = followDelivery(values, deliveryKey);
  const { delivery } = values;
  return dialogView({
    id: "delivery-detail-dialog",
    reads,
    hideBackButton: true,
    header: {
      title: bound([delivery], (shown) => shown?.nr || deliveryKey),
      left: [switchToList(), switchToOverview()],
      ribbon: bound([delivery], deliveryRibbon),
    },
    content: bound([delivery], (shown) =>
      shown ? deliveryDetailContent(shown, loadingSites) : [],
    ),
    footer: actionBar({
      id: "delivery-action",
      actions: bound(
        [
          delivery,
          featureFlagModel(FeatureFlag.DELIVERYDIRECTENTRY),
          featureFlagModel(FeatureFlag.DELVIERYCALLNEXTPOSITION),
          roleAccessItemsModel(),
        ],
        (shown, entersDirectly, callsNextPosition, rights) =>
          shown &&
          deliveryActionButtons(shown, delivery, { entersDirectly, callsNextPosition }, rights),
      ),
    }),
  });
}

function deliveryDetailContent(delivery: Delivery, loadingSites: LoadingSites): Control[] {
  const { deliveryType, priority, supplier, referenceNumber, remark } = delivery;
  const actions = delivery.actions?.filter(({ actionState }) => actionState !== "DELETED") ?? [];
  const current = currentDeliveryAction(actions);
  return [
    cardList({
      id: "actions",
      cards: actions.map((action) => actionCard(action, delivery, action === current)),
    }),
    row({
      align: "start",
      content: [
        badge({
          id: "delivery-state",
          label: "zib.state",
          value: deliveryStateWithPositionText(delivery, loadingSites),
          color: deliveryStateColor(delivery),
        }),
        outputField({ id: "deliveryType", label: "zib.DeliveryType", value: deliveryType?.name }),
        outputField({
          id: "priority",
          label: "zib.priority",
          value: priority && `Priority.${priority}`,
        }),
        outputField({ id: "carrier", label: "zib.supplier", value: supplier }),
      ],
    }),
    outputField({ id: "referenceNumber", label: "zib.referenceNumber", value: referenceNumber }),
    outputField({ id: "remark", label: "zib.remark", value: remark }),
  ];
}

// ---- The cards of the actions

const actionCard = (action: DeliveryAction, delivery: Delivery, isCurrent: boolean): CardEntry => ({
  id: action.key,
  title: `zib.ActionType.${action.actionType}`,
  subtitle: displayNameOf(action.position),
  additionalInfo: actionPlannedText(action),
  icon: deliveryActionIcon(action, delivery, isCurrent),
  color: deliveryActionColor(action, delivery, isCurrent),
});

function actionPlannedText({ actionState, plannedStart }: DeliveryAction): TextSource {
  const time = formatDateTime(plannedStart);
  return actionState === "OPEN" ? text("ACTION.PLANNEDON", time) : time;
}

export function deliveryActionColor(
  { actionState }: DeliveryAction,
  { locked, deliveryState }: Delivery,
  isCurrent: boolean,
): Color {
  if (isCurrent && locked) return "dark-orange";
  if (actionState === "COMPLETED") return "green";
  if (!isCurrent) return "light-grey";
  if (actionState === "INPROGRESS") return "dark-blue";
  if (deliveryState === "CALLED") return "light-blue";
  return deliveryState === "ATPOSITION" ? "light-purple" : "light-grey";
}

function deliveryActionIcon(
  { key, actionState }: DeliveryAction,
  { deliveryState }: Delivery,
  isCurrent: boolean,
): Icon | undefined {
  const id = `action-icon-${key}`;
  if (actionState === "COMPLETED") return { id, glyph: "check" };
  if (!isCurrent) return undefined;
  if (deliveryState === "CALLED") return { id, glyph: "forward" };
  return deliveryState === "ACTIONINPROGRESS" ? { id, glyph: "play" } : undefined;
}
