// Codes, galleries and documents: small in the view, large after a tap.
import { type Action, type Branch, does, follow, type Nothing, step } from "../actions/step.ts";
import { closePopover, openPopover } from "../dialogs/popovers.ts";
import type { TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { read, type Source } from "../models/readable.ts";
import { actionBar, type ButtonOptions } from "./buttons.ts";
import { type Control, type ControlOptions, control } from "./control.ts";
import { imageView, type Picture } from "./display.ts";
import { deletePhotoButton, takePhoto } from "./photos.ts";
import { popoverView } from "./view.ts";

/** Shows one thing as large as the screen allows. */
const enlarged = (title: TextSource, content: Control, actions: readonly ButtonOptions[] = []) =>
  openPopover({
    popover: () =>
      popoverView({
        id: "enlarged",
        header: { title },
        content,
        footer: actionBar({ id: "enlarged-actions", actions }),
      }),
  });

// ---- Codes

export interface CodeOptions extends ControlOptions {
  value: TextSource;
  /** The text below the code. */
  hideText?: boolean;
  width?: "SMALL";
}
export const qrCodeView = control<CodeOptions>("qrCodeView");
/** Fills the screen after a tap, to be scanned from there. */
export const barcodeView = control<CodeOptions>("barcodeView", {
  tap: (view) => {
    const { label, value } = view.options;
    return enlarged(label, largeBarcode({ value }));
  },
});
const largeBarcode = control<CodeOptions>("largeBarcode");

// ---- Pictures

export interface GalleryImage {
  id?: string;
  data?: string;
}
interface GalleryPictureOptions extends ControlOptions {
  photo: { data?: string };
  onDelete?: Action;
}
/** Drawn like the photos of a `photoCapture`. */
const galleryPicture = control<GalleryPictureOptions>("photoPlace", {
  tap: (picture) => {
    const { photo, onDelete } = picture.options;
    const deletion = onDelete && deletePhotoButton("delete-photo", [closePopover(), onDelete]);
    return enlarged("", imageView({ image: photo.data }), deletion ? [deletion] : []);
  },
});
interface AddPictureOptions extends ControlOptions {
  take: (data: string) => Action | Nothing;
}
const addPicture = control<AddPictureOptions>("photoPlace", {
  tap: (place) => does(() => takePhoto(place, place.options.take)),
});

export interface ImageGalleryOptions extends ControlOptions {
  images: Source<readonly string[] | null | undefined>;
  /** Gets each new photo; without it none can be added. */
  lastAddedImage?: DataModel<string | undefined>;
  /** Follows each new photo. */
  action?: Action;
}
export const imageGallery = control<ImageGalleryOptions>("gallery", {
  inside: (gallery) => {
    const { images, lastAddedImage, action } = gallery.options;
    const take = (data: string): Action => [
      does(() => {
        lastAddedImage!.value = data;
      }),
      action,
    ];
    return {
      photos: [
        ...(read(images) ?? []).map((data) => galleryPicture({ photo: { data } })),
        lastAddedImage && addPicture({ id: `${gallery.id}-add`, label: "photo.add", take }),
      ],
    };
  },
});

export interface PhotoGalleryOptions extends ControlOptions {
  photos: Source<readonly GalleryImage[] | null | undefined>;
  onAdd?: Branch<[photo: string]>;
  onDelete?: Branch<[photo: GalleryImage, index: number]>;
}
export const photoGallery = control<PhotoGalleryOptions>("gallery", {
  inside: (gallery) => {
    const { photos, onAdd, onDelete } = gallery.options;
    return {
      photos: [
        ...(read(photos) ?? []).map((photo, index) =>
          galleryPicture({
            id: photo.id,
            photo,
            onDelete: onDelete && step(() => follow(onDelete, photo, index)),
          }),
        ),
        onAdd &&
          addPicture({
            id: `${gallery.id}-add`,
            label: "photo.add",
            take: (data) => step(() => follow(onAdd, data)),
          }),
      ],
    };
  },
});

// ---- Documents

export interface DocumentOptions extends ControlOptions {
  description?: TextSource;
  /** The document itself, or its address. */
  data: Picture;
}
export const pdfView = control<ControlOptions & { data: Picture }>("pdfView");
export const pdfDocumentCard = control<DocumentOptions>("pdfDocumentCard", {
  tap: (card) => {
    const { description, data } = card.options;
    return enlarged(description, pdfView({ data }));
  },
});
export const imageDocumentCard = control<DocumentOptions>("imageDocumentCard", {
  tap: (card) => {
    const { description, data } = card.options;
    return enlarged(description, imageView({ image: data }));
  },
});
