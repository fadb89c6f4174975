// What everybody may know of the session, from the sign-in to the logout.

import type {
  HandlingUnitActionType,
  VinValidator,
} from "#platform/backend/services/handling-unit-api.ts";
import type { UseCaseProperties } from "#platform/backend/services/master-data-api.ts";
import type { AdditionalDataDefinition } from "#platform/backend/services/records/basics.ts";
import type { CheckList } from "#platform/backend/services/records/check-lists.ts";
import type { Position } from "#platform/backend/services/records/positions.ts";
import type { Resource } from "#platform/backend/services/records/resources.ts";
import type { UserRole } from "#platform/backend/services/records/session.ts";
import type { ReloadInfoItem } from "#platform/backend/services/reload-info-api.ts";

/** Seconds between two reads of a list. */
export type ReloadIntervals = { [Item in ReloadInfoItem]?: number };

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    userRole?: UserRole;
    /** What the user works as; empty for roles that need none. */
    resource?: Resource;
    /** Since when the user works in his role. */
    workStart?: number;
    /** Where the work began, on the tablet. */
    loginPosition?: Position;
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
