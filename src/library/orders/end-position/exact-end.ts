// The exact place for an order whose planned end is only a block, or a lane without a slot.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  observe,
  openDialog,
  outputField,
  type Readable,
  requestModel,
  setDialogValue,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import { allPositions } from "../../selects.ts";
import { secondaryDescription } from "../presentation.ts";
import { type EndChoice, endPositionSelect, endSlotInput, positionScan } from "./end-fields.ts";
import { hasRequiredSlotInput, hasVirtualEndPosition } from "./end-position.ts";

export interface UpdateEndPositionValues {
  position?: Position | null;
  slot?: number | null;
}

/** Fields for the exact place within the planned one, and whether they hold one. */
export function updateEndPositionForm(
  values: DialogValues<UpdateEndPositionValues>,
  order: Order,
): Pick<DialogView, "reads"> & { content: Control[]; endpositionValidation: Readable<boolean> } {
  const isAnywhere = hasVirtualEndPosition(order);
  /** The lane is settled, its slot has to be told. */
  const laneWithRequiredSlotInput = hasRequiredSlotInput(order) && !isAnywhere;
  const hidesSlot = featureFlagModel("SETENDPOSITIONHIDESLOT");
  const children = requestModel(
    MasterDataApi.getPositionChildren({ master: order.endPosition?.code ?? "" }),
  );
  const everywhere = allPositions();
  const positions = bound([children, everywhere], (answer, every) => {
    if (isAnywhere) return every;
    const planned = order.endPosition ? [order.endPosition] : [];
    return !laneWithRequiredSlotInput && answer?.children?.length ? answer.children : planned;
  });
  const choice: EndChoice = { positions, position: values.position, slot: values.slot };
  // Where there is nothing to choose, nobody has to. Before there is an answer the block itself stands there.
  observe([children], () => {
    const [only, ...others] = positions.value ?? [];
    return (
      only && !others.length && !values.position.value && setDialogValue(values.position, only)
    );
  });

  const endpositionValidation = bound(
    [positions, values.position, values.slot, hidesSlot],
    (offered, position, slot, isSlotHidden) => {
      const isOffered = offered?.some(({ code }) => code === position?.code);
      const needsSlot = laneWithRequiredSlotInput && !isSlotHidden;
      return !!isOffered && (!needsSlot || (slot ?? 0) > 0);
    },
  );
  const content = [
    ...(order.handlingUnit
      ? [
          textLabel({ id: "detail-information", text: "zib.detailInformation" }),
          outputField({
            id: "handling-unit",
            label: "zib.handlingunit",
            value: secondaryDescription(order),
          }),
        ]
      : []),
    textLabel({ id: "position-information", text: "zib.positionInformation" }),
    positionScan(choice),
    endPositionSelect(choice),
    endSlotInput(choice, { hidden: hidesSlot, required: laneWithRequiredSlotInput }),
  ];
  return {
    reads: [whileMissing(children), whileMissing(everywhere)],
    content,
    endpositionValidation,
  };
}

// ---- The dialog

interface Parameters {
  order: Order;
  /** Follows with the place where the order ends; the dialog is still open then. */
  finish: (finishOrderData: FinishOrderData) => Action;
}

/** For an order whose planned end is only a block, or a lane without a slot. */
export const finishAndSetEndPositionButton = (
  order: Order,
  finish: Parameters["finish"],
): ButtonOptions => ({
  id: "finish-and-set-endposition",
  label: "zib.finishAndSetEndposition",
  primary: true,
  action: openDialog({
    dialog: UpdateEndPositionDialog,
    parameter: { order, finish },
  }),
});

function UpdateEndPositionDialog(
  values: DialogValues<UpdateEndPositionValues>,
  { order, finish }: Parameters,
): DialogView {
  const { endpositionValidation, ...form } = updateEndPositionForm(values, order);
  return dialogView({
    id: "update-end-position-dialog",
    header: { title: "zib.updateEndpositionDialog.title" },
    ...form,
    footer: actionBar({
      id: "update-end-position-bar",
      actions: [
        {
          id: "finish-order",
          label: "zib.confirmEndposition",
          primary: true,
          isEnabled: endpositionValidation,
          action: callbackAction(() =>
            finish({
              key: order.key,
              lastStep: true,
              alternativeTarget: values.position.value?.code,
              alternativeSlot: values.slot.value || undefined,
            }),
          ),
        },
      ],
    }),
  });
}
