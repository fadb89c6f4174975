// What is told about a vehicle that arrives. The form knows no dialog: whoever receives, at the gate or from a train,
// puts it into his own and hands in the dialogs that it leads to.
import {
  type Action,
  bound,
  type Control,
  callbackAction,
  column,
  conditionalAction,
  type DataModel,
  type Dialog,
  type DialogValues,
  does,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  list,
  localStorageValue,
  numberInput,
  observeActive,
  openDialog,
  photoCapture,
  requestModel,
  roleAccessItemsModel,
  setDialogValue,
  signaturePad,
  type TakenPhoto,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { Reads } from "#platform/views/reads.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { AccessRight } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import type {
  HandlingUnit,
  VehicleMake,
  VehicleModel,
  VehicleState,
} from "#services/units/handling-units.ts";
import type { TrainInfo } from "#services/units/unit-requests.ts";
import {
  additionalDataControls,
  additionalValidity,
  resetFormAction,
  setAdditionalDataValues,
} from "../additional-data.ts";
import type { CreatingValues } from "../creating-button.ts";
import { damageRow } from "../damages/damage-row.ts";
import { displayNameOf } from "../formatters.ts";
import { catalogueSelect, positionSelect } from "../selects.ts";
import { trackPosition } from "../yard/gps.ts";
import { slotInput } from "../yard/slot-input.ts";
import { mergeVehicleStates, vehicleStatesTile } from "./vehicle-states.ts";

export interface ReceiveValues extends CreatingValues {
  makes?: VehicleMake[];
  models?: VehicleModel[];
  positions?: Position[];
  damages?: Damage[];

  /** What stands in the scan field. */
  scannedHandlingUnit?: string | null;
  /** With its key alone when nobody has announced it. */
  selectedHandlingUnit?: HandlingUnit | null;
  /** Key of the vehicle that the entries are about. */
  enteredFor?: string;
  /** Where on a train it came. */
  trainInfo?: TrainInfo;

  selectedMake?: VehicleMake | null;
  selectedModel?: VehicleModel | null;
  color?: string | null;
  /** That of the login, and for the next one, too. */
  selectedPosition?: Position | null;
  slot?: number | null;
  emails?: string | null;
  length?: number | null;
  width?: number | null;
  height?: number | null;
  weight?: number | null;
  selectedVehicleStates?: VehicleState[];
  signature?: string | null;
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];

  /** All fields that must be right report to it. */
  isComplete?: boolean;
  isGpsEnabled?: boolean;
}
export type ReceiveForm = DialogValues<ReceiveValues>;

/** Which fields there are is up to the office. */
export const flags = {
  hidesDefaultInputs: () => featureFlagModel("RECEIVEHIDEDEFAULTINPUTS"),
  showsDimensions: () => featureFlagModel("RECEIVESHOWVEHICLEDIMENSIONS"),
  showsDamages: () => featureFlagModel("RECEIVESHOWDAMAGELIST"),
  usesVehicleStates: () => featureFlagModel("ADVANCEDRECEIVEUSEVEHICLESTATES"),
};

// ---- What there is to choose from

/** Asks only for what the form shows. `selectedHandlingUnit` may be there already. */
export function initReceiveDataModels(values: ReceiveForm) {
  const hidesDefaults = flags.hidesDefaultInputs();
  const showsDimensions = flags.showsDimensions();
  const whereModelsShow = {
    dependsOn: [hidesDefaults, showsDimensions] as const,
    loadDataCondition: (hides: boolean, shows: boolean) => !hides || shows,
  };
  values.makes = requestModel(MasterDataApi.getMakes({}), whereModelsShow);
  values.models = requestModel(MasterDataApi.getModels({}), whereModelsShow);
  values.positions = requestModel(
    MasterDataApi.getAllPositions({ useCase: "RECEIVEHANDLINGUNIT" }),
    { dependsOn: [hidesDefaults], loadDataCondition: (hides) => !hides },
  );
  const unitKey = values.selectedHandlingUnit.member("key") as DataModel<string>;
  values.damages = requestModel(DamageApi.getDamagesForHandlingUnit({ key: unitKey }), {
    dependsOn: [flags.showsDamages(), unitKey],
    loadDataCondition: (shows, key) => shows && key,
  });
  values.selectedPosition = localStorageValue("login.position");
  values.selectedVehicleStates.value = [];
}

export const receiveReads = ({ makes, models, positions, damages }: ReceiveForm): Reads => [
  damages,
  whileMissing(makes),
  whileMissing(models),
  whileMissing(positions),
];

/** The reports tell where the device is, where that is wanted. */
export function startReceiveGpsTracking(values: ReceiveForm) {
  values.isGpsEnabled.value = true;
  trackPosition(values, "POSITIONSCAN");
}

// ---- What is known of the vehicle

