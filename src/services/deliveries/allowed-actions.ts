// What may be done with a delivery now. Most backends say it; for one that doesn't, this table does.
import type { Delivery, DeliveryAction, DeliveryActionFlag } from "./deliveries.ts";

/** The first that is not done yet. An open one may stand before the one at work. */
export const currentDeliveryAction = (
  actions: readonly DeliveryAction[] | null | undefined,
): DeliveryAction | undefined =>
  actions?.find(({ actionState }) => actionState === "OPEN" || actionState === "INPROGRESS");

type Rule = (delivery: Delivery, next: DeliveryAction | undefined) => boolean;

const isOver: Rule = ({ deliveryState }) =>
  ["COMPLETED", "CANCELLED", "DELETED"].includes(deliveryState);

/** A truck that has its position is called only to another one. */
const canBeCalled: Rule = ({ locked, deliveryState, currentPosition }, next) => {
  if (locked || next?.actionState !== "OPEN") return false;
  return deliveryState === "ATPOSITION"
    ? !!next.position && next.position.code !== currentPosition
    : deliveryState === "ATPLANT" || deliveryState === "ACTIONFINISHED";
};

const rules: Record<DeliveryActionFlag, Rule> = {
  CALL: canBeCalled,
  ARRIVEPOSITION: ({ deliveryState }) => ["ATPLANT", "CALLED"].includes(deliveryState),
  NEXTACTIONSTART: ({ deliveryState }, next) =>
    next?.actionState === "OPEN" && ["ATPLANT", "CALLED", "ATPOSITION"].includes(deliveryState),
  ACTIONSTOP: ({ deliveryState }) => deliveryState === "ACTIONINPROGRESS",
  ENABLELOCK: (delivery, next) => !delivery.locked && !isOver(delivery, next),
  ENABLEUNLOCK: ({ locked }) => !!locked,
  SHOWLOCKDIALOG: () => true,
  INMYWORKAREA: ({ atMyWorkingArea }) => atMyWorkingArea !== false,
};

export function isDeliveryActionAllowed(delivery: Delivery, flag: DeliveryActionFlag): boolean {
  const { allowedActions, actions } = delivery;
  return allowedActions?.includes(flag) ?? rules[flag](delivery, currentDeliveryAction(actions));
}
