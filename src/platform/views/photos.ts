import { turn } from "../actions/runs.ts";
import { type Action, does, type Nothing } from "../actions/step.ts";
import { app } from "../app.ts";
import { closePopover, confirmation, openPopover } from "../dialogs/popovers.ts";
import { begin } from "../dialogs/surface.ts";
import { tell } from "../feedback.ts";
import { type TextSource, text, textOf } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { actionBar, type ButtonOptions } from "./buttons.ts";
import { type Control, type ControlOptions, control, type InputOptions } from "./control.ts";
import { imageView } from "./display.ts";
import type { ResolvedControl } from "./resolve.ts";
import { popoverView } from "./view.ts";

/** Other members that a photo came with are kept. */
export interface TakenPhoto {
  /** The picture as a data address. */
  data?: string;
  /** The same in photos that the backend has sent. */
  imageCode?: string;
  instructionKey?: string;
  /** False for what came from the backend. */
  changed?: boolean;
}
export interface PhotoRequirement {
  id: string;
  name: TextSource;
  mandatory?: boolean;
}
export interface PhotoCaptureOptions
  extends Omit<InputOptions<never>, "data" | "required" | "validate"> {
  instructions?: Source<readonly PhotoRequirement[] | null | undefined>;
  /** One photo for each instruction that has been followed, in their order. */
  sequenceData?: DataModel<TakenPhoto[] | undefined>;
  /** Further photos may be added. */
  allowsOptional?: Source<unknown>;
  optionalData?: DataModel<TakenPhoto[] | undefined>;
}

/**
 * Asks the device for a photo and goes on with it. Whoever gives up does so without a word, so nothing waits for it:
 * no run and no button.
 */
export function takePhoto(control: ResolvedControl, take: (data: string) => Action | Nothing) {
  const place = control.surface.place();
  app.around.device.takePhoto().then(
    (data) => {
      if (data) turn(() => begin("user", place, take(data)));
    },
    () => tell({ message: textOf("photo.unreadable"), type: "ERROR" }),
  );
}

// ---- The photos of a control

type Capture = ResolvedControl<PhotoCaptureOptions>;
type Photos = DataModel<TakenPhoto[] | undefined>;
const listIn = (control: Capture, name: "sequenceData" | "optionalData") =>
  control.options[name] ?? control.own<TakenPhoto[]>(name);
const requirementsOf = (control: Capture) => control.get("instructions") ?? [];

/** What was taken for an instruction. Photos from elsewhere may not name theirs: they stand in its place. */
function photoFor(control: Capture, { id }: PhotoRequirement) {
  const photos = listIn(control, "sequenceData").value ?? [];
  const place = requirementsOf(control).findIndex((one) => one.id === id);
  const inPlace = photos[place];
  return (
    photos.find(({ instructionKey }) => instructionKey === id) ??
    (inPlace?.instructionKey ? undefined : inPlace)
  );
}
function keepFor(control: Capture, requirement: PhotoRequirement, taken?: TakenPhoto) {
  const requirements = requirementsOf(control);
  const photos = requirements.flatMap((one) => {
    const photo = one.id === requirement.id ? taken : photoFor(control, one);
    return photo ? [{ ...photo, instructionKey: one.id }] : [];
  });
  const ids = requirements.map(({ id }) => id);
  const model = listIn(control, "sequenceData");
  model.value = [...photos, ...withoutRequirement(model.value ?? [], ids)];
}
/** Taken for an instruction that is no longer given. */
const withoutRequirement = (photos: readonly TakenPhoto[], ids: readonly string[]) =>
  photos.filter(({ instructionKey }) => instructionKey && !ids.includes(instructionKey));

/** A new picture in an old photo's place: its other members stay. */
const retaken = ({ imageCode: _, ...photo }: TakenPhoto, data: string): TakenPhoto => ({
  ...photo,
  data,
  changed: true,
});
const replaced = (photos: Photos, old: TakenPhoto, taken?: TakenPhoto) => {
  photos.value = (photos.value ?? []).flatMap((one) =>
    one !== old ? [one] : taken ? [taken] : [],
  );
};