/** Fills in what is known of each vehicle, and takes out what was entered for the one before. */
export function initReceiveObserves(values: ReceiveForm) {
  const { selectedHandlingUnit, selectedModel, enteredFor } = values;
  observeActive(
    [selectedHandlingUnit],
    (unit) => {
      if (!unit) return;
      const before = enteredFor.value;
      return [
        setDialogValue(values.scannedHandlingUnit, displayNameOf(unit)),
        // Scanned once more, a vehicle keeps what was entered for it.
        unit.key !== before && [
          before && emptyVehicleData(values),
          setDialogValue(enteredFor, unit.key),
          fillIn(values, unit),
        ],
      ];
    },
    { atStart: true },
  );
  observeActive([selectedModel], () => fillDimensions(values));
}

/** For the next vehicle. Position and slot stay, as do the states that all following vehicles have. */
export const emptyReceiveForm = (values: ReceiveForm): Action => [
  setDialogValue(values.scannedHandlingUnit, undefined),
  setDialogValue(values.selectedHandlingUnit, undefined),
  setDialogValue(values.enteredFor, undefined),
  emptyVehicleData(values),
];

const emptyVehicleData = (values: ReceiveForm): Action => [
  ...[
    values.selectedMake,
    values.selectedModel,
    values.color,
    values.emails,
    values.signature,
    values.instructionPhotos,
    values.optionalPhotos,
    ...dimensionsOf(values),
  ].map((model) => setDialogValue(model as DataModel<unknown>, undefined)),
  setDialogValue(values.selectedVehicleStates, globalStates()),
  callbackAction(() => resetFormAction(values, globalValues.huAdditionalInformation.value)),
];
const globalStates = () => globalValues.globalReceivingVehicleStates.value ?? [];
const dimensionsOf = ({ length, width, height, weight }: ReceiveForm) => [
  length,
  width,
  height,
  weight,
];

const fillIn = (values: ReceiveForm, unit: HandlingUnit): Action =>
  callbackAction(() => {
    const hidesDefaults = flags.hidesDefaultInputs().value;
    const known = <T>(model: DataModel<T | null | undefined>, value: T | undefined) =>
      value != null && setDialogValue(model, value);
    return [
      (!hidesDefaults || flags.showsDimensions().value) && [
        known(values.selectedMake, unit.makeData),
        known(values.selectedModel, unit.modelData),
        fillDimensions(values),
      ],
      !hidesDefaults && known(values.color, unit.color),
      flags.usesVehicleStates().value && addVehicleStates(values, unit),
      does(() => setAdditionalDataValues(unit.additionalData, values)),
    ];
  });

/** What all have, what was noted before anybody knew the vehicle, and its own. */
const addVehicleStates = ({ selectedVehicleStates }: ReceiveForm, unit: HandlingUnit) => {
  const noted = { vehicleStates: selectedVehicleStates.value };
  const known = mergeVehicleStates(globalStates(), noted);
  return setDialogValue(selectedVehicleStates, mergeVehicleStates(known, unit));
};

/** The vehicle's own, unless the user has chosen another model. */
const fillDimensions = (values: ReceiveForm): Action =>
  callbackAction(() => {
    const [unit, model] = [values.selectedHandlingUnit.value, values.selectedModel.value];
    if (!flags.showsDimensions().value || !unit || !model) return;
    const isOwn = unit.modelData?.key === model.key;
    return conditionalAction([values.models], (catalogue) => {
      const known =
        (isOwn && unit.modelData?.dimensions) ||
        catalogue?.find(({ key }) => key === model.key)?.dimensions;
      const { length, width, height, weight } = known || {};
      return [length, width, height, weight].map((size, index) =>
        setDialogValue(dimensionsOf(values)[index]!, size),
      );
    });
  });

// ---- The fields

/** Where the form leads to. */
export interface ReceivePages {
  damageDetail: Dialog<{
    vin: HandlingUnit;
    damages: DataModel<Damage[] | undefined>;
    damageKey: string;
  }>;
}

export const receiveVehicleDataContent = (values: ReceiveForm, pages: ReceivePages): Control =>
  column({
    content: bound(
      [
        globalValues.huAdditionalInformation,
        flags.hidesDefaultInputs(),
        flags.usesVehicleStates(),
        flags.showsDamages(),
        flags.showsDimensions(),
      ],
      (definitions, hidesDefaults, usesStates, showsDamages, showsDimensions) => [
        textLabel({
          id: "vehicle-data",
          text: "zib.advanced-receive-cargo.vehicle-data.header",
        }),
        ...(hidesDefaults ? [] : defaultInputs(values)),
        ...(showsDimensions ? dimensionInputs(values, hidesDefaults) : []),
        ...additionalDataControls(values, definitions),
        usesStates && vehicleStatesTile(values.selectedVehicleStates),
        ...(showsDamages ? damageList(values, pages) : []),
        ...proofOfArrival(values),
      ],
    ),
  });

