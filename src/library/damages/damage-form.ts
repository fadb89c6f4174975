// What is behind every form that captures or changes a damage; how it looks is up to the dialog.
import {
  type Branch,
  bound,
  type Control,
  callbackAction,
  connectionInfoModel,
  type DataModel,
  type DialogValues,
  type Failure,
  featureFlagModel,
  type Given,
  hasAccessRight,
  modelOf,
  observe,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  type SelectOptions,
  type Source,
  type Step,
  select,
  setDialogValue,
  showToast,
  type TextSource,
  whileMissing,
} from "#platform";
import type { AnyModel } from "#platform/models/model.ts";
import { isReadable } from "#platform/models/readable.ts";
import type { AdditionalDataDefinition, Photo, UseCase } from "#services/basics.ts";
import { MasterDataApi, type PhotoInstruction } from "#services/master-data/master-data-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type {
  Damage,
  DamageCatalogueEntry,
  DamageCodeMapping,
  DamagePicture,
  WeatherCondition,
} from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { additionalValue, collectFields, fieldText } from "../additional-data.ts";
import { cutDamageCode, damageCodeLength, findByCode, joinDamageCode } from "./damage-code.ts";
import {
  collectDamagePhotos,
  type DamagePhotoValues,
  damagePhotoRequirements,
  missingPhoto,
  splitDamagePhotos,
} from "./damage-photos.ts";

type Entry = DamageCatalogueEntry;
type Chosen = Entry | null;

export interface DamageFormValues extends DamagePhotoValues {
  areas?: Entry[];
  types?: Entry[];
  severities?: Entry[];
  classifications?: Entry[];
  codeMapping?: DamageCodeMapping[];
  /** Of a new damage always. */
  arePhotosKnown: boolean;
  /** Only for those who may use it, and only with a connection. */
  butterfly?: DamagePicture | null;
  photoInstructionsResponse?: PhotoInstruction[];

  /** The typed code. It follows the selections, and they follow it. */
  aiag?: string | null;
  selectedArea?: Chosen;
  selectedType?: Chosen;
  selectedSeverity?: Chosen;
  selectedClassification?: Chosen;
  damageRemark?: string | null;
  isPartsReplacement?: boolean;
  selectedDamageCause?: Chosen;
  selectedOrganization?: Chosen;
  damageCauseRemark?: string | null;
  weatherCondition?: WeatherCondition | "" | null;
  signature?: string | null;
  /** The fields that the backend wants besides. */
  additionalFields?: AdditionalDataDefinition[];
}
type Values = DialogValues<DamageFormValues>;

export interface AdditionalFields {
  additionalData: AdditionalDataDefinition[];
}
export interface DamageFormParameters {
  vin: Given<HandlingUnit | null | undefined>;
  /** The list that the damage belongs to. */
  damages?: Given<Damage[] | null | undefined>;
  /** The one to change. */
  damage?: Damage;
  /** Its stored photos. Until they are known they can't be changed, and stay as they are. */
  photos?: Given<readonly Photo[] | undefined>;
  photoInstructionsResponse?: DataModel<PhotoInstruction[] | undefined>;
  additionalFieldsResponse?: DataModel<AdditionalFields | undefined>;
  useCase?: UseCase;
  orderKey?: string;
}

type Unit = Pick<HandlingUnit, "filterSchemas"> | null | undefined;

/** Whether a catalogue entry applies to a unit with these schemas. Most apply to all. */
export const filterBySchemas = (
  schemas: readonly string[] | null | undefined,
  { filterSchemas }: Pick<Entry, "filterSchemas">,
): boolean =>
  !schemas?.length ||
  !filterSchemas?.length ||
  filterSchemas.some((schema) => schemas.includes(schema));

const appliesTo = (unit: Unit, entry: Entry) => filterBySchemas(unit?.filterSchemas, entry);
const entriesFor = (unit: Unit, entries: readonly Entry[] | null | undefined) =>
  entries?.filter((entry) => appliesTo(unit, entry));

// ---- Values and reactions

/** Loads the catalogues, fills in the damage to be changed, and keeps code, selections and unit in step. */
export function initDamageDialogValues(values: Values, parameters: DamageFormParameters) {
  const unit = modelOf(parameters.vin);
  loadCatalogues(values);
  values.butterfly = requestModel(DamageApi.getDamagePicture({ key: unit.member("key") }), {
    dependsOn: [unit, roleAccessItemsModel(), connectionInfoModel()],
    loadDataCondition: (vehicle, rights, { connected }) =>
      vehicle && connected && hasAccessRight(rights, "ZIB.DAMAGE_BUTTERFLY"),
  });
  values.photoInstructionsResponse =
    parameters.photoInstructionsResponse ?? damagePhotoInstructions();
  if (parameters.additionalFieldsResponse)
    values.additionalFields = parameters.additionalFieldsResponse.member("additionalData");
  if (parameters.damage) fillIn(values, parameters.damage);
  fillInPhotos(values, parameters);
  observeDamageVin(values, unit);
  observeDamageSelections(values, unit);
}

