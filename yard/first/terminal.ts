import type { Terminal, Timetable } from "../terminal.ts";
import { beds } from "./beds.ts";
import { breakReasons, contacts, messageReceivers, waitingReasons } from "./breaks.ts";
import { catalogues } from "./catalogues.ts";
import { deliveries, loadingSites } from "./deliveries.ts";
import { gateTasks } from "./gate.ts";
import { bookings } from "./general-cargo.ts";
import { jobs, vehicleDetail } from "./jobs.ts";
import { orders, standingOrderGroups } from "./orders.ts";
import { parts } from "./parts.ts";
import { featureFlags, people, resources, roles } from "./people.ts";
import { pickingItems, pickingTours } from "./picking-tours.ts";
import { positions } from "./positions.ts";
import { railCars, railCarTypes, railPlans } from "./rail-plans.ts";
import { shuttleRoutes, shuttles } from "./shuttles.ts";
import { units } from "./units.ts";
import { loadLanes, visits } from "./visits.ts";

/** The terminal as it is at every start. */
export const firstTerminal = (at: Timetable): Terminal => ({
  featureFlags: featureFlags(),
  roles: roles(),
  people: people(),
  resources: resources(),
  positions: positions(),
  units: units(),
  visits: visits(at),
  loadLanes: loadLanes(),
  tours: [],
  trainInspections: [],
  orders: orders(),
  jobs: jobs(at),
  vehicleDetail: vehicleDetail(),
  railPlans: railPlans(),
  railCars: railCars(),
  railCarTypes: railCarTypes(),
  pickingItems: pickingItems(),
  pickingTours: pickingTours(at),
  beds: beds(),
  unknownBeds: [],
  shuttles: shuttles(),
  shuttleRoutes: shuttleRoutes(),
  breakReasons: breakReasons(),
  waitingReasons: waitingReasons(),
  loadingSites: loadingSites(),
  deliveries: deliveries(),
  gateTasks: gateTasks(),
  palletBalances: [],
  standingOrderGroups: standingOrderGroups(),
  contacts: contacts(),
  messageReceivers: messageReceivers(),
  messages: [],
  catalogues: catalogues(),
  parts: parts(),
  deliveryNotes: [],
  bookings: bookings(),
  lastKey: 9000,
});
