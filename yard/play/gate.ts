/*
 * Handles trucks at the gate: deposit, entry, exit, gate tasks and new deliveries. Whether a truck
 * goes through by a direct call or by a gate task, comeIn and goOut make the change, so inPlant
 * and deliveryState stay in step. Both work on the stored truck in place.
 */
import type { GateTask } from "#services/deliveries/deliveries.ts";
import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { type Desk, findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { delivery as newDelivery } from "../first/deliveries.ts";
import type { YardDelivery, YardGateTask } from "../terminal.ts";

const deliveryOf = ({ terminal }: Desk, key: string) =>
  findByKey(terminal.deliveries, key, "Delivery");

function comeIn(delivery: YardDelivery) {
  delivery.inPlant = true;
  // Only a truck that was merely planned becomes ATPLANT. One that is further on, such as CALLED,
  // keeps its state.
  if (["PLANNED", "CREATED"].includes(delivery.deliveryState)) delivery.deliveryState = "ATPLANT";
}
const goOut = (delivery: YardDelivery) =>
  Object.assign(delivery, { inPlant: false, deliveryState: "COMPLETED" });

/**
 * Copies the task and adds the truck's present state and plate, which stay undefined if the truck
 * is not found.
 */
function gateTaskRecord({ terminal }: Desk, task: YardGateTask): GateTask {
  const truck = terminal.deliveries.find(({ key }) => key === task.transportId);
  return {
    ...task,
    deliveryState: truck?.deliveryState,
    vehicleLicencePlate: truck?.licensePlate,
  };
}

export const gate = {
  DeliveryApi: {
    deliveryDepositPayed({ key }, desk) {
      deliveryOf(desk, key).depositPayed = true;
    },
    deliveryAllowEntry({ key }, desk) {
      const delivery = deliveryOf(desk, key);
      if (delivery.inPlant) refuse(`${key} is in the plant already`);
      // Only an explicit false stops the truck; an undefined depositPayed lets it in.
      if (delivery.depositPayed === false) refuse(`The deposit of ${key} is missing`);
      comeIn(delivery);
    },
    deliveryExit({ key }, desk) {
      const delivery = deliveryOf(desk, key);
      if (!delivery.inPlant) refuse(`${key} has left already`);
      goOut(delivery);
    },

    getGateTasks: (_, desk) => desk.terminal.gateTasks.map((task) => gateTaskRecord(desk, task)),
    completeGateTask({ key, completeGateTaskRequest: asked }, desk) {
      const { terminal } = desk;
      const task =
        terminal.gateTasks.find(({ nr }) => String(nr) === key) ??
        refuse(`Gate task ${key} is finished already`);
      // The task is gone from here on, even if its truck is not found, so completing it a second
      // time is refused.
      terminal.gateTasks = terminal.gateTasks.filter((one) => one !== task);
      const truck = terminal.deliveries.find((one) => one.key === task.transportId);
      if (!truck) return;
      // An empty plate leaves the known one in place.
      if (asked.vehicleLicencePlate) truck.licensePlate = asked.vehicleLicencePlate;
      // Without openBarrier the task ends but the truck does not move. A direction other than
      // ENTRY counts as going out.
      if (asked.openBarrier) task.direction === "ENTRY" ? comeIn(truck) : goOut(truck);
    },

    getRelations: (_, { terminal }) =>
      terminal.catalogues.relations.map(({ code, name }) => ({ code, name })),
    getDeliveryCreateAdditionalData: (_, { terminal }) => terminal.catalogues.deliveryFields,
    deliveryCreate({ createDeliveryRequest: asked }, { terminal }) {
      const { carriers, relations } = terminal.catalogues;
      const { name, carriers: known } = findByCode(relations, asked.relation, "Relation");
      if (!known.includes(asked.carrier)) refuse(`${asked.carrier} does not drive for ${name}`);
      // Makes the list of values an object for lookup by key; if a key comes twice, the later
      // value wins.
      const fields = Object.fromEntries(
        asked.additionalDataValues.map(({ key, value }) => [key, value]),
      );
      terminal.deliveries.push(
        newDelivery({
          key: `DL-${newKey(terminal)}`,
          deliveryState: "CREATED",
          carrier: findByCode(carriers, asked.carrier, "Carrier").name,
          description: name,
          licensePlate: fields.licensePlate,
          vehicleType: fields.vehicleType,
        }),
      );
    },
  } satisfies Handlers<typeof DeliveryApi>,
};
