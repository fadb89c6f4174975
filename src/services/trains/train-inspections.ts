// A train as its inspector finds it.
import type { DamageCatalogueEntry } from "../units/damages.ts";

export interface TrainInspection {
  key: string;
  /** In train order. */
  railcars: InspectionRailcar[];
}

export interface InspectionRailcar {
  code: string;
  slot: number;
  unNumber?: string;
  /** "checked", "damaged" or another. */
  inspectionStatus?: string;
  removed?: boolean;
  damages?: InspectionDamage[];
  containers?: InspectionContainer[];
}

export interface InspectionContainer {
  code: string;
  unNumber?: string;
  inspectionStatus?: string;
  damages?: InspectionDamage[];
}

export interface InspectionDamage {
  nr: number;
  code?: string;
  remark?: string;
  damageType?: DamageCatalogueEntry;
  pictures?: string[];
}
