// A vehicle found on the walk has been looked at for damages: with that its position counts.
import { now } from "#library/formatters.ts";
import { type Action, type Branch, callbackAction, circumstance, runRequest } from "#platform";
import type { DateTime } from "#services/basics.ts";
import { DamageUseCase, ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { SlotPlace } from "./slots.ts";
import { reportRequest } from "./walk.ts";

/** The dialog to which an inspection returns. */
export const scanWithDamageId = "position-scan-with-damage-inspection";
/** How it returns: the damages alone were looked at, or the position holds, too. */
export const PositionScanReloadHint = {
  SHOW_DAMAGE_CONFIRMED: "SHOW_DAMAGE_CONFIRMED",
  POSITION_CHANGED_DAMAGE_CONFIRMED: "POSITION_CHANGED_DAMAGE_CONFIRMED",
} as const;

/** Tells the backend where the unit stands, then that it was inspected. */
export const reportInspection = (
  place: SlotPlace,
  unit: HandlingUnit,
  { start, onSuccess }: { start?: DateTime; onSuccess: Branch<[]> },
): Action =>
  callbackAction(() => {
    const order = ResourceApi.performOrderByType({
      request: {
        orderType: DamageUseCase.DAMAGE_INSPECTION,
        handlingUnitKey: unit.key,
        start: circumstance(start),
        end: circumstance(now()),
      },
    });
    return runRequest({
      request: reportRequest({ ...place, unit }),
      onSuccess: runRequest({ request: order, onSuccess }),
    });
  });
