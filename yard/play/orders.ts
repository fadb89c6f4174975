/*
 * Lists the transport orders and gives them to resources, by call, by key or by scan. The handlers
 * share the terminal's orders and the selection of the resource: callOrder opens a selection for
 * resources with free loading, assignSelf adds orders to it, and either assignSelf or
 * finishLoading ends it. Lists are sorted by urgency and leave out work that the session's app
 * cannot do. Answers to a call or a choice carry a fresh record of the resource.
 */
import type { AssignResult } from "#services/orders/orders.ts";
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { type Desk, type Handlers, workedResource } from "../desk.ts";
import { assign, load } from "../moves.ts";
import { orderRecord, ordersOf, resourceRecord } from "../records.ts";
import type { Terminal, WorkResource, YardOrder } from "../terminal.ts";

const isSame = (one: string | undefined, other: string) =>
  one?.toLowerCase() === other.toLowerCase();

/** By its number, a code on it, or its unit. */
export const matchesScan = (scan: string) => (order: YardOrder) =>
  isSame(order.nr, scan) ||
  isSame(order.unit, scan) ||
  Boolean(order.confirmationCodes?.codes.some(({ code }) => isSame(code, scan)));

/**
 * The index is the rank, so the order of this list decides who comes first. A value that is not in
 * it would get -1 and go ahead of JIT.
 */
const ranks = ["JIT", "HIGH", "MEDIUM", "LOW"];
/**
 * HIGH against no priority gives 1 - 2 = -1, so HIGH comes first. At equal rank the keys decide as
 * numbers: 12 - 3 = 9 puts key 3 before key 12, where comparing text would do the opposite.
 */
const byUrgency = (one: YardOrder, other: YardOrder) =>
  ranks.indexOf(one.priority ?? "MEDIUM") - ranks.indexOf(other.priority ?? "MEDIUM") ||
  Number(one.key) - Number(other.key);

/** Only the phone has a list to pick parts by. */
const canBeDone = ({ session }: Desk, { pickingList }: YardOrder) =>
  !pickingList || session.app !== "TARVIO_TERMINAL";

/**
 * The filter makes a new array, so sorting it leaves the terminal's own order list as it is.
 */
const newOrders = (desk: Desk) =>
  desk.terminal.orders
    .filter((order) => order.status === "new" && canBeDone(desk, order))
    .sort(byUrgency);

function assigned(
  { terminal }: Desk,
  resource: WorkResource,
  assignResult?: AssignResult,
  assignResultDisplay?: string,
  orderKey?: string,
) {
  // The record is built when this runs, so callers have to change the resource and its orders
  // first.
  const resourceInformation = resourceRecord(terminal, resource);
  return { assignResult, assignResultDisplay, orderKey, resourceInformation };
}

/**
 * Blocked orders are listed along with new ones, but assignSelf turns them down with their status.
 * Without free loading on the resource the options, the maximum and the scanning flag are
 * undefined.
 */
function available(desk: Desk, isOffered = (_: YardOrder) => true) {
  const { terminal, resource } = desk;
  const options = resource?.freeLoading?.options;
  return {
    orders: terminal.orders
      .filter(({ status }) => status === "new" || status === "blocked")
      .sort(byUrgency)
      .filter((order) => isOffered(order) && canBeDone(desk, order))
      .map((order) => orderRecord(terminal, order)),
    freeLoadingOptions: options,
    maxOrders: resource?.freeLoading?.max,
    allowFreeScanning: options?.includes("WITHSCAN"),
    context: "FREE_LOADING",
  };
}

/**
 * A resource without a maximum is never full. With a maximum of 2, the second order makes this
 * true.
 */
const hasAll = (terminal: Terminal, resource: WorkResource) =>
  ordersOf(terminal, resource).length >= (resource.freeLoading?.max ?? Infinity);

/** Orders that are confirmed together, and a unit that was scanned for its order, are all that was to be chosen. */
const isChosen = (terminal: Terminal, resource: WorkResource) =>
  Boolean(resource.freeLoading?.options.includes("WITHSELECT")) ||
  ["MOVE", "SCANHU"].includes(resource.selection?.type ?? "") ||
  hasAll(terminal, resource);

