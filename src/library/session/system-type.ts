import { SystemType } from "#services/session/session.ts";

export { SystemType };

/** The backend writes its kind in any letter case; before the sign-in there is none. */
export const isSystemType = (type: string | null | undefined, wanted: SystemType): boolean =>
  type?.toUpperCase() === wanted;
export const isYzfSystem = (type: string | null | undefined): boolean =>
  isSystemType(type, SystemType.YZF);
