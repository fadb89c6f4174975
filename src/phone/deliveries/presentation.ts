// How the phone words a delivery.

import { asRelativeTime, dueTimeOf, positionOfState } from "#library/deliveries/presentation.ts";
import { type TextSource, text } from "#platform";
import type { DateTime } from "#services/basics.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";

/** The state, with the position that it is about. */
export function translateDeliveryState(delivery: Delivery): TextSource {
  const position = positionOfState(delivery);
  return text(`zib.deliveryState.${delivery.deliveryState}${position ? ".pos" : ""}`, position);
}

/** The backend may put a delivery elsewhere in the order of times. */
export const getRelevantTime = (delivery: Delivery): DateTime | undefined =>
  delivery.relevantSortingTime ?? dueTimeOf(delivery);
export const deliveryRelevantTime = (delivery: Delivery): TextSource =>
  asRelativeTime(getRelevantTime(delivery));

/** Buttons are small: a long name gives way to a general word. */
export const shortActionName = ({ name }: DeliveryAction): string =>
  !name || name.length > 10 ? "zib.action" : name;
