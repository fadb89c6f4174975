import { bound, type Control, requestModel, type Source, select } from "#platform";
import type { SelectOptions } from "#platform/views/choices.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { formatDisplayName, type Named } from "./formatters.ts";
import { compareStrings } from "./search.ts";

export interface CatalogueSelectOptions<Item>
  extends Omit<SelectOptions<Item>, "items" | "title" | "search" | "sort" | "isEnabled"> {
  items: Source<readonly Item[] | null | undefined>;
  /** The name by which users know an entry, when left out. */
  title?: (item: Item) => string;
  /** The title, when left out. */
  sortedBy?: (item: Item) => string;
}

/** A choice from a list of the backend: sorted, searchable, and closed while there is nothing to choose. */
export const catalogueSelect = <Item extends Named>({
  items,
  title = formatDisplayName,
  sortedBy = title,
  ...options
}: CatalogueSelectOptions<Item>): Control =>
  select<Item>({
    ...options,
    items,
    title,
    isEnabled: bound([items], (all) => !!all?.length),
    search: true,
    sort: (one, other) => compareStrings(sortedBy(one), sortedBy(other)),
  });

/** All places of the yard but the virtual ones. */
export const allPositions = () =>
  requestModel(MasterDataApi.getAllPositions({ includeVirtual: false }));

/** A position by its name, with its code below. Without `items` all positions are offered. */
export const positionSelect = ({
  items = allPositions(),
  ...options
}: Partial<Pick<CatalogueSelectOptions<Position>, "items">> &
  Omit<CatalogueSelectOptions<Position>, "items">): Control =>
  catalogueSelect({ description: "code", ...options, items });
