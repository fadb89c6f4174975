/*
 * Gathers the handlers of the subjects into one map, so that a call can be looked up by its
 * service and operation. The map is filled once, while this module loads, and whoever imports it
 * finds it complete. Each subject is an object of services, and each service an object of
 * operations; the loops below flatten these two levels into one name.
 */
import type { Desk } from "../desk.ts";
import { actions } from "./actions.ts";
import { bays } from "./bays.ts";
import { beds } from "./beds.ts";
import { blockingVehicles } from "./blocking-vehicles.ts";
import { breaks } from "./breaks.ts";
import { cargo } from "./cargo.ts";
import { checkLists } from "./check-lists.ts";
import { damages } from "./damages.ts";
import { deliveries } from "./deliveries.ts";
import { departures } from "./departures.ts";
import { editedTrains } from "./edited-trains.ts";
import { events } from "./events.ts";
import { finishing } from "./finishing.ts";
import { gate } from "./gate.ts";
import { generalCargo } from "./general-cargo.ts";
import { handovers } from "./handovers.ts";
import { holds } from "./holds.ts";
import { information } from "./information.ts";
import { jobPapers } from "./job-papers.ts";
import { jobs } from "./jobs.ts";
import { loadLanes } from "./load-lanes.ts";
import { loadingSites } from "./loading-sites.ts";
import { maps } from "./maps.ts";
import { masterData } from "./master-data.ts";
import { messages } from "./messages.ts";
import { newOrders } from "./new-orders.ts";
import { orderPapers } from "./order-papers.ts";
import { orders } from "./orders.ts";
import { parcels } from "./parcels.ts";
import { partPicking } from "./part-picking.ts";
import { parts } from "./parts.ts";
import { people } from "./people.ts";
import { pickingTours } from "./picking-tours.ts";
import { positionScans } from "./position-scans.ts";
import { railPlans } from "./rail-plans.ts";
import { shuttles } from "./shuttles.ts";
import { siteBooks } from "./site-books.ts";
import { tours } from "./tours.ts";
import { trailers } from "./trailers.ts";
import { trainArrivals } from "./train-arrivals.ts";
import { trainInspections } from "./train-inspections.ts";
import { truckLoading } from "./truck-loading.ts";
import { trucks } from "./trucks.ts";
import { units } from "./units.ts";
import { vehicleProcessing } from "./vehicle-processing.ts";
import { visits } from "./visits.ts";

/**
 * A module that is imported but not listed here is not played. The order has no effect on a
 * lookup, as no name may come twice.
 */
const subjects = [
  actions,
  trailers,
  bays,
  beds,
  blockingVehicles,
  breaks,
  cargo,
  checkLists,
  damages,
  deliveries,
  departures,
  editedTrains,
  events,
  finishing,
  gate,
  generalCargo,
  handovers,
  holds,
  information,
  jobPapers,
  jobs,
  loadingSites,
  loadLanes,
  maps,
  masterData,
  messages,
  newOrders,
  orderPapers,
  orders,
  partPicking,
  parcels,
  parts,
  people,
  pickingTours,
  positionScans,
  railPlans,
  shuttles,
  siteBooks,
  trainArrivals,
  tours,
  trainInspections,
  truckLoading,
  trucks,
  units,
  vehicleProcessing,
  visits,
];

/**
 * The common shape under which differently typed handlers share one map. What is asked is unknown
 * here, so the caller must pass the request that belongs to the name.
 */
type Handler = (asked: unknown, desk: Desk) => unknown;

/** By "ResourceApi.startBreak". A use case that needs more adds its module here. */
export const handlers = new Map<string, Handler>();

for (const subject of subjects)
  for (const [service, operations] of Object.entries(subject))
    for (const [operation, handler] of Object.entries(operations)) {
      // The subject has no part in the name: linkHandlingUnitToDriver in handovers becomes
      // "HandlingUnitApi.linkHandlingUnitToDriver".
      const name = `${service}.${operation}`;
      // Several subjects may serve the same service, as handovers and holds both do for
      // HandlingUnitApi, but not the same operation. Without this check the later subject would
      // silently replace the earlier one; with it, loading fails at once.
      if (handlers.has(name)) throw new Error(`${name} is played twice`);
      // The cast gives up the exact request type. That each handler fits its operation is checked
      // where a module says "satisfies Handlers".
      handlers.set(name, handler as Handler);
    }
