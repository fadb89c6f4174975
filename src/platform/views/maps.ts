import type { Source } from "../models/readable.ts";
import { type ControlOptions, control } from "./control.ts";

/** In degrees of WGS 84, as devices and the backend tell them. */
export interface MapPlace {
  longitude: number;
  latitude: number;
}
export interface PointStyle {
  /** Colour names such as "dark-orange". */
  fillColor: string;
  strokeColor: string;
  /** Pixels. */
  radius: number;
}
export interface MapPoint extends MapPlace {
  readonly kind: "point";
  pointStyle: PointStyle;
}
export interface MapLine {
  readonly kind: "line";
  start: MapPlace;
  /** Where it bends on its way. */
  via?: readonly MapPlace[];
  end: MapPlace;
  startStyle?: PointStyle;
  endStyle?: PointStyle;
  color: string;
  /** Points at the end. */
  addArrow?: boolean;
  showLength?: boolean;
}
export type MapFeature = MapPoint | MapLine;

export const mapPoint = (point: Omit<MapPoint, "kind">): MapPoint => ({ kind: "point", ...point });
export const mapLine = (line: Omit<MapLine, "kind">): MapLine => ({ kind: "line", ...line });

/** Access to the HERE tile service. */
export interface HereConfig {
  apiKey?: string;
  tileType?: "normal" | "satellite" | "hybrid";
}
export interface MapOptions extends ControlOptions {
  features: Source<readonly MapFeature[] | undefined>;
  /** How close the map goes by itself; 14 when left out. */
  maxInitialZoom?: number;
  /** Once something is on the map, what changes there does not move it. */
  keepPositionAfterUpdate?: boolean;
  /** Without it the map takes the plain tiles of this build. */
  hereConfig?: Source<HereConfig | null | undefined>;
}
export const mapView = control<MapOptions>("mapView");
