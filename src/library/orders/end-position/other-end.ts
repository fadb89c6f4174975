// Another end than the planned one.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  type Header,
  hiddenUnlessRight,
  type Nothing,
  type Readable,
  requestModel,
  text,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { FinishOrderData, Order, ScannedConfirmationCode } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { groupsBeforeOtherEnd } from "../scan/confirmation-codes.ts";
import { scanGroupLabel } from "../scan/scan-types.ts";
import { type EndChoice, endPositionSelect, endSlotInput, positionScan } from "./end-fields.ts";
import {
  type EndPositionType,
  hasChangeEndpositionOption,
  mayEndElsewhere,
} from "./end-position.ts";

/** In an order's menu. Where scans are forced, everything but the end itself has to be scanned first. */
export function changeEndPositionEntry(
  order: Order,
  scanned: Readable<readonly ScannedConfirmationCode[]>,
  action: Action,
): ButtonOptions | Nothing {
  if (!hasChangeEndpositionOption(order)) return;
  if (!mayEndElsewhere(order, "FINAL") && !mayEndElsewhere(order, "INTERIM")) return;
  const openGroups = bound(
    [featureFlagModel("FORCEPOSITIONSCANATCHANGEENDPOSITION"), scanned],
    (forcesScan, codes) => (forcesScan ? groupsBeforeOtherEnd(order, codes) : []),
  );
  return {
    id: "changeendposition",
    label: "zib.changeEndPosition",
    isEnabled: bound([openGroups], (groups) => !groups.length),
    disabledDescription: text(
      "zib.changeEndPosition.disabledDescription",
      bound([openGroups], ([group]) => group && scanGroupLabel(group)),
    ),
    action,
  };
}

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
): Pick<DialogView, "reads"> & { positions: Readable<Position[] | undefined> } {
  const useAlternativeTargetCall = featureFlagModel("USEALTERNATIVETARGETCALL");
  const targets = requestModel(TransportOrderApi.getAlternativeTarget({ key: order?.key ?? "" }), {
    dependsOn: [useAlternativeTargetCall],
    loadDataCondition: (asks) => asks,
  });
  const all = requestModel(MasterDataApi.getAllPositions({ includeVirtual: false }), {
    dependsOn: [useAlternativeTargetCall],
    loadDataCondition: (asks) => !asks,
  });
  return {
    reads: [whileMissing(targets), whileMissing(all)],
    positions: bound([useAlternativeTargetCall, targets, all], (asks, some, every) =>
      asks ? some?.positions : every,
    ),
  };
}

/** Fields for another end position. What was chosen for the order before is forgotten. */
export function changeEndPositionForm(
  values: DialogValues<ChangeEndPositionValues>,
  { order, forceScan, forceSelection }: ChangeEndPositionParameters,
): Pick<DialogView, "reads"> & { content: Control[] } {
  values.selectedEndPosition.value = undefined;
  values.selectedEndSlot.value = undefined;
  const { reads, positions } = positionsForOtherEnd(order);
  const choice: EndChoice = {
    positions,
    position: values.selectedEndPosition,
    slot: values.selectedEndSlot,
  };
  return {
    reads,
    content: [
      ...(forceScan || !forceSelection
        ? [positionScan(choice, { isAlone: !!forceScan && !forceSelection })]
        : []),
      ...(forceSelection || !forceScan ? [endPositionSelect(choice)] : []),
      endSlotInput(choice, { hidden: hiddenUnlessRight("ZIB.ZJ.END_SLOT") }),
    ],
  };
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
    ...changeEndPositionForm(values, parameters),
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
