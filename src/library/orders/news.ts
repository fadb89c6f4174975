// What the office changes about orders while somebody works on them. He may be driving, or look at another page: he hears it,
// and it stays until he has seen it.
import {
  bound,
  type DataModel,
  modelOf,
  numberOfDeeds,
  observe,
  observeActive,
  resetAtLogout,
  setDialogValue,
  text,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { tellNews } from "../commands.ts";
import { endOf, mainDescription, secondaryDescription, startOf } from "./presentation.ts";

/**
 * Another order takes its place, and looks much the same: he is told at once, on whatever page he is. Behind a deed of the
 * user's own that is what he has wanted.
 */
export function tellWithdrawn(
  orders: DataModel<Order[] | undefined>,
  onScreen: DataModel<Order | undefined>,
) {
  let deedsBefore = numberOfDeeds();
  let gone: string | undefined;
  observe([orders, onScreen], (now, before) => {
    const isOwn = numberOfDeeds() !== deedsBefore;
    deedsBefore = numberOfDeeds();
    const isGone = before && now && !now.some(({ nr }) => nr === before.nr);
    const isTold = isGone && gone === before.nr;
    gone = isGone ? before.nr : undefined;
    return isGone && !isTold && !isOwn && tellNews(text("zib.noLongerAvailable", before.nr));
  });
}

type News = "zib.newEndPosition" | "zib.order.edit.success";
/** An order, as the driver has read it last. */
interface KnownOrder {
  end: string;
  /** What he fetches, and where. */
  task: string;
  /** Of his own, until then. */
  deeds: number;
  /** What he has been told since, and has not seen yet. */
  news?: News;
}
/** By the key of the order. */
const known = new Map<string, KnownOrder>();
resetAtLogout(() => known.clear());

const readOrder = (order: Order): KnownOrder => ({
  end: endOf(order),
  task: `${secondaryDescription(order)} ${order.subOrderType === "UNLOAD" ? "" : startOf(order)}`,
  deeds: numberOfDeeds(),
});
function newsOf(now: KnownOrder, before: KnownOrder | undefined): News | undefined {
  if (!before) return;
  // In any case: the vehicle that he has just loaded may be on its way to the end before.
  if (now.end !== before.end) return "zib.newEndPosition";
  const isOwn = now.deeds !== before.deeds;
  return now.task !== before.task && !isOwn ? "zib.order.edit.success" : undefined;
}

/** The list itself shows where each ends: more lines would only hide it. */
const mostLines = 3;

/** For the order on the screen, or a list of them, whichever read brings it. */
export function tellChanges(shown: DataModel<Order | undefined> | DataModel<Order[] | undefined>) {
  const told = modelOf("");
  observeActive([shown as DataModel<Order | Order[] | undefined>], (now) => {
    let isHeard = false;
    const changed = [now ?? []].flat().filter((order) => {
      const before = known.get(order.key);
      const read = readOrder(order);
      const news = newsOf(read, before);
      isHeard ||= !!news;
      // Whoever has given a command since has had it before his eyes.
      const isSeen = read.deeds !== before?.deeds;
      read.news = news ?? (isSeen ? undefined : before?.news);
      known.set(order.key, read);
      return read.news;
    });
    const lines = changed.map((order) => `${order.nr}: ${mainDescription(order)}`);
    const all = lines.join("\n");
    if (all === told.value && !isHeard) return;
    const titles = new Set(changed.map(({ key }) => text(known.get(key)!.news!).value));
    const rest = lines.length - mostLines;
    const named = rest > 0 ? [...lines.slice(0, mostLines), `+${rest}`] : lines;
    // The page of one order shows right below what is new.
    const message = [...titles, ...(changed[0] === now ? [] : named)].join("\n");
    const see = () => {
      for (const order of changed) known.set(order.key, readOrder(order));
    };
    return [
      setDialogValue(told, all),
      all &&
        tellNews(message, {
          isHeard,
          sticky: bound([told], (last) => last === all),
          onDismiss: see,
        }),
    ];
  });
}
/** The user has changed where it ends himself. */
export const forgetOrder = (key: string) => known.delete(key);
