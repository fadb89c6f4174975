import {
  closeDialog,
  type DataModel,
  observeActive,
  requestModel,
  showToast,
  text,
} from "#platform";
import type { Reads } from "#platform/views/reads.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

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
  observeActive(
    [values.delivery],
    (delivery) =>
      delivery === null && [
        closeDialog(),
        showToast({ message: text("zib.noLongerAvailable", key), type: "INFO" }),
      ],
  );
  return [values.delivery, ...shownBeside];
}
