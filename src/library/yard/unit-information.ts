// What is known about a unit, and what can be done with it from there.

import {
  type ButtonOptions,
  bound,
  type Content,
  type Control,
  closeDialog,
  conditionalAction,
  type DataModel,
  type Dialog,
  type DialogValues,
  type Given,
  modelOf,
  navigationTile,
  openDialog,
  outputField,
  requestModel,
  showToast,
} from "#platform";
import type { UseCase } from "#services/basics.ts";
import { MasterDataApi, type WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";
import { additionalDataControls } from "../additional-data.ts";
import { displayNameOf, formatPosition } from "../formatters.ts";
import { hasStatus } from "../orders/presentation.ts";
import { compareNumericKeys } from "../search.ts";
import { allPositions } from "../selects.ts";
import { moveUnit } from "./position-change.ts";

// ---- Orders of a unit

export const ordersOfUnit = (unit: Pick<HandlingUnit, "key">) =>
  requestModel(HandlingUnitApi.getOrdersForHandlingunit({ key: unit.key, workOrderType: null }));
export const isOpenOrder = (order: Order): boolean => !hasStatus(order, "completed", "cancelled");
/** What is still to be done with the unit, oldest first. */
export const openOrdersOf = (orders: readonly Order[] | null | undefined): Order[] =>
  (orders ?? []).filter(isOpenOrder).sort((one, other) => compareNumericKeys(one.key, other.key));

// ---- Information

export interface UnitInformationValues {
  handlingUnit?: HandlingUnit | null;
  positions?: Position[];
  orders?: Order[];
  additionalDataResponse?: AdditionalDataAnswer;
}
export function initUnitInformation(
  values: DialogValues<UnitInformationValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
) {
  const { key } = handlingUnit;
  values.handlingUnit = requestModel(HandlingUnitApi.getHandlingUnit({ key }), {
    fallbackValue: handlingUnit,
  });
  values.positions = allPositions();
  values.orders = ordersOfUnit(handlingUnit);
  values.additionalDataResponse = requestModel(
    HandlingUnitApi.getAdditionalData({ key, useCase: "INFORMATION" }),
  );
}

function factsOf(unit: HandlingUnit): Control[] {
  const { type, linkedHandlingUnits = [] } = unit;
  const container = type === "CONTAINER";
  const facts: [id: string, label: string, value: string | false | undefined][] = [
    ["hu-type", "zib.hu-information.type.label", type && `zib.handlingUnitType.${type}`],
    ["hu-position", "zib.position", formatPosition(unit)],
    ["hu-next-position", "zib.nextPosition", displayNameOf(unit.nextPosition)],
    ["hu-final-destination", "zib.final-destination.label", displayNameOf(unit.finalDestination)],
    ["hu-customer", "zib.vin-details-dialog.customer.label", unit.customer?.name],
    ["container-type", "zib.containerType", container && unit.containerType],
    ["container-size", "zib.containerSize", container && unit.containerSize],
    [
      "linked-units",
      "zib.handlingunit",
      type === "RAILCAR" && linkedHandlingUnits.map(({ key }) => key).join(", "),
    ],
  ];
  return facts.flatMap(([id, label, value]) => (value ? outputField({ id, label, value }) : []));
}

/** What the yard and the backend know of the unit, and the way to its open orders. */
export const unitInformationContent = (
  values: DialogValues<UnitInformationValues>,
  ordersDialog: Dialog<{ handlingUnit: HandlingUnit }>,
): Content =>
  bound([values.handlingUnit, values.additionalDataResponse], (unit, answer) =>
    unit
      ? [
          ...factsOf(unit),
          ...additionalDataControls(values, answer?.additionalData, true, true),
          navigationTile({
            id: "open-orders",
            title: "zib.open-order.dialog.title",
            quantity: bound([values.orders], (orders) => openOrdersOf(orders).length),
            action: openDialog({ dialog: ordersDialog, parameter: { handlingUnit: unit } }),
          }),
        ]
      : [],
  );

// ---- Where it stands

export interface UpdatePositionParameters {
  handlingUnit: Given<HandlingUnit | null | undefined>;
  /** Else those of the use case. */
  positions?: DataModel<Position[] | undefined>;
  useCase?: UseCase | WorkflowUseCase;
}
export interface UpdatePositionValues {
  positions?: Position[];
  selectedPosition?: Position | null;
  driver?: string | null;
}
export function initUpdatePosition(
  values: DialogValues<UpdatePositionValues>,
  { positions, useCase }: UpdatePositionParameters,
) {
  values.positions = positions ?? requestModel(MasterDataApi.getAllPositions({ useCase }));
}
/** Tells the yard that the unit stands somewhere else. */
export const updatePositionAction = (
  { selectedPosition, driver }: DialogValues<UpdatePositionValues>,
  { handlingUnit }: UpdatePositionParameters,
): ButtonOptions => ({
  id: "update-position",
  label: "zib.positionUpdate",
  primary: true,
  isEnabled: selectedPosition.member("code"),
  action: conditionalAction(
    [modelOf(handlingUnit), selectedPosition],
    (unit, position) =>
      unit &&
      moveUnit({
        unit,
        change: { newPosition: position?.code },
        driver,
        onSuccess: [
          closeDialog(),
          showToast({ message: "zib.update-container-position.dialog.toast.success" }),
        ],
      }),
  ),
});
