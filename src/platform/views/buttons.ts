import type { Color } from "#services/basics.ts";
import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { read, type Source } from "../models/readable.ts";
import { type Control, type ControlOptions, control } from "./control.ts";
import type { IconSource } from "./icons.ts";
import type { ResolvedControl } from "./resolve.ts";

export interface ButtonOptions extends ControlOptions {
  action?: Action | Nothing;
  icon?: IconSource;
  /** The label is for those who can't see the icon. */
  iconOnly?: boolean;
  /** The step that comes next. */
  primary?: boolean;
  destructive?: boolean;
  /** A colour name such as "dark-green". */
  color?: Source<Color | undefined>;
  /** "clear" has no edge; "outline" looks like the default. */
  style?: "default" | "clear" | "outline" | "light";
  /** A second line. */
  description?: TextSource;
  /** Stands in the button while it is off. */
  disabledDescription?: TextSource;
  /** Runs only when every visible control is valid; else the others are marked. */
  useDialogValidation?: boolean;
  /** Enter in the form presses it. */
  triggerOnDialogSubmit?: boolean;
  /**
   * It counts as a code does that is scanned: in the order in which all that was done, however late the answers come; with
   * "each" also when it is tapped again meanwhile.
   */
  inTurn?: true | "each";
}
export const button = control<ButtonOptions>("button");
/** Paging shows it; else nothing tells whether a second touch was meant. */
export const countsEachTime = ({ kind, options: { inTurn, icon } }: ResolvedControl) =>
  kind.name === "stateItem" || (inTurn === "each" && icon !== "previous" && icon !== "next");
/** A choice as large as a hand, with its icon. */
export const iconButton = control<ButtonOptions>("iconButton");
/** A text that can be tapped. */
export const linkButton = control<ButtonOptions>("linkButton");

export interface ActionBarOptions extends ControlOptions {
  /** An empty bar takes no room. */
  actions?: Source<readonly (ButtonOptions | Nothing)[] | Nothing>;
  scan?: Source<Control | Nothing>;
  /** How many buttons stand before the scan; without it all. */
  scanPosition?: number;
}
export const actionBar = control<ActionBarOptions>("actionBar", {
  inside: (bar) => {
    const actions = bar.get("actions") || [];
    // One button moves the work on: of several that would, the last.
    const main = actions.findLast((one) => !!one && !!one.primary && !read(one.hidden));
    return {
      scan: bar.get("scan"),
      actions: actions.map((one) => one && button({ ...one, primary: one === main })),
    };
  },
});

export type ReadState = "UNREAD" | "UNREAD_MANDATORY" | "READ";
export interface NavigationTileOptions extends ControlOptions {
  title?: TextSource;
  description?: TextSource;
  /** 0 shows. */
  quantity?: TextSource;
  state?: Source<ReadState | undefined>;
  /** What is entered on that page. With `required` the form is not complete without it. */
  data?: DataModel<unknown>;
  required?: Source<unknown>;
  isValid?: DataModel<boolean | undefined>;
  action?: Action;
}
/** Leads to a page and tells how much waits there. */
export const navigationTile = control<NavigationTileOptions>("navigationTile");
