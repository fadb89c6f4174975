/*
 * Shows an order's pictures read-only, in one section for each documentation type and with the
 * total on top. The documents are filtered, grouped by type and flattened into the photo lists of
 * the sections; nothing is stored here.
 */
import {
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  modelOf,
  photoCapture,
  text,
  textLabel,
} from "#platform";
import { groupBy } from "#platform/group-by.ts";
import type { OrderDocument } from "#services/orders/orders.ts";

/** The photos that came with the order, by the kind of document. */
export function PhotoGalleryDialog(
  _: DialogValues<object>,
  { documents, orderNr }: { documents: readonly OrderDocument[]; orderNr: string },
): DialogView {
  // Documents without contents are dropped before the grouping, so no section is left without a
  // photo.
  const pictures = documents.filter(
    ({ documentationType, contents }) => documentationType !== "PDF" && contents?.length,
  );
  const groups = [...groupBy(pictures, ({ documentationType }) => documentationType)].map(
    ([type, ofType]) => ({
      type,
      photos: ofType.flatMap(({ contents }) => contents ?? []).map((data) => ({ data })),
    }),
  );
  // Counts pictures, not documents: two documents with two and one contents give 3 and the plural
  // text. Both 0 and 1 take the singular.
  const count = groups.reduce((total, { photos }) => total + photos.length, 0);
  return dialogView({
    id: "photo-galery-dialog",
    header: { title: "zib.photo-gallery-dialog.title" },
    content: [
      heading({
        id: "photo-galery-header-main",
        text: text(count > 1 ? "zib.photo.plural" : "zib.photo", count),
      }),
      heading({
        id: "photo-galery-header-detail",
        text: text("zib.orderDescriptionWithNumber", orderNr),
        style: "note",
      }),
      ...groups.flatMap(({ type, photos }, index) => [
        textLabel({ id: `photo-galery-sequence-header${index}`, text: `zib.documentType.${type}` }),
        photoCapture({
          id: `photo-galery-sequence-${index}`,
          readonly: true,
          optionalData: modelOf(photos),
        }),
      ]),
    ],
  });
}
