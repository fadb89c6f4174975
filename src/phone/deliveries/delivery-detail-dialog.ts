import { followDelivery } from "#library/deliveries/delivery-page.ts";
import { deliveryRibbon } from "#library/deliveries/presentation.ts";
import {
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  requestModel,
  roleAccessItemsModel,
} from "#platform";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { type DeliveryPage, deliveryActionButtons } from "./delivery-action-bar.ts";
import { type DeliveryDetailValues, deliveryDetailContent } from "./delivery-detail-content.ts";
import { deliveryMenu } from "./delivery-menu.ts";
import type { GateTaskStep } from "./delivery-rows.ts";

export interface DeliveryDetailParameters {
  deliveryKey: string;
  clientState: GateTaskStep;
  deliveryUseCheckLists?: boolean;
  showResourceActions?: boolean;
}

/** All about one delivery, and what can be done with it in this step of the work. */
export function DeliveryDetailDialog(
  values: DialogValues<DeliveryDetailValues>,
  parameters: DeliveryDetailParameters,
): DialogView {
  const { deliveryKey, clientState, deliveryUseCheckLists, showResourceActions } = parameters;
  const { checkLists, resourceActions } = values;
  const reads = followDelivery(values, deliveryKey, [checkLists, resourceActions]);
  if (deliveryUseCheckLists)
    values.checkLists = requestModel(DeliveryApi.getCheckLists({ delivery: deliveryKey }));
  if (showResourceActions)
    values.resourceActions = requestModel(
      DeliveryApi.getResourceActions({ delivery: deliveryKey }),
    );
  const { delivery } = values;
  const page: DeliveryPage = { delivery, clientState };

  return dialogView({
    id: "delivery-detail-dialog",
    reads,
    header: {
      title: bound([delivery], (shown) => shown?.nr || shown?.key || deliveryKey),
      ribbon: bound([delivery], deliveryRibbon),
      contextMenu: bound(
        [delivery, featureFlagModel(FeatureFlag.DELIVERYSHOWLOADINGSCHEME), roleAccessItemsModel()],
        (shown, showsLoadingScheme, rights) =>
          shown && {
            actions: deliveryMenu(shown, page, { showsLoadingScheme, rights }),
          },
      ),
    },
    content: deliveryDetailContent(values, clientState),
    footer: actionBar({
      id: "delivery-action-bar",
      actions: bound(
        [
          delivery,
          featureFlagModel(FeatureFlag.ASSIGNWAITINGPOSITION),
          featureFlagModel(FeatureFlag.DELIVERYDIRECTENTRY),
          featureFlagModel(FeatureFlag.DELVIERYCALLNEXTPOSITION),
        ],
        (shown, assignsWaitingPosition, entersDirectly, callsNextPosition) =>
          shown &&
          deliveryActionButtons(shown, page, {
            assignsWaitingPosition,
            entersDirectly,
            callsNextPosition,
          }),
      ),
    }),
  });
}
