import {
  actionBar,
  bound,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  paragraph,
  requestModel,
  runRequest,
  select,
  showToast,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import type { DeliveryAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { displayNameOf, formatDisplayName } from "../formatters.ts";

interface CallNextPositionValues {
  positions?: CodeAndName[];
  selectedPosition?: CodeAndName | null;
}

/** Calls the truck to where its next action is planned, or to another position. */
export const callNextPositionDialog =
  (title: string) =>
  (
    values: DialogValues<CallNextPositionValues>,
    { deliveryKey, nextAction }: { deliveryKey: string; nextAction: DeliveryAction },
  ): DialogView => {
    const { positions, selectedPosition } = values;
    values.positions = requestModel(
      DeliveryApi.getCallActionPositions({ action: nextAction.key }, 300),
    );
    selectedPosition.value = nextAction.positionSlot ?? nextAction.position;
    return dialogView({
      id: "delivery-call-nextpos-dialog",
      header: { title },
      reads: [positions],
      content: [
        paragraph({ id: "one-line-primary", text: "zib.DeliveryCall.wheretocall" }),
        select<CodeAndName>({
          id: "next-position",
          label: "zib.DeliveryCall.Position",
          items: positions,
          title: formatDisplayName,
          data: selectedPosition,
          required: true,
        }),
      ],
      footer: actionBar({
        id: "delivery-call-nextpost-actionbar",
        actions: [
          {
            id: "call-next-pos-button",
            label: title,
            // The planned position counts although the list may not offer it: the button says where the truck will go.
            description: bound([selectedPosition], displayNameOf),
            primary: true,
            isEnabled: selectedPosition,
            action: runRequest({
              request: DeliveryApi.callNextPos({
                key: deliveryKey,
                deliveryCallRequest: {
                  nextPosition: selectedPosition.member("code"),
                  nextAction: nextAction.key,
                },
              }),
              onSuccess: [
                closeDialog(),
                showToast({ message: "zib.DeliveryCall.confirmCallDeliverySuccessfull" }),
              ],
            }),
          },
        ],
      }),
    });
  };
