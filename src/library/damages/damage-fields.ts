// The pieces of a damage form that can be seen. Each build has its own words for them, and its own order.
import {
  type Action,
  type ButtonOptions,
  bound,
  type Control,
  checkbox,
  column,
  connectionInfoModel,
  creates,
  type DialogValues,
  type Given,
  hasAccessRight,
  imageAreaSelect,
  jointLoad,
  modelOf,
  paragraph,
  type RoleAccessItem,
  type TextSource,
  text,
  textInput,
} from "#platform";
import { type HandlingUnit, HandlingUnitType } from "#services/units/handling-units.ts";
import { type CreatingValues, creatingButton, formOf } from "../creating-button.ts";
import { compareNumericKeys, compareStrings } from "../search.ts";
import {
  areasOnPicture,
  type DamageFormParameters,
  type DamageFormValues,
  damageEntrySelect,
  damageEntryText,
  photosToTake,
  submitDamageAction,
} from "./damage-form.ts";
import { damagePhotoControls } from "./damage-photos.ts";

type Values = DialogValues<DamageFormValues>;
type Unit = Given<HandlingUnit | null | undefined>;
type Field =
  "code" | "area" | "type" | "severity" | "classification" | "remark" | "partsReplacement";

/** Whoever captures a damage with this right signs for it. */
export const isDamageSignatureNeeded = (rights: readonly RoleAccessItem[] | undefined) =>
  hasAccessRight(rights, "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED");

export const damageFields = (
  values: Values,
  vin: Unit,
  labels: Record<Field, TextSource>,
): Record<Field, Control> => ({
  code: textInput({
    id: "aiag-input",
    label: labels.code,
    data: values.aiag,
    hidden: bound([values.codeMapping], (mappings) => !mappings?.length),
  }),
  area: damageEntrySelect({
    id: "area-select",
    label: labels.area,
    vin,
    items: values.areas,
    sort: (one, other) => compareNumericKeys(one.key, other.key),
    data: values.selectedArea,
    required: true,
  }),
  type: damageEntrySelect({
    id: "type-select",
    label: labels.type,
    vin,
    items: values.types,
    data: values.selectedType,
    required: true,
  }),
  severity: damageEntrySelect({
    id: "severity-select",
    label: labels.severity,
    vin,
    items: values.severities,
    data: values.selectedSeverity,
    hidden: bound([values.severities], (severities) => !severities?.length),
  }),
  classification: damageEntrySelect({
    id: "classification-select",
    label: labels.classification,
    vin,
    items: values.classifications,
    data: values.selectedClassification,
  }),
  remark: textInput({ id: "damage-remark", label: labels.remark, data: values.damageRemark }),
  partsReplacement: checkbox({
    id: "parts-replacement-checkbox",
    label: labels.partsReplacement,
    data: values.isPartsReplacement,
  }),
});

/** Nobody has drawn this kind of unit, or the drawing is out of reach. */
export const isDamagePictureMissing = ({ butterfly }: Values, vin: Unit) =>
  bound(
    [modelOf(vin), butterfly, jointLoad(butterfly), connectionInfoModel()],
    (unit, picture, load, { connected }) =>
      unit?.type === HandlingUnitType.GENERALCARGO || (!picture && (!load || !connected)),
  );
/** The unit's outline: a tap on it chooses the area. */
export const damagePicture = (
  { butterfly, selectedArea }: Values,
  vin: Unit,
  action: Action,
): Control =>
  imageAreaSelect({
    id: "butterfly-image",
    image: butterfly.member("image"),
    areas: bound([butterfly, modelOf(vin)], areasOnPicture),
    title: damageEntryText,
    sort: (one, other) => compareStrings(one.key, other.key),
    data: selectedArea,
    action,
  });

/** A command replaces all photos, so none can be taken before the stored ones are known. */
export const damagePhotosField = (values: Values, parameters: DamageFormParameters): Control =>
  column({
    content: bound([values.arePhotosKnown], (areKnown) =>
      areKnown
        ? damagePhotoControls(values, { instructions: photosToTake(values, parameters) })
        : [paragraph({ id: "damage-photos-unknown", text: "photo.needsConnection" })],
    ),
  });

interface SaveDamageOptions extends Pick<ButtonOptions, "label"> {
  id: string;
  /** The name of what must still be entered. */
  missing: TextSource;
  /** What stands between the tap and the save. */
  before?: (save: Action) => Action;
}
export function saveDamageButton(
  values: DialogValues<DamageFormValues & CreatingValues>,
  parameters: DamageFormParameters,
  { missing, before = (save) => save, ...button }: SaveDamageOptions,
): ButtonOptions {
  const save = submitDamageAction(values, parameters);
  const options = {
    ...button,
    primary: true,
    isEnabled: bound([missing], (name) => !name),
    disabledDescription: text("form.missing", missing),
  };
  // A damage that is known already can be changed as often as it takes.
  return parameters.damage
    ? { ...options, action: before(save) }
    : creatingButton(values, {
        ...options,
        create: before(creates(formOf(values, button.id), save)),
      });
}
