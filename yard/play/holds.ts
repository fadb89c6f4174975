/*
 * Lists, adds and releases the holds that are kept with a unit in the terminal. Releasing removes
 * nothing: the hold stays in the unit's list with a mark and a time, which is how a second release
 * is noticed.
 */
import type { DateTime } from "#services/basics.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { hold } from "../first/units.ts";
import { unitRecord } from "../records.ts";

/** The app shows these times as they come. */
const written = (time: DateTime) => time.slice(0, 16).replace("T", " ");

/** What keeps a unit on the yard, until it is released. */
export const holds = {
  HandlingUnitApi: {
    getHoldsForHandlingUnit: ({ hukey }, { terminal }) => ({
      holds: unitRecord(terminal, findByKey(terminal.units, hukey, "Unit")).holds ?? [],
    }),
    createHold({ hukey, request }, { terminal, now }) {
      const { type: asked } = request.hold;
      const type = findByCode(terminal.catalogues.holdTypes, asked.code, "Hold type");
      // The type and key stand after the spread, so the catalogue's type and a fresh key win over
      // whatever the request holds.
      findByKey(terminal.units, hukey, "Unit").holds.push({
        ...hold({ ...request.hold, type, key: newKey(terminal) }),
        createdAt: written(now),
      });
    },
    releaseHold({ hukey, holdkey, request: { confirmationCode } }, { terminal, now }) {
      const hold = findByKey(findByKey(terminal.units, hukey, "Unit").holds, holdkey, "Hold");
      if (hold.released) refuse("This hold has been released already");
      // A hold without a code is released whatever is sent. One with the code 4711 needs exactly
      // that, and stays unchanged on any other.
      if (hold.confirmationCode && hold.confirmationCode !== confirmationCode)
        refuse("The confirmation code is wrong");
      hold.released = true;
      hold.releasedAt = written(now);
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
