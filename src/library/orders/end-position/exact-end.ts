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
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { allPositions } from "../../selects.ts";
import { secondaryDescription } from "../presentation.ts";
import { type EndChoice, endPositionSelect, positionScan, slotInput } from "./end-fields.ts";
import { hasRequiredSlotInput, hasVirtualEndPosition } from "./end-position.ts";

export interface UpdateEndPositionValues {
  order?: Order;
  position?: Position | null;
  slot?: number | null;
}
export interface UpdateEndPositionParameters {
  orderKey: string;
  /** The code of the planned end position. */
  masterPositionKey?: string;
  /** The lane is settled, its slot has to be told. */
  laneWithRequiredSlotInput?: boolean;
}

/** Fields for the exact place within the planned one, and whether they hold one. */
export function updateEndPositionForm(
  values: DialogValues<UpdateEndPositionValues>,
  { orderKey, masterPositionKey, laneWithRequiredSlotInput }: UpdateEndPositionParameters,
): { content: Readable<Control[]>; endpositionValidation: Readable<boolean> } {
  values.order = requestModel(ResourceApi.getOrder({ key: orderKey })).member(0);
  const children = requestModel(
    MasterDataApi.getPositionChildren({ master: masterPositionKey ?? "" }),
  );
  const all = allPositions();
  const positions = bound([values.order, children, all], (order, answer, every) => {
    if (hasVirtualEndPosition(order)) return every;
    const planned = order?.endPosition ? [order.endPosition] : [];
    return !laneWithRequiredSlotInput && answer?.children.length ? answer.children : planned;
  });
  const choice: EndChoice = { positions, position: values.position, slot: values.slot };
  // Where there is nothing to choose, nobody has to.
  const presetOnly = () => {
    if (!children.value) return; // until then the block itself stands there
    const [only, ...others] = positions.value ?? [];
    return (
      only && !others.length && !values.position.value && setDialogValue(values.position, only)
    );
  };
  observe([values.order], presetOnly);
  observe([children], presetOnly);

  const endpositionValidation = bound(
    [positions, values.position, values.slot],
    (offered, position, slot) => {
      const isOffered = offered?.some(({ code }) => code === position?.code);
      return !!isOffered && (!laneWithRequiredSlotInput || (slot ?? 0) > 0);
    },
  );
  const content = bound([values.order], (order) => [
    ...(order?.handlingUnit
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
    slotInput(choice, featureFlagModel("SETENDPOSITIONHIDESLOT")),
  ]);
  return { content, endpositionValidation };
}

// ---- The dialog

interface Parameters extends UpdateEndPositionParameters {
  /** Follows with the place where the order ends; the dialog is still open then. */
  finish: (order: Order, finishOrderData: FinishOrderData) => Action;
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
    parameter: {
      orderKey: order.key,
      masterPositionKey: order.endPosition?.code,
      laneWithRequiredSlotInput: hasRequiredSlotInput(order) && !hasVirtualEndPosition(order),
      finish,
    },
  }),
});

function UpdateEndPositionDialog(
  values: DialogValues<UpdateEndPositionValues>,
  { finish, ...parameters }: Parameters,
): DialogView {
  const { content, endpositionValidation } = updateEndPositionForm(values, parameters);
  return dialogView({
    id: "update-end-position-dialog",
    header: { title: "zib.updateEndpositionDialog.title" },
    content,
    footer: actionBar({
      id: "update-end-position-bar",
      actions: [
        {
          id: "finish-order",
          label: "zib.confirmEndposition",
          primary: true,
          isEnabled: endpositionValidation,
          action: callbackAction(() => {
            const order = values.order.value;
            return (
              order &&
              finish(order, {
                key: order.key,
                lastStep: true,
                alternativeTarget: values.position.value?.code,
                alternativeSlot: values.slot.value || undefined,
              })
            );
          }),
        },
      ],
    }),
  });
}
