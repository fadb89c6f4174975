import type { Color } from "#services/basics.ts";
import type { Action, Nothing } from "../actions/step.ts";
import { enter } from "../dialogs/input.ts";
import { noteTurned } from "../dialogs/queue.ts";
import type { TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { read, type Source } from "../models/readable.ts";
import { type Behaviour, type Content, type ControlOptions, control } from "./control.ts";
import type { IconSource } from "./icons.ts";
import { Names } from "./matching.ts";
import type { ResolvedControl } from "./resolve.ts";

/** The words of flexible boxes. What is higher than the screen scrolls with its page, never by itself. */
export interface Layout {
  justify?: "start" | "center" | "end" | "space-between" | "space-around" | "space-evenly";
  align?: "start" | "center" | "end" | "stretch" | "baseline";
  /** A row wraps by itself; with `noWrap` its parts stay side by side. */
  noWrap?: boolean;
  /** Takes all the height there is. */
  fullsize?: boolean;
  /** What it takes of the room beside it: "1 1 auto". */
  flex?: string;
  padded?: boolean;
  /** False: its parts stand close together. */
  paddedItems?: boolean;
  /** All parts get the same width. */
  scaleItems?: boolean;
}
export interface ContainerOptions extends ControlOptions, Layout {
  content: Content;
}
const holdsContent: Behaviour<ContainerOptions> = {
  isFrame: true,
  inside: ({ options: { content } }) => ({ content }),
};
export const column = control<ContainerOptions>("column", holdsContent);
/** Shares the width and wraps when a word needs more. */
export const row = control<ContainerOptions>("row", holdsContent);
/** Two columns where there is room, else one above the other. */
export const sideBySideColumns = control<ContainerOptions>("sideBySideColumns", holdsContent);

export interface StickyTopOptions extends ContainerOptions {
  /** Stays while the content scrolls. */
  fixedContentTop?: Content;
}
const staysOnTop: Behaviour<StickyTopOptions> = {
  isFrame: true,
  inside: ({ options: { fixedContentTop: top, content } }) => ({ top, content }),
};
export const stickyTopLayout = control<StickyTopOptions>("stickyTopLayout", staysOnTop);
export const splitLayout = stickyTopLayout;

export interface TitledSectionOptions extends ContainerOptions {
  title?: TextSource;
}
/** A box, on a phone without its edge; what stands in one `row` of its content stands side by side. */
export const titledSection = control<TitledSectionOptions>("titledSection", holdsContent);

export interface PanelOptions extends ContainerOptions {
  header?: Source<PanelHeader | Nothing>;
  /** "8rem", "236px"; without one as much as there is. */
  width?: string;
  /** Looks put aside. What stands in it works all the same. */
  inactive?: Source<unknown>;
  footer?: Content;
  action?: Action;
}
export interface PanelHeader {
  title?: TextSource;
  /** A colour name. */
  color?: Source<Color | undefined>;
  badge?: Content;
  icon?: IconSource;
}
export const panel = control<PanelOptions>("panel", {
  isFrame: true,
  inside: (box) => ({
    badge: (box.get("header") || undefined)?.badge,
    content: box.options.content,
    footer: box.options.footer,
  }),
});

// ---- Tabs

export interface Tab {
  /** Not unique: tabs with the same one are told apart by their place. */
  id: string;
  title?: TextSource;
  /** 0 shows. */
  count?: TextSource;
  hidden?: Source<unknown>;
  content?: Content;
  footer?: Content;
}
export interface TabViewOptions extends ControlOptions {
  tabs: Source<readonly (Tab | Nothing)[] | undefined>;
  /** Holds the id of the open tab; writing one opens that tab. */
  selectedTab?: DataModel<string | undefined>;
}

interface PlacedTab extends Tab {
  /** Its name among places: equal ids are counted. */
  place: string;
}
export function tabsOf(view: ResolvedControl<TabViewOptions>): readonly PlacedTab[] {
  const names = new Names();
  return (view.get("tabs") ?? []).flatMap((tab) =>
    !tab || read(tab.hidden) ? [] : [{ ...tab, place: names.next(tab.id) }],
  );
}
const selectedTabOf = (view: ResolvedControl<TabViewOptions>) =>
  view.options.selectedTab ?? view.own<string>("tab");

/** The one that was tapped, else the first of the written id, else the first of all. */
export function openTabOf(view: ResolvedControl<TabViewOptions>): PlacedTab | undefined {
  const tabs = tabsOf(view);
  const id = selectedTabOf(view).value;
  const tapped = view.own<string>("place").value;
  return (
    tabs.find((tab) => tab.id === id && tab.place === tapped) ??
    tabs.find((tab) => tab.id === id) ??
    tabs[0]
  );
}
export function tabFooterOf(view: ResolvedControl<TabViewOptions>): ResolvedControl[] {
  const open = openTabOf(view);
  return open ? view.inside(`${open.place} footer`) : [];
}
export function openTab(view: ResolvedControl<TabViewOptions>, { id, place }: PlacedTab) {
  noteTurned(view.surface);
  enter(view, place, view.own("place"));
  enter(view, id, selectedTabOf(view));
}
export const tabView = control<TabViewOptions>("tabView", {
  isFrame: true,
  inside: (view) => {
    const open = openTabOf(view);
    return open ? { [open.place]: open.content, [`${open.place} footer`]: open.footer } : {};
  },
  settle: (view) => {
    const open = openTabOf(view);
    const selected = selectedTabOf(view);
    if (!open || selected.value === open.id) return false;
    selected.value = open.id;
    return true;
  },
});
