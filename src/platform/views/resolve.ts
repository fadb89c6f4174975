import { type Signal, signal } from "@preact/signals-core";
import { turn } from "../actions/runs.ts";
import { app } from "../app.ts";
import type { OpenMenu, Surface } from "../dialogs/surface.ts";
import { guarded } from "../errors.ts";
import { type Shown, type TextSource, textOf } from "../models/bound.ts";
import { type DataModel, isModel, type Model } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { dialogValues, holdNothing } from "../models/values.ts";
import { button } from "./buttons.ts";
import type { CommonOptions, Content, Control, Row } from "./control.ts";
import { endingLast } from "./entries.ts";
import type { AnyList } from "./lists.ts";
import { isNamed, isSameItem, Names, nameOf } from "./matching.ts";
import { loadTexts, missingRead, subjectOf } from "./reads.ts";
import type { Subject } from "./subject.ts";
import type { ContextMenu, DialogView } from "./view.ts";

/** What a control stands in. */
interface Around {
  readonly isInHidden?: boolean;
  /** What the row stands for that it is in. */
  readonly entry?: unknown;
  /** The path of that row. */
  readonly row?: string;
  readonly list?: AnyList;
  /** The record that its menu was opened for. */
  readonly pinned?: Subject;
}

/** A control with the present values of its options. Drawing, driver and validity read nothing else. */
export class ResolvedControl<Options = CommonOptions> {
  constructor(
    readonly control: Control,
    readonly surface: Surface,
    /** Its place in the view, by ids: what is typed there survives a rebuild. */
    readonly path: string,
    readonly around: Around = {},
  ) {}
  get entry() {
    return this.around.entry;
  }
  get list() {
    return this.around.list;
  }
  /** The record that a tap here is about. */
  get subject(): Subject | undefined {
    const { pinned, list, entry } = this.around;
    if (pinned) return pinned;
    return list && isNamed(entry)
      ? { record: entry, list: list.options.data }
      : subjectOf(this.surface);
  }

  /** What its page is about now. */
  get pageRecord() {
    return subjectOf(this.surface.dialog)?.record;
  }
  /** The words that stand in its place now. Of a row its list tells more. */
  get wordsThere() {
    const controls = [...controlsOf(this.surface, { rows: false })];
    return controls.find(({ path }) => path === this.path)?.text("label");
  }
  /** What stands now in all fields of its surface. */
  get entriesBeside(): unknown[] {
    return controlsOf(this.surface, { rows: false, hiddenToo: true })
      .filter(({ options }) => isModel(options.data))
      .map(({ data }) => data.value);
  }

