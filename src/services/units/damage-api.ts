import { operation, service } from "#platform/backend/request.ts";
import type { Photo } from "../basics.ts";
import type { Damage, DamagePicture } from "./damages.ts";
import type { HandlingUnitSearchResult } from "./handling-units.ts";

export interface DamageResolveRequest {
  photos: Photo[];
  remark?: string;
  signature?: string;
}

export const DamageApi = service("DamageApi", {
  getDamagesForHandlingUnit: operation<{ key: string }, Damage[]>(),
  /** `key` is the unit's. */
  saveDamage: operation<{ key: string; damage: Damage }, { damageKey: string }>(),
  /** `key` is the damage's. */
  getAllDamagePhotos: operation<{ key: string }, Photo[]>(),
  /** `key` is the damage's. */
  getDamageSignature: operation<{ key: string }, { signature?: string }>(),
  damageResolve: operation<{ damageKey: string; request: DamageResolveRequest }, void>(),
  searchHandlingUnitsDamage: operation<{ key: string }, HandlingUnitSearchResult>(),
  /** `damagePicture` holds the marks as the picture control keeps them. */
  saveEasyDamage: operation<
    { key: string; damage: { damagePicture: unknown; comment?: string } },
    void
  >(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  /** `key` is the unit's. */
  getDamagePicture: operation<{ key: string }, DamagePicture | null>(),
});
