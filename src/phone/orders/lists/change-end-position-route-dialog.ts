import { endSlotInput } from "#library/orders/end-position/end-fields.ts";
import { positionSelect } from "#library/selects.ts";
import {
  type Action,
  bound,
  button,
  closeDialog,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  hiddenUnlessRight,
  requestModel,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";

interface ChangeEndPositionRouteValues {
  alternativeTarget?: { positions: Position[] };
  selectedEndPosition?: Position | null;
  selectedEndSlot?: number | null;
}

/** Another place for everything that a tour unloads here. */
export function ChangeEndPositionRouteDialog(
  values: DialogValues<ChangeEndPositionRouteValues>,
  {
    order,
    onChosen,
  }: { order: Order; onChosen: (position: Position, slot: number | undefined) => Action },
): DialogView {
  const { selectedEndPosition, selectedEndSlot } = values;
  values.alternativeTarget = requestModel(
    TransportOrderApi.getAlternativeTarget({ key: order.key }),
  );
  const title = "zib.change-end-position-route-dialog.title";
  return dialogView({
    id: "change-end-position-route-dialog",
    header: { title },
    reads: [whileMissing(values.alternativeTarget)],
    content: [
      heading({
        id: "select-position",
        text: "zib.change-end-position-route-dialog.select-position.label",
      }),
      positionSelect({
        id: "end-position",
        label: "zib.newEndPosition",
        items: bound([values.alternativeTarget], (answer) => answer?.positions),
        sheetTitle: title,
        data: selectedEndPosition,
        required: true,
      }),
      endSlotInput(
        { position: selectedEndPosition, slot: selectedEndSlot },
        { hidden: hiddenUnlessRight("ZIB.ZJ.END_SLOT") },
      ),
    ],
    footer: button({
      id: "end-button",
      label: "zib.change-end-position-route-dialog.end-button.label",
      primary: true,
      isEnabled: selectedEndPosition,
      action: conditionalAction([selectedEndPosition, selectedEndSlot], (position, slot) => [
        closeDialog({ closeModalSession: true }),
        position && onChosen(position, slot ?? undefined),
      ]),
    }),
  });
}
