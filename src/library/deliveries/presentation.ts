// How a delivery reads, on every list, board and page: its state, the time that counts, and whether it is late.

import { momentText, type Readable, type Ribbon, type Time, withMinutesOf } from "#platform";
import { app } from "#platform/app.ts";
import type { Color, DateTime } from "#services/basics.ts";
import { currentDeliveryAction } from "#services/deliveries/allowed-actions.ts";
import type { Delivery, LoadingSite } from "#services/deliveries/deliveries.ts";
import { getColor } from "../icons.ts";

type Maybe = Delivery | null | undefined;

// ---- State and place

export const deliveryStateColor = (delivery: Maybe): Color =>
  getColor("DeliveryState", delivery?.deliveryState);

/** Where a truck is, or is on its way to. */
export const positionOfState = (delivery: Maybe): string | undefined =>
  delivery?.deliveryState === "CALLED" ? delivery.nextPosition : delivery?.currentPosition;

/** A loading site by its name; by its code while the sites are not known. */
export const loadingSiteName = (
  code: string | undefined,
  sites: readonly LoadingSite[] | undefined,
): string => sites?.find((site) => site.code === code)?.name || code || "";

export const deliveryRibbon = (delivery: Maybe): Ribbon => ({
  title: delivery?.licensePlate,
  description: delivery?.carrier,
  color: deliveryStateColor(delivery),
});

// ---- Time

/** "in 12 Min" while it is near, else the moment. It goes on by itself. */
export const asRelativeTime = (time: Time | null | undefined): Readable<string> =>
  withMinutesOf(time, (minutes) =>
    minutes > 0 && minutes < 90 ? `in ${minutes} Min` : momentText(time).value,
  );

/** The time that counts in its state: when the next step is due, or the present one is to end. */
export function dueTimeOf({
  deliveryState,
  actions,
  plannedStart,
  plannedEnd,
}: Delivery): DateTime | undefined {
  const action = currentDeliveryAction(actions);
  switch (deliveryState) {
    case "ATPOSITION":
    case "CALLED":
    case "ACTIONFINISHED":
      return action ? action.plannedStart : plannedEnd;
    case "ACTIONINPROGRESS":
      return action ? action.plannedEnd : plannedStart;
    case "COMPLETED":
      return plannedEnd;
    default:
      return plannedStart;
  }
}

/** When each record came: what the backend says of its minutes was true then. */
const arrivals = new WeakMap<Delivery, number>();
function arrivalOf(delivery: Delivery): number {
  const known = arrivals.get(delivery) ?? app.clock.now();
  arrivals.set(delivery, known);
  return known;
}
/** Until the action at work should end; below 0 it is late. The device counts on from the backend's number. */
export const minutesLeft = (delivery: Delivery): Readable<number> =>
  withMinutesOf(arrivalOf(delivery), (passed) => (delivery.currentActionDuration ?? 0) + passed);

// ---- Order

interface Placed {
  displayOrder?: number;
}
const earlierFirst = (one: number, other: number) => (one === other ? 0 : one - other);
/** Rows that the office has put in order come first, in that order. The others stay as they are. */
export const byDisplayOrder = (one: Placed, other: Placed): number =>
  earlierFirst(
    one.displayOrder ?? Number.POSITIVE_INFINITY,
    other.displayOrder ?? Number.POSITIVE_INFINITY,
  );

const isFinished = ({ deliveryState }: Delivery) =>
  deliveryState === "COMPLETED" || deliveryState === "CANCELLED";
const momentOf = (time: DateTime | undefined) => Date.parse(time ?? "") || Number.POSITIVE_INFINITY;
/** Without a time last. */
export const compareTimes =
  (timeOf: (delivery: Delivery) => DateTime | undefined) =>
  (one: Delivery, other: Delivery): number =>
    earlierFirst(momentOf(timeOf(one)), momentOf(timeOf(other)));

/** What is next comes first, and what is finished last. */
export const compareDeliveries =
  (timeOf: (delivery: Delivery) => DateTime | undefined) =>
  (one: Delivery, other: Delivery): number =>
    byDisplayOrder(one, other) ||
    Number(isFinished(one)) - Number(isFinished(other)) ||
    compareTimes(timeOf)(one, other);
