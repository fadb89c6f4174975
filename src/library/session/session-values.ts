// What everybody may know of the session, from the sign-in to the logout.

import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { UseCaseProperties } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { Resource } from "#services/resources/resources.ts";
import type { ReloadInfoItem } from "#services/session/reload-info-api.ts";
import { SystemType, type UserRole } from "#services/session/session.ts";
import type { HandlingUnitActionType, VinValidator } from "#services/units/unit-requests.ts";

/** Seconds between two reads of a list. */
export type ReloadIntervals = { [Item in ReloadInfoItem]?: number };

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** At the tablet he has asked to be signed out, and goes with his last order. */
    leavesLater?: boolean;
    userRole?: UserRole;
    /** What the user works as; empty for roles that need none. */
    resource?: Resource;
    /** Since when the user works in his role. */
    workStart?: number;
    /** Where the work began. */
    loginPosition?: Position;
    /** A resource may ask for them, also when it gets another profile. */
    toldAtLogin?: { driverName?: string; engineHours?: number };
    /** "BEGIN" when the backend has noticed that the resource stands still. */
    resourceDelay?: string;
    reloadInfo?: ReloadIntervals;
    /** Counts down; a connection check is due at -60. */
    connectionCheckTimer?: number;
    vinValidators?: VinValidator[];
    useCaseProperties?: UseCaseProperties[];
    huActions?: HandlingUnitActionType[];
    huAdditionalInformation?: AdditionalDataDefinition[];
    /** By the key of the order. */
    orderCheckLists?: Record<string, CheckList[]>;
    /** Loads by itself; reloading it serves all who read it. */
    positionList?: Position[];
  }
}

/** Before the sign-in there is no type. */
export const isYzfSystem = (type: string | null | undefined): boolean => type === SystemType.YZF;
