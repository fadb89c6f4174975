import { useLayoutEffect, useRef } from "preact/hooks";
import type { Nothing } from "../actions/step.ts";
import { text, textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import type * as view from "../views/display.ts";
import type { Glyph, iconView } from "../views/icons.ts";
import type { NoDataInfo } from "../views/lists.ts";
import { IconOnly } from "./buttons.tsx";
import type { Drawing } from "./draw.tsx";
import { isDrawn } from "./drawn.ts";
import { Field, Output } from "./field.tsx";
import { classes, colorClass, IconOf, Sign } from "./icon.tsx";
import { saysNothing, words } from "./words.tsx";

// ---- Text

const OutputField: Drawing<typeof view.outputField> = ({ control }) => {
  const value = control.text("value");
  if (saysNothing(value)) return null;
  return (
    <Field control={control} as="div" class={value.length > 16 ? "wide" : undefined}>
      <Output>{words(value)}</Output>
    </Field>
  );
};

const headings = { "form-header": "h2", bold: "h3", note: "p", default: "p" } as const;
const Heading: Drawing<typeof view.heading> = ({ control }) => {
  const style = control.options.style ?? "form-header";
  const Tag = headings[style];
  return (
    <Tag data-id={control.id} class={style === "note" ? "note" : undefined}>
      {words(control.text("text"))}
    </Tag>
  );
};
const Paragraph: Drawing<typeof view.paragraph> = ({ control }) => (
  <p data-id={control.id} class="text">
    {words(control.text("text"))}
  </p>
);
const CaptionText: Drawing<typeof view.captionText> = ({ control }) => (
  <p data-id={control.id} class="note text">
    {words(control.text("text"))}
  </p>
);
const TextLabel: Drawing<typeof view.textLabel> = ({ control }) => {
  const count = control.text("count");
  return (
    <h2 data-id={control.id}>
      {words(control.text("text"))}
      {count && (
        <>
          {" "}
          <i class="count">{count}</i>
        </>
      )}
    </h2>
  );
};

// ---- States

export const TagOf = ({ id, value, color, icon }: view.Tag) => (
  <span class={classes("tag", colorClass(read(color)))} data-id={id}>
    <IconOf icon={icon} />
    {words(textOf(value))}
  </span>
);
export const tagsIn = (tags: readonly (view.Tag | Nothing)[] | undefined) =>
  (tags ?? []).filter((tag): tag is view.Tag => !!tag && !!read(tag.value));

const Badge: Drawing<typeof view.badge> = ({ control }) => {
  const tag = <TagOf {...control.options} />;
  const hasSign = !!read(control.options.icon);
  const value = control.text("value");
  if (!value && !hasSign) return null;
  if (!control.text("label")) return tag;
  return (
    <Field control={control} as="div" class={classes(value.length <= 16 && "whole")}>
      <Output>{tag}</Output>
    </Field>
  );
};
const TagBar: Drawing<typeof view.tagBar> = ({ control }) => {
  const tags = tagsIn(control.get("tags"));
  if (!tags.length) return null;
  return (
    <p class="tags" data-id={control.id}>
      {tags.map((tag, index) => (
        <TagOf key={`${tag.id} ${index}`} {...tag} />
      ))}
    </p>
  );
};

/** By its colour a box is a verdict, with a sign of its own shape. */
const verdictSigns: Readonly<Record<string, Glyph | undefined>> = {
  success: "ok",
  warning: "warning",
  error: "error",
};
/** The next slot, or a time: it fills the width, to be read from afar. */
const isShort = (title: string) => title.length <= 7 && /\d/.test(title);
/** A verdict that appears is what the user waits for. The scan band stays above it, however high the device's text makes it. */
function bringUp(box: HTMLElement) {
  const band = box.closest(".body")?.querySelector<HTMLElement>(".scan.next");
  box.style.setProperty("--band", `${band?.offsetHeight ?? 0}px`);
  box.scrollIntoView({ block: "start" });
}

const InfoBox: Drawing<typeof view.infoBox> = ({ control }) => {
  const { icon } = control.options;
  const color = control.get("color") || "neutral";
  const title = control.text("title");
  const verdict = verdictSigns[color];
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (verdict && title && isDrawn(control.surface)) bringUp(box.current!);
  }, [verdict, title]);
  return (
    <div
      ref={box}
      class={classes(
        "info",
        colorClass(color),
        !!control.get("borderOnly") && "line",
        isShort(title) && "short",
      )}
      data-id={control.id}
      role={verdict ? "alert" : undefined}
    >
      {verdict ? <Sign glyph={verdict} /> : <IconOf icon={icon} />}
      <span>
        {title && <b>{words(title)}</b>} {words(control.text("description"))}
      </span>
    </div>
  );
};

export const Empty = ({ title, subTitle, icon, id }: NoDataInfo & { id?: string }) => {
  const [above, below] = [textOf(title), textOf(subTitle)];
  if (!above && !below && !read(icon)) return null;
  return (
    <p class="empty" data-id={id}>
      <IconOf icon={icon} />
      {above && <b>{words(above)}</b>}
      {words(below)}
    </p>
  );
};
const EmptyState: Drawing<typeof view.emptyState> = ({ control }) => (
  <Empty {...control.options} id={control.id} />
);

const ProgressBar: Drawing<typeof view.progressBar> = ({ control }) => {
  const value = control.get("value") ?? 0;
  const maximum = control.get("maximum") ?? 0;
  return (
    <Field control={control} class="progress">
      <b>{words(textOf(text("bxl.progress", value, maximum)))}</b>
      <progress value={value} max={Math.max(maximum, 1)} />
    </Field>
  );
};

// ---- Icons and chips

const IconView: Drawing<typeof iconView> = ({ control }) => {
  const { action, ...icon } = control.options;
  if (action) return <IconOnly control={control} />;
  const label = control.text("label");
  if (!label) return <IconOf icon={icon} />;
  return (
    <span role="img" aria-label={label}>
      <IconOf icon={icon} />
    </span>
  );
};

const InfoChips: Drawing<typeof view.infoChips> = ({ control }) => (
  <div class="row" data-id={control.id}>
    {(control.get("chips") ?? []).map(({ id, title, subtitle, icon }, index) => (
      <div class="chip" data-id={id} key={`${id} ${index}`}>
        <IconOf icon={icon} />
        <span>
          <b>{words(textOf(title))}</b>
          <small>{words(textOf(subtitle))}</small>
        </span>
      </div>
    ))}
  </div>
);

export const displayDrawings = {
  outputField: OutputField,
  heading: Heading,
  paragraph: Paragraph,
  captionText: CaptionText,
  textLabel: TextLabel,
  badge: Badge,
  tagBar: TagBar,
  infoBox: InfoBox,
  emptyState: EmptyState,
  progressBar: ProgressBar,
  iconView: IconView,
  infoChips: InfoChips,
};
