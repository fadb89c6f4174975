/*
 * Ends, cancels, blocks and amends transport orders for the driver at the desk. Finishing and
 * cancelling take a list and run through forEachOrder, which gives one result per entry and then
 * looks after the resource once. For a resource, finish either loads the unit or puts it down, and
 * may then turn the order into a further leg or add a way back. The other handlers change a single
 * order that they look up by key.
 */
import type { AdditionalDataValue } from "#services/basics.ts";
import type { FinishOrderData, OrderCommandResult } from "#services/orders/orders.ts";
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { type Desk, findByKey, type Handlers, Refusal, refuse } from "../desk.ts";
import { afterLastOrder, assign, freeSlot, load, put, slotFor, unitOf } from "../moves.ts";
import { positionRecord, resourceRecord, unitRecord } from "../records.ts";
import type { WorkResource, YardOrder } from "../terminal.ts";
import { cancelJob } from "./jobs.ts";
import { addOrder } from "./new-orders.ts";

/** An order that is refused changes nothing, and does not hold up the others. */
function forEachOrder<Entry extends { key: string }>(
  desk: Desk,
  entries: Entry[],
  work: (order: YardOrder, entry: Entry) => Omit<OrderCommandResult, "code"> | undefined,
) {
  const { terminal, resource } = desk;
  const result = entries.map((entry): OrderCommandResult => {
    try {
      // The lookup is inside the try, so an unknown key that is refused costs only its own entry.
      // When work returns undefined, the spread adds nothing and the result is a plain code 0.
      return { code: 0, ...work(findByKey(terminal.orders, entry.key, "Order"), entry) };
    } catch (error) {
      if (error instanceof Refusal) return { code: 1, message: error.message };
      // Errors other than a Refusal are not turned into a result; they end the whole call.
      throw error;
    }
  });
  // Runs once after the whole list, also when some entries were refused, so that it sees the final
  // state of the orders.
  if (resource) afterLastOrder(desk, resource);
  // Without a user the resource has gone home with its last order.
  return {
    result,
    resourceInformation: resource?.user ? resourceRecord(terminal, resource) : undefined,
  };
}

function finish(desk: Desk, order: YardOrder, data: FinishOrderData) {
  const { resource } = desk;
  // Without a resource this passes only for an order that has no resource either.
  if (order.resource !== resource?.resourceCode) refuse(`Order ${order.nr} is not yours`);
  if (order.status !== "assigned" && order.status !== "started")
    refuse(`Order ${order.nr} is ${order.status}`);
  // A checker walks the lanes without a resource.
  if (!resource) {
    order.status = "completed";
    return undefined;
  }
  // Picking up ends here; putting down, fields, signature and way back belong to the later step.
  if (order.subOrderType === "LOAD") {
    load(desk, order, resource);
    return undefined;
  }
  // Returns before anything is changed. The order is finished only when the request comes again
  // with a confirmationKey.
  if (order.positionQuestion && !data.confirmationKey)
    return { confirmation: { confirmationKey: order.key, message: order.positionQuestion } };
  putDown(desk, order, resource, data);
  keepFields(order, data.orderDataFields);
  if (data.signature)
    order.documents = [
      ...(order.documents ?? []),
      { key: order.key, documentationType: "SIGNATUR", content: data.signature },
    ];
  // Only an explicit false means a further leg; a missing lastStep completes the order. An order
  // from A to B that is put down at C goes on as a LOAD order from C to B, still assigned.
  if (data.lastStep === false) {
    // The unit waits at the interim position for the same driver.
    order.start = data.alternativeTarget ?? order.end;
    order.subOrderType = "LOAD";
    order.status = "assigned";
  } else order.status = "completed";
  if (data.orderRetour === "CREATE" || data.orderRetour === "ASSIGN") {
    // Start and end change places: an order from A to B that is completed at B gets a way back
    // from B to A. CREATE leaves it at that, while ASSIGN also gives it to the same resource.
    const back = addOrder(desk, { unit: order.unit, start: order.end, end: order.start });
    if (data.orderRetour === "ASSIGN") assign(back, resource);
  }
  return undefined;
}

function putDown(
  { terminal }: Desk,
  order: YardOrder,
  resource: WorkResource,
  { alternativeTarget, alternativeSlot }: FinishOrderData,
) {
  const position = alternativeTarget ?? order.end;
  if (!position) return;
  // A slot named by the driver goes first. The order's own endSlot counts only at the order's own
  // end, since it means nothing at another position. With end B in slot 3 and C as alternative
  // without a slot, slotFor picks one at C.
  const asked = alternativeSlot ?? (alternativeTarget ? undefined : order.endSlot);
  const unit = unitOf(terminal, order);
  if (unit) put(terminal, unit, { position, slot: asked ?? slotFor(terminal, unit, position) });
  // The resource moves along even if the order has no unit.
  resource.position = position;
}

