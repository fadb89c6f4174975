// One order of a list on the screen, and the way to its neighbours. Jobs and other records with a key page alike.

import {
  type Action,
  bound,
  button,
  type Control,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type Nothing,
  observeActive,
  type Readable,
  type Source,
  setDialogValue,
  type TextSource,
  text,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";

type Paged = Pick<Order, "key" | "subOrderType"> & { nr?: string };
type List<Item> = readonly Item[] | null | undefined;
type IsHidden<Item> = (item: Item, list: readonly Item[]) => boolean;

// ---- Which one. An index is always one of the full list.

/** The unit is loaded before it is unloaded: the second half of its order waits. */
export const isHiddenOrder = (order: Paged, orders: List<Paged>): boolean =>
  order.subOrderType === "UNLOAD" &&
  !!orders?.some(({ nr, subOrderType }) => nr === order.nr && subOrderType === "LOAD");

/** Without those that are passed over. */
export const shownOf = <Item extends Paged>(
  orders: List<Item>,
  isHidden: IsHidden<Item> = isHiddenOrder,
): Item[] => orders?.filter((order) => !isHidden(order, orders)) ?? [];

/** Where one stood that has left the list: between its neighbours. */
const gapAt = (index: number, list: readonly unknown[]) =>
  Math.min(Number.isInteger(index) ? index - 0.5 : index, list.length - 0.5);

/** The next one that is shown in one direction; without one the index stays, and the button is off. */
function step<Item>(index: number, by: 1 | -1, list: List<Item>, isHidden: IsHidden<Item>) {
  const all = list ?? [];
  const first = by > 0 ? Math.floor(index) + 1 : Math.ceil(index) - 1;
  for (let next = first; next >= 0 && next < all.length; next += by)
    if (!isHidden(all[next]!, all)) return next;
  return index;
}
export const previousOrderIndex = <Item extends Paged>(
  index: number,
  list: List<Item>,
  isHidden: IsHidden<Item> = isHiddenOrder,
) => step(index, -1, list, isHidden);
export const nextOrderIndex = <Item extends Paged>(
  index: number,
  list: List<Item>,
  isHidden: IsHidden<Item> = isHiddenOrder,
) => step(index, 1, list, isHidden);

const indexOf = (item: Paged | undefined, list: List<Paged>): number =>
  list?.findIndex(({ key }) => key === item?.key) ?? -1;

/**
 * Which one to show of a list that may be new: the one asked for by key or number, else the one in its place,
 * else the first. It is the very record of the list: a copy would count as another order.
 */
export function currentOrderFromList<Item extends Paged>(
  list: List<Item>,
  wanted: string | null | undefined,
  index: number,
  isHidden: IsHidden<Item> = isHiddenOrder,
): Item | undefined {
  const isShown = (item: Item | undefined) => item && !isHidden(item, list!);
  const found = wanted
    ? (list?.find(({ key }) => key === wanted) ??
      list?.find((one) => one.nr === wanted && isShown(one)))
    : undefined;
  const inPlace = list?.[index];
  return found ?? (isShown(inPlace) ? inPlace : list?.find(isShown));
}

// ---- On the screen

export interface PageValues<Item = Order> {
  currentOrder?: Item;
  /** Paging writes it. */
  currentIndex: number;
  /** Of the order on screen; before the first list has come, of the one to begin with. */
  orderKey?: string;
}
/** A list, and where a dialog stands in it. */
export interface Pages<Item extends Paged> {
  list: DataModel<Item[] | undefined>;
  values: DialogValues<PageValues<Item>>;
  /** Passed over and not counted. */
  isHidden: IsHidden<Item>;
}
/** The list may be the dialog's own or that of its caller. */
export const pagesOf = <Item extends Paged>(
  values: DialogValues<PageValues<Item>>,
  list: DataModel<Item[] | undefined>,
  isHidden: IsHidden<Item> = isHiddenOrder,
): Pages<Item> => ({ values, list, isHidden });

/** Shows one order of the list, and keeps to it however often the list is read again. */
export function showOneOrder<Item extends Paged>(
  { values, list, isHidden }: Pages<Item>,
  {
    whenGone,
    onEmpty,
    onOther,
    onSame,
  }: {
    /** What takes the place of an order that is no longer in the list; "itself" stays, and paging goes on from there. */
    whenGone: "first" | "neighbour" | "itself";
    onEmpty?: () => Action | Nothing;
    /** Another order has come on the screen. */
    onOther?: () => Action | Nothing;
    /** The same one has been read again. */
    onSame?: (item: Item) => Action | Nothing;
  },
) {
  const { currentIndex, currentOrder, orderKey } = values;
  currentIndex.value = -1;
  observeActive(
    [list, orderKey, currentIndex, currentOrder],
    (orders, key, index, before) => {
      const isGone = before && orders && !orders.some((one) => one.key === before.key);
      if (whenGone === "itself" && isGone)
        return setDialogValue(currentIndex, gapAt(index, orders));
      const order = currentOrderFromList(orders, key, whenGone === "first" ? -1 : index, isHidden);
      return [
        setDialogValue(currentOrder, order),
        setDialogValue(currentIndex, indexOf(order, orders)),
        !orders?.length && onEmpty?.(),
      ];
    },
    { atStart: true }, // a list of the caller has been read already
  );
  observeActive([currentIndex, list], (index, orders) => {
    const order = orders?.[index];
    return order && setDialogValue(currentOrder, order);
  });
  observeActive([currentOrder, orderKey], (order, before) => [
    order?.key === before ? order && onSame?.(order) : onOther?.(),
    order && setDialogValue(orderKey, order.key),
  ]);
}

/** What stands on the screen. Until the list has been read it is the one that was known before. */
export const orderOnScreen = <Item extends Paged>({
  values: { currentOrder, orderKey },
  list,
  isHidden,
}: Pages<Item>): Readable<Item | undefined> =>
  bound(
    [currentOrder, list, orderKey],
    (order, orders, key) => order ?? currentOrderFromList(orders, key, -1, isHidden),
  ) as Readable<Item | undefined>;

/** For a control that works on the order on the screen: off while that is only what was known before. */
export const onceRead = <Options extends { isEnabled?: Source<unknown> }>(
  { currentOrder }: DialogValues<Pick<PageValues, "currentOrder">>,
  options: Options,
): Options => ({
  ...options,
  isEnabled: bound(
    [currentOrder, options.isEnabled ?? true],
    (order, isEnabled) => !!order && !!isEnabled,
  ),
});

// ---- In the header

export const numberOfPages = <Item extends Paged>({ list, isHidden }: Pages<Item>) =>
  bound([list], (orders) => orders && shownOf(orders, isHidden).length);

/** The number by which users know the order. */
export const pageTitle = <Item extends Paged>(pages: Pages<Item>): TextSource =>
  bound([orderOnScreen(pages), pages.list], (order, orders) =>
    !order && orders && !orders.length ? "zib.noOrders" : order?.nr,
  );
/** "2 of 5". */
export const pageSubtitle = <Item extends Paged>(pages: Pages<Item>): TextSource =>
  bound([orderOnScreen(pages), pages.list], (order, orders) => {
    const shown = shownOf(orders, pages.isHidden);
    const place = order ? indexOf(order, shown) : -1;
    return place < 0 ? "" : text("zib.orderDetailHeaderSubtitle", place + 1, shown.length);
  });

/** To the next order that is shown in one direction; off where there is none. */
export const pageButton = <Item extends Paged>(
  { values: { currentIndex }, list, isHidden }: Pages<Item>,
  id: string,
  direction: "previous" | "next",
): Control => {
  const next = direction === "next" ? nextOrderIndex : previousOrderIndex;
  return button({
    id,
    icon: direction,
    label: `zib.${direction}Order`,
    isEnabled: bound(
      [currentIndex, list],
      (index, orders) => next(index, orders, isHidden) !== index,
    ),
    action: conditionalAction([currentIndex, list], (index, orders) =>
      setDialogValue(currentIndex, next(index, orders, isHidden)),
    ),
  });
};
/** Both ways, where there is another order. */
export const pageButtons = <Item extends Paged>(pages: Pages<Item>) =>
  bound([pages.list, pages.values.currentIndex], (orders, index) =>
    (orders?.length ?? 0) > (Number.isInteger(index) ? 1 : 0)
      ? [
          pageButton(pages, "prevorderbutton", "previous"),
          pageButton(pages, "nextorderbutton", "next"),
        ]
      : [],
  );
