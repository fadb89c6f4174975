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

/** The vehicle's key for inspectors. For everybody else the value is emptied: it may be that of another order. */
const vehicleFor = (order: Maybe, rights: Rights, right: string) =>
  order?.handlingUnit?.type === "VEHICLE" && hasAccessRight(rights, right)
    ? order.handlingUnit.key
    : undefined;

export function loadDamagesForInspector(
  values: DialogValues<Pick<DamagesAndHolds, "handlingUnitDamages">>,
  order: Maybe,
  rights: Rights,
): Action {
  const key = vehicleFor(order, rights, "ZIB.DAMAGEINSPECTOR");
  return setDialogValue(
    values.handlingUnitDamages,
    key ? DamageApi.getDamagesForHandlingUnit({ key }) : undefined,
  );
}
export function loadHoldsForInspector(
  values: DialogValues<DamagesAndHolds>,
  order: Maybe,
  rights: Rights,
): Action {
  const hukey = vehicleFor(order, rights, "ZIB.HOLDINSPECTOR");
  return setDialogValue(
    values.getHoldOfHandlingUnitResponse,
    hukey ? HandlingUnitApi.getHoldsForHandlingUnit({ hukey }) : undefined,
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
