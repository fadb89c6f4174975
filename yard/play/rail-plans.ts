import type { RailPlanApi, RailPlanEntry } from "#services/trains/rail-plan-api.ts";
import { findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import type { YardWagon } from "../terminal.ts";

const isIn = (entry: RailPlanEntry, { track, slot }: RailPlanEntry) =>
  entry.track === track && entry.slot === slot;

export const railPlans = {
  RailPlanApi: {
    getTracksForActiveRailplans: (_, { terminal }) =>
      terminal.railPlans.flatMap(({ key, name, tracks, entries }) =>
        tracks.map((track) => ({
          ...track,
          plan: { key, name },
          spottedrailcars: entries.filter((entry) => entry.track === track.key).length,
        })),
      ),
    getRailplanEntries: ({ planKey, key }, { terminal }) =>
      findByKey(terminal.railPlans, planKey, "Rail plan").entries.filter(
        ({ track }) => track === key,
      ),
    getRailCarForKey: ({ key }, { terminal }) =>
      terminal.railCars.find((car) => car.key === key) ?? {},
    getRailCarTypes: (_, { terminal }) => terminal.railCarTypes,

    getRailDestinations: (_, { terminal }) => ({
      destinations: terminal.catalogues.railDestinations,
    }),
    /** Behind the wagons that are known of this train already. */
    captureTrain({ visitKey, carrierKey, request }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      if (visit.visitType !== "TRAIN") refuse(`${visitKey} is no train`);
      visit.carrier = terminal.catalogues.carriers.find(({ key }) => key === carrierKey);
      const wagons = request.wagons.map(
        ({ position, ...wagon }): YardWagon => ({
          ...wagon,
          key: newKey(terminal),
          position: position.code,
        }),
      );
      visit.wagons = [...(visit.wagons ?? []), ...wagons];
    },

    deleteRailPlanEntry({ key, slot }, { terminal }) {
      const isMeant = (entry: RailPlanEntry) => entry.railcar.key === key && entry.slot === slot;
      const plan = terminal.railPlans.find(({ entries }) => entries.some(isMeant));
      if (!plan) return refuse(`${key} does not stand in slot ${slot}`);
      plan.entries = plan.entries.filter((entry) => !isMeant(entry));
    },
    /** A car that is found in another slot has left the one before. */
    saveSpottedRailCar({ plan: planKey, railPlanEntry: found }, { terminal }) {
      const plan = findByKey(terminal.railPlans, planKey, "Rail plan");
      const { slots } = findByKey(plan.tracks, found.track ?? "", "Track");
      if (found.slot < 1 || found.slot > slots) refuse(`There is no slot ${found.slot}`);
      const { key } = found.railcar;
      const others = plan.entries.filter(
        (entry) => !isIn(entry, found) && entry.railcar.key !== key,
      );
      plan.entries = [...others, found];
      terminal.railCars = [...terminal.railCars.filter((car) => car.key !== key), found.railcar];
    },
  } satisfies Handlers<typeof RailPlanApi>,
};
