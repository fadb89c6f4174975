/*
 * Makes orders in the ways the app knows: by hand, as a way back, from a standing group, as a step
 * of a collective tour or as a service. They go through addOrder, which numbers and stores them;
 * assign then gives them to a resource where that is wanted. The other operations list, edit,
 * prioritise, complete or cancel what is stored. Handlers write to the stored orders, so the next
 * list shows the change.
 */
import type { ServiceOrderApi } from "#services/orders/service-order-api.ts";
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import {
  type Desk,
  findByCode,
  findByKey,
  type Handlers,
  newKey,
  refuse,
  workedResource,
} from "../desk.ts";
import { order } from "../first/orders.ts";
import { assign } from "../moves.ts";
import { orderRecord, whereabouts } from "../records.ts";
import type { Terminal, YardOrder } from "../terminal.ts";
import { matchesScan } from "./orders.ts";

/** Numbers count on from those that users know. */
export function addOrder({ terminal }: Desk, fields: Partial<YardOrder>) {
  const key = newKey(terminal);
  // The key and number stand after the spread and win over those in the fields. That matters for
  // standing orders, which are passed in whole: each call gives them new numbers. Both are the
  // same value, so a new order is found by either.
  const made = order({ ...fields, key, nr: key });
  terminal.orders.push(made);
  return made;
}

