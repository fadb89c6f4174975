// Damages, holds and documents of an order, for every dialog that shows one with `orderDetailContent`.

import {
  type Action,
  type DialogValues,
  hasAccessRight,
  type RoleAccessItem,
  setDialogValue,
} from "#platform";
import type { Order, OrderDocument } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { Hold } from "#services/units/handling-units.ts";

/** What belongs to the order on screen besides its record. */
export interface DamagesAndHolds {
  handlingUnitDamages?: Damage[];
  getHoldOfHandlingUnitResponse?: { holds: Hold[] };
  orderDamages?: OrderDocument[];
}

type Maybe = Order | null | undefined;
type Rights = readonly RoleAccessItem[];

const isVehicle = (order: Maybe) => order?.handlingUnit?.type === "VEHICLE";
/** Whether damages are recorded for the unit itself. */
export const hasUnitDamages = (order: Maybe): boolean =>
  isVehicle(order) || order?.handlingUnit?.type === "GENERAL_CARGO";

// What is not shown is emptied: it may be that of another order.

export function loadDamagesForInspector(
  values: DialogValues<Pick<DamagesAndHolds, "handlingUnitDamages">>,
  order: Maybe,
  rights: Rights,
): Action {
  const isShown = hasUnitDamages(order) && hasAccessRight(rights, "ZIB.DAMAGEINSPECTOR");
  return setDialogValue(
    values.handlingUnitDamages,
    isShown ? DamageApi.getDamagesForHandlingUnit({ key: order!.handlingUnit!.key }) : undefined,
  );
}
export function loadHoldsForInspector(
  values: DialogValues<DamagesAndHolds>,
  order: Maybe,
  rights: Rights,
): Action {
  const isShown = isVehicle(order) && hasAccessRight(rights, "ZIB.HOLDINSPECTOR");
  return setDialogValue(
    values.getHoldOfHandlingUnitResponse,
    isShown
      ? HandlingUnitApi.getHoldsForHandlingUnit({ hukey: order!.handlingUnit!.key })
      : undefined,
  );
}
export const loadOrderDamageDocumentations = (
  values: DialogValues<DamagesAndHolds>,
  order: Maybe,
): Action =>
  setDialogValue(
    values.orderDamages,
    order?.allowReportDamages
      ? TransportOrderApi.getDocumentationsForOrder({ key: order.key, type: "DAMAGE" })
      : undefined,
  );
