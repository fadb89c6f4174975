/*
 * Answers the delivery calls from the trucks kept in the terminal and moves those trucks through
 * their states. Reads go through deliveryRecord, which builds a fresh record, while commands
 * change the stored truck and its actions in place. On the usual way call takes a truck from
 * ATPLANT to CALLED, an arrival to ATPOSITION, and start and finish of an action to
 * ACTIONFINISHED, from where it can be called again. In these steps the checks come before the
 * writes, because nothing here undoes a half-made change.
 */
import {
  currentDeliveryAction,
  isDeliveryActionAllowed,
} from "#services/deliveries/allowed-actions.ts";
import {
  type Delivery,
  type DeliveryAction,
  DeliveryActionFlag,
  type DeliveryMaterial,
  type DeliveryState,
} from "#services/deliveries/deliveries.ts";
import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { type Desk, findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { positionAt } from "../records.ts";
import type { Terminal, YardDelivery, YardDeliveryAction } from "../terminal.ts";

// ---- What is read

const actionRecord = (
  terminal: Terminal,
  { completeDialog, position, ...action }: YardDeliveryAction,
): DeliveryAction => ({ ...action, position: positionAt(terminal, position) });

/** Where the truck is worked next, or now. */
const placeOf = ({ deliveryState, nextPosition, currentPosition, actions }: YardDelivery) =>
  (deliveryState === "CALLED" ? nextPosition : currentPosition) ??
  currentActionOf(actions)?.position;
/**
 * Takes the first unfinished action in list order, so the order of the actions decides what comes
 * next. Undefined means that nothing is left to do.
 */
const currentActionOf = (actions: YardDeliveryAction[]) =>
  actions.find(({ actionState }) => actionState === "OPEN" || actionState === "INPROGRESS");

/**
 * Rounds to whole minutes: 08:00:00 until 09:30:20 gives 90. The result is negative when until
 * lies before from.
 */
const minutesBetween = (from: string, until: string) =>
  Math.round((Date.parse(until) - Date.parse(from)) / 60_000);

/**
 * Builds the answer without changing the stored truck. The lists named in the first destructuring
 * stay out of it, and so does completeDialog of the actions, which getDeliveryDetail serves
 * instead.
 */
function deliveryRecord({ terminal, session, now }: Desk, stored: YardDelivery): Delivery {
  const { events, checkLists, comments, resourceActions, ...delivery } = stored;
  const { workingAreas } = session.person;
  const actions = delivery.actions.map((action) => actionRecord(terminal, action));
  const currentAction = currentDeliveryAction(actions);
  // Without chosen working areas, or with an empty list, the truck counts as being at the user's
  // area. With only A chosen, a truck that is called from B to A counts already, because placeOf
  // prefers the next position while the state is CALLED.
  const record: Delivery = {
    ...delivery,
    actions,
    currentAction,
    currentPositionRef: positionAt(terminal, delivery.currentPosition),
    nextPositionRef: positionAt(terminal, delivery.nextPosition),
    atMyWorkingArea: !workingAreas?.length || workingAreas.includes(placeOf(stored) ?? ""),
  };
  if (delivery.plannedStart && delivery.plannedEnd)
    record.plannedDuration = minutesBetween(delivery.plannedStart, delivery.plannedEnd);
  // Counts what remains from now, not from the start: at 10:00 a planned end of 10:25 gives 25,
  // and at 10:40 it gives -15.
  if (currentAction?.actionState === "INPROGRESS" && currentAction.plannedEnd)
    record.currentActionDuration = minutesBetween(now, currentAction.plannedEnd);
  // Comes last because isDeliveryActionAllowed judges the finished record, including its current
  // action.
  const flags = Object.values(DeliveryActionFlag);
  return {
    ...record,
    allowedActions: flags.filter((flag) => isDeliveryActionAllowed(record, flag)),
  };
}

/**
 * The pattern ignores case and has no anchors, so it matches Unloading as well as Loading.
 */
const isAtWork = ({ actionState, actionType }: DeliveryAction) =>
  (actionState === "OPEN" || actionState === "INPROGRESS") && /loading/i.test(actionType);

/** Those that the user deals with now. */
const deliveriesFor = (desk: Desk) =>
  desk.terminal.deliveries
    .filter(({ deliveryState }) => deliveryState !== "DELETED")
    .map((delivery) => deliveryRecord(desk, delivery));

// ---- What is done

const deliveryOf = ({ terminal }: Desk, key: string) =>
  findByKey(terminal.deliveries, key, "Delivery");
/**
 * Looks through the actions of all trucks and hands out the stored objects themselves, so that a
 * caller can change the action and its truck together.
 */
function actionOf({ terminal }: Desk, key: string) {
  for (const delivery of terminal.deliveries)
    for (const action of delivery.actions) if (action.key === key) return { delivery, action };
  return refuse(`Action ${key} is unknown`);
}

/**
 * Each text has to read well after the key and "is" in mustBe, and also alone as the state in the
 * tablet list.
 */
const words: Record<DeliveryState, string> = {
  PLANNED: "only planned",
  CREATED: "only planned",
  ATPLANT: "waiting for a call",
  CALLED: "called already",
  ATPOSITION: "at its position",
  ACTIONINPROGRESS: "being worked at",
  ACTIONFINISHED: "done with this action",
  COMPLETED: "completed",
  CANCELLED: "cancelled",
  DELETED: "deleted",
  BREAK: "in a break",
};
function mustBe({ key, deliveryState }: YardDelivery, ...states: DeliveryState[]) {
  if (!states.includes(deliveryState)) refuse(`${key} is ${words[deliveryState]}`);
}

/** A site takes more trucks than it has slots: then two share the first one. */
function freeSlotAt({ loadingSites, deliveries }: Terminal, code: string, truck: YardDelivery) {
  const site = loadingSites.find((one) => one.code === code);
  const slots = site?.currentSlots ?? site?.slots ?? 1;
  // A slot is taken when another truck stands in it or has been called to it, so a call already
  // reserves its slot. The truck itself is left out, as its own old place must not block it.
  const isTaken = (slot: number) =>
    deliveries.some(
      (other) =>
        other !== truck &&
        ((other.currentPosition === code && other.currentSlot === slot) ||
          (other.nextPosition === code && other.nextSlot === slot)),
    );
  // Slots count from 1. With three slots and other trucks in 1 and 2 this finds 3; with all three
  // taken it falls back to 1.
  const numbers = Array.from({ length: slots }, (_, index) => index + 1);
  return numbers.find((slot) => !isTaken(slot)) ?? 1;
}

/**
 * Reserves the target in the next fields only. The current ones stay until arrive, so a truck on
 * its way still holds its old slot. All refusals come before the first write.
 */
function call({ terminal }: Desk, delivery: YardDelivery, position: string) {
  mustBe(delivery, "ATPLANT", "ATPOSITION", "ACTIONFINISHED");
  if (delivery.locked) refuse(`${delivery.key} is locked`);
  const site = findByCode(terminal.loadingSites, position, "Loading site");
  if (site.isLocked) refuse(`${site.name ?? site.code} is locked`);
  delivery.nextPosition = site.code;
  delivery.nextSlot = freeSlotAt(terminal, position, delivery);
  delivery.deliveryState = "CALLED";
}
/** Where it was called to, unless somebody says that it stands elsewhere. */
function arrive({ terminal }: Desk, delivery: YardDelivery, position: string | undefined) {
  const { nextPosition, nextSlot } = delivery;
  // An empty position counts as none given. As placeOf reads deliveryState, callers must set the
  // new state after arrive; otherwise a called truck would be looked up at its current position
  // instead of the one it was called to.
  const code = position || placeOf(delivery) || refuse(`${delivery.key} has no position`);
  findByCode(terminal.loadingSites, code, "Loading site");
  // A truck called to A in slot 2 keeps slot 2 when it arrives at A. At B it gets the first free
  // slot there, and clearing the next fields gives up the one at A.
  delivery.currentSlot = code === nextPosition ? nextSlot : freeSlotAt(terminal, code, delivery);
  delivery.currentPosition = code;
  delivery.nextPosition = undefined;
  delivery.nextSlot = undefined;
  delivery.inPlant = true;
}

/**
 * Closes the action and the truck's state together. ACTIONFINISHED is set even if no other action
 * is left.
 */
function finish({ delivery, action }: ReturnType<typeof actionOf>) {
  mustBe(delivery, "ACTIONINPROGRESS");
  if (action.actionState !== "INPROGRESS") refuse(`${action.name} is not in progress`);
  action.actionState = "COMPLETED";
  delivery.deliveryState = "ACTIONFINISHED";
}

/** Goods that lie in the truck for another place than the one where it stands. */
const materialsOfOthers = ({ materials = [], bookObject }: YardDeliveryAction) =>
  materials.filter((one) => one.bookObject && one.bookObject.code !== bookObject?.code);

/** What was not unloaded here is unloaded later, where it belongs. */
function unloadLater({ terminal }: Desk, delivery: YardDelivery, materials: DeliveryMaterial[]) {
  // An empty list ends here, so callers need not check for one. Otherwise the new action goes to
  // the end of the list and comes up after those already open.
  const bookObject = materials[0]?.bookObject;
  if (!bookObject) return;
  delivery.actions.push({
    key: `A${newKey(terminal)}`,
    name: "Unload",
    actionState: "OPEN",
    actionType: "Unloading",
    position: bookObject.code,
    bookObject,
    materials,
  });
}

export const deliveries = {
  DeliveryApi: {
    getDelivery(asked, desk) {
      const found = desk.terminal.deliveries.find(({ key }) => key === asked.key);
      // An unknown key gives null here, where the commands refuse it through deliveryOf.
      return found ? deliveryRecord(desk, found) : null;
    },
    getDeliveryDetail: ({ transportId }, desk) => ({
      actionCompleteDialog:
        currentActionOf(deliveryOf(desk, transportId).actions)?.completeDialog ?? null,
    }),
    // A condition that is not asked for lets every truck pass. The entry flag is matched against
    // the opposite of inPlant: true keeps the trucks outside, false those inside, and a truck
    // without inPlant counts as outside.
    getDeliveries: (asked, desk) =>
      deliveriesFor(desk).filter(
        ({ inPlant = false, atMyWorkingArea, actions }) =>
          (asked.entry === undefined || asked.entry !== inPlant) &&
          (!asked.restrictedPosition || atMyWorkingArea) &&
          (!asked.showUncompletedLoadingActionsOnly || actions?.some(isAtWork)),
      ),
    getPhoneDeliveryList: (_, desk) =>
      deliveriesFor(desk).map((delivery) => ({
        key: delivery.key,
        identifier: delivery.key,
        timeInfo: delivery.plannedStart,
        title: delivery.licensePlate,
        subTitle: delivery.carrier,
        shortText: delivery.supplier,
        longText: delivery.remark,
        filters: [delivery.key, delivery.licensePlate ?? "", delivery.carrier ?? ""],
        atMyWorkingArea: delivery.atMyWorkingArea,
      })),
    getTabletDeliveryList: ({ restrictedPosition }, desk) =>
      deliveriesFor(desk)
        .filter(({ atMyWorkingArea }) => !restrictedPosition || atMyWorkingArea)
        .map((delivery) => ({
          key: delivery.key,
          titleLeft: delivery.licensePlate,
          titleCenter: { id: "state", color: "grey", value: words[delivery.deliveryState] },
          titleRight: delivery.plannedStart,
          subtitleLeft: delivery.carrier,
          subtitleCenter: delivery.currentPosition,
          subtitleRight: delivery.supplier,
        })),

    directDeliveryEntry({ transportId }, desk) {
      const delivery = deliveryOf(desk, transportId);
      mustBe(delivery, "PLANNED", "CREATED");
      delivery.deliveryState = "ATPLANT";
      delivery.inPlant = true;
    },
    getCallActionPositions: (_, { terminal }) =>
      terminal.loadingSites.map(({ code, name }) => ({ code, name })),
    callNextPos: ({ key, deliveryCallRequest: { nextPosition } }, desk) =>
      call(desk, deliveryOf(desk, key), nextPosition),
    callDelivery({ key }, desk) {
      const delivery = deliveryOf(desk, key);
      // The first unfinished action gives the target, whereas callNextPos gets it from the caller.
      const { position } = currentActionOf(delivery.actions) ?? refuse(`${key} is done`);
      call(desk, delivery, position);
    },
    deliveryArrived({ key, deliveryArrivedRequest: { position } }, desk) {
      const delivery = deliveryOf(desk, key);
      mustBe(delivery, "PLANNED", "CREATED", "ATPLANT", "CALLED");
      arrive(desk, delivery, position);
      // Set only now because arrive needs the old state to find the place.
      delivery.deliveryState = "ATPOSITION";
    },

    deliveryActionStarted({ key, deliveryActionStartedRequest: { position } }, desk) {
      const { delivery, action } = actionOf(desk, key);
      mustBe(delivery, "ATPLANT", "CALLED", "ATPOSITION");
      if (action.actionState !== "OPEN") refuse(`${action.name} is done already`);
      // A truck at its position moves only if a position is given. One started straight from
      // ATPLANT or CALLED must arrive first, so that it has a position and a slot while it is
      // worked at.
      if (position || delivery.deliveryState !== "ATPOSITION") arrive(desk, delivery, position);
      action.actionState = "INPROGRESS";
      delivery.deliveryState = "ACTIONINPROGRESS";
    },
    deliveryActionCancelled({ key }, desk) {
      const { delivery, action } = actionOf(desk, key);
      mustBe(delivery, "ACTIONINPROGRESS");
      action.actionState = "OPEN";
      // Position and slot are kept, so the next start from here needs no arrival.
      delivery.deliveryState = "ATPOSITION";
    },
    getInnerDeliveryLoadingState: (_, { terminal }) => ({
      handlingStates: terminal.catalogues.handlingStates,
    }),
    deliveryActionCompleted({ key, newLoadingState }, desk) {
      const found = actionOf(desk, key);
      // Asked before finish, so that a missing answer leaves the action in progress.
      if (found.action.completeDialog === "INNERDELIVERYLOADING" && !newLoadingState)
        refuse("The loading state is missing");
      finish(found);
      // Has to follow finish, as the action just completed would still count as unfinished before
      // it.
      return { allActionFinished: !currentActionOf(found.delivery.actions) };
    },

    getOtherUnloadingActions({ action: key }, desk) {
      const { delivery, action } = actionOf(desk, key);
      // Leaves out the asking action itself. Quantity and unit are those of the first material,
      // not a sum.
      return delivery.actions
        .filter((one) => one !== action && one.actionState === "OPEN")
        .filter(({ actionType }) => actionType === "Unloading")
        .map(({ key, bookObject, materials }) => ({
          key,
          bookObject,
          materials,
          loadingQuantity: materials?.[0]?.loadingQuantity,
          loadingUnit: materials?.[0]?.loadingUnit?.description,
        }));
    },
    actionDelegateMaterialRequest({ actionDelegateMaterialRequestRequest: asked }, desk) {
      const { action: target } = actionOf(desk, asked.target);
      for (const key of asked.source) {
        const { action } = actionOf(desk, key);
        if (action.actionState !== "OPEN") refuse(`${action.name} is done already`);
        // With two materials on the target and one on the source, the target ends up with three.
        // The source then becomes DELETED, which keeps it from being picked as the current action.
        target.materials = [...(target.materials ?? []), ...(action.materials ?? [])];
        action.actionState = "DELETED";
      }
    },
    getMaterialsForActionStop: ({ action }, desk) =>
      materialsOfOthers(actionOf(desk, action).action),
    actionStopAndMaterialRequestResolve(
      { actionStopAndMaterialRequestResolveRequest: asked },
      desk,
    ) {
      const found = actionOf(desk, asked.action);
      // Of the goods for other places, only those reported as unhandled are left over, and only
      // then is a reason needed. As finish runs before unloadLater, a refused stop adds no action.
      const left = materialsOfOthers(found.action).filter(({ key }) =>
        asked.dynamicUnloadingMaterialsUnhandled.includes(key),
      );
      if (left.length && !asked.reason) refuse("A reason is missing");
      finish(found);
      unloadLater(desk, found.delivery, left);
    },

    getDeliveryLockDialogInit: (_, { now }) => ({
      deliveryLockingType: "MANUAL",
      lockedFrom: now,
      automaticUnlock: false,
    }),
    lockDelivery({ transportId }, desk) {
      const delivery = deliveryOf(desk, transportId);
      if (delivery.locked) refuse(`${transportId} is locked already`);
      // call reads this flag and refuses a locked truck.
      delivery.locked = true;
    },
    unlockDelivery({ transportId }, desk) {
      deliveryOf(desk, transportId).locked = false;
    },

    getEventTypes: (_, { terminal }) => terminal.catalogues.deliveryEventTypes,
    getEventsForDelivery: ({ delivery }, desk) => deliveryOf(desk, delivery).events,
    createEvent({ zbEventCreateRequest: { transportId, eventTypes } }, desk) {
      const { events } = deliveryOf(desk, transportId);
      for (const code of eventTypes) {
        const { name = code } = findByCode(
          desk.terminal.catalogues.deliveryEventTypes,
          code,
          "Event",
        );
        // Numbers go on from the length of the list: with two events stored, two new codes become
        // 3 and 4. This holds as long as events are only added.
        events.push({ nr: events.length + 1, name });
      }
    },

    getLoadingSites: (_, { terminal }) => terminal.loadingSites,
    getWorkingAreas: (_, { terminal }) =>
      terminal.loadingSites.map(({ code, name = code, groupName }) => ({
        code,
        name,
        group: groupName,
      })),
    selectWorkingAreas({ workingAreas: { areas } }, { session }) {
      // Replaces the whole choice. An empty list lifts the restriction in deliveryRecord instead
      // of hiding the trucks.
      session.person.workingAreas = areas;
    },
  } satisfies Handlers<typeof DeliveryApi>,
};
