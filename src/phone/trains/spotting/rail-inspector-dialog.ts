import { compareStrings } from "#library/search.ts";
import { levelNumbers } from "#library/trains/wagons.ts";
import {
  actionBar,
  bound,
  button,
  type Control,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Glyph,
  observe,
  requestModel,
  runRequest,
  type Source,
  type Step,
  segmentedButtons,
  select,
  setDialogValue,
  showToast,
  textInput,
  vinInput,
  whileMissing,
} from "#platform";
import { hasSameContent } from "#platform/views/matching.ts";
import {
  FillingStatus,
  type RailCar,
  RailCarDirection,
  RailCarProblem,
  type RailCarType,
  RailPlanApi,
  type RailPlanEntry,
} from "#services/trains/rail-plan-api.ts";
import {
  capacitiesOf,
  entryIn,
  entryOf,
  fieldsOf,
  fillForm,
  formOf,
  isComplete,
  readForm,
  type SpottingForm,
  withEntry,
} from "./spotting-form.ts";

interface RailInspectorValues extends SpottingForm {
  currentSlot: number;
  /** What the slot was shown with, before the user has entered anything. */
  shownForm?: SpottingForm;
  /** What the office had there then. */
  shownOver?: RailPlanEntry;
  scan?: string | null;
  /** What the office knows of the car with this code. */
  railCar?: RailCar;
  railCarTypes?: RailCarType[];
}
type Values = DialogValues<RailInspectorValues>;

/** What was entered and not saved. */
export interface LeftEntry extends RailPlanEntry {
  /** What the office had in this slot. Missing where it was free. */
  over?: RailPlanEntry;
}

interface RailInspectorParameters {
  /** Of the dialog below. */
  railEntries: DataModel<RailPlanEntry[] | undefined>;
  /** They outlive a step back and a restart. */
  leftEntries: DataModel<LeftEntry[] | undefined>;
  maxSlots: number;
  currentSlot: number;
  track: string;
  plan: string;
}

/** Walks along a track from slot to slot. */
export function RailInspectorDialog(
  values: Values,
  parameters: RailInspectorParameters,
): DialogView {
  const { railEntries, maxSlots } = parameters;
  const { currentSlot, railCar, railCarTypes, scannedKey } = values;
  currentSlot.value = parameters.currentSlot;
  values.railCarTypes = requestModel(RailPlanApi.getRailCarTypes({}));
  values.railCar = requestModel(
    RailPlanApi.getRailCarForKey({ key: scannedKey as DataModel<string> }),
    { dependsOn: [scannedKey], loadDataCondition: (key) => key },
  );
  observe(
    [railCarTypes],
    (types) =>
      !values.fillingStatus.value &&
      does(() => showForm(values, parameters, formOf(entryNow(values, parameters), types))),
  );
  // The type of a car that stands here already is known, and so is one that the user has chosen meanwhile.
  observe(
    [railCar],
    (car) =>
      car?.key &&
      !values.selectedType.value &&
      does(() => chooseType(values, parameters, car.railcartype)),
  );
  const isUnsaved = bound([railEntries, railCarTypes, currentSlot, ...fieldsOf(values)], () =>
    isNew(values, parameters),
  );
  const mayBeSaved = bound(
    [isUnsaved, railCarTypes, ...fieldsOf(values)],
    (isChanged, types) =>
      isChanged && isComplete(readForm(values), types as RailCarType[] | undefined),
  );
  const stepButton = (id: string, icon: Glyph, by: 1 | -1) =>
    button({
      id,
      icon,
      iconOnly: true,
      label: by > 0 ? "slot.next" : "slot.previous",
      isEnabled: bound([currentSlot, railCarTypes], (slot, types) => {
        const next = slot + by;
        return types && next >= 1 && next <= maxSlots;
      }),
      action: goTo(values, parameters, by),
    });
  return dialogView({
    id: "rail-inspector-dialog",
    onClosed: () => does(() => keepEntered(values, parameters)),
    reads: [railEntries, whileMissing(railCar), whileMissing(railCarTypes)],
    header: {
      title: bound([currentSlot], String),
      right: [stepButton("previous-slot", "previous", -1), stepButton("next-slot", "next", 1)],
    },
    content: bound([railCarTypes], (types) => (types ? fields(values, parameters, types) : [])),
    footer: actionBar({
      id: "footer",
      actions: [
        {
          id: "save-current-railcar",
          label: "zib.save",
          primary: true,
          isEnabled: mayBeSaved,
          disabledDescription: bound(
            [isUnsaved, scannedKey],
            (isChanged, key) => !isChanged && !!key && "form.unchanged",
          ),
          useDialogValidation: true,
          action: save(values, parameters),
        },
      ],
    }),
  });
}

