// What the office changes about orders while somebody works on them. He may be driving, or look at another page: he hears it,
// and it stays until he has seen it.
import {
  type Action,
  actionSequence,
  awaitReading,
  bound,
  callbackAction,
  type DataModel,
  modelOf,
  numberOfDeeds,
  observe,
  observeActive,
  readAgain,
  reloadDialogValue,
  requestModel,
  resetAtLogout,
  setDialogValue,
  text,
} from "#platform";
import { loadOf } from "#platform/models/readable.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { tellNews } from "../commands.ts";
import { endOf, mainDescription, secondaryDescription, startOf } from "./presentation.ts";

type News = "zib.newEndPosition" | "zib.order.edit.success" | "zib.pushMessage.orderAssigned.title";
/** An order, as the driver has read it last. */
interface KnownOrder {
  order: Order;
  /** Of his own, until then. */
  deeds: number;
  /** What he has been told since, and has not seen yet. */
  news?: News;
}
/** By the key of the order. */
const known = new Map<string, KnownOrder>();
/** Those of his own that he has looked at last, on whatever page he is by now. */
let lastSeen: readonly Order[] = [];
/** Withdrawn, and not read yet: one message names them all. */
let untold: string[] = [];
let untoldSince = 0;
resetAtLogout(() => {
  known.clear();
  lastSeen = [];
  untold = [];
});

/** What has become of the order may be his own doing. */
const hasActedSince = ({ deeds }: KnownOrder) => deeds !== numberOfDeeds();
/** What he fetches, and where. */
const taskOf = (order: Order) =>
  `${secondaryDescription(order)} ${order.subOrderType === "UNLOAD" ? "" : startOf(order)}`;
function newsOf(order: Order, before: KnownOrder | undefined): News | undefined {
  if (!before) return;
  // In any case: the vehicle that he has just loaded may be on its way to the end before.
  if (endOf(order) !== endOf(before.order)) return "zib.newEndPosition";
  const isOther = taskOf(order) !== taskOf(before.order);
  return isOther && !hasActedSince(before) ? "zib.order.edit.success" : undefined;
}

/** The list itself shows how all of them stand: more lines would only hide it. */
const mostLines = 3;
function firstOf(lines: string[]) {
  const rest = lines.length - mostLines;
  return rest > 0 ? [...lines.slice(0, mostLines), `+${rest}`] : lines;
}

/**
 * Another order takes the place of the one on the screen, and looks much the same: he hears it on whatever page he is. Behind a
 * deed of his own that is what he has wanted.
 */
export function tellWithdrawn(
  orders: DataModel<Order[] | undefined>,
  onScreen: DataModel<Order | undefined> | DataModel<Order[] | undefined> = orders,
) {
  observe([orders], (now) => {
    const gone = lastSeen.filter(({ nr }) => now && !now.some((one) => one.nr === nr));
    const withdrawn = gone.filter(({ key }) => {
      const before = known.get(key);
      known.delete(key);
      return before && !hasActedSince(before);
    });
    if (!withdrawn.length) return;
    if (untoldSince !== numberOfDeeds()) untold = [];
    untoldSince = numberOfDeeds();
    untold = [...new Set([...withdrawn.map(({ nr }) => nr), ...untold])];
    return tellNews(text("zib.noLongerAvailable", firstOf(untold).join(", ")), {
      about: "withdrawn orders",
      onDismiss: () => {
        untold = [];
      },
    });
  });
  observeActive([onScreen as DataModel<Order | Order[] | undefined>], (shown) => {
    if (shown) lastSeen = [shown].flat();
  });
}

/**
 * Comes before orders end. While their list is being read, as on a device that has just woken, or since a deed without an
 * answer, the page may show what holds no longer: then the office has its say first. Without a `list` they are nobody's work.
 */
