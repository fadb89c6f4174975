// The walk along the lanes that both position scans are: where the user stands, and what was found there.

import { displayCodeOf } from "#library/formatters.ts";
import { gpsField, isGpsTracking } from "#library/yard/gps.ts";
import {
  type Action,
  afterRun,
  answersItself,
  callbackAction,
  type DialogValues,
  does,
  doneAhead,
  dropUnheard,
  type Nothing,
  noteGone,
  observe,
  runRequest,
  setDialogValue,
  showToast,
  tellLeftOut,
  text,
} from "#platform";
import type {
  LaneScan,
  Position,
  PositionScanDirection,
  PositionScanInformation,
} from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  enteredMaximum,
  highestSlot,
  initialSlot,
  laneSlotKey,
  nextSlotIndex,
  type SlotPlace,
  stepSlot,
  toggleScanDirection,
  unitIn,
  withSlot,
} from "./slots.ts";

export interface PositionScanParameters {
  positionScanInfo: PositionScanInformation;
  /** The key of the scan's order. */
  order: string;
  direction?: PositionScanDirection | null;
  startPosition?: Position | null;
  /** Where the lane of `startPosition` begins. */
  startSlot?: number | null;
  /** -1 or nothing: each lane goes to its last slot. */
  maxSlot?: number | null;
  /** An index of the lanes. */
  currentLane?: number;
}

/** A slot, and the unit in it when there is one. */
export interface SlotFinding extends SlotPlace {
  unit?: HandlingUnit;
}

export interface PositionScanValues {
  /** The lanes as they were read, with all that has been reported since. */
  positionScanInfo: PositionScanInformation;
  currentLane: number;
  /** For the next scan or tap that has its turn; 0 when none is left. */
  currentSlot: number;
  currentDirection: PositionScanDirection;
  startPosition?: Position | null;
  startSlot?: number | null;
  maxSlotEntered?: number | null;
  /** Where the present lane ends. */
  maxSlot?: number;
  /** By lane. */
  highestSlotScanned: Readonly<Record<string, number>>;
  lastPositionConfirmed?: SlotFinding;
  /** The text of the scan field. */
  vin?: string | null;
  scannedCode: string;
  /** Found by a scan, or chosen among several. */
  selectedVin?: HandlingUnit | null;
  /** Where the user stood at the scan. Its answer belongs there, wherever he is by then. */
  scannedPlace: SlotPlace;
  /** The report of the last scan or tap is on its way. */
  isReportDue: boolean;
  /** A page with the vehicle's damages comes first: until then the user is still at its slot. */
  isInspectedFirst: boolean;
  isGpsEnabled?: boolean;
}

/** What the dialogs above a scan read and change of it. */
export const walkOf = ({
  positionScanInfo,
  currentLane,
  currentSlot,
  currentDirection,
  startPosition,
  startSlot,
  maxSlotEntered,
  maxSlot,
  highestSlotScanned,
  isReportDue,
  isInspectedFirst,
}: DialogValues<PositionScanValues>) => ({
  positionScanInfo,
  currentLane,
  currentSlot,
  currentDirection,
  startPosition,
  startSlot,
  maxSlotEntered,
  maxSlot,
  highestSlotScanned,
  isReportDue,
  isInspectedFirst,
});
export type Walk = ReturnType<typeof walkOf>;

export const lanesOf = (walk: Walk): readonly LaneScan[] =>
  walk.positionScanInfo.value?.lanes ?? [];
export const laneHere = (walk: Walk): LaneScan | undefined => lanesOf(walk)[walk.currentLane.value];
const findingAt = (walk: Walk, slot: number): SlotFinding => {
  const lane = laneHere(walk);
  return { lane: lane?.lane ?? "", slot, unit: unitIn(lane, slot) };
};
export const slotHere = (walk: Walk) => findingAt(walk, walk.currentSlot.value);
/** Where the user stands. What he has done and is on its way, or still waits for its turn, leads on from here. */
export const slotDue = (walk: Walk): SlotFinding => findingAt(walk, due(walk).slot);
/** The way in which he counts there. */
export const directionDue = (walk: Walk): PositionScanDirection => due(walk).direction;
function due(walk: Walk) {
  let slot = walk.currentSlot.value;
  let direction = walk.currentDirection.value;
  const isReported = walk.isReportDue.value && !walk.isInspectedFirst.value;
  // An answer that is there at once shows the next slot itself: a picture before would only hold up the verdict.
  const isAhead = doneAhead.value.length > 0 || !answersItself.value;
  if (isReported && isAhead) slot = nextSlotIndex(slot, direction);
  for (const button of doneAhead.value)
    if (button === buttons.UP) slot = stepSlot("UP", slot);
    else if (button === buttons.DOWN) slot = stepSlot("DOWN", slot);
    else if (button === buttons.turn) direction = toggleScanDirection(direction);
    else if (!button || reporting.includes(button)) slot = nextSlotIndex(slot, direction);
  return { slot, direction };
}
export const buttons = {
  UP: "next-slot-button",
  DOWN: "previous-slot-button",
  turn: "change-direction",
} as const;
/** Like each code, they report what is in a slot. */
const reporting = ["empty", "confirm"];
/** Where the user wanted to begin, while he is in the lane that he meant. */
export const startSlotHere = (walk: Walk): number | undefined =>
  (laneHere(walk)?.lane === walk.startPosition.value?.code && walk.startSlot.value) || undefined;
