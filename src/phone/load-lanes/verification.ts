// What has been seen on a load lane, compared with what was planned there.
import { displayNameOf } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import type { Tag } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { type Trip, TripLoadVerificationStatus } from "#services/visits/visits.ts";

export interface LoadVerificationEntry {
  handlingUnit: HandlingUnit;
  scanned: boolean;
}
export interface LaneCheck {
  /** Every vehicle that belongs on the lane. Those that the office misses are among them. */
  plannedHandlingUnits: LoadVerificationEntry[];
  unexpectedHandlingUnits: HandlingUnit[];
}
const { VERIFIED, MISSINGVIN, VERIFIEDUNEXPECTEDVINS, MISSINGVINUNEXPECTEDVINS } =
  TripLoadVerificationStatus;

const isUnexpected = ({ loadVerificationStatus }: HandlingUnit) =>
  loadVerificationStatus === "UNEXPECTED_VIN";

/** As the office has it, and `before` on this page: the answer may be older than the last scan. */
export function laneCheckOf(
  { handlingUnits = [] }: Trip,
  { plannedHandlingUnits, unexpectedHandlingUnits }: Partial<LaneCheck> = {},
): LaneCheck {
  const isListed = ({ key }: HandlingUnit) => handlingUnits.some((unit) => unit.key === key);
  return {
    plannedHandlingUnits: handlingUnits
      .filter((unit) => !isUnexpected(unit))
      .map((unit) => {
        const known = plannedHandlingUnits?.find(
          ({ handlingUnit }) => handlingUnit.key === unit.key,
        );
        return {
          handlingUnit: known?.handlingUnit ?? unit,
          scanned: !!known?.scanned || !!unit.loadVerificationStatus,
        };
      }),
    unexpectedHandlingUnits: [
      ...(unexpectedHandlingUnits ?? []).filter((unit) => !isListed(unit)),
      ...handlingUnits.filter(isUnexpected),
    ],
  };
}

/** Not found when the trip was opened; each keeps its place in the list when it turns up. */
export const missingAtFirst = (planned: readonly LoadVerificationEntry[]) =>
  planned.filter(({ handlingUnit }) => !handlingUnit.loadVerificationStatus);
export const countFound = (planned: readonly LoadVerificationEntry[]) =>
  planned.filter(({ scanned }) => scanned).length;

export type InfoBadgeStatus = "VERIFIED" | "UNEXPECTED_VIN";

export function applyLoadVerificationScan(
  { plannedHandlingUnits: planned, unexpectedHandlingUnits: unexpected }: LaneCheck,
  unit: HandlingUnit,
): LaneCheck & { infoBadgeStatus: InfoBadgeStatus } {
  const isThisOne = ({ handlingUnit }: LoadVerificationEntry) => handlingUnit.key === unit.key;
  if (planned.some(isThisOne))
    return {
      plannedHandlingUnits: planned.map((entry) =>
        isThisOne(entry) ? { ...entry, scanned: true } : entry,
      ),
      unexpectedHandlingUnits: unexpected,
      infoBadgeStatus: "VERIFIED",
    };
  const isKnown = unexpected.some(({ key }) => key === unit.key);
  return {
    plannedHandlingUnits: planned,
    unexpectedHandlingUnits: isKnown ? unexpected : [...unexpected, unit],
    infoBadgeStatus: "UNEXPECTED_VIN",
  };
}

// ---- Its status

type ShownStatus = "UNVERIFIED" | "VERIFIED" | "MISSING_VIN" | "UNEXPECTED_VIN" | "NO_LOADLANE";

/** Two at once are two badges. */
export function shownStatuses(status: TripLoadVerificationStatus | undefined): ShownStatus[] {
  if (status === VERIFIEDUNEXPECTEDVINS) return [VERIFIED, "UNEXPECTED_VIN"];
  if (status === MISSINGVINUNEXPECTEDVINS) return [MISSINGVIN, "UNEXPECTED_VIN"];
  return status ? [status] : [];
}
export const tripStatusBadge = (status: ShownStatus) =>
  ({
    id: `badge-${status.toLowerCase()}`,
    value: `TripLoadVerificationStatus.${status}`,
    color: getColor("TripLoadVerificationStatus", status),
  }) satisfies Tag;

export const loadVerificationTripTags = ({ loadLane, loadVerificationStatus }: Trip): Tag[] =>
  loadLane
    ? shownStatuses(loadVerificationStatus).map(tripStatusBadge)
    : [{ ...tripStatusBadge("NO_LOADLANE"), id: "badge-noloadlane", color: "light-grey" }];

export const laneNameOf = ({ loadLane }: Trip) => displayNameOf(loadLane);
