/*
 * Takes the picking list of an order from the first part to its completion or return. The status
 * of each item carries the state between requests: IN_STORAGE is still to be picked, PICKED is
 * taken, MISSING was not found in full. Completing and postponing look at these statuses before
 * they touch the order. setContainerBin finds a list by its own key, the other handlers by the
 * number of the order.
 */
import type { PartPickingItem, PartPickingListApi } from "#services/parts/part-picking-list-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import type { Terminal } from "../terminal.ts";

function orderWithParts({ orders }: Terminal, number: string) {
  const order = orders.find(({ nr, pickingList }) => nr === number && pickingList);
  if (!order?.pickingList) refuse(`${number} has no parts to pick`);
  return { order, list: order.pickingList };
}

/** Those of the list that the command names. */
function named(terminal: Terminal, key: string, items: readonly PartPickingItem[]) {
  const { list } = orderWithParts(terminal, key);
  // Each pair holds the item of the list itself and not a copy, so callers change the list by
  // writing to it. One unknown part refuses the command before any item has changed.
  return items.map((asked) => {
    const item = list.items.find(({ part }) => part.partNumber === asked.part.partNumber);
    return { item: item ?? refuse(`${asked.part.partNumber} is not in this list`), asked };
  });
}
const done = { responsetype: "SUCCESS" } as const;

export const partPicking = {
  PartPickingListApi: {
    getPartPickingList: ({ key }, { terminal }) => ({
      partPickingList: orderWithParts(terminal, key).list,
    }),
    /** What was found in the storage makes a part available, or missing; without it the part is taken. */
    pickPartPickingItems({ key, request }, { terminal }) {
      const chosen = named(terminal, key, request.items);
      // One part that is already taken stops the whole command, and the others keep their status.
      const taken = chosen.find(({ item }) => item.status === "PICKED");
      if (taken) return { responsetype: "ERROR", message: `${taken.item.part.name} is in the bin` };
      for (const { item, asked } of chosen) {
        // For a part with quantity 4, a report of 4 gives IN_STORAGE and 3 gives MISSING. A report
        // of 0 is MISSING too, as only an absent figure means that the part is taken.
        const found = asked.reportedStockQuantity;
        if (found === undefined) item.status = "PICKED";
        else item.status = found < item.part.quantity ? "MISSING" : "IN_STORAGE";
      }
      return done;
    },
    returnPartPickingItems({ key, request }, { terminal }) {
      // This holds for any earlier status, so a MISSING part becomes one to pick again.
      for (const { item } of named(terminal, key, request.items)) item.status = "IN_STORAGE";
      return done;
    },
    completePartPickingList({ key }, { terminal }) {
      const { order, list } = orderWithParts(terminal, key);
      // Missing parts do not hold up the completion; only those still to be picked do.
      if (list.items.some(({ status }) => status === "IN_STORAGE"))
        return { responsetype: "ERROR", message: "There are parts to pick" };
      order.status = "completed";
      return done;
    },
    postponePartPickingList({ key }, { terminal }) {
      const { order, list } = orderWithParts(terminal, key);
      // Picked parts have to go back through returnPartPickingItems first, so that nobody else
      // gets an order whose parts are partly gone.
      if (list.items.some(({ status }) => status === "PICKED"))
        return { responsetype: "ERROR", message: "There are parts in the bin" };
      // With this status the order is among those that callOrder can give out again.
      order.status = "new";
      order.resource = undefined;
      return done;
    },
    setContainerBin({ key, request: { containerKey } }, { terminal }) {
      const lists = terminal.orders.flatMap(({ pickingList }) => pickingList ?? []);
      // Without a container key the bin is cleared.
      findByKey(lists, key, "Picking list").containerBinToSet = containerKey
        ? findByKey(terminal.catalogues.containerBins, containerKey, "Bin")
        : undefined;
    },
  } satisfies Handlers<typeof PartPickingListApi>,
};
