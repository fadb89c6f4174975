// Damages and the catalogues that describe them.
import type { AdditionalDataValue, Photo, UseCase } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";

export interface Damage {
  /** "" for a new damage. */
  key: string;
  type?: DamageCatalogueEntry;
  area?: DamageCatalogueEntry;
  severity?: DamageCatalogueEntry;
  classification?: DamageCatalogueEntry;
  cause?: { type?: DamageCatalogueEntry; organization?: DamageCatalogueEntry; remark?: string };
  remark?: string;
  released: boolean;
  isPartsReplacement?: boolean;
  /** This and all below is only sent, never answered. */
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
  /** Only on severities. */
  iconImage?: string;
  filterSchemas?: string[];
}

export const WeatherCondition = members("DRY", "RAIN", "SNOW", "FOG", "DARK");
export type WeatherCondition = Value<typeof WeatherCondition>;

/** One part of a typed damage code; the list has them in the order in which they are typed. */
export interface DamageCodeMapping {
  length: number;
  catalogue: DamageCatalogue;
}

export const DamageCatalogue = members("area", "type", "severity");
export type DamageCatalogue = Value<typeof DamageCatalogue>;

export interface DamagePicture {
  /** An address. */
  image: string;
  data: DamagePictureArea[];
}

export interface DamagePictureArea {
  areas: DamageCatalogueEntry[];
  /** Points x, y on the picture. */
  polyline: number[][];
}
