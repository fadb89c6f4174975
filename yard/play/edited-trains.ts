/*
 * Turns the trips of an edited train into its new list of wagons, and lists the trains to edit. A
 * trip with a known key starts from that wagon and overwrites the edited fields, and one without a
 * key gets a new key. The result follows the order of the trips, so a wagon without a trip drops
 * out.
 */
import type { EditedTrip, VisitApi } from "#services/visits/visit-api.ts";
import { type Handlers, newKey } from "../desk.ts";
import { visitRecord } from "../records.ts";
import type { Terminal, YardVisit, YardWagon } from "../terminal.ts";

/** What hangs on a wagon, such as its vehicles, stays with it. */
export const editedWagons = (
  terminal: Terminal,
  { wagons = [] }: YardVisit,
  trips: readonly EditedTrip[],
): YardWagon[] =>
  trips.map(({ key, destination, position, wagonInformation }) => ({
    ...wagons.find((wagon) => wagon.key === key),
    key: key ?? newKey(terminal),
    destination,
    position: position?.code,
    wagonInformation,
  }));

export const editedTrains = {
  VisitApi: {
    getVisitsEditTrain: (_, { terminal }) => ({
      visits: terminal.visits
        .filter(({ visitType }) => visitType === "TRAIN")
        .map((visit) => visitRecord(terminal, visit)),
    }),
  } satisfies Handlers<typeof VisitApi>,
};
