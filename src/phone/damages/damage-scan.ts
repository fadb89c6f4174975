import { ownUnitScan } from "#library/yard/unit-scan.ts";
import { type Action, type DialogValues, observe } from "#platform";
import { DamageApi } from "#services/units/damage-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

export interface DamageScanValues {
  /** The last scan. */
  vin?: string | null;
  selectedVin?: HandlingUnit | null;
}

/** The action of a scan field that looks for a damaged unit. `next` leads on with the one that is found or chosen. */
export function damageScan(
  { vin, selectedVin }: DialogValues<DamageScanValues>,
  next: (unit: HandlingUnit) => Action,
) {
  observe([selectedVin], (unit) => unit && next(unit));
  return ownUnitScan({
    scanned: vin,
    search: (key) => DamageApi.searchHandlingUnitsDamage({ key }),
    selected: selectedVin,
  });
}
