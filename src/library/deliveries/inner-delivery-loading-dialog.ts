import {
  actionBar,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  paragraph,
  radioList,
  requestModel,
  runRequest,
  showToast,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import type { Delivery, DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { formatDisplayName } from "../formatters.ts";
import { followAction } from "./delivery-page.ts";

interface InnerDeliveryLoadingValues {
  dialogQuery?: { handlingStates: CodeAndName[] };
  selectedLoadingState?: CodeAndName | null;
}

/** Goods were moved inside the plant: how full the unit is now goes along with the end of the action. */
export function InnerDeliveryLoadingDialog(
  values: DialogValues<InnerDeliveryLoadingValues>,
  { delivery, action }: { delivery: Delivery; action: DeliveryAction },
): DialogView {
  const { dialogQuery, selectedLoadingState } = values;
  values.dialogQuery = requestModel(
    DeliveryApi.getInnerDeliveryLoadingState({ transportId: delivery.key }),
  );
  const complete = runRequest({
    request: DeliveryApi.deliveryActionCompleted({
      key: action.key,
      newLoadingState: selectedLoadingState.member("code"),
    }),
    onSuccess: (answer) => [
      closeDialog(),
      // The page of the delivery has nothing left to do.
      answer?.allActionFinished && closeDialog(),
      showToast({ message: "zib.inner-delivery-loading-dialog.action-complete-button.success" }),
    ],
  });
  return dialogView({
    id: "inner-delivery-loading-dialog",
    header: { title: "zib.inner-delivery-loading-dialog.header.title" },
    reads: [followAction(delivery, action), whileMissing(dialogQuery)],
    content: [
      paragraph({
        id: "one-line-primary",
        text: "zib.inner-delivery-loading-dialog.loading-state.text",
      }),
      radioList<CodeAndName>({
        id: "loading-state-select",
        items: dialogQuery.member("handlingStates"),
        title: formatDisplayName,
        data: selectedLoadingState,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "inner-delivery-loading-actionbar",
      actions: [
        {
          id: "action-complete-button",
          label: "zib.inner-delivery-loading-dialog.action-complete-button.label",
          primary: true,
          isEnabled: selectedLoadingState,
          action: complete,
        },
        {
          id: "cancel-button",
          label: "zib.inner-delivery-loading-dialog.cancel-button.label",
          action: closeDialog(),
        },
      ],
    }),
  });
}
