import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VisitApi } from "#services/visits/visit-api.ts";
import { findByKey, type Handlers } from "../desk.ts";
import { comesWith, unitRecord, visitRecord } from "../records.ts";

export const visits = {
  VisitApi: {
    getVisits: ({ transportMeans, direction }, { terminal }) =>
      terminal.visits
        .filter((visit) => {
          const brings = terminal.units.some((unit) => comesWith(unit, visit));
          const isMeant = { UNLOADING: brings, LOADING: visit.loads.length > 0 };
          return visit.visitType === transportMeans && (!direction || isMeant[direction]);
        })
        .map(visitRecord),
  } satisfies Handlers<typeof VisitApi>,

  HandlingUnitApi: {
    getOfflineVehiclesForVisit({ visitKey }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      const units = terminal.units.filter(
        (unit) => comesWith(unit, visit) || visit.loads.includes(unit.key),
      );
      return { handlingUnits: units.map((unit) => unitRecord(terminal, unit)) };
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
