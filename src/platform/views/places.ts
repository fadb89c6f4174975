import { callbackAction } from "../actions/actions.ts";
import type { Action, Nothing } from "../actions/step.ts";
import { groupBy } from "../group-by.ts";
import type { TextSource } from "../models/bound.ts";
import { read, type Source } from "../models/readable.ts";
import { type Control, type ControlOptions, control } from "./control.ts";
import type { IconSource } from "./icons.ts";
import type { ResolvedControl } from "./resolve.ts";

// ---- Places with what stands on them

export interface PositionInfo {
  code: string;
  name?: string;
  group?: string;
  groupName?: string;
  slotCount?: number;
  slotControl?: unknown;
}
export interface PositionedAction {
  /** Without one it stands nowhere and is not shown. */
  positionCode?: string;
  slot?: string | number;
  title?: TextSource;
  subtitle?: TextSource;
  icon?: IconSource;
}
export interface PositionOverviewOptions<Site, Item> extends ControlOptions {
  positions: Source<readonly Site[] | null | undefined>;
  actions: Source<readonly Item[] | null | undefined>;
  positionInfo: (site: Site) => PositionInfo;
  actionInfo: (item: Item) => PositionedAction;
  /** Gets the one item of the slot, or the list when it holds several. */
  action?: (
    selection: Item | readonly Item[],
    position: PositionInfo,
    slot: string | number | undefined,
  ) => Action | Nothing;
}
type AnyOverview = PositionOverviewOptions<unknown, unknown>;

interface Standing {
  item: unknown;
  info: PositionedAction;
}
export interface PositionSlotOptions extends ControlOptions {
  /** Free slots hold nothing. */
  standing: readonly Standing[];
  action?: Action | Nothing;
}
const positionSlot = control<PositionSlotOptions>("positionSlot");
export interface PositionPlaceOptions extends ControlOptions {
  position: PositionInfo;
  slots: readonly Control[];
}
const positionPlace = control<PositionPlaceOptions>("positionPlace", {
  inside: (place) => ({ slots: place.options.slots }),
});

export const positionOverview: <Site, Item>(
  options: PositionOverviewOptions<Site, Item>,
) => Control = control("positionOverview", {
  inside: ({ options }: ResolvedControl<AnyOverview>) => {
    const standing = (read(options.actions) ?? []).map(
      (item): Standing => ({ item, info: options.actionInfo(item) }),
    );
    const byPosition = groupBy(standing, ({ info }) => info.positionCode);
    const places = (read(options.positions) ?? []).map((site) => {
      const position = options.positionInfo(site);
      const slots = slotsOf(position, byPosition.get(position.code) ?? [], options.action);
      return positionPlace({ id: position.code, position, slots });
    });
    const groups = groupBy(places, (place) =>
      groupOf((place.options as PositionPlaceOptions).position),
    );
    return { places: [...groups.values()].flat() };
  },
});
export const groupOf = ({ groupName, group }: PositionInfo) => groupName ?? group ?? "";

function slotsOf(
  position: PositionInfo,
  here: readonly Standing[],
  action: AnyOverview["action"],
): Control[] {
  const { code, slotCount = 1 } = position;
  const taken = groupBy(here, ({ info }) => String(info.slot ?? ""));
  const numbers = Array.from({ length: slotCount }, (_, index) => String(index + 1));
  const free = numbers.filter((slot) => !taken.has(slot));
  if (taken.has("")) free.shift(); // what came without a slot stands on a free one
  const slots = [...taken.keys(), ...free].sort((one, other) => Number(one) - Number(other));
  return slots.map((slot) => {
    const standing = taken.get(slot) ?? [];
    const items = standing.map(({ item }) => item);
    return positionSlot({
      id: `${code}-${slot}`,
      standing,
      action:
        items.length > 0 &&
        callbackAction(() =>
          action?.(items.length > 1 ? items : items[0], position, standing[0]?.info.slot),
        ),
    });
  });
}
