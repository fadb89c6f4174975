import type { Action, Nothing } from "../actions/step.ts";
import { groupBy } from "../group-by.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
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
const overviewOf = control<PositionOverviewOptions<never, never>>("positionOverview");
export const positionOverview = <Site, Item>(
  options: PositionOverviewOptions<Site, Item>,
): Control => overviewOf(options as never);

/** A slot with what stands there; free ones hold nothing. */
export interface Slot {
  slot?: string | number;
  items: readonly { item: unknown; info: PositionedAction }[];
}
export interface Place {
  position: PositionInfo;
  slots: readonly Slot[];
}

/** By group, in the order in which the sites came. */
export function placesOf(overview: ResolvedControl): ReadonlyMap<string, readonly Place[]> {
  const options = overview.control.options as PositionOverviewOptions<unknown, unknown>;
  const items = (overview.get<readonly unknown[] | undefined>("actions") ?? []).map((item) => ({
    item,
    info: options.actionInfo(item),
  }));
  const places = (overview.get<readonly unknown[] | undefined>("positions") ?? []).map((site) => {
    const position = options.positionInfo(site);
    const here = items.filter(({ info }) => info.positionCode === position.code);
    return { position, slots: slotsOf(position, here) };
  });
  return groupBy(places, ({ position }) => position.groupName ?? position.group ?? "");
}
function slotsOf({ slotCount = 1 }: PositionInfo, here: Slot["items"]): Slot[] {
  const bySlot = groupBy(here, ({ info }) => String(info.slot ?? ""));
  const taken = [...bySlot].map(([, items]) => ({ slot: items[0]!.info.slot, items }));
  const numbers = Array.from({ length: slotCount }, (_, index) => index + 1);
  const free = numbers
    .filter((slot) => !bySlot.has(String(slot)))
    .map((slot) => ({ slot, items: [] }));
  // What came without a slot stands on a free one.
  const withoutSlot = bySlot.has("") ? 1 : 0;
  return [...taken, ...free.slice(withoutSlot)].sort(
    (one, other) => Number(one.slot ?? 0) - Number(other.slot ?? 0),
  );
}

// ---- Maps

export interface MapPoint {
  latitude: number;
  longitude: number;
}
export type MapFeature =
  | ({
      kind: "point";
      id?: string;
      label?: TextSource;
      icon?: IconSource;
      color?: string;
    } & MapPoint)
  | { kind: "line"; id?: string; points: readonly MapPoint[]; color?: string };
export const mapPoint = (
  point: Omit<Extract<MapFeature, { kind: "point" }>, "kind">,
): MapFeature => ({ kind: "point", ...point });
export const mapLine = (line: Omit<Extract<MapFeature, { kind: "line" }>, "kind">): MapFeature => ({
  kind: "line",
  ...line,
});
export interface MapOptions extends ControlOptions {
  features: Source<readonly MapFeature[] | undefined>;
  maxInitialZoom?: number;
  /** New features don't move the picture. */
  keepPositionAfterUpdate?: boolean;
  /** Access to the map service. */
  hereConfig?: Source<unknown>;
}
export const mapView = control<MapOptions>("mapView");