// ---- From slot to slot

/** What was entered counts as long as the office has what it had then: a colleague may have been here since. */
function entryNow(values: Values, { leftEntries, railEntries }: RailInspectorParameters) {
  const { currentSlot, railCarTypes } = values;
  const left = entryIn(leftEntries.value, currentSlot.value);
  const known = entryIn(railEntries.value, currentSlot.value);
  const [before, now] = [left?.over, known].map((entry) => formOf(entry, railCarTypes.value));
  return left && hasSameContent(before, now) ? left : known;
}

/** Whether the form says something else than the office knows. */
function isNew(values: Values, { railEntries, track }: RailInspectorParameters) {
  const slot = values.currentSlot.value;
  const saved = formOf(entryIn(railEntries.value, slot), values.railCarTypes.value);
  const [now, before] = [readForm(values), saved].map((form) =>
    JSON.stringify(entryOf(form, slot, track)),
  );
  return now !== before;
}
function showForm(values: Values, { railEntries }: RailInspectorParameters, form: SpottingForm) {
  fillForm(values, form);
  values.shownForm.value = readForm(values);
  values.shownOver.value = entryIn(railEntries.value, values.currentSlot.value);
}
/** What only the office has changed meanwhile is nobody's entry. */
function keepEntered(values: Values, parameters: RailInspectorParameters) {
  const { leftEntries, track } = parameters;
  const { currentSlot, shownForm, shownOver } = values;
  if (JSON.stringify(readForm(values)) === JSON.stringify(shownForm.value)) return;
  const entered = entryOf(readForm(values), currentSlot.value, track);
  leftEntries.value =
    entered.railcar.key && isNew(values, parameters)
      ? withEntry(leftEntries.value, { ...entered, over: shownOver.value })
      : leftEntries.value?.filter(({ slot }) => slot !== entered.slot);
}

/** What was entered stays until the user comes back to it. Only saving sends it. */
const goTo = (values: Values, parameters: RailInspectorParameters, by: 1 | -1): Step =>
  does(() => {
    const { currentSlot, railCarTypes } = values;
    keepEntered(values, parameters);
    currentSlot.value += by;
    const entry = entryNow(values, parameters);
    const form = formOf(entry, railCarTypes.value);
    showForm(values, parameters, entry ? form : { ...form, direction: RailCarDirection.UP });
  });

const save = (values: Values, parameters: RailInspectorParameters): Step =>
  callbackAction(() => {
    const { railEntries, leftEntries, track, plan } = parameters;
    const railPlanEntry = entryOf(readForm(values), values.currentSlot.value, track);
    const isSaved = ({ over, ...entry }: LeftEntry) =>
      JSON.stringify(entry) === JSON.stringify(railPlanEntry);
    return runRequest({
      request: RailPlanApi.saveSpottedRailCar({ plan, railPlanEntry }),
      onSuccess: () => [
        setDialogValue(railEntries, withEntry(railEntries.value, railPlanEntry)),
        values.currentSlot.value === railPlanEntry.slot &&
          setDialogValue(values.shownOver, railPlanEntry),
        setDialogValue(
          leftEntries,
          leftEntries.value?.filter((entry) => !isSaved(entry)),
        ),
        showToast({ message: "zib.savedSuccess" }),
      ],
    });
  });

// ---- The car

