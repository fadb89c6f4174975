// What is behind every form that captures or changes a damage; how it looks is up to the dialog.
import {
  bound,
  type Control,
  callbackAction,
  connectionInfoModel,
  type DataModel,
  type DialogValues,
  featureFlagModel,
  type Given,
  hasAccessRight,
  modelOf,
  observe,
  type Readable,
  reloadDialogValue,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  type SelectOptions,
  type Source,
  type Step,
  select,
  setDialogValue,
} from "#platform";
import { DamageApi } from "#platform/backend/services/damage-api.ts";
import {
  MasterDataApi,
  type PhotoInstruction,
} from "#platform/backend/services/master-data-api.ts";
import type {
  AdditionalDataDefinition,
  Photo,
  UseCase,
} from "#platform/backend/services/records/basics.ts";
import type {
  Damage,
  DamageCatalogueEntry,
  DamageCodeMapping,
  DamagePicture,
  WeatherCondition,
} from "#platform/backend/services/records/damages.ts";
import type { HandlingUnit } from "#platform/backend/services/records/handling-units.ts";
import { collectFields } from "../additional-data.ts";
import { cutDamageCode, damageCodeLength, findByCode, joinDamageCode } from "./damage-code.ts";
import { collectDamagePhotos, type DamagePhotoValues, splitDamagePhotos } from "./damage-photos.ts";

type Entry = DamageCatalogueEntry;
type Chosen = Entry | null;

export interface DamageFormValues extends DamagePhotoValues {
  areas?: Entry[];
  types?: Entry[];
  severities?: Entry[];
  classifications?: Entry[];
  codeMapping?: DamageCodeMapping[];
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
}
type Values = DialogValues<DamageFormValues>;

export interface DamageFormParameters {
  vin: Given<HandlingUnit | null | undefined>;
  /** The list that the damage belongs to; read again after saving. */
  damages?: Given<Damage[] | null | undefined>;
  /** The one to change; without a key a new one. */
  damage?: Damage | "";
  /** Its stored photos. */
  photos?: DataModel<Photo[] | undefined>;
  photoInstructionsResponse?: DataModel<PhotoInstruction[] | undefined>;
  useCase?: UseCase;
  orderKey?: string;
}

/** Whether a catalogue entry applies to a unit. Most apply to all. */
export const filterBySchemas = (
  schemas: readonly string[] | null | undefined,
  { filterSchemas }: Pick<Entry, "filterSchemas">,
): boolean =>
  !schemas?.length ||
  !filterSchemas?.length ||
  filterSchemas.some((schema) => schemas.includes(schema));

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
    parameters.photoInstructionsResponse ??
    requestModel(MasterDataApi.getPhotoInstructions({ useCase: "DAMAGECAPTURE" }), {
      dependsOn: [featureFlagModel("PHOTOINSTRUCTIONS"), connectionInfoModel()],
      loadDataCondition: (isUsed, { connected }) => isUsed && connected,
    });
  if (parameters.damage) fillIn(values, parameters.damage);
  if (parameters.photos)
    observe([parameters.photos], (photos) => {
      const { instructionPhotos, optionalPhotos } = splitDamagePhotos(photos);
      return [
        setDialogValue(values.instructionPhotos, instructionPhotos),
        setDialogValue(values.optionalPhotos, optionalPhotos),
      ];
    });
  followCode(values);
  observe([unit], (vehicle) =>
    selections(values).map(
      (chosen) =>
        chosen.value &&
        !filterBySchemas(vehicle?.filterSchemas, chosen.value) &&
        setDialogValue(chosen, undefined),
    ),
  );
}

function loadCatalogues(values: Values) {
  values.areas = requestModel(MasterDataApi.getAllDamageAreas({}));
  values.types = requestModel(MasterDataApi.getAllDamageTypes({}));
  values.severities = requestModel(MasterDataApi.getAllDamageSeverities({}));
  values.classifications = requestModel(MasterDataApi.getAllDamageClassifications({}));
  values.codeMapping = requestModel(MasterDataApi.getAllDamageCodeMappings({}));
}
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
const selections = (values: Values): DataModel<Chosen | undefined>[] => [
  values.selectedArea,
  values.selectedType,
  values.selectedSeverity,
  values.selectedClassification,
];

