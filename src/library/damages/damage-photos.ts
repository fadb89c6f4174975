import {
  type Control,
  type DialogValues,
  type PhotoRequirement,
  photoCapture,
  type TakenPhoto,
} from "#platform";
import type { PhotoInstruction } from "#platform/backend/services/master-data-api.ts";
import type { Photo } from "#platform/backend/services/records/basics.ts";

type Photos = readonly TakenPhoto[] | null | undefined;

export interface DamagePhotoValues {
  /** Taken by instruction. */
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];
  /** Every photo that must be there has been taken. */
  picturesValid?: boolean;
}

/** What has to be photographed. Only the first damage of a unit needs all of it. */
export const damagePhotoRequirements = (
  instructions: readonly PhotoInstruction[] | null | undefined,
  hasNoDamagesYet: boolean,
): PhotoRequirement[] =>
  (instructions ?? []).map(({ key, name, mandatory }) => ({
    id: key,
    name,
    mandatory: mandatory && hasNoDamagesYet,
  }));

export const damagePhotoControl = (
  values: DialogValues<DamagePhotoValues>,
  instructions: readonly PhotoRequirement[],
  readonly = false,
): Control =>
  photoCapture({
    id: "damage-pictures",
    instructions,
    sequenceData: values.instructionPhotos,
    allowsOptional: true,
    optionalData: values.optionalPhotos,
    isValid: values.picturesValid,
    readonly,
  });

/** The stored photos of a damage, as the photo control takes them. */
export const splitDamagePhotos = (photos: readonly Photo[] | null | undefined) => ({
  instructionPhotos: (photos ?? []).filter(({ instructionKey }) => instructionKey),
  optionalPhotos: (photos ?? [])
    .filter(({ instructionKey }) => !instructionKey)
    .map(({ imageCode }): TakenPhoto => ({ data: imageCode, changed: false })),
});

/** What is sent: those by instruction first, places without a photo left out. */
export const collectDamagePhotos = (instructionPhotos: Photos, optionalPhotos: Photos): Photo[] =>
  [...(instructionPhotos ?? []), ...(optionalPhotos ?? [])].flatMap(
    ({ data, imageCode = data, instructionKey }) =>
      imageCode ? [{ imageCode, ...(instructionKey ? { instructionKey } : {}) }] : [],
  );
