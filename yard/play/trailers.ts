import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { TrailerStatus } from "#services/units/handling-units.ts";
import { type Desk, findByCode, findByKey, type Handlers, workedResource } from "../desk.ts";
import { unit as newUnit } from "../first/units.ts";
import { assign, put } from "../moves.ts";
import { unitRecord, whereabouts } from "../records.ts";
import { addOrder } from "./new-orders.ts";
import { searchUnits } from "./units.ts";

const unitsWith =
  (isMeant: (status: TrailerStatus | undefined) => boolean) =>
  ({ handlingUnitType }: { handlingUnitType: string }, { terminal }: Desk) =>
    terminal.units
      .filter(({ type, trailerStatus }) => type === handlingUnitType && isMeant(trailerStatus))
      .map((unit) => unitRecord(terminal, unit));

export const trailers = {
  HandlingUnitApi: {
    getHandlingUnitsToBeReportedFree: unitsWith((status) => status !== "FREE"),
    getHandlingUnitsToBeReportedFull: unitsWith(
      (status) => status === "TO_LOAD" || status === "LOADING",
    ),
    setHandlingUnitFree({ key, request: { position, selfassign } }, desk) {
      const { terminal } = desk;
      const trailer = findByKey(terminal.units, key, "Trailer");
      if (position) put(terminal, trailer, { position });
      trailer.trailerStatus = "FREE";
      if (!selfassign) return;
      const { position: start } = whereabouts(terminal, trailer);
      assign(addOrder(desk, { unit: key, start, end: "Y1" }), workedResource(desk));
    },
    /** A full trailer waits to be fetched. */
    setHandlingUnitFull({ key }, desk) {
      const trailer = findByKey(desk.terminal.units, key, "Trailer");
      trailer.trailerStatus = "TO_UNLOAD";
      const { position: start } = whereabouts(desk.terminal, trailer);
      addOrder(desk, { unit: key, start, end: "Y2" });
    },

    searchHandlingUnitTrailer: ({ key }, { terminal }) => ({
      code: 200,
      trailers: searchUnits(terminal, key)
        .filter(({ type }) => type === "TRAILER")
        .map((trailer) => unitRecord(terminal, trailer)),
    }),
    receiveTrailer({ key, request }, { terminal }) {
      const { position, trailerType, nextLocation, additionalData, forceSetOnTerminal } = request;
      const known = terminal.units.find((one) => one.key === key);
      if (known?.handlingUnitStatus === "ON_TERMINAL" && !forceSetOnTerminal)
        return { responsetype: "WARNING", message: `${key} is on the terminal already` };
      const trailer = known ?? newUnit({ key, type: "TRAILER" });
      if (!known) terminal.units.push(trailer);
      Object.assign(trailer, { trailerType, nextLocation, additionalData, trailerStatus: "FREE" });
      put(terminal, trailer, { position: findByCode(terminal.positions, position, "Place").code });
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof HandlingUnitApi>,

  ResourceApi: {
    getHandlingUnitsForLoading: ({ direction }, { terminal }) => ({
      trailers: terminal.units
        .filter(({ type }) => type === "TRAILER")
        .filter(({ trailerStatus }) =>
          direction === "LOADING"
            ? trailerStatus === "FREE" || trailerStatus === "TO_LOAD"
            : trailerStatus === "TO_UNLOAD",
        )
        .map((trailer) => unitRecord(terminal, trailer)),
    }),
    startLoadingHandlingUnit({ key, startLoadingRequest: { direction, position } }, { terminal }) {
      const trailer = findByKey(terminal.units, key, "Trailer");
      put(terminal, trailer, { position });
      trailer.trailerStatus = direction;
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof ResourceApi>,
};
