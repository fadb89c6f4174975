/*
 * Handles parcels, the containers they are linked to, the carriers for a relation and the delivery
 * notes. prepareHandling shows a single unit, and handleBundle then books a whole batch in or out.
 * Both treat LEFT as final: such a unit is neither shown nor handled again. Changes are written to
 * the terminal's own units and notes.
 */
import type { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { put } from "../moves.ts";
import { unitRecord } from "../records.ts";

/** Parcels come and go by the hand of a parcel service, and travel in containers meanwhile. */
export const parcels = {
  HandlingUnitApi: {
    prepareForLinking({ key, request: { usecase, carrier } }, { terminal }) {
      const container = terminal.units.find((one) => one.key === key && one.type === "CONTAINER");
      // An unknown key, or the key of a unit that is no container, gets an empty answer and no
      // refusal.
      if (!container) return {};
      if (carrier) container.dealer = { key: carrier.key, name: carrier.name };
      // Written on each call, so any use case but HU_CLOSE opens a closed container again. The
      // dealer, by contrast, stays when no carrier is sent.
      container.loadingCompleted = usecase === "HU_CLOSE";
      return { handlingUnit: unitRecord(terminal, container) };
    },
    prepareHandling({ key }, { terminal }) {
      const unit = terminal.units.find((one) => one.key === key);
      return unit && unit.handlingUnitStatus !== "LEFT"
        ? { responsetype: "SUCCESS", bundle: unitRecord(terminal, unit) }
        : { responsetype: "ERROR" };
    },
    handleBundle({ request: { bundles, usecase } }, { terminal }) {
      // All parcels are found and checked before the first one changes. If one of three has left,
      // the other two stay as they were.
      const units = bundles.map(({ key }) => findByKey(terminal.units, key, "Parcel"));
      for (const { key, handlingUnitStatus } of units)
        if (handlingUnitStatus === "LEFT") refuse(`Parcel ${key} has left`);
      for (const unit of units) {
        if (usecase === "DELIVER") put(terminal, unit, undefined);
        // Any use case but DELIVER counts as arrival and leaves the unit's position alone.
        unit.handlingUnitStatus = usecase === "DELIVER" ? "LEFT" : "ON_TERMINAL";
      }
      return { responsetype: "SUCCESS" };
    },
  } satisfies Handlers<typeof HandlingUnitApi>,

  DeliveryApi: {
    getCarriers({ relation }, { terminal: { catalogues } }) {
      const known = catalogues.relations.find(({ code }) => code === relation);
      // A relation that is not in the catalogue restricts nothing and gives all carriers; a known
      // one without carriers gives none.
      return catalogues.carriers.filter(({ code }) => !known || known.carriers.includes(code));
    },
  } satisfies Handlers<typeof DeliveryApi>,

  ResourceApi: {
    captureDeliveryNote({ request }, { terminal: { deliveryNotes } }) {
      if (deliveryNotes.some(({ key }) => key === request.key))
        refuse(`Delivery note ${request.key} is registered already`);
      deliveryNotes.push(request);
    },
  } satisfies Handlers<typeof ResourceApi>,
};
