import { textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import type { Glyph, Icon, IconSource, IconTransform } from "../views/icons.ts";

/** Arrows that mean "back" or "on": mirrored where people read from right to left. */
const turning: ReadonlySet<Glyph> = new Set(["back", "forward", "previous", "next", "logout"]);

export const colorClass = (color: string | false | undefined) => (color ? `c-${color}` : undefined);
/** Joins what there is. */
export const classes = (...names: (string | false | undefined)[]) =>
  names.filter(Boolean).join(" ") || undefined;

interface SignProps {
  glyph: Glyph;
  class?: string;
  style?: string;
  "data-id"?: string;
}
export const Sign = ({ glyph, ...more }: SignProps) => (
  <svg
    {...more}
    class={classes(more.class, turning.has(glyph) && "turn")}
    aria-hidden="true"
    focusable="false"
  >
    <use href={`#${glyph}`} />
  </svg>
);

const moved = ({ shrink = 0, up = 0, down = 0, left = 0, right = 0 }: IconTransform) =>
  `transform: translate(${((right - left) / 16) * 100}%, ${((down - up) / 16) * 100}%) scale(${1 - shrink / 16})`;

/** The present icon of an option, with its present colour. */
export function iconIn(source: IconSource): (Icon & { color?: string }) | undefined {
  const found = read(source);
  if (!found) return;
  const icon: Icon = typeof found === "string" ? { glyph: found } : found;
  return { ...icon, color: read(icon.color) };
}

/** An icon option: the name of a sign, or a record with colour, second sign or number. */
export function IconOf({ icon }: { icon: IconSource }) {
  const found = iconIn(icon);
  if (!found) return null;
  const { id, glyph, color, over, count, countColor } = found;
  const paint = colorClass(color);
  const number = textOf(count);
  if (over)
    return (
      <span class={classes("layers", paint && "icon", paint)} data-id={id}>
        <Sign glyph={glyph} />
        <Sign glyph={over.glyph} style={over.transform && moved(over.transform)} />
      </span>
    );
  if (number)
    return (
      <span class="ico" data-id={id}>
        <Sign glyph={glyph} />
        <i class={classes("count", colorClass(read(countColor)))}>{number}</i>
      </span>
    );
  return <Sign glyph={glyph} class={classes(paint && "icon", paint)} data-id={id} />;
}