export const finishing = {
  ResourceApi: {
    finishOrder: ({ finishOrderRequest }, desk) =>
      forEachOrder(desk, finishOrderRequest, (order, data) => finish(desk, order, data)),
    cancelOrder({ cancelOrderRequest }, desk) {
      // The phone gives back work on a vehicle in the same way.
      const { terminal, resource } = desk;
      // Only the first entry is compared with the jobs. If it is a job, that job is cancelled and
      // the rest of the list is not looked at.
      const job = terminal.jobs.find(({ key }) => key === cancelOrderRequest[0]?.key);
      if (job) {
        cancelJob(job);
        return {
          result: [{ code: 0 }],
          resourceInformation: resource && resourceRecord(terminal, resource),
        };
      }
      return forEachOrder(desk, cancelOrderRequest, (order, { cancelReason }) => {
        const reason = order.cancelReasons?.find(({ code }) => code === cancelReason.code);
        // An order without a resource passes, so it can be cancelled from any desk.
        if (order.resource && order.resource !== desk.resource?.resourceCode)
          refuse(`Order ${order.nr} is not yours`);
        // A scan of lanes can be given up; a unit that is under way must get somewhere.
        if (order.status === "started" && order.unit) refuse(`Order ${order.nr} has been started`);
        if (order.status === "completed" || order.status === "cancelled")
          refuse(`Order ${order.nr} is ${order.status}`);
        // The reason comes from the order's own list; a code that is not in it asks for no remark.
        if (reason?.requiresRemark && !cancelReason.remark) refuse("This reason needs a remark");
        order.status = "cancelled";
        return undefined;
      });
    },
    blockOrder({ key }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      if (order.status !== "new") refuse(`Order ${order.nr} is ${order.status}`);
      order.status = "blocked";
    },

    callAssist: ({ key }, { terminal }) => callAssist(findByKey(terminal.orders, key, "Order")),
    callAssistAtPosition: ({ key }, { terminal }) =>
      callAssist(findByKey(terminal.orders, key, "Order")),
    cancelAssist({ key }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      if (!order.hasReinforcement) return { responsetype: "WARNING" };
      order.hasReinforcement = false;
      return { responsetype: "SUCCESS" };
    },
    reportProblem({ key, reportProblemRequest: { problem, remark } }, { terminal }) {
      findByKey(terminal.orders, key, "Order").problem = { code: problem, remark };
      return { responsetype: "SUCCESS" };
    },
    saveOrderDataFields({ key, orderDataFields }, { terminal }) {
      keepFields(findByKey(terminal.orders, key, "Order"), orderDataFields);
    },
  } satisfies Handlers<typeof ResourceApi>,

  TransportOrderApi: {
    changeQuantity({ key, changeQuantityRequest: { newQuantity } }, { terminal }) {
      const order = findByKey(terminal.orders, key, "Order");
      // The quantity can only stay or shrink, and a missing one counts as 1. An order with 5
      // pieces takes 1 to 5.
      if (newQuantity < 1 || newQuantity > (order.quantity ?? 1))
        refuse(`Order ${order.nr} has ${order.quantity ?? 1} pieces`);
      order.quantity = newQuantity;
    },
    getAlternativeTarget: ({ key }, { terminal }) => ({
      positions: terminal.positions
        .filter(({ code }) => freeSlot(terminal, code))
        .filter(({ code }) => code !== findByKey(terminal.orders, key, "Order").end)
        .map(positionRecord),
    }),
    getAlternativeTrailer: (_, { terminal }) => ({
      trailer: terminal.units
        .filter(({ type, trailerStatus }) => type === "TRAILER" && trailerStatus === "FREE")
        .map((trailer) => unitRecord(terminal, trailer)),
    }),
    setAlternativeTrailer({ key, alternativeTrailerRequest: { handlingUnitKey } }, { terminal }) {
      const trailer = findByKey(terminal.units, handlingUnitKey, "Trailer");
      // Answers with an ERROR response instead of a refusal, and leaves the order with its old
      // unit.
      if (trailer.trailerStatus !== "FREE")
        return { responsetype: "ERROR", message: `${trailer.key} is in use` };
      findByKey(terminal.orders, key, "Order").unit = trailer.key;
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof TransportOrderApi>,
};

function keepFields(order: YardOrder, values: AdditionalDataValue[] = []) {
  // Only fields that the order already has are filled, and other keys are ignored. A field without
  // a new value keeps its old one, while an empty text does replace it.
  for (const field of order.orderDataFields ?? [])
    field.value = values.find(({ key }) => key === field.key)?.value ?? field.value;
}

/**
 * The first call sets the flag and a repeated one only warns. The const assertions keep the
 * literal types, which a plain string would lose.
 */
function callAssist(order: YardOrder) {
  if (order.hasReinforcement) return { responsetype: "WARNING" as const };
  order.hasReinforcement = true;
  return { responsetype: "SUCCESS" as const };
}
