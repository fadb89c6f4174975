// What is told about the railcar in one slot of a track.
import type { DialogValues } from "#platform";
import type {
  FillingStatus,
  RailCar,
  RailCarDirection,
  RailCarProblem,
  RailCarType,
  RailPlanEntry,
} from "#services/trains/rail-plan-api.ts";

/** Numbers are texts here: 0 is a number of vehicles like any other. */
export interface SpottingForm {
  /** Missing while the slot is empty. */
  scannedKey?: string;
  selectedType?: string;
  firstLevelCapacity?: string;
  secondLevelCapacity?: string;
  thirdLevelCapacity?: string;
  fillingStatus?: FillingStatus;
  direction?: RailCarDirection;
  selectedProblems?: RailCarProblem[];
}

const names = [
  "scannedKey",
  "selectedType",
  "firstLevelCapacity",
  "secondLevelCapacity",
  "thirdLevelCapacity",
  "fillingStatus",
  "direction",
  "selectedProblems",
] as const;
export const fieldsOf = (values: DialogValues<SpottingForm>) => names.map((name) => values[name]);
export const readForm = (values: DialogValues<SpottingForm>): SpottingForm =>
  Object.fromEntries(names.map((name) => [name, values[name].value]));
export function fillForm(values: DialogValues<SpottingForm>, form: SpottingForm) {
  for (const name of names) values[name].value = form[name] as never;
}

type Capacities = Pick<
  SpottingForm,
  "firstLevelCapacity" | "secondLevelCapacity" | "thirdLevelCapacity"
>;
/** Those of the car where it has some, else what is usual for its type. */
export function capacitiesOf(type: RailCarType | undefined, car: RailCar | undefined): Capacities {
  const own = car?.railcartype === type?.key ? car : undefined;
  const shown = (level: "firstlevelcapacity" | "secondlevelcapacity" | "thirdlevelcapacity") =>
    (own?.[level] ?? (type?.[level] || undefined))?.toString();
  return {
    firstLevelCapacity: shown("firstlevelcapacity"),
    secondLevelCapacity: shown("secondlevelcapacity"),
    thirdLevelCapacity: shown("thirdlevelcapacity"),
  };
}

export function formOf(
  entry: RailPlanEntry | undefined,
  types: readonly RailCarType[] = [],
): SpottingForm {
  const { railcar, fillingstatus = "EMPTY", direction, problems = [] } = entry ?? {};
  const type = types.find(({ key }) => key === railcar?.railcartype);
  return {
    scannedKey: railcar?.key,
    selectedType: type?.key,
    ...capacitiesOf(type, railcar),
    fillingStatus: fillingstatus,
    direction,
    selectedProblems: problems,
  };
}

const numberIn = (text: string | undefined) => (text ? Number(text) : undefined);
export const entryOf = (form: SpottingForm, slot: number, track: string): RailPlanEntry => ({
  railcar: {
    key: form.scannedKey,
    railcartype: form.selectedType,
    firstlevelcapacity: numberIn(form.firstLevelCapacity),
    secondlevelcapacity: numberIn(form.secondLevelCapacity),
    thirdlevelcapacity: numberIn(form.thirdLevelCapacity),
  },
  slot,
  problems: form.selectedProblems ?? [],
  direction: form.direction,
  fillingstatus: form.fillingStatus,
  track,
});

export function isComplete(form: SpottingForm, types: readonly RailCarType[] = []): boolean {
  const type = types.find(({ key }) => key === form.selectedType);
  const { scannedKey, firstLevelCapacity, secondLevelCapacity, thirdLevelCapacity } = form;
  const needed = [scannedKey, firstLevelCapacity, secondLevelCapacity, form.direction];
  if (type && type.levelcount > 2) needed.push(thirdLevelCapacity);
  return !!type && !!form.fillingStatus && needed.every(Boolean);
}

// ---- The slots of a track

type Slotted = Pick<RailPlanEntry, "slot">;
export const entryIn = <Entry extends Slotted>(
  entries: readonly Entry[] | undefined,
  slot: number | undefined,
) => entries?.find((entry) => entry.slot === slot);
export const withEntry = <Entry extends Slotted>(entries: readonly Entry[] = [], entry: Entry) => [
  ...entries.filter(({ slot }) => slot !== entry.slot),
  entry,
];

/** New cars come in at the end of the track. */
export function freeSlot(entries: readonly RailPlanEntry[], slots: number): number | undefined {
  for (let slot = slots; slot > 0; slot--) if (!entryIn(entries, slot)) return slot;
}
