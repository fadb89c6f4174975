import type { Color } from "#services/basics.ts";
import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type Behaviour, type Content, type ControlOptions, control } from "./control.ts";
import type { IconSource } from "./icons.ts";

/** 0 shows as 0. */
export const outputField = control<ControlOptions & { value: TextSource }>("outputField");

// ---- Text

export interface HeadingOptions extends ControlOptions {
  text: TextSource;
  style?: "form-header" | "bold" | "note" | "default";
}
export const heading = control<HeadingOptions>("heading", { isFrame: true });

export interface TextOptions extends ControlOptions {
  /** An empty one is a spacer. */
  text: TextSource;
}
export const paragraph = control<TextOptions>("paragraph");
export const captionText = control<TextOptions>("captionText");
/** Names what follows, with the number of it. */
export const textLabel = control<TextOptions & { count?: TextSource }>("textLabel", {
  isFrame: true,
});

// ---- States

export interface Tag {
  id?: string;
  value: TextSource;
  color?: Source<Color | undefined>;
  icon?: IconSource;
}
export const badge = control<ControlOptions & Tag>("badge");
/** Without tags it takes no room. */
export const tagBar = control<
  ControlOptions & { tags: Source<readonly (Tag | Nothing)[] | undefined> }
>("tagBar");

export interface InfoBoxOptions extends ControlOptions {
  /** "success", "warning" and "error" are verdicts: they carry a sign of their own. */
  color?: Source<Color | undefined>;
  icon?: IconSource;
  title?: TextSource;
  description?: TextSource;
  borderOnly?: Source<unknown>;
}
export const infoBox = control<InfoBoxOptions>("infoBox");

export interface EmptyStateOptions extends ControlOptions {
  icon?: IconSource;
  title?: TextSource;
  subTitle?: TextSource;
}
export const emptyState = control<EmptyStateOptions>("emptyState");

export interface ProgressBarOptions extends ControlOptions {
  value?: Source<number | null | undefined>;
  /** The value may exceed it. */
  maximum?: Source<number | null | undefined>;
}
export const progressBar = control<ProgressBarOptions>("progressBar");

// ---- Cards

export interface CardOptions extends ControlOptions {
  identifier?: TextSource;
  title?: TextSource;
  subTitle?: TextSource;
  shortText?: TextSource;
  longText?: TextSource;
  timeInfo?: TextSource;
  tags?: Source<readonly (Tag | Nothing)[] | undefined>;
  icon?: IconSource;
  highlightColor?: Source<Color | undefined>;
  content?: Content;
  /** Mostly an `actionBar` of its own. */
  footer?: Content;
  action?: Action;
}
const holdsCard: Behaviour<CardOptions> = {
  inside: ({ options: { content, footer } }) => ({ content, footer }),
};
export const card = control<CardOptions>("card", holdsCard);
/** A card with others inside. */
export const headerCard = control<CardOptions>("headerCard", holdsCard);
/** Says what the page is about. */
export const titleBlock = control<CardOptions>("titleBlock", holdsCard);

export interface CardEntry {
  id?: string;
  title?: TextSource;
  subtitle?: TextSource;
  additionalInfo?: TextSource;
  icon?: IconSource;
  color?: Source<Color | undefined>;
  action?: Action;
}
export const cardList = control<
  ControlOptions & { cards: Source<readonly CardEntry[] | undefined> }
>("cardList", {
  inside: (list) => ({
    cards: list
      .get("cards")
      ?.map(({ subtitle, additionalInfo, color, ...entry }) =>
        card({ ...entry, subTitle: subtitle, shortText: additionalInfo, highlightColor: color }),
      ),
  }),
});

export interface InfoChip {
  id?: string;
  title?: TextSource;
  subtitle?: TextSource;
  icon?: IconSource;
}
export const infoChips = control<
  ControlOptions & { chips: Source<readonly InfoChip[] | undefined> }
>("infoChips");

/** A data address, a web address, or the bare image code that the backend sends. */
export type Picture = Source<string | null | undefined>;
export const imageView = control<ControlOptions & { image: Picture; action?: Action }>("imageView");
