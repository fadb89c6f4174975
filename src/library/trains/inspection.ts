// What an inspector says of a train. Each step sends one railcar whole, with its containers, and reads the train anew.
import {
  type Action,
  type Branch,
  callbackAction,
  type DataModel,
  does,
  type Failure,
  goNoFurther,
  oneByOne,
  reportFailure,
  runRequest,
  type Step,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import type { Color } from "#services/basics.ts";
import { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import type {
  InspectionContainer,
  InspectionDamage,
  InspectionRailcar,
  TrainInspection,
} from "#services/trains/train-inspections.ts";
import { formatContainerCode, formatRailcarCode } from "../formatters.ts";

/** What is looked at: a railcar, or a container on it. Known by their codes, since each answer brings new records. */
export interface Inspected {
  railcar: string;
  container?: string;
}
/** Railcars and containers say the same of their state. */
export type InspectedUnit = Pick<InspectionContainer, "inspectionStatus" | "damages">;

export const formatInspected = ({ railcar, container }: Inspected): string =>
  container ? formatContainerCode(container) : formatRailcarCode(railcar);

export const findRailcar = (
  inspection: TrainInspection | undefined,
  code: string,
): InspectionRailcar | undefined => inspection?.railcars?.find((one) => one.code === code);

export function findInspected(
  inspection: TrainInspection | undefined,
  { railcar: code, container }: Inspected,
): InspectedUnit | undefined {
  const railcar = findRailcar(inspection, code);
  return container ? railcar?.containers?.find((one) => one.code === container) : railcar;
}

/** Nothing for one that nobody has looked at. */
export function inspectionColor(status: string | undefined, removed?: boolean): Color | undefined {
  if (removed) return "light-grey";
  return status === "checked" ? "green" : status === "damaged" ? "dark-orange" : undefined;
}

// ---- What can be said

export type Finding = (unit: InspectedUnit) => InspectedUnit;

/** Also of a unit with damages, which stay. */
export const asChecked: Finding = () => ({ inspectionStatus: "checked" });

/** Damages that were removed leave their numbers free: nobody gets two with the same one. */
export const nextDamageNr = ({ damages = [] }: InspectedUnit = {}): number =>
  Math.max(0, ...damages.map(({ nr }) => nr)) + 1;

/** One without a number is new. */
export const withDamage =
  ({ nr, ...damage }: Partial<InspectionDamage>): Finding =>
  (unit) => {
    const saved = { ...damage, nr: nr ?? nextDamageNr(unit) };
    const others = unit.damages ?? [];
    const damages = others.some((one) => one.nr === saved.nr)
      ? others.map((one) => (one.nr === saved.nr ? { ...one, ...saved } : one))
      : [...others, saved];
    return { inspectionStatus: "damaged", damages };
  };

export const withoutDamage =
  (nr: number): Finding =>
  ({ damages = [], inspectionStatus }) => {
    const left = damages.filter((one) => one.nr !== nr);
    return { inspectionStatus: left.length ? inspectionStatus : "", damages: left };
  };

/** The railcar that is sent for what was found on it, or on a container that it carries. */
export function withFinding(
  inspection: TrainInspection,
  inspected: Inspected,
  finding: Finding,
): InspectionRailcar | undefined {
  const railcar = findRailcar(inspection, inspected.railcar);
  if (!railcar || !findInspected(inspection, inspected)) return;
  if (!inspected.container) return { ...railcar, ...finding(railcar) };
  return {
    ...railcar,
    containers: railcar.containers?.map((one) =>
      one.code === inspected.container ? { ...one, ...finding(one) } : one,
    ),
  };
}

// ---- Saving it

export type Inspection = DataModel<TrainInspection | undefined>;

interface SaveOptions {
  onSaved?: Action;
  onError?: Branch<[Failure]>;
}
type Change = (inspection: TrainInspection) => InspectionRailcar | undefined;
/** `change` gets the train as it is then. Without a railcar nothing is sent. */
const sendRailcar = (
  traininspection: Inspection,
  name: string,
  change: Change,
  { onSaved, onError }: SaveOptions = {},
): Step =>
  callbackAction(() => {
    const inspection = traininspection.value;
    const railcar = inspection && change(inspection);
    if (!railcar) return showToast({ message: text("zib.noLongerAvailable", name), type: "INFO" });
    return runRequest({
      request: TrainInspectionApi.saveRailcar({ key: inspection.key, railcar }),
      onSuccess: (saved) => [setDialogValue(traininspection, saved), onSaved],
      onError,
    });
  });
/** Once all that was said before is saved. */
const saveRailcar = (
  traininspection: Inspection,
  name: string,
  change: Change,
  options?: SaveOptions,
): Step => oneByOne(traininspection, sendRailcar(traininspection, name, change, options));

export const saveFinding = (
  traininspection: Inspection,
  inspected: Inspected,
  finding: Finding,
  options?: SaveOptions,
): Step =>
  saveRailcar(
    traininspection,
    formatInspected(inspected),
    (inspection) => withFinding(inspection, inspected, finding),
    options,
  );

/** Checked, but the answer got lost: by the train, and by what users call them. */
const unanswered = new WeakMap<Inspection, Map<string, Inspected>>();

export const saveCheck = (traininspection: Inspection, inspected: Inspected): Step =>
  saveFinding(traininspection, inspected, asChecked, {
    onError: (failure) => [
      does(() => {
        const known = unanswered.get(traininspection) ?? new Map<string, Inspected>();
        if (failure.unreachable) known.set(formatInspected(inspected), inspected);
        unanswered.set(traininspection, known);
      }),
      reportFailure(failure),
      goNoFurther,
    ],
  });
/** For the end of an inspection, when nothing else is under way: what nobody has answered, and nobody has looked at since. */
export const checkUnanswered = (traininspection: Inspection): Action =>
  [...(unanswered.get(traininspection) ?? [])]
    .filter(([, one]) => !findInspected(traininspection.value, one)?.inspectionStatus)
    .map(([name, one]) =>
      sendRailcar(traininspection, name, (train) => withFinding(train, one, asChecked)),
    );

export const removeRailcar = (traininspection: Inspection, code: string): Step =>
  saveRailcar(
    traininspection,
    formatRailcarCode(code),
    (inspection) => {
      const railcar = findRailcar(inspection, code);
      return railcar && { ...railcar, removed: true };
    },
    {
      onSaved: showToast({ message: "zib.train-inspection-railcar-options.remove.success.label" }),
    },
  );

/** Moves, puts back and adds. One that is known already keeps all that was found on it. */
export const placeRailcar = (
  traininspection: Inspection,
  { code, slot }: Pick<InspectionRailcar, "code" | "slot">,
  options: SaveOptions,
): Step =>
  saveRailcar(
    traininspection,
    formatRailcarCode(code),
    (inspection) => ({ ...findRailcar(inspection, code), code, slot, removed: false }),
    options,
  );