/** `isValid`: what the form waits for. */
const makeAndModel = (
  { makes, models, selectedMake, selectedModel }: ReceiveForm,
  isValid?: DataModel<boolean | undefined>,
): Control[] => [
  catalogueSelect<VehicleMake>({
    id: "make",
    label: "zib.advanced-receive-cargo.make.label",
    items: makes,
    description: "code",
    data: selectedMake,
    required: true,
    isValid,
  }),
  catalogueSelect<VehicleModel>({
    id: "model",
    label: "zib.advanced-receive-cargo.model.label",
    items: models,
    description: "code",
    data: selectedModel,
    required: true,
    isValid,
  }),
];

const defaultInputs = (values: ReceiveForm): Control[] => {
  const { positions, selectedPosition, isComplete } = values;
  const isSlotWanted = bound(
    [featureFlagModel("RECEIVEHUSLOTINPUTREQUIRED"), selectedPosition],
    (isRequired, position) => isRequired && position?.type === "Lane",
  );
  return [
    ...makeAndModel(values, isComplete),
    textInput({
      id: "color",
      label: "zib.advanced-receive-cargo.color.label",
      data: values.color,
    }),
    positionSelect({
      id: "position",
      label: "zib.advanced-receive-cargo.position.label",
      items: positions,
      data: selectedPosition,
      required: true,
      isValid: isComplete,
    }),
    slotInput({
      id: "slot",
      label: "zib.advanced-receive-cargo.slot.label",
      place: selectedPosition.member("code"),
      data: values.slot,
      min: 0,
      required: isSlotWanted,
      isValid: isComplete,
    }),
    textInput({
      id: "emails",
      label: "zib.advanced-receive-cargo.emails.label",
      hidden: without("ZIB.YMT.ADVANCED_RECEIVE.EMAIL"),
      data: values.emails,
      pattern: emailListPattern,
      patternText: "bxl.invalid.addresses",
      isValid: isComplete,
    }),
  ];
};
/** Addresses with ";" between them and no blanks: the text is only split. */
const emailListPattern = /[^\s;@]+@[^\s;@]+(;[^\s;@]+@[^\s;@]+)*/;

const without = (...rights: AccessRight[]) =>
  bound([roleAccessItemsModel()], (held) => !rights.every((right) => hasAccessRight(held, right)));

const dimensionInputs = (values: ReceiveForm, hidesDefaults: boolean): Control[] => [
  ...(hidesDefaults ? makeAndModel(values) : []),
  ...(["length", "width", "height", "weight"] as const).map((name) =>
    numberInput({
      id: name,
      label: `zib.advanced-receive-cargo.${name}.label`,
      data: values[name],
      min: 0,
      required: true,
      isValid: values.isComplete,
    }),
  ),
];

const damageList = (
  { damages, selectedHandlingUnit }: ReceiveForm,
  { damageDetail }: ReceivePages,
): Control[] => [
  textLabel({ id: "damage-list-header", text: "zib.advanced-receive-cargo.damages.header" }),
  list<Damage>({
    id: "damage-list",
    data: bound([damages], (all) => all ?? []),
    noDataInfo: { title: "zib.noDamages" },
    listItem: (damage) =>
      damageRow(
        damage,
        conditionalAction(
          [selectedHandlingUnit],
          (vin) =>
            vin &&
            openDialog({
              dialog: damageDetail,
              parameter: { vin, damages, damageKey: damage.key },
            }),
        ),
      ),
  }),
];

/** Photos are asked for only where they may be sent. */
const proofOfArrival = ({
  instructionPhotos,
  optionalPhotos,
  signature,
}: ReceiveForm): Control[] => [
  textLabel({
    id: "photo-header",
    text: "zib.advanced-receive.photos",
    hidden: without("ZIB.YMT.ADVANCED_RECEIVE.PHOTOS"),
  }),
  photoCapture({
    id: "photos",
    hidden: without("ZIB.YMT.ADVANCED_RECEIVE.DRIVERS_LICENSE", "ZIB.YMT.ADVANCED_RECEIVE.PHOTOS"),
    instructions: [
      { id: "drivers-license-photos", name: "zib.advanced-receive.drivers-license-photo.title" },
    ],
    sequenceData: instructionPhotos,
    allowsOptional: true,
    optionalData: optionalPhotos,
  }),
  signaturePad({
    id: "signature",
    label: "zib.dialog.handlingUnitLeftDialog.signature",
    hidden: without("ZIB.YMT.ADVANCED_RECEIVE.SIGNATURE"),
    data: signature,
  }),
];

/** Whether there is a vehicle, with all that has to be told about it. */
export const mayBeReceived = (values: ReceiveForm) =>
  bound([globalValues.huAdditionalInformation], (definitions) => {
    const mandatory = (definitions ?? []).filter((one) => one.mandatory);
    const fields = mandatory.map(({ key }) => additionalValidity(values, key));
    return bound(
      [values.selectedHandlingUnit, values.isComplete, ...fields],
      (unit, ...areValid) => !!unit && areValid.every((isValid) => isValid !== false),
    );
  });
