import { type DataModel, observeActive, requestModel } from "#platform";
import type { Reads } from "#platform/views/reads.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { closeAsGone, whileThere } from "../one-of-a-list.ts";

export interface DeliveryValues {
  delivery?: Delivery | null;
}

/** What a page of one delivery shows. When the office has taken the delivery away, it closes with a word. */
export function followDelivery(
  values: { delivery: DataModel<Delivery | null | undefined> },
  key: string,
  shownBeside: Reads = [],
): Reads {
  values.delivery = requestModel(DeliveryApi.getDelivery({ key }));
  whileThere(values.delivery, key);
  return [values.delivery, ...shownBeside];
}

/** The same for a page that ends one of its actions, as soon as that has ended otherwise. */
export function followAction(delivery: Delivery, { key, name, actionState }: DeliveryAction) {
  const now = requestModel(DeliveryApi.getDelivery({ key: delivery.key }), {
    fallbackValue: delivery,
    isKnown: true,
  });
  observeActive([now], (read) => {
    const isOpen = read?.actions?.some((one) => one.key === key && one.actionState === actionState);
    return !isOpen && closeAsGone(name ?? key);
  });
  return now;
}
