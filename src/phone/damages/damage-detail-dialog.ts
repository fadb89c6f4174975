import { damageEntryText, damagePhotoInstructions } from "#library/damages/damage-form.ts";
import {
  damagePhotoControls,
  damagePhotoRequirements,
  splitDamagePhotos,
} from "#library/damages/damage-photos.ts";
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import {
  bound,
  type Control,
  checkbox,
  conditionalAction,
  connectionInfoModel,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  headerCard,
  heading,
  modelOf,
  openDialog,
  realKeyOf,
  requestModel,
  roleAccessItemsModel,
  textInput,
  whileMissing,
} from "#platform";
import type { Photo } from "#services/basics.ts";
import type { PhotoInstruction } from "#services/master-data/master-data-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage, DamageCatalogueEntry } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { AddDamageDialog } from "./add-damage-dialog.ts";
import { DamageResolveDialog } from "./damage-resolve-dialog.ts";

interface DamageDetailValues {
  photos?: Photo[];
  photoInstructionsResponse?: PhotoInstruction[];
}

/** One damage as it is stored. While it is open it can be changed or resolved from here. */
export function DamageDetailDialog(
  values: DialogValues<DamageDetailValues>,
  {
    vin,
    damages,
    damageKey,
  }: {
    vin: HandlingUnit;
    /** The list that it comes from: what is read again there shows here, too. */
    damages: DataModel<Damage[] | undefined>;
    damageKey: string;
  },
): DialogView {
  const damage = bound([damages], (all) =>
    all?.find(({ key }) => [damageKey, realKeyOf(damageKey)].includes(key)),
  );
  // A damage that was captured without a connection has its photos with it, and the backend may not know it yet.
  values.photos = requestModel(
    DamageApi.getAllDamagePhotos({ key: bound([damage], (shown) => shown?.key ?? damageKey) }),
    {
      dependsOn: [damages, connectionInfoModel()],
      loadDataCondition: (_, { connected }) => connected && damage.value && !damage.value.photos,
    },
  );
  values.photoInstructionsResponse = damagePhotoInstructions();

  const edit = conditionalAction(
    [damage],
    (edited) =>
      edited &&
      openDialog({
        dialog: AddDamageDialog,
        parameter: {
          vin,
          damages,
          damage: edited,
          photos: edited.photos ?? values.photos,
          photoInstructionsResponse: values.photoInstructionsResponse,
        },
      }),
  );
  const resolve = conditionalAction(
    [damage],
    (resolved) =>
      resolved && openDialog({ dialog: DamageResolveDialog, parameter: { damage: resolved } }),
  );
  return dialogView({
    id: "damage-detail-dialog",
    header: {
      title: "zib.dialog.showDamage.title",
      subTitle: formatDisplayName(vin),
      contextMenu: bound([damage, roleAccessItemsModel()], (shown, rights) => ({
        actions:
          !shown || shown.released
            ? []
            : [
                hasAccessRight(rights, "ZIB.DAMAGE_EDIT") && {
                  id: "edit-damage",
                  label: "zib.editDamage",
                  action: edit,
                },
                hasAccessRight(rights, "ZIB.DAMAGE_RESOLVE") && {
                  id: "resolve-damage",
                  label: "zib.damage-detail-dialog.resolve-damage.label",
                  action: resolve,
                },
              ],
      })),
    },
    markForGoBackAction: true,
    // Its photos follow the list.
    reads: [damages, whileMissing(values.photoInstructionsResponse)],
    content: bound(
      [damage, values.photos, values.photoInstructionsResponse],
      (shown, photos, instructions) => [
        ...damageFields(shown),
        heading({ id: "damage-photo", text: "zib.photos", style: "form-header" }),
        ...storedPhotos(shown?.photos ?? photos, instructions),
      ],
    ),
  });
}

const entryField = (id: string, label: string, entry: DamageCatalogueEntry | undefined) =>
  textInput({ id, label, preset: damageEntryText(entry), readonly: true });

const damageFields = (damage: Damage | undefined): Control[] => [
  heading({
    id: "vin-damage-information-label",
    text: "zib.damageInformation",
    style: "form-header",
  }),
  entryField("area", "zib.damageArea", damage?.area),
  entryField("type", "zib.damageType", damage?.type),
  entryField("severity", "zib.damageSeverity", damage?.severity),
  entryField("classification", "zib.damageClassification", damage?.classification),
  textInput({ id: "damage-remark", label: "zib.remark", preset: damage?.remark, readonly: true }),
  heading({ id: "parts-label", text: "zib.damage-detail.parts.label", style: "form-header" }),
  checkbox({
    id: "parts-replacement-checkbox",
    label: "zib.damage-detail.parts-replacement.checkbox",
    data: modelOf(damage?.isPartsReplacement),
    readonly: true,
  }),
  heading({ id: "damage-cause-label", text: "zib.damageCause", style: "form-header" }),
  headerCard({
    id: "damage-cause",
    title: formatDisplayName(damage?.cause?.type),
    subTitle: displayNameOf(damage?.cause?.organization),
  }),
];

function storedPhotos(
  photos: readonly Photo[] | undefined,
  instructions: readonly PhotoInstruction[] | undefined,
) {
  const { instructionPhotos, optionalPhotos } = splitDamagePhotos(photos);
  return damagePhotoControls(
    { instructionPhotos: modelOf(instructionPhotos), optionalPhotos: modelOf(optionalPhotos) },
    { instructions: damagePhotoRequirements(instructions, false), readonly: true },
  );
}
