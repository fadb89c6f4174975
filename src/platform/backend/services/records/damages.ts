// Damages and the catalogues that describe them.

import { members, type Value } from "../enumeration.ts";
import type { AdditionalDataValue, Photo, UseCase } from "./basics.ts";

export interface Damage {
  key: string;
  type?: DamageCatalogueEntry;
  area?: DamageCatalogueEntry;
  severity?: DamageCatalogueEntry;
  classification?: DamageCatalogueEntry;
  cause?: { type?: DamageCatalogueEntry; organization?: DamageCatalogueEntry; remark?: string };
  remark?: string;
  released: boolean;
  isPartsReplacement?: boolean;
  signature?: string;
  photos?: Photo[];
  additionalData?: AdditionalDataValue[];
  useCase?: UseCase;
  orderKey?: string;
  weatherCondition?: WeatherCondition;
}

export interface DamageCatalogueEntry {
  key: string;
  name: string;
  iconImage?: string;
  filterSchemas?: string[];
}

export const WeatherCondition = members("DRY", "RAIN", "SNOW", "FOG", "DARK");
export type WeatherCondition = Value<typeof WeatherCondition>;

export interface DamageCodeMapping {
  length: number;
  catalogue: "area" | "type" | "severity";
}

export interface DamagePicture {
  image: string;
  data: DamagePictureArea[];
}

export interface DamagePictureArea {
  areas: DamageCatalogueEntry[];
  polyline: number[][];
}
