import type { Color } from "#services/basics.ts";
import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type ControlOptions, control } from "./control.ts";

/** The signs of `assets/icons.svg`. */
export type Glyph =
  | "menu"
  | "back"
  | "forward"
  | "previous"
  | "next"
  | "up"
  | "down"
  | "more"
  | "close"
  | "refresh"
  | "logout"
  | "settings"
  | "scan"
  | "camera"
  | "search"
  | "check"
  | "plus"
  | "minus"
  | "edit"
  | "remove"
  | "print"
  | "play"
  | "pause"
  | "call"
  | "message"
  | "grip"
  | "ok"
  | "warning"
  | "error"
  | "info"
  | "unknown"
  | "offline"
  | "hold"
  | "lock"
  | "unlock"
  | "priority"
  | "clock"
  | "flag"
  | "bolt"
  | "car"
  | "truck"
  | "train"
  | "ship"
  | "trailer"
  | "container"
  | "box"
  | "place"
  | "lane"
  | "fuel"
  | "damage"
  | "wrench"
  | "tyre"
  | "order"
  | "list"
  | "board"
  | "map"
  | "document"
  | "photo"
  | "sign"
  | "checklist"
  | "user"
  | "break"
  | "coin"
  | "load"
  | "unload"
  | "truck-in"
  | "truck-out"
  | "scan-up"
  | "scan-down"
  | "cargo-in"
  | "cargo-out"
  | "urgent"
  | "even"
  | "later"
  | "battery"
  | "wash"
  | "checked"
  | "stop"
  | "circle"
  | "triangle";

/** Where a second sign lies on the first one: all in sixteenths of the icon. */
export interface IconTransform {
  shrink?: number;
  up?: number;
  down?: number;
  left?: number;
  right?: number;
}
export interface Icon {
  id?: string;
  glyph: Glyph;
  /** A colour name; it fills a tile under the sign. */
  color?: Source<Color | undefined>;
  /** A smaller sign on the first one. */
  over?: { glyph: Glyph; transform?: IconTransform };
  /** A number in its corner. */
  count?: TextSource;
  countColor?: Source<Color | undefined>;
}
/** The name of a sign is enough for most. */
export type IconSource = Source<Glyph | Icon | Nothing>;

export interface IconOptions extends ControlOptions, Omit<Icon, "id"> {
  /** Read out where the sign alone says something. */
  label?: TextSource;
  action?: Action;
}
export const iconView = control<IconOptions>("iconView");
/** A sign with a smaller one on it, or with a number in its corner. */
export const layeredIcon = control<IconOptions>("iconView");
