import {
  type Action,
  closeDialog,
  type DataModel,
  type DialogView,
  observeActive,
  readAgain,
  requestModel,
  showToast,
  text,
} from "#platform";
import type { AnyModel } from "#platform/models/model.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

export interface DeliveryValues {
  delivery?: Delivery | null;
}

/**
 * What a page of one delivery does by itself. All that it shows is read again when the user pulls or comes back; when
 * the office has taken the delivery away, the page closes with a word.
 */
export function followDelivery(
  values: { delivery: DataModel<Delivery | null | undefined> },
  key: string,
  shownBeside: readonly AnyModel[] = [],
): { reload: Action } & Pick<DialogView, "reads"> {
  values.delivery = requestModel(DeliveryApi.getDelivery({ key }));
  observeActive(
    [values.delivery],
    (delivery) =>
      delivery === null && [
        closeDialog(),
        showToast({ message: text("zib.noLongerAvailable", key), type: "INFO" }),
      ],
  );
  const reads = [values.delivery, ...shownBeside];
  return { reload: readAgain, reads };
}