export const highestScannedHere = (walk: Walk): number =>
  walk.highestSlotScanned.value[laneHere(walk)?.lane ?? ""] ?? 0;

/** Fills the values of a scan that begins. */
export function beginWalk(
  values: DialogValues<PositionScanValues>,
  parameters: PositionScanParameters,
) {
  const walk = walkOf(values);
  const { direction, maxSlot: entered } = parameters;
  walk.positionScanInfo.value = parameters.positionScanInfo;
  walk.currentLane.value = parameters.currentLane ?? 0;
  walk.currentDirection.value = direction ?? "UP";
  walk.startPosition.value = parameters.startPosition;
  walk.startSlot.value = parameters.startSlot;
  walk.maxSlotEntered.value = entered;
  walk.highestSlotScanned.value = {};
  walk.maxSlot.value = highestSlot(laneHere(walk), entered);
  walk.currentSlot.value = initialSlot(
    walk.currentDirection.value,
    startSlotHere(walk),
    walk.maxSlot.value,
  );

  observe([walk.maxSlotEntered], (maximum) => {
    const isDown = walk.currentDirection.value === "DOWN";
    const beginning = startSlotHere(walk) ?? (isDown && enteredMaximum(maximum));
    return [
      setDialogValue(walk.maxSlot, highestSlot(laneHere(walk), maximum)),
      // In the middle of a lane he would be thrown back to slots that are done.
      beginning && !highestScannedHere(walk) && setDialogValue(walk.currentSlot, beginning),
    ];
  });
}

export interface Destination {
  /** An index of the lanes. */
  lane: number;
  direction: PositionScanDirection;
  /** The lane's beginning in that direction, when left out. */
  slot?: number | null;
  maxSlot: number | undefined;
}
export const goTo = (walk: Walk, { lane, direction, slot, maxSlot }: Destination): Action => [
  setDialogValue(walk.currentLane, lane),
  setDialogValue(walk.currentDirection, direction),
  setDialogValue(walk.currentSlot, initialSlot(direction, slot, maxSlot)),
  setDialogValue(walk.maxSlot, maxSlot),
];

// ---- Reports

export const reportRequest = ({ lane, slot, unit }: SlotFinding) =>
  ResourceApi.reportPositionScan({
    reportedPositionScans: [
      {
        newPosition: lane,
        newSlot: String(slot),
        handlingUnit: unit?.key,
        ...gpsField(unit && isGpsTracking().value),
      },
    ],
  });

/**
 * Begins whatever is to end in a report. Without one the user has still to deal with this slot, and what he was quick to do
 * behind it would be taken for what stands here.
 */
export function awaitReport(
  values: DialogValues<PositionScanValues>,
  isInspectedFirst = false,
): Action {
  const { isReportDue } = values;
  return [
    setDialogValue(isReportDue, true),
    setDialogValue(values.isInspectedFirst, isInspectedFirst),
    afterRun(
      callbackAction(
        () =>
          isReportDue.value && [
            setDialogValue(isReportDue, false),
            dropUnheard((left) => nameSlots(walkOf(values), left)),
          ],
      ),
    ),
  ];
}
/** He may stand many slots further on: one sound doesn't tell him how far he has to go back. */
function nameSlots(walk: Walk, left: number): Action | Nothing {
  const places = [slotHere(walk)];
  const { currentDirection } = walk;
  while (places.length <= left) {
    const { slot } = places.at(-1)!;
    places.push(findingAt(walk, nextSlotIndex(slot, currentDirection.value)));
  }
  return left > 1 && does(() => tellLeftOut(places.slice(1).map(laneSlotKey)));
}

/** Notes what has been reported, and goes on from there. */
export function noteReported(
  values: DialogValues<PositionScanValues>,
  finding: SlotFinding,
): Action {
  const { positionScanInfo, highestSlotScanned, currentSlot, currentDirection } = values;
  const { lane, slot, unit } = finding;
  const highest = highestSlotScanned.value;
  const isStillHere = laneSlotKey(slotHere(walkOf(values))) === laneSlotKey(finding);
  return [
    setDialogValue(values.isReportDue, false),
    // The user may be typing the next one by now.
    values.vin.value === values.scannedCode.value && setDialogValue(values.vin, ""),
    setDialogValue(positionScanInfo, withSlot(positionScanInfo.value, finding, unit)),
    setDialogValue(values.lastPositionConfirmed, finding),
    does(() => noteGone(laneSlotKey(finding))),
    setDialogValue(highestSlotScanned, { ...highest, [lane]: Math.max(highest[lane] ?? 0, slot) }),
    isStillHere && setDialogValue(currentSlot, nextSlotIndex(slot, currentDirection.value)),
  ];
}

/** The slot is as it was found: with the unit, or empty. */
export const report = (values: DialogValues<PositionScanValues>, finding: SlotFinding): Action => [
  awaitReport(values),
  runRequest({
    request: reportRequest(finding),
    onSuccess: () => {
      const place = laneSlotKey(finding);
      const words = finding.unit
        ? `${displayCodeOf(finding.unit)} ${text("zib.setOn").value} ${place}`
        : `${place} ${text("zib.markedEmpty").value}`;
      return [showToast({ message: words }), noteReported(values, finding)];
    },
  }),
];
