/*
 * Answers requests on what goes with an order: its content codes, its documents and the check of
 * its load items. Each handler finds the order by key in the terminal's orders, and changes are
 * written to that order, so a later request reads what an earlier one stored. Load items leave
 * here without their expected ident, which these answers give away only in an error text.
 */
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import type { YardOrder } from "../terminal.ts";

type LoadItems = NonNullable<YardOrder["loadItems"]>;
const shown = (items: LoadItems) => items.map(({ expected, ...item }) => item);

export const orderPapers = {
  ResourceApi: {
    getContentForOrder: ({ key }, { terminal }) =>
      findByKey(terminal.orders, key, "Order").contentInformation ?? [],
    addContentToOrder({ key, content: { code } }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      const contents = order.contentInformation ?? [];
      // A code stands at most once in an order, which lets deleteContentFromOrder remove it by
      // value.
      if (contents.some((one) => one.code === code)) refuse(`${code} is in this order already`);
      order.contentInformation = [...contents, { code }];
    },
    deleteContentFromOrder({ key, contentId }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      const contents = order.contentInformation ?? [];
      if (!contents.some(({ code }) => code === contentId)) refuse(`${contentId} is not in it`);
      order.contentInformation = contents.filter(({ code }) => code !== contentId);
    },
  } satisfies Handlers<typeof ResourceApi>,

  TransportOrderApi: {
    createDocumentationForOrder({ key, documentation }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      const { documentationType, message, content } = documentation;
      order.documents = [
        ...(order.documents ?? []),
        { key: newKey(terminal), documentationType, message, content: content ?? undefined },
      ];
      return { code: 200 };
    },
    getDocumentationsForOrder: ({ key, type }, { terminal }) =>
      (findByKey(terminal.orders, key, "Order").documents ?? []).filter(
        ({ documentationType }) => documentationType === type,
      ),

    getLoadItem: ({ key }, { terminal }) => ({
      loaditems: shown(findByKey(terminal.orders, key, "Order").loadItems ?? []),
    }),
    setLoadItem({ key, loaditems: { loaditems } }, { terminal }) {
      const items = findByKey(terminal.orders, key, "Order").loadItems ?? [];
      for (const item of items) {
        // A location that the request leaves out loses its ident, so each call has to send all
        // idents and not just the changed ones.
        item.ident = loaditems.find(({ location }) => location === item.location)?.ident;
        // An empty ident counts as none. With "A1" expected, "A1" gives CHECK_OK and a blank gives
        // ERROR; with nothing expected, a blank gives EMPTY and "A1" gives ERROR with "Nothing
        // belongs here".
        const isRight = (item.ident || undefined) === item.expected;
        item.status = isRight ? (item.ident ? "CHECK_OK" : "EMPTY") : "ERROR";
        item.errorText = isRight ? undefined : `${item.expected ?? "Nothing"} belongs here`;
      }
      return { loaditems: shown(items) };
    },
  } satisfies Handlers<typeof TransportOrderApi>,
};
