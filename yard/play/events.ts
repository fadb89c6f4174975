/*
 * Lists the event types, tells which fields an event asks for, and stores an applied event with
 * its values and time on the unit.
 */
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByCode, findByKey, type Handlers, refuse } from "../desk.ts";
import { unitRecord } from "../records.ts";
import { searchUnits } from "./units.ts";

/** What happens to a unit and is to be remembered. */
export const events = {
  HandlingUnitApi: {
    getHandlingUnitsEventTypes: (_, { terminal }) =>
      terminal.catalogues.eventTypes.map(({ code, name }) => ({ code, name })),
    getHandlingUnitToApplyEventInformation({ key, event }, { terminal }) {
      const { fields } = findByCode(terminal.catalogues.eventTypes, event, "Event");
      const [unit, ...others] = searchUnits(terminal, key);
      // Details are given only if the search hits exactly one unit; none or several give an empty
      // answer.
      if (!unit || others.length) return {};
      return { handlingunit: unitRecord(terminal, unit), displayInformation: fields };
    },
    applyEventToHandlingUnit({ key, event, values }, { terminal, now }) {
      const unit = findByKey(terminal.units, key, "Unit");
      const { fields } = findByCode(terminal.catalogues.eventTypes, event, "Event");
      // A mandatory field counts as given once its key is among the values, whatever the value is.
      // The first one missing is named in the refusal, before anything is stored.
      const missing = fields.find(
        (field) => field.mandatory && !values.some((value) => value.key === field.key),
      );
      if (missing) refuse(`${missing.name} is missing`);
      unit.events = [...(unit.events ?? []), { event, values, time: now }];
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
