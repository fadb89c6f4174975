/*
 * Keeps inspections of the railcars on a track or of a train in terminal.trainInspections. A start
 * either resumes the unfinished inspection of the same track and train or builds a new railcar
 * list from visits and units, with damages carried over from finished inspections. Saving swaps or
 * moves one railcar in that list and numbers it afresh, so the slots of railcars that are not
 * removed run from 1 without gaps. Finishing and cancelling both need an inspection that is still
 * running.
 */
import type { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import type { InspectionContainer, InspectionRailcar } from "#services/trains/train-inspections.ts";
import { findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import type { Terminal, Unit, YardTrainInspection } from "../terminal.ts";

const unNumberOf = ({ additionalData = [] }: Unit) =>
  additionalData.find(({ key }) => key === "UNNUMBER")?.value;

/**
 * A container belongs to the railcar when its place names the key as parent or as trip. Units
 * without a place fall out through the empty default.
 */
const containersOn = ({ units }: Terminal, key: string): InspectionContainer[] =>
  units
    .filter(
      ({ type, place = {} }) =>
        type === "CONTAINER" &&
        (("parent" in place && place.parent === key) || ("trip" in place && place.trip === key)),
    )
    .map((unit) => ({ code: unit.key, unNumber: unNumberOf(unit) }));

/** Wagons come with a visit; other railcars stand on their track by themselves. */
function railcarsOf(terminal: Terminal, { track, train }: { track?: string; train?: string }) {
  // A missing train or track switches off its own filter. Containers are found by the wagon's key,
  // even where the wagon number is shown as the code.
  const wagons = terminal.visits
    .filter(({ key }) => !train || key === train)
    .flatMap((visit) => visit.wagons ?? [])
    .filter(({ position }) => !track || position === track)
    .map(({ key, wagonInformation }) => ({
      code: wagonInformation?.wagonNo ?? key,
      containers: containersOn(terminal, key),
    }));
  // Without a track this stays empty. The train is not looked at, so railcars on the track join
  // the wagons even when a train is asked for.
  const others = terminal.units
    .filter(
      ({ type, place }) =>
        track && type === "RAILCAR" && place && "position" in place && place.position === track,
    )
    .map((unit) => ({
      code: unit.key,
      unNumber: unNumberOf(unit),
      containers: containersOn(terminal, unit.key),
    }));
  return numbered([...wagons, ...others]);
}

/** From 1, without those that were taken out. */
function numbered(railcars: (Omit<InspectionRailcar, "slot"> & { slot?: number })[]) {
  // A removed railcar keeps its old slot and is not counted: slots 1, 2 (removed) and 3 become 1,
  // 2 and 2.
  let last = 0;
  return railcars.map(
    (railcar): InspectionRailcar => ({
      ...railcar,
      slot: railcar.removed ? (railcar.slot ?? 0) : ++last,
    }),
  );
}

/** It pushes those behind it back by one. */
function placed(railcars: readonly InspectionRailcar[], railcar: InspectionRailcar) {
  const others = railcars.filter(({ code }) => code !== railcar.code);
  // Closing up the others first makes the wanted slot count without the moved railcar. With A, B,
  // C and A going to slot 3, B and C become 1 and 2, no slot reaches 3, and A lands at the end.
  const standing = numbered(others);
  const next = standing.findIndex(({ slot, removed }) => !removed && slot >= railcar.slot);
  return numbered(standing.toSpliced(next < 0 ? standing.length : next, 0, railcar));
}

const damagesOf = (found: Pick<InspectionContainer, "damages"> | undefined) =>
  found?.damages?.length ? { damages: found.damages, inspectionStatus: "damaged" } : {};
/** With the damages that were found the last time. What was in order is looked at again. */
function asLeft({ trainInspections }: Terminal, railcar: InspectionRailcar): InspectionRailcar {
  // New inspections are pushed at the end, so findLast meets the latest started one among the
  // finished.
  const before = trainInspections
    .flatMap(({ isFinished, railcars }) => (isFinished ? railcars : []))
    .findLast(({ code }) => code === railcar.code);
  const containers = railcar.containers?.map((container) => ({
    ...container,
    ...damagesOf(before?.containers?.find(({ code }) => code === container.code)),
  }));
  return { ...railcar, ...damagesOf(before), containers };
}

function runningInspection({ trainInspections }: Terminal, key: string) {
  const inspection = findByKey(trainInspections, key, "Inspection");
  if (inspection.isFinished) refuse("This inspection is finished");
  return inspection;
}
const record = ({ key, railcars }: YardTrainInspection) => ({ key, railcars });

export const trainInspections = {
  TrainInspectionApi: {
    /** Who has left an inspection goes on with it. */
    startInspection({ request: { track, train } }, { terminal }) {
      // Both values must match, so a start with a track alone does not resume an inspection that
      // also names a train.
      const running = terminal.trainInspections.find(
        (one) => !one.isFinished && one.track === track && one.train === train,
      );
      if (running) return record(running);
      const railcars = railcarsOf(terminal, { track, train }).map((one) => asLeft(terminal, one));
      if (!railcars.length) refuse("There are no railcars");
      const inspection = { key: newKey(terminal), track, train, railcars };
      terminal.trainInspections.push(inspection);
      return record(inspection);
    },
    saveRailcar({ key, railcar }, { terminal }) {
      const inspection = runningInspection(terminal, key);
      const before = inspection.railcars.find(({ code }) => code === railcar.code);
      // A known railcar keeps its index when it is taken out or its slot is unchanged. A new one,
      // one with another slot or one that is brought back goes through placed.
      const stays =
        before && (railcar.removed || (!before.removed && before.slot === railcar.slot));
      inspection.railcars = stays
        ? numbered(inspection.railcars.map((one) => (one === before ? railcar : one)))
        : placed(inspection.railcars, railcar);
      return record(inspection);
    },
    finishInspection({ key }, { terminal }) {
      runningInspection(terminal, key).isFinished = true;
    },
    cancelInspection({ key }, { terminal }) {
      const inspection = runningInspection(terminal, key);
      // A cancelled inspection is dropped altogether, while a finished one stays in the list
      // because asLeft reads its damages.
      terminal.trainInspections = terminal.trainInspections.filter((one) => one !== inspection);
    },
  } satisfies Handlers<typeof TrainInspectionApi>,
};
