import { bound, type Control, type Source, select } from "#platform";
import type { SelectOptions } from "#platform/views/choices.ts";
import type { Position } from "#services/master-data/positions.ts";

/** The positions of a route, in the order in which the shuttle comes by. */
export const routePositionSelect = ({
  items,
  ...options
}: Omit<SelectOptions<Position>, "items" | "title" | "description"> & {
  items: Source<readonly Position[] | undefined>;
}): Control =>
  select<Position>({
    ...options,
    items,
    title: "code",
    description: "name",
    isEnabled: bound([items], (all) => !!all?.length),
  });
