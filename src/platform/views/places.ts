import { callbackAction } from "../actions/actions.ts";
import type { Action, Nothing } from "../actions/step.ts";
import { groupBy } from "../group-by.ts";
import type { TextSource } from "../models/bound.ts";
import { read, type Source } from "../models/readable.ts";
import { type Control, type ControlOptions, control } from "./control.ts";
import type { IconSource } from "./icons.ts";
import { hasSameContent, Names, nameOf } from "./matching.ts";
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
  /** Asked again only when the item reads otherwise: what changes by itself is given as a source. */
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
  /** Of the first that stands there. */
  title?: TextSource;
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

/** A row of the overview: one for as long as nothing changes there. */
interface Place {
  code: string;
  position: PositionInfo;
  standing: readonly Standing[];
}
interface Board {
  sites?: readonly unknown[] | null;
  items?: readonly unknown[] | null;
  standing: ReadonlyMap<string, Standing>;
  places: readonly Place[];
}
const emptyBoard: Board = { standing: new Map(), places: [] };
/** As it was drawn last. */
const boards = new WeakMap<AnyOverview, Board>();

/**
 * Hundreds of records are read again and again, and few of them have changed. Only a place where something reads otherwise
 * is a new one, and drawn again.
 */
function boardOf(options: AnyOverview): Board {
  const [sites, items] = [read(options.positions), read(options.actions)];
  const before = boards.get(options) ?? emptyBoard;
  if (before.sites === sites && before.items === items) return before;

  const names = new Names();
  const standing = new Map(
    items?.map((item): [string, Standing] => {
      const name = names.next(nameOf(item));
      const known = before.standing.get(name);
      const isSame = known && hasSameContent(known.item, item);
      return [name, isSame ? known : { item, info: options.actionInfo(item) }];
    }),
  );
  const byPosition = groupBy([...standing.values()], ({ info }) => info.positionCode);
  const known = new Map(before.places.map((place) => [place.code, place]));
  const places = (sites ?? []).map((site): Place => {
    const position = options.positionInfo(site);
    const { code } = position;
    const here = byPosition.get(code) ?? [];
    const old = known.get(code);
    const isSame =
      old?.standing.length === here.length &&
      old.standing.every((one, index) => one === here[index]) &&
      hasSameContent(old.position, position);
    return isSame ? old : { code, position, standing: here };
  });
  const groups = groupBy(places, ({ position }) => groupOf(position));
  const board = { sites, items, standing, places: [...groups.values()].flat() };
  boards.set(options, board);
  return board;
}
const groupOf = ({ groupName, group }: PositionInfo) => groupName ?? group ?? "";

export const positionOverview: <Site, Item>(
  options: PositionOverviewOptions<Site, Item>,
) => Control = control("positionOverview", {
  rows: ({ options }: ResolvedControl<AnyOverview>) => {
    let group = "";
    return boardOf(options).places.map((place, index) => {
      const before = group;
      group = groupOf(place.position);
      return {
        entry: place,
        index,
        heading: group === before ? undefined : group,
        make: () =>
          positionPlace({
            id: place.code,
            position: place.position,
            slots: slotsOf(place, options.action),
          }),
      };
    });
  },
});

function slotsOf({ code, position, standing }: Place, action: AnyOverview["action"]): Control[] {
  const { slotCount = 1 } = position;
  const taken = groupBy(standing, ({ info }) => String(info.slot ?? ""));
  const numbers = Array.from({ length: slotCount }, (_, index) => String(index + 1));
  const free = numbers.filter((slot) => !taken.has(slot));
  if (taken.has("")) free.shift(); // what came without a slot stands on a free one
  const slots = [...taken.keys(), ...free].sort((one, other) => Number(one) - Number(other));
  return slots.map((slot) => {
    const here = taken.get(slot) ?? [];
    const items = here.map(({ item }) => item);
    return positionSlot({
      id: `${code}-${slot}`,
      title: here[0]?.info.title,
      standing: here,
      action:
        items.length > 0 &&
        callbackAction(() =>
          action?.(items.length > 1 ? items : items[0], position, here[0]?.info.slot),
        ),
    });
  });
}
