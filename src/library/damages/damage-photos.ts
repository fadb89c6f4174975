import {
  type Action,
  type Control,
  type DialogValues,
  type PhotoRequirement,
  photoCapture,
  sendPhotosBeside,
  type TakenPhoto,
} from "#platform";
import type { Photo, UseCase } from "#services/basics.ts";
import type { PhotoInstruction } from "#services/master-data/master-data-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { displayCodeOf } from "../formatters.ts";

type Photos = readonly TakenPhoto[] | null | undefined;

export interface DamagePhotoValues {
  /** Taken by instruction. */
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];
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

/** Asks the photos themselves: the control that shows them may stand in a tab that is closed. */
export const missingPhoto = (
  requirements: readonly PhotoRequirement[],
  photos: Photos,
): PhotoRequirement | undefined =>
  requirements.find(
    ({ id, mandatory }) =>
      mandatory && !photos?.some(({ instructionKey }) => instructionKey === id),
  );

export const damagePhotoControls = (
  { instructionPhotos, optionalPhotos }: DialogValues<DamagePhotoValues>,
  options: Pick<Parameters<typeof photoCapture>[0], "instructions" | "readonly">,
): Control[] => [
  photoCapture({
    id: "damage-pictures",
    ...options,
    sequenceData: instructionPhotos,
    allowsOptional: true,
    optionalData: optionalPhotos,
  }),
];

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

/** The same for commands that don't ask what a photo was taken for. */
export const collectAttachmentPhotos = (...photos: [Photos, Photos]): Photo[] =>
  collectDamagePhotos(...photos).map(({ imageCode }) => ({ imageCode }));

/** Those on the screen now, for a vehicle that has come or left. */
export function attachPhotos(
  { instructionPhotos, optionalPhotos }: DialogValues<DamagePhotoValues>,
  unit: HandlingUnit,
  useCase: UseCase,
): Action {
  const photos = collectAttachmentPhotos(instructionPhotos.value, optionalPhotos.value);
  const upload = HandlingUnitApi.addAttachments({ huKey: unit.key, request: { photos, useCase } });
  return sendPhotosBeside(displayCodeOf(unit), photos.length ? [upload] : []);
}
