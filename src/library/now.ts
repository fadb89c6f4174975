import { app } from "#platform/app.ts";
import type { DateTime } from "#services/basics.ts";

/** As the backend writes times. */
export const now = (): DateTime => new Date(app.clock.now()).toISOString();
