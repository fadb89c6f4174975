import type { LoadLane, LoadLaneApi } from "#services/visits/load-lane-api.ts";
import type { TourApi } from "#services/visits/tour-api.ts";
import { findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { put } from "../moves.ts";
import { unitRecord, whereabouts } from "../records.ts";
import type { Terminal, Unit, YardLoadLane } from "../terminal.ts";

/** In loading order. */
function unitsOn(terminal: Terminal, { code, sequence }: YardLoadLane): Unit[] {
  const rank = ({ key }: Unit) =>
    sequence.includes(key) ? sequence.indexOf(key) : sequence.length;
  return terminal.units
    .filter((unit) => whereabouts(terminal, unit).position === code)
    .toSorted((one, other) => rank(one) - rank(other));
}
function laneRecord(terminal: Terminal, lane: YardLoadLane): LoadLane {
  const { location, sequence, ...stored } = lane;
  return {
    ...stored,
    handlingUnits: unitsOn(terminal, lane).map((unit) => unitRecord(terminal, unit)),
  };
}
const laneOf = ({ loadLanes }: Terminal, code: string) => findByCode(loadLanes, code, "Load lane");

/** Whether the papers of a vehicle lie in it. */
const papers = (value: string) => ({ key: "PAPERS", value });
function notePapers(unit: Unit, value: string) {
  const others = unit.additionalData?.filter(({ key }) => key !== "PAPERS") ?? [];
  unit.additionalData = [...others, papers(value)];
}

/** Vehicles for dealers are put on load lanes, and leave from there as a tour. */
export const tours = {
  LoadLaneApi: {
    getLoadLaneByLocation: ({ location }, { terminal }) => ({
      loadLanes: terminal.loadLanes
        .filter((lane) => lane.location === location)
        .map((lane) => laneRecord(terminal, lane)),
    }),
    getLoadLane: ({ loadLaneCode }, { terminal }) =>
      laneRecord(terminal, laneOf(terminal, loadLaneCode)),
    loadLaneAddHandlingUnits({ request: { loadLaneCode, handlingUnitCodes } }, { terminal }) {
      const lane = laneOf(terminal, loadLaneCode);
      const present = unitsOn(terminal, lane);
      if (present.some(({ tour }) => tour)) refuse(`${loadLaneCode} has a tour already`);
      for (const key of handlingUnitCodes) {
        const unit = findByKey(terminal.units, key, "Vehicle");
        if (!present.includes(unit)) put(terminal, unit, { position: loadLaneCode });
      }
      const others = present.filter(({ key }) => !handlingUnitCodes.includes(key));
      lane.sequence = [...others.map(({ key }) => key), ...handlingUnitCodes];
    },
  } satisfies Handlers<typeof LoadLaneApi>,

  TourApi: {
    getTour: ({ tourCode }, { terminal }) => ({
      tour: findByCode(terminal.tours, tourCode, "Tour"),
    }),
    createTourFromLoadLane({ request: { loadLaneCode } }, { terminal }) {
      const units = unitsOn(terminal, laneOf(terminal, loadLaneCode));
      if (!units.length) refuse(`${loadLaneCode} is empty`);
      if (units.some(({ tour }) => tour)) refuse(`${loadLaneCode} has a tour already`);
      const code = `TOUR-${newKey(terminal)}`;
      terminal.tours.push({ code, tourStatus: "CREATED" });
      for (const unit of units) {
        unit.tour = code;
        notePapers(unit, "");
      }
    },
    completeDealerTour({ loadLane }, { terminal }) {
      for (const unit of unitsOn(terminal, laneOf(terminal, loadLane))) notePapers(unit, "Printed");
    },
    finalizeTour({ tourCode }, { terminal }) {
      const tour = findByCode(terminal.tours, tourCode, "Tour");
      if (tour.tourStatus !== "CREATED") refuse(`${tourCode} is finalized already`);
      tour.tourStatus = "FINALIZED";
      for (const lane of terminal.loadLanes)
        if (unitsOn(terminal, lane).some((unit) => unit.tour === tourCode))
          lane.isTourFinalized = true;
    },
  } satisfies Handlers<typeof TourApi>,
};
