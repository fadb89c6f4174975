// What many services speak of.
import { members, type Value } from "./enumeration.ts";
import type { HandlingUnit } from "./units/handling-units.ts";

/** ISO 8601 with a zone: "2024-05-17T06:30:00+02:00". */
export type DateTime = string;

export interface CodeAndName {
  code: string;
  name?: string;
}

export interface LabelAndValue {
  label: string;
  value: string | number;
}

export interface GenericResult {
  responsetype: ResponseType;
  message?: string;
  code?: number;
  /** Only from `prepareHandling`. */
  bundle?: HandlingUnit;
  /** Only from `updateHandlingUnit`. */
  orderKey?: string;
}

export const ResponseType = members("SUCCESS", "WARNING", "ERROR");
export type ResponseType = Value<typeof ResponseType>;

export interface GpsCoordinates {
  longitude: number;
  latitude: number;
  accuracy?: number;
}

/** A field that the backend wants shown or filled in. */
export interface AdditionalDataDefinition {
  key: string;
  name?: string;
  type?: AdditionalDataFieldType;
  mandatory?: boolean;
  /** What is stored, where data are shown. */
  value?: string;
  items?: CodeAndName[];
  selectionData?: {
    selectedItems?: CodeAndName[];
    /** With "MULTISELECT" the user may take several. */
    selectionType: string;
  };
}

export const SelectionMode = members("MULTISELECT");

export const AdditionalDataFieldType = members(
  "SELECT",
  "BADGE",
  "TEXT",
  "NUMBER",
  "DATE",
  "BOOLEAN",
);
export type AdditionalDataFieldType = Value<typeof AdditionalDataFieldType>;

export interface AdditionalDataValue {
  key: string;
  value: string;
}

/** Which parts of a dialog are shown, by the member names of its enumerations. */
export interface DialogConfiguration {
  tabs?: string[];
  actions?: string[];
  dynamicControls?: string[];
}

export const DocumentationType = members(
  "SIGNATUR",
  "PHOTO",
  "TEXT",
  "DAMAGE",
  "TRANSPORT",
  "PDF",
  "URL",
);
export type DocumentationType = Value<typeof DocumentationType>;

export interface Photo {
  imageCode: string;
  instructionKey?: string;
}

export interface PrintingValue {
  /** The placeholder on the label, with its braces. */
  key: string;
  value: string;
}

/** A carrier. Some commands take its key, some its code, some the whole record. */
export interface Organization {
  key: string;
  code: string;
  name?: string;
}

export const UseCase = members(
  "ADVANCEDRECEIVE",
  "DAMAGECAPTURE",
  "HANDLINGUNITLEFT",
  "LABELPRINTING",
  "LINKVINTODRIVER",
  "LOADCARGO",
  "LOADPREPARATION",
  "ORDERHANDLING",
  "POSITIONSCAN",
  "RECEIVEGENERALCARGO",
  "RECEIVEHANDLINGUNIT",
  "RECEIVETRAILER",
  "SPLITGENERALCARGO",
  "TALLYSELECTVISIT",
  "UPDATETRAILER",
  "VPCORDERSFORHU",
);
export type UseCase = Value<typeof UseCase>;

export const Priority = members("JIT", "HIGH", "MEDIUM", "LOW");
export type Priority = Value<typeof Priority>;

/** Colours go by name, here and in the dialogs. */
export type Color =
  | "white"
  | `${"" | "light-" | "off-"}grey`
  | `${"" | "light-" | "dark-"}${"green" | "blue" | "orange"}`
  | `${"" | "dark-"}${"turquoise" | "red"}`
  | `${"" | "light-"}purple`
  | "primary"
  | "secondary"
  | "neutral"
  | "success"
  | "warning"
  | "error";