export const unlessNews = (
  list: DataModel<Order[] | undefined> | undefined,
  ending: readonly Pick<Order, "key">[],
  finish: Action,
): Action =>
  callbackAction(() => {
    const shown = ending.flatMap(({ key }) => known.get(key) ?? []);
    const load = loadOf(list);
    const isUnderWay = load === "loading";
    // Where the last read has failed, as on a device that woke before its line did, nobody knows what holds now, either.
    if (!list || !(load || shown.some(hasActedSince))) return finish;
    // The page itself stays as it is for a deed without an answer.
    const asked = ResourceApi.getAssignedOrders({});
    const now = isUnderWay ? list : requestModel(asked, { isOptional: true });
    return [
      // What has asked for the end is gone by now, and the order's own button would finish it, too.
      actionSequence([isUnderWay ? awaitReading(list) : reloadDialogValue(now)], {
        blocking: true,
      }),
      // Where that can't be read, the command may get through all the same.
      callbackAction(() => {
        const orders = now.value;
        // The page in front may be one that asks where it ends: the one below tells what is new.
        return orders && shown.some((one) => hasNews(one, orders))
          ? [readAgain, reloadDialogValue(list)]
          : finish;
      }),
    ];
  });
function hasNews(before: KnownOrder, orders: readonly Order[] | undefined) {
  const now = orders?.find(({ key }) => key === before.order.key);
  if (!now) return !hasActedSince(before);
  return now.subOrderType === before.order.subOrderType && !!newsOf(now, before);
}

/**
 * For a list of orders, or the one on the screen, whichever read brings it. Whoever signs for that one, or looks at another page,
 * is still on his way to the old end: he hears of it from its `list`.
 */
export function tellChanges(
  shown: DataModel<Order | undefined> | DataModel<Order[] | undefined>,
  list?: DataModel<Order[] | undefined>,
  isOfPlace?: (order: Order, orders: readonly Order[]) => boolean,
) {
  const told = modelOf("");
  /** Of the user's own, when the list was read last. */
  let deeds: number | undefined;
  const tell = (now: Order | Order[] | undefined, isCovered = false) => {
    let isHeard = false;
    const orders = [now ?? []].flat();
    // Those of a stop, or of a place, end with one tap: what the office adds to them would end, too, and nobody has looked for it.
    const hasMore = deeds === numberOfDeeds() && orders.some(({ key }) => known.has(key));
    deeds = numberOfDeeds();
    const changed = orders.filter((order) => {
      const before = known.get(order.key);
      const isAdded = hasMore && !before && (order.routeInformations || isOfPlace?.(order, orders));
      const found = isAdded ? "zib.pushMessage.orderAssigned.title" : newsOf(order, before);
      isHeard ||= !!found;
      // Whoever has given a command since has had it before his eyes.
      const news = found ?? (before && !hasActedSince(before) ? before.news : undefined);
      known.set(order.key, { order, deeds: numberOfDeeds(), news });
      return news;
    });
    const lines = changed.map((order) => `${order.nr}: ${mainDescription(order)}`);
    const all = lines.join("\n");
    if (all === told.value && !isHeard) return;
    const titles = new Set(changed.map(({ key }) => text(known.get(key)!.news!).value));
    // The page of one order shows right below what is new.
    const message = [...titles, ...(changed[0] === now ? [] : firstOf(lines))].join("\n");
    const see = () => {
      for (const { key } of changed) delete known.get(key)?.news;
    };
    return [
      setDialogValue(told, all),
      all &&
        tellNews(message, {
          isHeard,
          ...(!isCovered && { sticky: bound([told], (last) => last === all) }),
          onDismiss: see,
        }),
    ];
  };
  if (!list) return observe([shown as DataModel<Order[] | undefined>], (all) => tell(all));
  observeActive([shown as DataModel<Order | undefined>], (one) => tell(one));
  observe([list, shown as DataModel<Order | undefined>], (orders, one) =>
    tell(
      orders?.filter(({ key }) => key === one?.key),
      true,
    ),
  );
}
/** The user has changed where it ends himself. */
export const forgetOrder = (key: string) => known.delete(key);
