import {
  actionBar,
  callbackAction,
  closeDialog,
  type DialogView,
  dialogView,
  observe,
  requestModel,
  runRequest,
  setDialogValue,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Order, TransportType } from "#services/orders/orders.ts";
import { type EditOrderRequest, ResourceApi } from "#services/resources/resource-api.ts";
import { tellOutcome } from "../../commands.ts";
import { endField, priorityField, remarkField, transportTypeField } from "../create/fields.ts";
import { choicesOfNewOrder, type NewOrder } from "../create/new-order.ts";

/** Changes an order that nobody works on yet. */
export function EditOrderDialog(values: NewOrder, { order }: { order: Order }): DialogView {
  values.positions = requestModel(MasterDataApi.getAllPositions({ useCase: "CREATEORDER" }));
  values.transportTypes = requestModel(MasterDataApi.getTransportTypes({}));
  values.selectedEnd.value = order.endPosition;
  values.selectedPriority.value = order.priority;
  values.remark.value = order.remark;
  const { selectedTransportType: type } = values;
  observe(
    [values.transportTypes],
    (types) => !type.value && setDialogValue(type, typeOf(order, types)),
  );
  return dialogView({
    id: "edit-order",
    header: { title: "zib.edit-order.title", subTitle: order.nr },
    reads: choicesOfNewOrder(values),
    content: [
      endField(values),
      transportTypeField(values),
      priorityField(values, !!order.priority),
      remarkField(values),
    ],
    footer: actionBar({
      id: "actionbar",
      actions: [
        {
          id: "save",
          label: "zib.saveChanges",
          primary: true,
          isEnabled: values.isComplete,
          action: callbackAction(() =>
            runRequest({
              request: ResourceApi.editOrder({
                key: order.key,
                orderEditRequest: changesOf(values, order),
              }),
              onSuccess: (answer) => [closeDialog(), tellOutcome(answer, "zib.order.edit.success")],
            }),
          ),
        },
      ],
    }),
  });
}

/** An order knows the name of its type alone. It keeps one that is not offered for new orders. */
function typeOf(
  { orderType, workOrderType = "MOVE" }: Order,
  types: readonly TransportType[] | null | undefined,
) {
  const name = orderType?.name;
  const kept = name ? { code: "", name, orderType: workOrderType } : undefined;
  return types?.find((type) => type.name === name) ?? kept;
}

/** What the office has changed meanwhile stays, unless the user has changed it, too. */
function changesOf(values: NewOrder, order: Order): EditOrderRequest {
  const end = values.selectedEnd.value?.code;
  const type = values.selectedTransportType.value ?? undefined;
  const priority = values.selectedPriority.value ?? undefined;
  const remark = values.remark.value ?? "";
  return {
    end: end === order.endPosition?.code ? undefined : end,
    transportType: type?.name === order.orderType?.name ? undefined : type,
    priority: priority === order.priority ? undefined : priority,
    remark: remark === (order.remark ?? "") ? undefined : remark,
  };
}
