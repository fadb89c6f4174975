import { textOf } from "../models/bound.ts";
import type { Icon } from "../views/icons.ts";
import type * as view from "../views/places.ts";
import { groupOf } from "../views/places.ts";
import { pressable } from "./buttons.tsx";
import { type Drawing, draw, drawAll } from "./draw.tsx";
import { classes, colorClass, IconOf, iconIn } from "./icon.tsx";
import { words } from "./words.tsx";

const PositionOverview: Drawing<typeof view.positionOverview> = ({ control }) => {
  let group: string | undefined;
  return (
    <div class="places" data-id={control.id}>
      {control.inside<view.PositionPlaceOptions>("places").map((place) => {
        const before = group;
        group = groupOf(place.options.position);
        return [
          group && group !== before ? <h2 key={`group ${group}`}>{words(group)}</h2> : null,
          draw(place),
        ];
      })}
    </div>
  );
};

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