/** What was told of one car does not hold for another that stands in its place. */
function takeCode(values: Values, parameters: RailInspectorParameters, code: string) {
  const form = readForm(values);
  if (code === form.scannedKey) return;
  const known = [parameters.leftEntries, parameters.railEntries]
    .map((entries) => entryIn(entries.value, values.currentSlot.value))
    .find((entry) => entry?.railcar.key === code);
  const isOther = known || form.scannedKey;
  fillForm(values, {
    ...(isOther ? formOf(known, values.railCarTypes.value) : form),
    scannedKey: code,
  });
}

function chooseType(
  values: Values,
  parameters: RailInspectorParameters,
  railcartype: string | undefined,
) {
  const { scannedKey, railCar, railCarTypes } = values;
  const type = railCarTypes.value?.find(({ key }) => key === railcartype);
  const entered = entryNow(values, parameters)?.railcar;
  const car = [entered, withoutZeros(railCar.value)].find(
    (one) => one?.key === scannedKey.value && one?.railcartype === railcartype,
  );
  fillForm(values, {
    ...readForm(values),
    selectedType: type?.key,
    ...capacitiesOf(type, car),
  });
}

/** The office has not said how many it takes. */
const withoutZeros = (car: RailCar | undefined): RailCar =>
  Object.fromEntries(Object.entries(car ?? {}).filter(([, value]) => value !== 0));

// ---- The form

function fields(
  values: Values,
  parameters: RailInspectorParameters,
  types: readonly RailCarType[],
): Control[] {
  const { scan, scannedKey, selectedType } = values;
  const isEmpty = bound([scannedKey], (key) => !key);
  const levels = bound([selectedType], (type) => types.find(({ key }) => key === type)?.levelcount);
  const capacity = (
    id: string,
    label: string,
    data: DataModel<string | undefined>,
    hidden?: Source<boolean>,
  ) =>
    textInput({
      id,
      label,
      type: "number",
      data,
      hidden,
      required: true,
      pattern: /\d+/,
      readonly: isEmpty,
    });
  return [
    select<number>({
      id: "selected-slot",
      label: "zib.slot",
      items: levelNumbers(parameters.maxSlots),
      title: String,
      data: values.currentSlot,
      required: true,
      readonly: true,
    }),
    vinInput({
      id: "rail-car-code",
      label: "zib.scanCode",
      data: scan,
      action: callbackAction(() => {
        const code = scan.value?.trim();
        return code && does(() => takeCode(values, parameters, code));
      }),
    }),
    textInput({ id: "scanned-key", label: "zib.railCarCode", data: scannedKey, readonly: true }),
    select<string>({
      id: "selected-type",
      label: "zib.railCarType",
      items: types.map(({ key }) => key),
      title: String,
      data: selectedType,
      required: true,
      readonly: isEmpty,
      onSelect: (type) => does(() => chooseType(values, parameters, type ?? undefined)),
    }),
    capacity("first-level-capacity", "zib.firstLevelCapacity", values.firstLevelCapacity),
    capacity("second-level-capacity", "zib.secondLevelCapacity", values.secondLevelCapacity),
    capacity(
      "third-level-capacity",
      "zib.thirdLevelCapacity",
      values.thirdLevelCapacity,
      bound([levels], (count) => count !== 3),
    ),
    segmentedButtons<FillingStatus>({
      id: "railcar-filling",
      buttons: [
        { value: FillingStatus.EMPTY, title: "zib.empty" },
        { value: FillingStatus.FULL_INBOUND, title: "zib.fullInbound" },
        { value: FillingStatus.FULL_OUTBOUND, title: "zib.fullOutbound" },
      ],
      data: values.fillingStatus,
    }),
    segmentedButtons<RailCarDirection>({
      id: "railcar-direction",
      label: "zib.direction",
      required: true,
      buttons: [
        { value: RailCarDirection.UP, title: "zib.up", icon: "up" },
        { value: RailCarDirection.DOWN, title: "zib.down", icon: "down" },
      ],
      data: values.direction,
    }),
    select<RailCarProblem>({
      id: "railcar-problems",
      label: "zib.problems",
      multiple: true,
      items: Object.values(RailCarProblem).sort(compareStrings),
      title: String,
      data: values.selectedProblems,
      readonly: isEmpty,
    }),
  ];
}
