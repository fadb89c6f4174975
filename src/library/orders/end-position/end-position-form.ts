// Choosing where an order ends: by scan, from a list, with or without a slot.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  callbackAction,
  conditionalAction,
  type DataModel,
  type DialogValues,
  dialogView,
  featureFlagModel,
  type Header,
  hiddenUnlessRight,
  modelOf,
  type Nothing,
  numberInput,
  observe,
  outputField,
  playFeedback,
  type Readable,
  requestModel,
  scanInput,
  setDialogValue,
  textLabel,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { parseScannedPosition } from "../../scanned-codes.ts";
import { allPositions, positionSelect } from "../../selects.ts";
import { secondaryDescription } from "../presentation.ts";
import { type EndPositionType, hasVirtualEndPosition, mayEndElsewhere } from "./end-position.ts";

interface Choice {
  positions: Readable<Position[] | undefined>;
  position: DataModel<Position | null | undefined>;
  slot: DataModel<number | null | undefined>;
}

/** A scan fills position and slot at once: "A12-7". */
function positionScan({ positions, position, slot }: Choice): Control {
  const scanned = modelOf<string | null | undefined>("");
  return scanInput({
    id: "end-position-scan",
    label: "zib.newEndPosition",
    data: scanned,
    action: callbackAction(() => {
      const found = parseScannedPosition(scanned.value, positions.value);
      return found.position
        ? [setDialogValue(position, found.position), setDialogValue(slot, found.slot)]
        : playFeedback({
            sound: "ERROR",
            userFeedback: { message: "bxl.actionScan.unknownValue", type: "ERROR" },
          });
    }),
  });
}
const endPositionSelect = ({ positions, position }: Choice): Control =>
  positionSelect({
    id: "end-position-select",
    label: "zib.newEndPosition",
    items: positions,
    data: position,
    required: true,
  });
const slotInput = ({ slot }: Choice, hidden?: Readable<unknown>): Control =>
  numberInput({ id: "end-slot", label: "zib.newEndSlot", data: slot, decimals: 0, min: 1, hidden });

// ---- Another end than the planned one

export interface ChangeEndPositionValues {
  selectedEndPosition?: Position | null;
  selectedEndSlot?: number | null;
}
export interface ChangeEndPositionParameters {
  order: Pick<Order, "key"> | null | undefined;
  /** Only the scan is shown: the user has to stand there. */
  forceScan?: unknown;
  /** Only the list is shown. Together with the other both are. */
  forceSelection?: unknown;
}

/** Where the order may end instead. */
export function positionsForOtherEnd(
  order: ChangeEndPositionParameters["order"],
): Readable<Position[] | undefined> {
  const useAlternativeTargetCall = featureFlagModel("USEALTERNATIVETARGETCALL");
  const targets = requestModel(TransportOrderApi.getAlternativeTarget({ key: order?.key ?? "" }), {
    dependsOn: [useAlternativeTargetCall],
    loadDataCondition: (asks) => asks,
  });
  const all = requestModel(MasterDataApi.getAllPositions({ includeVirtual: false }), {
    dependsOn: [useAlternativeTargetCall],
    loadDataCondition: (asks) => !asks,
  });
  return bound([useAlternativeTargetCall, targets, all], (asks, some, every) =>
    asks ? some?.positions : every,
  );
}

/** Fields for another end position. What was chosen for the order before is forgotten. */
export function changeEndPositionContent(
  values: DialogValues<ChangeEndPositionValues>,
  { order, forceScan, forceSelection }: ChangeEndPositionParameters,
): Control[] {
  values.selectedEndPosition.value = undefined;
  values.selectedEndSlot.value = undefined;
  const choice: Choice = {
    positions: positionsForOtherEnd(order),
    position: values.selectedEndPosition,
    slot: values.selectedEndSlot,
  };
  return [
    ...(forceScan || !forceSelection ? [positionScan(choice)] : []),
    ...(forceSelection || !forceScan ? [endPositionSelect(choice)] : []),
    slotInput(choice, hiddenUnlessRight("ZIB.ZJ.END_SLOT")),
  ];
}

/** The question itself. The phone opens it as a page, the tablet as a popover. */
export function ChangeEndPosition(
  values: DialogValues<ChangeEndPositionValues>,
  {
    id,
    ribbon,
    finish,
    ...parameters
  }: ChangeEndPositionParameters & {
    id: string;
    ribbon?: Header["ribbon"];
    order: Order;
    finish: FinishElsewhere;
  },
) {
  return dialogView({
    id,
    header: { title: "zib.changeEndPosition.title", ribbon },
    content: changeEndPositionContent(values, parameters),
    footer: actionBar({
      id: "popover-action",
      actions: changeEndPositionButtons(values, parameters.order, finish),
    }),
  });
}

type FinishElsewhere = (
  end: Pick<FinishOrderData, "alternativeTarget" | "alternativeSlot" | "lastStep">,
  endPositionType: EndPositionType,
) => Action;
const changeEndPositionButtons = (
  { selectedEndPosition, selectedEndSlot }: DialogValues<ChangeEndPositionValues>,
  order: Order,
  finish: FinishElsewhere,
): (ButtonOptions | Nothing)[] => {
  const finishThere = (endPositionType: EndPositionType) =>
    conditionalAction([selectedEndPosition, selectedEndSlot], (position, slot) =>
      finish(
        {
          alternativeTarget: position?.code,
          alternativeSlot: slot || undefined,
          lastStep: endPositionType === "FINAL",
        },
        endPositionType,
      ),
    );
  return [
    mayEndElsewhere(order, "INTERIM") && {
      id: "interimpositionbutton",
      label: "zib.setinterimposition",
      isEnabled: selectedEndPosition,
      action: finishThere("INTERIM"),
    },
    mayEndElsewhere(order, "FINAL") && {
      id: "endpositionbutton",
      label: "zib.setendposition",
      primary: true,
      isEnabled: selectedEndPosition,
      action: finishThere("FINAL"),
    },
  ];
};

// ---- A planned end that is not exact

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
  const choice: Choice = { positions, position: values.position, slot: values.slot };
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