/** None without a connection: what nobody knows of can't be demanded. */
export const damagePhotoInstructions = () =>
  requestModel(MasterDataApi.getPhotoInstructions({ useCase: "DAMAGECAPTURE" }), {
    dependsOn: [featureFlagModel("PHOTOINSTRUCTIONS"), connectionInfoModel()],
    loadDataCondition: (isUsed, { connected }) => isUsed && connected,
  });

function loadCatalogues(values: Values) {
  values.areas = requestModel(MasterDataApi.getAllDamageAreas({}));
  values.types = requestModel(MasterDataApi.getAllDamageTypes({}));
  values.severities = requestModel(MasterDataApi.getAllDamageSeverities({}));
  values.classifications = requestModel(MasterDataApi.getAllDamageClassifications({}));
  values.codeMapping = requestModel(MasterDataApi.getAllDamageCodeMappings({}));
}
/** What the form is filled with, for `reads`. `others` stand in it, too. */
export const damageFormReads = (values: Values, ...others: AnyModel[]) =>
  [
    values.areas,
    values.types,
    values.severities,
    values.classifications,
    values.codeMapping,
    values.butterfly,
    values.photoInstructionsResponse,
    ...others,
  ].map(whileMissing);
function fillIn(values: Values, damage: Damage) {
  values.selectedArea.value = damage.area;
  values.selectedType.value = damage.type;
  values.selectedSeverity.value = damage.severity;
  values.selectedClassification.value = damage.classification;
  values.damageRemark.value = damage.remark;
  values.isPartsReplacement.value = damage.isPartsReplacement;
  values.selectedDamageCause.value = damage.cause?.type;
  values.selectedOrganization.value = damage.cause?.organization;
  values.damageCauseRemark.value = damage.cause?.remark;
}
/** The first ones that arrive: read again, they would undo what the user has changed since. */
function fillInPhotos(values: Values, { damage, photos }: DamageFormParameters) {
  const { arePhotosKnown } = values;
  arePhotosKnown.value = !damage;
  observe(
    [modelOf(photos)],
    (stored) => {
      if (!stored || arePhotosKnown.value) return;
      const { instructionPhotos, optionalPhotos } = splitDamagePhotos(stored);
      return [
        setDialogValue(values.instructionPhotos, instructionPhotos),
        setDialogValue(values.optionalPhotos, optionalPhotos),
        setDialogValue(arePhotosKnown, true),
      ];
    },
    { atStart: true },
  );
}
const selections = (values: Values): DataModel<Chosen | undefined>[] => [
  values.selectedArea,
  values.selectedType,
  values.selectedSeverity,
  values.selectedClassification,
];

type UnitModel = DataModel<HandlingUnit | null | undefined>;

/** What another unit does not know is no longer chosen. */
const observeDamageVin = (values: Values, unit: UnitModel) =>
  observe([unit], (vehicle) =>
    selections(values).map(
      (chosen) =>
        chosen.value && !appliesTo(vehicle, chosen.value) && setDialogValue(chosen, undefined),
    ),
  );

/** A whole code selects what it names; a selection writes its part of the code. */
function observeDamageSelections(values: Values, unit: UnitModel) {
  const { aiag, codeMapping } = values;
  const parts = {
    area: { chosen: values.selectedArea, catalogue: values.areas },
    type: { chosen: values.selectedType, catalogue: values.types },
    severity: { chosen: values.selectedSeverity, catalogue: values.severities },
  };
  const names = ["area", "type", "severity"] as const;
  type Part = (typeof names)[number];
  const typedParts = () => cutDamageCode(aiag.value ?? "", codeMapping.value);
  const typedEntry = (part: Part) => {
    const offered = entriesFor(unit.value, parts[part].catalogue.value);
    return findByCode(offered, typedParts()[part]);
  };

  // All catalogues are named, so that a code that was typed early waits for them.
  observe(
    [aiag, codeMapping, ...names.map((part) => parts[part].catalogue)],
    (code, mappings) =>
      code &&
      code.length === damageCodeLength(mappings) &&
      mappings!.map(({ catalogue: part }) => setDialogValue(parts[part].chosen, typedEntry(part))),
  );
  const writeCode = (changed?: Part) => {
    const typed = typedParts();
    // What stands in the code goes before older selections: it may just be selecting them anew.
    const keyOf = (part: Part) =>
      (part === changed ? undefined : typed[part]) ?? parts[part]?.chosen.value?.key;
    return setDialogValue(aiag, joinDamageCode(keyOf, codeMapping.value));
  };
  // A part that names nothing stays as it was typed, so that it can be corrected.
  for (const part of names)
    observe([parts[part].chosen], (entry) => (entry || typedEntry(part)) && writeCode(part));
  observe([codeMapping], () => !aiag.value && writeCode());
}

