import type { Run, Steps } from "../actions/runs.ts";
import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import type { Readable, Source } from "../models/readable.ts";
import type { IconSource } from "./icons.ts";
import type { ResolvedControl } from "./resolve.ts";
import type { ContextMenu } from "./view.ts";

/** What every control understands. A value that is left out takes its default: shown, enabled, writable. */
export interface ControlOptions {
  /** Not unique: rows, tabs and neighbours may repeat it. */
  id?: string;
  label?: TextSource;
  hidden?: Source<unknown>;
  /** A record that may be missing is no literal for it: undefined is left out, and that means enabled. */
  isEnabled?: boolean | Readable<unknown>;
  readonly?: Source<unknown>;
}

/** What the layer asks of any control, whatever its kind. */
export interface CommonOptions extends ControlOptions {
  data?: unknown;
  required?: Source<unknown>;
  validate?: (value: never) => boolean;
  isValid?: unknown;
  selectedItems?: unknown;
  icon?: unknown;
  action?: Action | Nothing;
  useDialogValidation?: boolean;
  triggerOnDialogSubmit?: boolean;
  disabledDescription?: TextSource;
  keepFocus?: boolean;
  keepScannedValue?: boolean;
  fillsList?: boolean;
  instruction?: TextSource;
  contextMenu?: Source<ContextMenu | Nothing>;
  inTurn?: boolean | "each" | "slots";
}

/** A description. Drawing, driver and validity read it through `controlsOf`. */
export interface Control {
  readonly kind: ControlKind;
  readonly options: ControlOptions;
}
export type Content = Source<Control | readonly (Control | Nothing)[] | Nothing>;

export interface Choice {
  id?: string;
  item: unknown;
  title: string;
  description?: string;
  icon?: IconSource;
  isChosen: boolean;
  /** The heading that it stands under. */
  group?: string;
}
export type ScanInputType = "SCANNED" | "TYPED";
/** Stands in a scan field and has not been sent: the user means it, and nobody knows it yet. */
export interface Unsent {
  text: string;
  /** What was going on when it was typed is about something else. */
  beside: ReadonlySet<Run>;
  /** It was sent. */
  hasNoAnswer?: boolean;
  /** Nobody knows what became of it. */
  isOut?: boolean;
}

/** Made when it is looked at: there may be hundreds. */
export interface Row {
  /** What it stands for. */
  entry: unknown;
  /** The place of the entry in its data. */
  index: number;
  /** Stands above it. */
  heading?: string;
  make(): Control;
}

/** What the layer must know of a kind of control; how it looks is up to the drawing. */
export interface ControlKind<Options = CommonOptions> {
  readonly name: string;
  /** It says nothing by itself, and only holds or heads others. */
  isFrame?: boolean;
  /** What stands inside it, by the name of the place: `{ content, footer }`. */
  inside?(control: ResolvedControl<Options>): Record<string, Content>;
  /** They are left out of every walk that need not see them. */
  rows?(control: ResolvedControl<Options>): readonly Row[];
  /** Whether a value that is there may be sent. An empty one is invalid only when it is required. */
  accepts?(control: ResolvedControl<Options>, value: unknown): boolean;
  /** What is wrong with a value that is not accepted. */
  complaint?(control: ResolvedControl<Options>, value: unknown): TextSource;
  /** For values whose emptiness does not show by itself. */
  isEmpty?(value: unknown): boolean;
  /** A field that takes scans: what a submit does, whoever has read or typed the code. */
  submit?(control: ResolvedControl<Options>, code: string, by: ScanInputType): Steps;
  /** The text that it holds back the commands of its page for. */
  unsent?(control: ResolvedControl<Options>): Unsent | undefined;
  /** What is still to be done here. Read where the next step is off for no other reason. */
  asksFor?(control: ResolvedControl<Options>): TextSource;
  /** What a user can choose from, with the titles that he reads. */
  choices?(control: ResolvedControl<Options>): readonly Choice[];
  /** A tap on one of them; of several choices it takes a chosen one back. */
  choose?(control: ResolvedControl<Options>, item: unknown): void;
  /** What a tap does when no action was given. */
  tap?(control: ResolvedControl<Options>): Action | Nothing;
  /** The text that stands in the field, where it is not the value itself. */
  shows?(control: ResolvedControl<Options>): string;
  /** The text in the field after a keystroke, where it is not the value itself. */
  takeText?(control: ResolvedControl<Options>, text: string): void;
  /** Is only typed: a code that is read meanwhile goes where codes go. */
  takesNoCodes?(control: ResolvedControl<Options>): boolean;
  /** Runs after each turn while the control is in the view; tells whether it changed anything. */
  settle?(control: ResolvedControl<Options>): boolean;
}

export type Behaviour<Options = CommonOptions> = Omit<ControlKind<Options>, "name">;

/**
 * Makes the builder of a kind of control. A new kind is a line here and a component in the drawing,
 * nothing in between.
 */
export function control<Options extends ControlOptions, Given extends ControlOptions = Options>(
  name: string,
  behaviour: Behaviour<Options> = {},
): (options: Given) => Control {
  const kind: ControlKind<Options> = { name, ...behaviour };
  return (options) => ({ kind, options });
}

/** Controls that hold a value. */
export interface InputOptions<T> extends ControlOptions {
  /** Without it the control keeps its value by its place in the view. */
  data?: DataModel<T>;
  required?: Source<unknown>;
  validate?: (value: NonNullable<T>) => boolean;
  /** Written by the control, and unset once it has left the view. */
  isValid?: DataModel<boolean | undefined>;
}
