import type { Action } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type Control, control, type InputOptions } from "./control.ts";

/** An outline on the picture, with what it may stand for. */
export interface ImageArea<Item> {
  areas: readonly Item[];
  /** Points x, y on the picture. */
  polyline: readonly (readonly number[])[];
}
export interface ImageAreaOptions<Item> extends InputOptions<NoInfer<Item> | null | undefined> {
  image: Source<string | undefined>;
  areas: Source<readonly ImageArea<Item>[] | undefined>;
  title: (item: Item) => TextSource;
  /** Follows the choice. */
  action?: Action;
}
const areaSelectOf = control<ImageAreaOptions<never>>("imageAreaSelect");
/** A tap on the picture takes the area, or asks when the outline has several. */
export const imageAreaSelect = <Item>(options: ImageAreaOptions<Item>): Control =>
  areaSelectOf(options as never);

export type MarkerType = "CIRCLE" | "TRIANGLE";
/** Its place is told in parts of the picture's width and height, so that it stays at any size. */
export interface ImageMark {
  type: MarkerType;
  x: number;
  y: number;
}
export interface ImageMarkerOptions extends InputOptions<ImageMark[] | null | undefined> {
  image: Source<string | undefined>;
  markerType?: Source<MarkerType | undefined>;
  /** Pixels. */
  size?: number;
}
export const imageMarkerInput = control<ImageMarkerOptions>("imageMarkerInput");
