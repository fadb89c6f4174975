import type { PickingTour } from "#services/orders/orders.ts";
import type { PickingTourApi } from "#services/orders/picking-tour-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { type Desk, type Handlers, newKey, workedResource } from "../desk.ts";
import type { Terminal, YardPickingTour } from "../terminal.ts";

const tourRecord = (
  { pickingItems }: Terminal,
  { items, resource, ...tour }: YardPickingTour,
): PickingTour => ({
  ...tour,
  pickingItems: items.flatMap((code) => pickingItems.find((one) => one.code === code) ?? []),
});
const tourOf = (desk: Desk) =>
  desk.terminal.pickingTours.find(
    ({ resource }) => resource && resource === desk.resource?.resourceCode,
  );
const unknown = (key: string) => ({ code: 404, message: `Picking item ${key} is unknown` });

export const pickingTours = {
  ResourceApi: {
    getPickingTour(_, desk) {
      const tour = tourOf(desk);
      return { pickingTour: tour && tourRecord(desk.terminal, tour) };
    },
    /** The first item begins a tour. */
    addPickingItemToTour({ request: { pickingItemKey: key } }, desk) {
      const { terminal } = desk;
      const { resourceCode: resource } = workedResource(desk);
      const item = terminal.pickingItems.find(({ code }) => code === key);
      if (!item) return unknown(key);
      const other = terminal.pickingTours.find(({ items }) => items.includes(key));
      if (other) return { code: 409, message: `${key} is on tour ${other.code}` };
      const tour = tourOf(desk) ?? { code: `PT-${newKey(terminal)}`, items: [], resource };
      if (!tour.items.length) terminal.pickingTours.push(tour);
      tour.items.push(key);
      item.status = "assigned";
      return { code: 0, pickingTour: tourRecord(terminal, tour) };
    },
  } satisfies Handlers<typeof ResourceApi>,

  PickingTourApi: {
    getPickingTours: (_, { terminal }) => ({
      pickingTours: terminal.pickingTours
        .filter(({ resource }) => !resource)
        .map((tour) => tourRecord(terminal, tour)),
    }),
    getPickingItem({ key }, { terminal }) {
      const pickingItem = terminal.pickingItems.find(({ code }) => code === key);
      return pickingItem ? { code: 0, pickingItem } : unknown(key);
    },
  } satisfies Handlers<typeof PickingTourApi>,
};
