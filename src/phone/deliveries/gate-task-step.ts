import type { Value } from "#services/enumeration.ts";

/** From which step of the work a delivery is opened: it decides what can be done there. */
export const GateTaskStep = { ENTRY: 0, ACTIONHANDLING: 1, EXIT: 2 } as const;
export type GateTaskStep = Value<typeof GateTaskStep>;
