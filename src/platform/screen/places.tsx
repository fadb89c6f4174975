import { textOf } from "../models/bound.ts";
import type { Icon } from "../views/icons.ts";
import type * as view from "../views/places.ts";
import { pressable } from "./buttons.tsx";
import { type Drawing, drawAll } from "./draw.tsx";
import { classes, colorClass, IconOf, iconIn } from "./icon.tsx";
import { useRows } from "./lists.tsx";
import { words } from "./words.tsx";

const PositionOverview: Drawing<typeof view.positionOverview> = ({ control }) => (
  <div class="places" data-id={control.id}>
    {useRows(control, control.placedRows()).flatMap(({ row: { heading, path }, drawn }) =>
      heading ? [<h2 key={`above ${path}`}>{words(heading)}</h2>, drawn] : drawn,
    )}
  </div>
);

const PositionPlace: Drawing<view.PositionPlaceOptions> = ({ control }) => {
  const { name, code } = control.options.position;
  return (
    <section class="place" data-id={control.id}>
      <h3>{words(name || code)}</h3>
      {drawAll(control.inside("slots"))}
    </section>
  );
};

/** In the colour of its icon; of several the first, and how many more there are. */
const PositionSlot: Drawing<view.PositionSlotOptions> = ({ control }) => {
  const { standing } = control.options;
  const [first, ...others] = standing;
  if (!first) return <div class="slot" data-id={control.id} />;
  const { title, subtitle, icon } = first.info;
  const { color, ...sign } = iconIn(icon) ?? {};
  return (
    <button {...pressable(control)} class={classes("slot", colorClass(color ?? "light-grey"))}>
      <IconOf icon={sign as Icon} />
      <span>
        <b>{words(textOf(title))}</b>
        <small>{others.length ? `+ ${others.length}` : words(textOf(subtitle))}</small>
      </span>
    </button>
  );
};

export const placeDrawings = {
  positionOverview: PositionOverview,
  positionPlace: PositionPlace,
  positionSlot: PositionSlot,
};