  get kind() {
    return this.control.kind;
  }
  get id() {
    return this.control.options.id;
  }
  /** As they were given: actions, functions, models. */
  get options() {
    return this.control.options as Options;
  }
  /** The present value of an option. */
  get<Name extends keyof Options>(name: Name) {
    return read(this.options[name]) as Shown<Options[Name]>;
  }
  /** What a user reads of a text option. */
  text(name: keyof Options): string {
    return textOf(this.options[name] as TextSource);
  }
  /** Itself, as the layer sees any control. */
  get #any() {
    return this as unknown as ResolvedControl;
  }

  get isHidden(): boolean {
    return !!this.around.isInHidden || !!this.#any.get("hidden");
  }
  get isEnabled(): boolean {
    return this.#any.options.isEnabled === undefined || !!this.#any.get("isEnabled");
  }
  get isReadonly(): boolean {
    return !!this.#any.get("readonly") || !!read(this.surface.view.readonly);
  }
  get data(): DataModel<unknown> {
    const given = this.#any.options.data;
    return isModel(given) ? given : this.own("data");
  }
  /** What the control keeps for itself: it stays when the view is built again. */
  own<T>(name: string): DataModel<T | undefined> {
    const { ownData } = this.surface;
    const own = ownData.get(this.path) ?? dialogValues<Record<string, unknown>>();
    ownData.set(this.path, own);
    return own[name] as DataModel<T | undefined>;
  }
  /** The text in a field that is typed into. */
  get shownText(): string {
    return this.kind.shows?.(this.#any) ?? String(this.data.value ?? "");
  }

  get isEmpty(): boolean {
    const { value } = this.data;
    return this.kind.isEmpty?.(value) ?? isNothing(value);
  }
  /** What is hidden can't be filled in, and keeps no form from being sent. */
  get isValid(): boolean {
    if (this.isHidden) return true;
    if (this.isEmpty) return !this.#any.get("required");
    const { value } = this.data;
    const { validate } = this.#any.options;
    // The backend has the last word on what a broken rule can't judge.
    return guarded(
      () => (this.kind.accepts?.(this.#any, value) ?? true) && (validate?.(value as never) ?? true),
      true,
    );
  }

  /** What is wrong, once the user should know it: of what he has entered at once, of what is missing after a refused press. */
  get complaint(): string {
    if (this.isValid) return "";
    if (this.isEmpty) return this.surface.marksInvalid.value ? textOf("required") : "";
    return textOf(this.kind.complaint?.(this.#any, this.data.value) ?? "bxl.invalid");
  }

  /** Its own run is going on; another press does nothing. */
  get busy(): Signal<boolean> {
    const { busy } = this.surface;
    const found = busy.get(this.path) ?? signal(false);
    busy.set(this.path, found);
    return found;
  }

  /** What its run has asked for is on its way. While a question lies above, it is the user who is waited for. */
  get isWaiting(): boolean {
    if (!this.busy.value) return false;
    const { surface } = this;
    const top = app.popovers.value.findLast(({ under }) => under === surface.dialog);
    return !top || top === surface;
  }

  /** The controls at one place inside this one, hidden ones too. */
  inside<Inner = CommonOptions>(place: string): ResolvedControl<Inner>[] {
    return this.#resolve(place, this.kind.inside?.(this.#any)[place]) as never;
  }
  allInside(): ResolvedControl[] {
    const places = Object.entries(this.kind.inside?.(this.#any) ?? {});
    return places.flatMap(([place, content]) => this.#resolve(place, content));
  }
  #resolve(place: string, content: Content) {
    return resolveAll(content, this.surface, `${this.path}/${place}`, {
      ...this.around,
      isInHidden: this.isHidden,
    });
  }
  rows(): ResolvedControl[] {
    return this.placedRows().map((row) => this.resolveRow(row));
  }
  /** A row keeps its place when it moves or is loaded anew, and so what it holds. */
  placedRows(): PlacedRow[] {
    const names = new Names();
    return (this.kind.rows?.(this.#any) ?? []).map((row) => ({
      ...row,
      path: `${this.path}/${names.next(nameOf(row.entry))}`,
    }));
  }
  resolveRow({ make, path, entry }: PlacedRow): ResolvedControl {
    return new ResolvedControl(guarded(make, brokenRow), this.surface, path, {
      isInHidden: this.isHidden,
      entry,
      row: path,
      list: this as never,
    });
  }
}
export interface PlacedRow extends Row {
  path: string;
}

const brokenRow: Control = { kind: { name: "brokenRow" }, options: { hidden: true } };

const isNothing = (value: unknown) =>
  value === undefined || value === null || value === "" || (Array.isArray(value) && !value.length);

/** Each gets its path from its id, or its kind, and its turn among neighbours of the same name. */
function resolveAll(
  content: Content,
  surface: Surface,
  path: string,
  around?: Around,
): ResolvedControl[] {
  const found = read(content);
  const controls = (Array.isArray(found) ? found : [found]) as readonly (Control | undefined)[];
  const names = new Names();
  return controls.flatMap((one) => {
    if (!one) return [];
    const place = `${path}/${names.next(one.options.id ?? one.kind.name)}`;
    return [new ResolvedControl(one, surface, place, around)];
  });
}

/** The parts of a dialog or popover in which controls stand. */
export type ViewPart = "menu" | "left" | "right" | "content" | "footer";

export function part(surface: Surface, name: ViewPart): ResolvedControl[] {
  const { header, content, footer } = surface.view;
  const contents: Record<ViewPart, () => Content> = {
    menu: () => {
      const menu = menuOf(surface);
      return menu && entriesOf(menu);
    },
    left: () => header.left,
    right: () => header.right,
    content: () => content,
    footer: () => footer,
  };
  return resolveAll(contents[name](), surface, name);
}
export const menuOf = ({ view }: Surface) => {
  const menu = read(view.header.contextMenu) || undefined;
  return menu?.actions.some(Boolean) ? menu : undefined;
};

/** What stands on a page that has nothing to show: nobody must take it for the answer that there is nothing. */
export function emptyPageText(surface: Surface): string {
  const load = missingRead((surface.view as DialogView).reads);
  return load && !part(surface, "content").some(tellsSomething) ? textOf(loadTexts[load]) : "";
}
const tellsSomething = (control: ResolvedControl): boolean =>
  !control.isHidden && (!control.kind.isFrame || control.allInside().some(tellsSomething));

/** All visible controls, in their order. Rows only when asked for, since there may be many. */
export function controlsOf(
  surface: Surface,
  { rows = true, hiddenToo = false } = {},
): ResolvedControl[] {
  const found: ResolvedControl[] = [];
  const walk = (controls: readonly ResolvedControl[]) => {
    for (const control of controls) {
      if (control.isHidden && !hiddenToo) continue;
      found.push(control);
      if (control.kind.inside) walk(control.allInside());
      if (rows && control.kind.rows) walk(control.rows());
    }
  };
  for (const name of ["menu", "left", "right", "content", "footer"] as const)
    walk(part(surface, name));
  return found;
}

/** The control as it stands now: its view may have been built again since. */
export function latest<Options>(control: ResolvedControl<Options>): ResolvedControl<Options> {
  const { surface, path, entry } = control;
  for (const one of controlsOf(surface, { rows: entry !== undefined, hiddenToo: true }))
    if (one.path === path && one.entry === entry) return one as never;
  return control;
}

// ---- The context menu that is open: of the dialog, or of a row

function menuAt(surface: Surface, path: string): OpenMenu {
  if (path === "menu") return { path, menu: menuOf(surface), subject: subjectOf(surface) };
  const row = controlsOf(surface).find((control) => control.path === path);
  const menu = row?.get("contextMenu") || undefined;
  return { path, menu, subject: row?.subject };
}
/** `path` is "menu", or that of a row. */
export function openMenuAt(surface: Surface, path: string) {
  turn(() => {
    surface.openMenu.value = menuAt(surface, path);
  });
}
/** It follows its record, and stays as it was when another one has taken its place on the screen. */
export function openMenuOf(surface: Surface) {
  const open = surface.openMenu.value;
  if (!open) return;
  const now = menuAt(surface, open.path);
  if (now.menu && isSameItem(now.subject?.record, open.subject?.record)) open.menu = now.menu;
  const { menu, subject: pinned, path } = open;
  const place = path === "menu" ? path : `${path}/menu`;
  return { menu, entries: menu ? resolveAll(entriesOf(menu), surface, place, { pinned }) : [] };
}
const entriesOf = ({ actions }: ContextMenu) =>
  endingLast(actions).map((options) => options && button(options));

/** What controls write by themselves after a turn: their validity, and what their kind keeps in step. */
export function settleControls(surface: Surface): boolean {
  let hasChanged = false;
  const validity = new Map<Model<unknown>, boolean>();
  for (const control of controlsOf(surface, { rows: false, hiddenToo: true })) {
    if (control.kind.settle?.(control)) hasChanged = true;
    const model = control.options.isValid;
    // Several fields may report to one model: all of them must be valid.
    if (isModel(model)) validity.set(model, control.isValid && validity.get(model) !== false);
  }
  for (const [model, isValid] of validity) {
    if (model.peek() === isValid) continue;
    model.value = isValid;
    hasChanged = true;
  }
  // A field that has left the view no longer keeps the form from being sent.
  for (const model of surface.reported) if (!validity.has(model)) model.value = undefined;
  surface.reported = new Set(validity.keys());
  forgetGoneRows(surface);
  return hasChanged;
}

/** Rows come and go with every answer of a dialog that stays open; what they were busy with need not stay. */
function forgetGoneRows(surface: Surface) {
  const { busy, ownData } = surface;
  if (busy.size + ownData.size < surface.roomForRows) return;
  const standing = new Set(controlsOf(surface, { hiddenToo: true }).map(({ path }) => path));
  for (const [path, isBusy] of busy) if (!isBusy.peek() && !standing.has(path)) busy.delete(path);
  for (const [path, own] of ownData)
    if (!standing.has(path) && holdNothing(own)) ownData.delete(path);
  surface.roomForRows = 2 * (busy.size + ownData.size) + 1000;
}
