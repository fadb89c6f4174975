/*
 * Lets a unit leave the yard unless a hold forbids it, and adds photos to a unit's attachments.
 */
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { put } from "../moves.ts";

/** A unit leaves the yard for good. */
export const departures = {
  HandlingUnitApi: {
    setHandlingUnitLeft({ key }, { terminal }) {
      const unit = findByKey(terminal.units, key, "Unit");
      // Only an unreleased hold with an explicit false blocks; one that leaves
      // handlingUnitLeftAllowed undefined does not. The check precedes put, so a refused unit
      // keeps its place.
      const hold = unit.holds.find(
        ({ released, handlingUnitLeftAllowed }) => !released && handlingUnitLeftAllowed === false,
      );
      if (hold) refuse(`${key} must not leave: ${hold.type.name}`);
      put(terminal, unit, undefined);
      unit.handlingUnitStatus = "LEFT";
    },
    addAttachments({ huKey, request: { photos } }, { terminal }) {
      const unit = findByKey(terminal.units, huKey, "Unit");
      unit.attachments = [...(unit.attachments ?? []), ...photos];
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