/** A whole code selects what it names; a selection writes its part of the code. */
function followCode(values: Values) {
  const { aiag, codeMapping } = values;
  const chosen = {
    area: values.selectedArea,
    type: values.selectedType,
    severity: values.selectedSeverity,
  };
  observe([aiag, codeMapping], (code, mappings) => {
    if (!code || code.length !== damageCodeLength(mappings)) return;
    const { area, type, severity } = cutDamageCode(code, mappings);
    return [
      setDialogValue(chosen.area, findByCode(values.areas.value, area)),
      setDialogValue(chosen.type, findByCode(values.types.value, type)),
      setDialogValue(chosen.severity, findByCode(values.severities.value, severity)),
    ];
  });
  const writeCode = (changed?: keyof typeof chosen) => {
    const typed = cutDamageCode(aiag.value ?? "", codeMapping.value);
    // What stands in the code goes before older selections: it may just be selecting them anew.
    const keyOf = (part: keyof typeof chosen) =>
      (part === changed ? undefined : typed[part]) ?? chosen[part].value?.key;
    return setDialogValue(aiag, joinDamageCode(keyOf, codeMapping.value));
  };
  for (const part of ["area", "type", "severity"] as const)
    observe([chosen[part]], (entry) => entry && writeCode(part));
  observe([codeMapping], () => !aiag.value && writeCode());
}

/** Area and type are chosen and apply to the unit, and the photos are there. */
export const isDamageComplete = (
  { selectedArea, selectedType, picturesValid }: Values,
  vin: Given<HandlingUnit | null | undefined>,
): Readable<boolean> =>
  bound(
    [modelOf(vin), selectedArea, selectedType, picturesValid],
    (unit, area, type, hasPhotos) =>
      hasPhotos !== false &&
      [area, type].every((entry) => entry && filterBySchemas(unit?.filterSchemas, entry)),
  );

// ---- Pieces of the form

/** "02-Door", or "..." for none. */
export const damageEntryText = (entry: Entry | null | undefined): string =>
  entry ? `${entry.key}-${entry.name}` : "...";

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
    items: bound([items, modelOf(vin)], (all, unit) =>
      all?.filter((entry) => filterBySchemas(unit?.filterSchemas, entry)),
    ),
    title: damageEntryText,
    search: true,
  });

/** The outlines of the unit's picture that stand for something on this unit. */
export const areasOnPicture = (
  picture: DamagePicture | null | undefined,
  unit: Pick<HandlingUnit, "filterSchemas"> | null | undefined,
): DamagePicture["data"] =>
  (picture?.data ?? [])
    .map(({ areas, polyline }) => ({
      areas: areas.filter((area) => filterBySchemas(unit?.filterSchemas, area)),
      polyline,
    }))
    .filter(({ areas }) => areas.length);

// ---- Saving

function damageOf(
  values: Values,
  { damage, useCase, orderKey }: DamageFormParameters,
  fields: readonly AdditionalDataDefinition[] | null | undefined,
): Damage {
  const given = <T>(value: T | null | "" | undefined) => value || undefined;
  const photos = collectDamagePhotos(values.instructionPhotos.value, values.optionalPhotos.value);
  const cause = {
    type: given(values.selectedDamageCause.value),
    organization: given(values.selectedOrganization.value),
    remark: given(values.damageCauseRemark.value),
  };
  return {
    key: damage ? damage.key : "",
    released: damage ? damage.released : false,
    area: given(values.selectedArea.value),
    type: given(values.selectedType.value),
    severity: given(values.selectedSeverity.value),
    classification: given(values.selectedClassification.value),
    cause: Object.values(cause).some(Boolean) ? cause : undefined,
    remark: given(values.damageRemark.value),
    isPartsReplacement: values.isPartsReplacement.value,
    signature: given(values.signature.value),
    // Without a connection the stored photos are not known: an empty list would delete them.
    photos: photos.length ? photos : undefined,
    additionalData: collectFields(values, fields),
    useCase,
    orderKey,
    weatherCondition: given(values.weatherCondition.value),
  };
}

/** Saves what the form holds and goes back to where the damages are listed. `fields` are the additional ones. */
export const submitDamageAction = (
  values: Values,
  parameters: DamageFormParameters,
  fields?: readonly AdditionalDataDefinition[] | null,
): Step =>
  callbackAction(() =>
    runRequest({
      request: DamageApi.saveDamage({
        key: modelOf(parameters.vin).value?.key ?? "",
        damage: damageOf(values, parameters, fields),
      }),
      onSuccess: [
        reloadDialogValue(modelOf(parameters.damages)),
        returnToDialog({ reloadHint: "DAMAGES" }),
      ],
    }),
  );