export const newOrders = {
  ResourceApi: {
    createOrder({ orderCreateRequest: asked }, desk) {
      const { terminal, resource } = desk;
      // A named unit goes before a trailer type. With neither, the order is made without a unit.
      const unit = asked.handlingUnit
        ? findByKey(terminal.units, asked.handlingUnit, "Unit")
        : asked.trailerType && freeTrailer(terminal, asked.trailerType);
      // An empty start counts as none, and the unit's present position is taken. Without a unit
      // the start stays open.
      const start = asked.start || (unit ? whereabouts(terminal, unit).position : undefined);
      // Both ends are looked up before the order is added; one that is missing is left out of the
      // check.
      for (const position of [start, asked.end])
        if (position) findByCode(terminal.positions, position, "Position");
      // What the request doesn't say is filled in: medium priority, and a plain move. Contact
      // details are made if there is a name or a phone, with an empty text for the one that is
      // lacking.
      const made = addOrder(desk, {
        unit: unit ? unit.key : undefined,
        start,
        end: asked.end,
        quantity: asked.quantity,
        remark: asked.remark,
        priority: asked.priority ?? "MEDIUM",
        dueTime: asked.latestEnd,
        contentInformation: asked.contentInformation,
        contactDetails:
          asked.contact || asked.phone
            ? {
                contactType: "BASEDATA",
                contactName: asked.contact ?? "",
                contactPhone: asked.phone ?? "",
              }
            : undefined,
        workOrderType: asked.transportType?.orderType ?? "MOVE",
        orderType: { name: asked.transportType?.name ?? "Move" },
      });
      if (asked.selfAssign) assign(made, resource ?? workedResource(desk));
      return { orderkey: made.key };
    },
    createRetourOrder({ key }, desk) {
      const { terminal } = desk;
      // Found by its number. Just the unit and the two ends go over, swapped: an order from A to B
      // comes back as B to A, with a new key and none of the old remarks.
      const { unit, start, end } =
        terminal.orders.find(({ nr }) => nr === key) ?? refuse(`Order ${key} is unknown`);
      return { orderkey: addOrder(desk, { unit, start: end, end: start }).key };
    },

    getOrderList: ({ orderListType }, { terminal, resource }) => ({
      orders: terminal.orders
        .filter((one) => orderListType === "ALL" || one.resource === resource?.resourceCode)
        .map((one) => orderRecord(terminal, one)),
    }),
    editOrder({ key, orderEditRequest: { end, transportType, priority, remark } }, { terminal }) {
      const edited = findByKey(terminal.orders, key, "Order");
      // Once an order has gone beyond these two states it can't be edited. The check comes before
      // the first change.
      if (!["new", "assigned"].includes(edited.status))
        refuse(`Order ${edited.nr} is ${edited.status}`);
      if (end) edited.end = findByCode(terminal.positions, end, "Position").code;
      if (transportType) edited.orderType = { name: transportType.name };
      // A missing priority or remark keeps the old one. An empty remark is not missing, so it
      // clears the text.
      edited.priority = priority ?? edited.priority;
      edited.remark = remark ?? edited.remark;
      return { responsetype: "SUCCESS" };
    },
    prioritizeOrder({ key }, { terminal }) {
      const found = terminal.orders.find(matchesScan(key));
      // A scan that fits nothing is answered as an error result, not refused.
      if (!found) return { responsetype: "ERROR", message: `No order fits ${key}` };
      found.priority = "HIGH";
      return { responsetype: "SUCCESS" };
    },

    getStandingOrderGroup({ key }, { terminal }) {
      const group = terminal.standingOrderGroups.find((one) => one.key === key);
      if (!group) return null;
      // The stored orders are taken out of the record and come back as standingOrders, in the form
      // that the app reads.
      const { orders, ...record } = group;
      return { ...record, standingOrders: orders.map((one) => orderRecord(terminal, one)) };
    },
    callStandingOrderGroup({ key, callStandingOrderGroupRequest: { selfAssign } }, desk) {
      const { orders } = findByKey(desk.terminal.standingOrderGroups, key, "Standing orders");
      // The group's orders serve as patterns and stay as they are, so a group can be called again.
      // The new ones are made before anybody is looked for: with selfAssign and no resource they
      // exist, unassigned, and the answer is a warning.
      const made = orders.map((one) => addOrder(desk, one));
      if (selfAssign && !desk.resource) return { responsetype: "WARNING" };
      if (selfAssign) for (const one of made) assign(one, workedResource(desk));
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof ResourceApi>,

  TransportOrderApi: {
    collectiveOrderStart: ({ collectiveOrderStartRequest: { end } }, desk) => ({
      result: { assignmentKey: collectiveStep(desk, end).key },
    }),
    collectiveOrderNext({ key, collectiveOrderNextRequest: { nextposition } }, desk) {
      const done = findByKey(desk.terminal.orders, key, "Order");
      // A step that is done already makes no second next step when it is sent again; the answer
      // then has no assignment key.
      if (done.status === "completed") return { result: {} };
      const next = collectiveStep(desk, nextposition);
      done.status = "completed";
      workedResource(desk).position = done.end!;
      return { result: { assignmentKey: next.key } };
    },
  } satisfies Handlers<typeof TransportOrderApi>,

  ServiceOrderApi: {
    createServiceOrder({ useCase, serviceOrderCreateRequest: { service, handlingUnit } }, desk) {
      // The unit is optional, but one that is given is looked up before the order is made.
      const made = addOrder(desk, {
        unit: handlingUnit && findByKey(desk.terminal.units, handlingUnit, "Unit").key,
        workOrderType: "HANDLING",
        subOrderType: "SUPPLY",
        orderType: { name: service.name ?? service.code },
      });
      // What somebody finds to do on the spot he does himself.
      if (useCase && desk.resource) assign(made, desk.resource);
      return { assignmentKeys: [{ assignmentKey: made.key }] };
    },
    completeServiceOrder({ serviceOrderCompleteRequest: { serviceOrder } }, { terminal }) {
      // Sets the status whatever it was before, as cancelServiceOrder does too.
      findByKey(terminal.orders, serviceOrder, "Order").status = "completed";
    },
    cancelServiceOrder({ serviceOrderCancelRequest: { serviceOrder } }, { terminal }) {
      findByKey(terminal.orders, serviceOrder, "Order").status = "cancelled";
    },
  } satisfies Handlers<typeof ServiceOrderApi>,
};

/**
 * Takes the first trailer that has both the type and the status FREE, and doesn't reserve it. It
 * may stand below its use, since createOrder runs only after the module has loaded.
 */
const freeTrailer = ({ units }: Terminal, type: string) =>
  units.find((unit) => unit.trailerType === type && unit.trailerStatus === "FREE") ??
  refuse(`No trailer of type ${type} is free`);

/** A tour that unloads at one position after the other. */
function collectiveStep(desk: Desk, end: string) {
  const resource = workedResource(desk);
  // The step starts where the resource is at this moment, so the position must be right before the
  // call. The end is looked up while the fields are put together, before anything is stored.
  const step = addOrder(desk, {
    collective: true,
    subOrderType: "UNLOAD",
    start: resource.position,
    end: findByCode(desk.terminal.positions, end, "Position").code,
    orderType: { name: "Collective tour" },
  });
  // The step belongs to the resource at once; it is never left among the new orders for others to
  // take.
  assign(step, resource);
  return step;
}