/** Which photos the damage needs; fewer once the unit has damages. */
export const photosToTake = (
  { photoInstructionsResponse }: Values,
  { damages }: DamageFormParameters,
) =>
  bound([photoInstructionsResponse, modelOf(damages)], (instructions, others) =>
    damagePhotoRequirements(instructions, !others?.length),
  );

/** The name of the first thing that must still be entered; nothing when the damage can be saved. */
export const missingInDamage = (values: Values, parameters: DamageFormParameters) =>
  bound(
    [
      modelOf(parameters.vin),
      values.selectedArea,
      values.selectedType,
      missingField(values),
      photosToTake(values, parameters),
      values.instructionPhotos,
    ],
    (unit, area, type, field, photos, taken): TextSource => {
      const applies = (entry: Chosen | undefined) => entry && appliesTo(unit, entry);
      if (!applies(area)) return "zib.damageArea";
      if (!applies(type)) return "zib.damageType";
      return field ?? missingPhoto(photos, taken)?.name;
    },
  );

/** Asks the values and not the controls, which may stand in a tab that is closed. */
const missingField = (values: Values) =>
  bound([values.additionalFields], (fields) => {
    const mandatory = (fields ?? []).filter((field) => field.mandatory);
    const entered = mandatory.map(({ key }) => additionalValue(values, key));
    return bound(entered, (...all) => {
      const missing = mandatory.find((_, index) => !fieldText(all[index]));
      return missing && (missing.name ?? missing.key);
    });
  });

// ---- Pieces of the form

/** "02-Door", or "..." for none. A dash before a number would make a length of it: "2: 3 to 10 cm". */
export const damageEntryText = (entry: Entry | null | undefined): string =>
  entry ? `${entry.key}${/^\d/.test(entry.name) ? ": " : "-"}${entry.name}` : "...";

/** A choice among the entries that apply to the unit, in the order of the catalogue. */
export const damageEntrySelect = ({
  vin,
  items,
  ...options
}: Omit<SelectOptions<Entry>, "items" | "title" | "multiple"> & {
  vin: Given<HandlingUnit | null | undefined>;
  items: Source<readonly Entry[] | null | undefined>;
}): Control =>
  select<Entry>({
    ...options,
    items: bound([items, modelOf(vin)], (all, unit) => entriesFor(unit, all)),
    title: damageEntryText,
    search: true,
  });

/** The outlines of the unit's picture that stand for something on this unit. */
export const areasOnPicture = (
  picture: DamagePicture | null | undefined,
  unit: Unit,
): DamagePicture["data"] =>
  (picture?.data ?? [])
    .map(({ areas, polyline }) => ({ areas: entriesFor(unit, areas) ?? [], polyline }))
    .filter(({ areas }) => areas.length);

// ---- Saving

function damageOf(values: Values, { damage, useCase, orderKey }: DamageFormParameters): Damage {
  const given = <T>(value: T | null | "" | undefined) => value || undefined;
  const cause = {
    type: given(values.selectedDamageCause.value),
    organization: given(values.selectedOrganization.value),
    remark: given(values.damageCauseRemark.value),
  };
  const fields = values.additionalFields.value;
  return {
    key: damage?.key ?? "",
    released: damage?.released ?? false,
    area: given(values.selectedArea.value),
    type: given(values.selectedType.value),
    severity: given(values.selectedSeverity.value),
    classification: given(values.selectedClassification.value),
    cause: Object.values(cause).some(Boolean) ? cause : undefined,
    remark: given(values.damageRemark.value),
    isPartsReplacement: values.isPartsReplacement.value,
    signature: given(values.signature.value),
    // What is left out stays as it is stored: photos that could not be read, fields that nobody asked for.
    photos: values.arePhotosKnown.value
      ? collectDamagePhotos(values.instructionPhotos.value, values.optionalPhotos.value)
      : undefined,
    additionalData: fields && collectFields(values, fields),
    useCase,
    orderKey,
    weatherCondition: given(values.weatherCondition.value),
  };
}

/** What was saved again takes the place of what it was. */
export const withDamage = (damages: readonly Damage[], saved: Damage) =>
  damages.some(({ key }) => key === saved.key)
    ? damages.map((one) => (one.key === saved.key ? saved : one))
    : [...damages, saved];

/** Saves what the form holds and goes back. Where the damages are listed it stands at once, elsewhere he is told. */
export const submitDamageAction = (
  values: Values,
  parameters: DamageFormParameters,
  onError?: Branch<[Failure]>,
): Step =>
  callbackAction(() => {
    const damage = damageOf(values, parameters);
    const damages = modelOf(parameters.damages);
    return runRequest({
      request: DamageApi.saveDamage({ key: modelOf(parameters.vin).value?.key ?? "", damage }),
      onSuccess: (answer) => [
        setDialogValue(
          damages,
          withDamage(damages.value ?? [], { ...damage, key: answer?.damageKey ?? damage.key }),
        ),
        returnToDialog(),
        !isReadable(parameters.damages) &&
          showToast({ message: "zib.order-damage.dialog.message.creationSuccessful" }),
      ],
      onError,
    });
  });