export const orders = {
  ResourceApi: {
    getAssignedOrders: (_, { terminal, resource }) =>
      resource ? ordersOf(terminal, resource).map((order) => orderRecord(terminal, order)) : [],
    // An unknown key gives an empty list here, not a refusal.
    getOrder: ({ key }, { terminal }) =>
      terminal.orders
        .filter((order) => order.key === key)
        .map((order) => orderRecord(terminal, order)),
    getOrdersByBarcode: ({ key }, { terminal }) =>
      terminal.orders.filter(matchesScan(key)).map((order) => orderRecord(terminal, order)),

    getAvailableOrders: (_, desk) => available(desk),
    getFreeSelectionFilters: (_, { terminal }) => ({
      filterModes: terminal.positions
        .filter(({ type }) => type === "Block")
        .map(({ code, name }) => ({ code, name })),
    }),
    // The filter mode is the code of a block, as getFreeSelectionFilters hands it out. An order is
    // offered when its start position has that block as its master.
    getFreeSelectionOrders: ({ filterMode }, desk) =>
      available(desk, ({ start }) =>
        desk.terminal.positions.some(({ code, master }) => code === start && master === filterMode),
      ),

    callOrder(_, desk) {
      const resource = workedResource(desk);
      // Whoever has work in hand is led back to it, and gets no more.
      if (ordersOf(desk.terminal, resource).length) return assigned(desk, resource, "ASSIGNED");
      // The most urgent new order, or undefined when there is none.
      const [best] = newOrders(desk);
      if (resource.freeLoading) {
        const { type } = resource.freeLoading;
        // The selection stays open over several requests; isChosen reads its type to tell whether
        // one order is enough.
        resource.selection = { type };
        // What is to be stored is not for the driver to choose.
        if (type === "STORAGE" && best) assign(best, resource);
        return assigned(desk, resource);
      }
      // Only resources without free loading get this far, so for them an empty list is a failure
      // and not an open choice.
      if (!best) return assigned(desk, resource, "FAILED", "There is no order for you now");
      assign(best, resource);
      return assigned(desk, resource, "ASSIGNED");
    },

    assignSelf({ assignSelfRequest: { orderkey, scanValue = "", orderScanned } }, desk) {
      const resource = workedResource(desk);
      const { orders } = desk.terminal;
      // A key takes precedence over a scan. A scan looks through the new orders first, by urgency,
      // so that an older order with the same unit does not hide an open one. The second search
      // covers the rest, so that a finished order is answered with its status and not with "Order
      // not found".
      const order = orderkey
        ? orders.find(({ key }) => key === orderkey)
        : (newOrders(desk).find(matchesScan(scanValue)) ?? orders.find(matchesScan(scanValue)));
      if (!order) return assigned(desk, resource, "FAILED", "Order not found");
      if (order.status !== "new")
        return assigned(desk, resource, "FAILED", `Order ${order.nr} is ${order.status} already`);
      // Checked before anything changes, so a full resource keeps its orders and its selection.
      if (hasAll(desk.terminal, resource))
        return assigned(desk, resource, "FAILED", "You have all the orders that you can take");
      const isFreeScan = !orderkey && orderScanned;
      // A unit that is scanned in an open choice stands before the driver: it is loaded at once.
      const isChoosing = resource.selection ?? resource.freeLoading;
      // Scanning the unit itself during a choice loads the order; scanning its number or a
      // confirmation code only assigns it. A free scan also only assigns, and gets the order key
      // back.
      const isLoaded = isChoosing && isSame(order.unit, scanValue) && !isFreeScan;
      if (isLoaded) load(desk, order, resource);
      else assign(order, resource);
      // This has to follow assign or load, because hasAll works from the orders that the resource
      // has at that moment.
      if (isChosen(desk.terminal, resource)) resource.selection = undefined;
      return assigned(
        desk,
        resource,
        isLoaded ? "LOADED" : "ASSIGNED",
        undefined,
        isFreeScan ? order.key : undefined,
      );
    },

    finishLoading(_, desk) {
      const resource = workedResource(desk);
      resource.selection = undefined;
      return { resourceInformation: resourceRecord(desk.terminal, resource) };
    },

    getOperations: (_, { terminal, resource }) => ({
      operations: [
        {
          finishedOrdersCount: terminal.orders.filter(
            (order) => order.resource === resource?.resourceCode && order.status === "completed",
          ).length,
          openOrdersCount: resource ? ordersOf(terminal, resource).length : 0,
        },
      ],
    }),
    getOrderCompleteButtonDelay: () => ({ duration: 0 }),
  } satisfies Handlers<typeof ResourceApi>,

  TransportOrderApi: {
    getAssignedOrdersDialogConfig: () => ({ tabs: [], actions: [], dynamicContols: [] }),
    getTransportDetailsForStorage: () => ({ tabs: [], actions: [], dynamicControls: [] }),
  } satisfies Handlers<typeof TransportOrderApi>,
};
