import {
  type Action,
  actionSequence,
  closeDialog,
  type DataModel,
  type DialogView,
  observeActive,
  reloadDialogValue,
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
): { reload: Action } & Pick<DialogView, "onShow" | "refreshAction"> {
  values.delivery = requestModel(DeliveryApi.getDelivery({ key }));
  observeActive(
    [values.delivery],
    (delivery) =>
      delivery === null && [
        closeDialog(),
        showToast({ message: text("zib.noLongerAvailable", key), type: "INFO" }),
      ],
  );
  const models = [values.delivery, ...shownBeside] as readonly DataModel<unknown>[];
  const reload = actionSequence(
    models.map((model) => reloadDialogValue(model)),
    { parallel: true },
  );
  return { reload, refreshAction: reload, onShow: (isFirst) => !isFirst && reload };
}
