// What the office changes about orders while somebody works on them. He may be driving, or look at another page: he hears it,
// and it stays until he has seen it.
import {
  bound,
  type DataModel,
  globalValues,
  modelOf,
  numberOfDeeds,
  observeActive,
  setDialogValue,
  text,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { tellNews } from "../commands.ts";
import { endOf } from "./presentation.ts";

/** Another order takes its place, and looks much the same. Behind a deed of the user's own that is what he has wanted. */
export function tellWithdrawn(
  orders: DataModel<Order[] | undefined>,
  onScreen: DataModel<Order | undefined>,
) {
  let deedsBefore = numberOfDeeds();
  observeActive([orders, onScreen], (now, before) => {
    const isOwn = numberOfDeeds() !== deedsBefore;
    deedsBefore = numberOfDeeds();
    const isGone = before && now && !now.some(({ nr }) => nr === before.nr);
    return (
      isGone &&
      !isOwn &&
      tellNews(text("zib.noLongerAvailable", before.nr), { sticky: "everywhere" })
    );
  });
}

/** Where an order ends, as the driver has read it last. */
interface KnownEnd {
  end: string;
  /** It has changed since, and he has not seen that yet. */
  isNews: boolean;
}
declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** By the key of the order. */
    knownEnds?: Record<string, KnownEnd>;
  }
}
const knownEnds = () => globalValues.knownEnds.value ?? {};

/** For the order on the screen, or a list of them. Whichever read brings it: the vehicle may be on its way there. */
export function tellNewEnds(shown: DataModel<Order | undefined> | DataModel<Order[] | undefined>) {
  const told = modelOf("");
  observeActive([shown as DataModel<Order | Order[] | undefined>], (now) => {
    const orders = [now ?? []].flat();
    const before = knownEnds();
    const isOther = (order: Order) =>
      !!before[order.key] && before[order.key]!.end !== endOf(order);
    const news = orders.filter((order) => isOther(order) || before[order.key]?.isNews);
    const note = (isNews: (order: Order) => boolean) => {
      const ends = orders.map((order) => [order.key, { end: endOf(order), isNews: isNews(order) }]);
      globalValues.knownEnds.value = { ...knownEnds(), ...Object.fromEntries(ends) };
    };
    note((order) => news.includes(order));

    const lines = news.map((order) => `${order.nr}: ${endOf(order)}`);
    const all = lines.join("\n");
    if (all === told.value) return;
    // The page of one order shows it right below.
    const message = [text("zib.newEndPosition").value, ...(news[0] === now ? [] : lines)];
    return [
      setDialogValue(told, all),
      all &&
        tellNews(message.join("\n"), {
          isHeard: orders.some(isOther),
          sticky: bound([told], (last) => last === all),
          onDismiss: () => note(() => false),
        }),
    ];
  });
}
/** The user has changed it himself. */
export function forgetEnd(key: string) {
  const { [key]: _, ...others } = knownEnds();
  globalValues.knownEnds.value = others;
}