// ---- One place for one photo

export interface PhotoPlaceOptions extends ControlOptions {
  photo?: TakenPhoto;
  isMandatory?: boolean;
  /** For one photo more, beyond all instructions. */
  isFurther?: boolean;
  /** Gets the new photo, or nothing when it was deleted. */
  keep: (photo?: TakenPhoto) => void;
}
export const pictureOf = ({ data, imageCode }: TakenPhoto) => data ?? imageCode;

/** Asks first: a photo is gone for good. */
export const deletePhotoButton = (id: string, onAgreed: Action): ButtonOptions => ({
  id,
  label: "bxl.photoSequence.delete",
  destructive: true,
  action: confirmation({
    title: "bxl.photoSequence.confirmDelete.title",
    message: "bxl.photoSequence.confirmDelete.content",
    confirmLabel: "bxl.photoSequence.confirmDelete.okButton",
    destructive: true,
    onSuccess: onAgreed,
  }),
});

/** Empty it asks for a photo, filled it shows it large and offers to take it anew. */
const photoPlace = control<PhotoPlaceOptions>("photoPlace", {
  tap: (place) => {
    const photo = place.options.photo;
    const keep = place.options.keep;
    const take = () => takePhoto(place, (data) => does(() => keep(retaken(photo ?? {}, data))));
    if (!photo) return place.isReadonly ? undefined : take();
    return openPopover({
      popover: () =>
        popoverView({
          id: `${place.id}-photo`,
          header: { title: place.options.label },
          content: imageView({ id: `${place.id}-picture`, image: pictureOf(photo) }),
          footer: actionBar({
            actions: place.isReadonly
              ? []
              : [
                  deletePhotoButton(`${place.id}-delete`, [does(() => keep()), closePopover()]),
                  {
                    id: `${place.id}-retake`,
                    label: "bxl.photoSequence.retake",
                    action: [does(take), closePopover()],
                  },
                ],
          }),
        }),
    });
  },
});

function placesOf(capture: Capture): Control[] {
  const { isReadonly: readonly, isEnabled } = capture;
  const common = { readonly, isEnabled };
  const requirements = requirementsOf(capture);
  const sequence = listIn(capture, "sequenceData");
  const optional = listIn(capture, "optionalData");
  const left = withoutRequirement(
    sequence.value ?? [],
    requirements.map(({ id }) => id),
  );
  const further = optional.value ?? [];
  return [
    ...requirements.map((one) =>
      photoPlace({
        ...common,
        id: one.id,
        label: one.name,
        photo: photoFor(capture, one),
        isMandatory: one.mandatory,
        keep: (photo) => keepFor(capture, one, photo),
      }),
    ),
    ...[...left, ...further].map((photo, index) =>
      photoPlace({
        ...common,
        id: `${capture.id}-further`,
        label: text("bxl.photoSequence.optionalLabel", index + 1),
        photo,
        keep: (taken) => replaced(left.includes(photo) ? sequence : optional, photo, taken),
      }),
    ),
    ...(capture.get("allowsOptional") && !readonly
      ? [
          photoPlace({
            ...common,
            id: `${capture.id}-add`,
            label: "photo.add",
            isFurther: true,
            keep: (photo) => {
              if (photo) optional.value = [...(optional.value ?? []), photo];
            },
          }),
        ]
      : []),
  ];
}

/** Valid once every mandatory photo has been taken. Read-only it shows the photos. */
export const photoCapture = control<PhotoCaptureOptions>("photoCapture", {
  inside: (capture) => ({ photos: placesOf(capture) }),
  isEmpty: () => false,
  accepts: (capture) =>
    requirementsOf(capture).every((one) => !one.mandatory || !!photoFor(capture, one)),
  complaint: (capture) => capture.surface.marksInvalid.value > 0 && "required",
  asksFor: (capture) => !capture.isValid && "photo.add",
});
