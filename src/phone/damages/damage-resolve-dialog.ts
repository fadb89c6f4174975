import { collectAttachmentPhotos } from "#library/damages/damage-photos.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  type PhotoRequirement,
  photoCapture,
  returnToDialog,
  runRequest,
  type Step,
  showToast,
  signaturePad,
  type TakenPhoto,
  text,
  textInput,
  textLabel,
} from "#platform";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";

interface DamageResolveValues {
  remark?: string | null;
  signature?: string | null;
  pictures?: TakenPhoto[];
  optionalPictures?: TakenPhoto[];
  picturesValid?: boolean;
}
type Values = DialogValues<DamageResolveValues>;

const photoName = "damage-resolve.damage-resolve-dialog.photo.name";

/** The repaired spot must be seen, unless the yard does without. */
export const requiredResolvePictures = (arePhotosOptional: boolean): PhotoRequirement[] =>
  arePhotosOptional ? [] : [{ id: "requiredPicture", name: photoName, mandatory: true }];

/** Whoever has repaired the damage signs for it. */
export function DamageResolveDialog(values: Values, { damage }: { damage: Damage }): DialogView {
  const missing = bound([values.signature, values.picturesValid], (signature, isPhotographed) =>
    signature
      ? !isPhotographed && photoName
      : "damage-resolve.damage-resolve-dialog.signature.header",
  );
  return dialogView({
    id: "damage-resolve",
    header: { title: "zib.damage-resolve-dialog.title" },
    content: [
      textInput({
        id: "remark",
        label: "damage-resolve.damage-resolve-dialog.remark.label",
        data: values.remark,
      }),
      textLabel({
        id: "signature-header",
        text: "damage-resolve.damage-resolve-dialog.signature.header",
      }),
      signaturePad({
        id: "signature",
        label: "damage-resolve.damage-resolve-dialog.signature.label",
        data: values.signature,
      }),
      photoCapture({
        id: "photos",
        instructions: bound(
          [featureFlagModel("DAMAGERESOLVEPHOTOOPTIONAL")],
          requiredResolvePictures,
        ),
        sequenceData: values.pictures,
        allowsOptional: true,
        optionalData: values.optionalPictures,
        isValid: values.picturesValid,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "resolve-damage",
          label: "damage-resolve.damage-resolve-dialog.resolve-damage.label",
          primary: true,
          isEnabled: bound([missing], (name) => !name),
          disabledDescription: text("form.missing", missing),
          action: resolveDamageAction(values, damage),
        },
      ],
    }),
  });
}

const resolveDamageAction = (
  { pictures, optionalPictures, remark, signature }: Values,
  { key }: Damage,
): Step =>
  callbackAction(() =>
    runRequest({
      request: DamageApi.damageResolve({
        damageKey: key,
        request: {
          photos: collectAttachmentPhotos(pictures.value, optionalPictures.value),
          remark: remark.value ?? undefined,
          signature: signature.value ?? undefined,
        },
      }),
      onSuccess: [
        showToast({
          message: "damage-resolve.damage-resolve-dialog.resolve-damage.success-toast.message",
        }),
        returnToDialog(),
      ],
    }),
  );
