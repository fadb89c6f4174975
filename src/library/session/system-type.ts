import { SystemType } from "#services/session/session.ts";

/** Before the sign-in there is no type. */
export const isYzfSystem = (type: string | null | undefined): boolean => type === SystemType.YZF;
