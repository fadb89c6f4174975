import type { Color } from "#services/basics.ts";
import type { EntityUpdate } from "#services/resources/resources.ts";
import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import type { ButtonOptions } from "./buttons.ts";
import type { Content } from "./control.ts";
import type { Reads } from "./reads.ts";
import type { Subject } from "./subject.ts";

export interface Ribbon {
  title?: TextSource;
  description?: TextSource;
  /** A colour name such as "dark-green". */
  color?: Source<Color | undefined>;
  /** Codes that are compared letter by letter. */
  monospaced?: { title?: boolean; description?: boolean };
}
export interface ContextMenu {
  title?: TextSource;
  description?: TextSource;
  /** Entries that a user has no right to are absent, not disabled. */
  actions: readonly (ButtonOptions | Nothing)[];
}
/** Of a dialog. */
export interface Header {
  /** A key, or any other text. */
  title?: TextSource;
  subTitle?: TextSource;
  ribbon?: Source<Ribbon | Nothing>;
  left?: Content;
  right?: Content;
  contextMenu?: Source<ContextMenu | Nothing>;
}
/** `left` and `right` are for the menu alone. */
export interface PopoverHeader extends Pick<Header, "title" | "left" | "right"> {
  description?: TextSource;
}

export interface DialogView {
  /** Not unique among open dialogs. */
  id: string;
  /** For a dialog that shows one record of a list: what is opened from here keeps to that one. */
  about?: { record: Source<unknown>; list?: Subject["list"] };
  /**
   * What it shows of the backend. The layer reads it again when the user comes back, when he pulls the page down, and
   * behind each command that a tap on it has given; and knows by it which record the page is about.
   */
  reads?: Reads;
  header: Header;
  content?: Content;
  footer?: Content;
  /** Whatever was entered stays as it is. */
  readonly?: Source<unknown>;
  onShow?: (isFirst: boolean, reloadHint?: string) => Action | Nothing;
  /** Once, in whatever way the dialog has gone. */
  onClosed?: () => Action | Nothing;
  /** `entity` comes in upper case. Several of one entity that had to wait come as one, with the `id` of the first. */
  onEntityUpdate?: (entity: EntityUpdate, id?: string) => Action | Nothing;
  onEvent?: Partial<Record<string, () => Action | Nothing>>;
  /** In place of reading again, where a pull does more. */
  refreshAction?: Action;
  backAction?: Action;
  /** The back action of a modal dialog, whose header offers "cancel". */
  onCancel?: Action;
  markForGoBackAction?: boolean;
  hideBackButton?: boolean;
  /** No side menu, and no step back. */
  disableMenu?: boolean;
  orientation?: "LANDSCAPE" | "PORTRAIT";
  backgroundImage?: string;
  /** Of the device's own bar above the page; without one it follows the device. */
  statusBarTheme?: "DARK" | "LIGHT";
}
export interface PopoverView extends Pick<DialogView, "id" | "about" | "content" | "footer"> {
  header: PopoverHeader;
  /** False for short questions. */
  resizable?: boolean;
  /** It comes from the side. */
  isMenu?: boolean;
}
export const dialogView = (view: DialogView): DialogView => view;
export const popoverView = (view: PopoverView): PopoverView => view;
