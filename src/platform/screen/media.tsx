/*
 * Ties the kinds of control for pictures, galleries, documents and codes to the components that
 * draw them. Pictures, galleries and document cards are drawn right here, while PDFs and codes go
 * through `late`, whose dynamic imports keep their modules out of the first load.
 */
import { textOf } from "../models/bound.ts";
import type { imageView } from "../views/display.ts";
import type { pdfDocumentCard, photoGallery } from "../views/media.ts";
import { pressable } from "./buttons.tsx";
import { type Drawing, drawAll, late } from "./draw.tsx";
import { Sign } from "./icon.tsx";
import { Photo } from "./picture.tsx";
import { words } from "./words.tsx";

const ImageView: Drawing<typeof imageView> = ({ control }) => {
  const picture = control.get("image");
  if (!picture) return null;
  const hasAction = !!control.options.action;
  // With an action the photo sits inside a button and gives up the id, which it carries only when
  // it stands alone.
  const image = (
    <Photo id={hasAction ? undefined : control.id} picture={picture} alt={control.text("label")} />
  );
  if (!hasAction) return image;
  return (
    <button {...pressable(control)} class="picture">
      {image}
    </button>
  );
};

const Gallery: Drawing<typeof photoGallery> = ({ control }) => (
  <div class="photos" data-id={control.id}>
    {drawAll(control.inside("photos"))}
  </div>
);

/**
 * The first call fixes the sign and the text key, the second is the component itself. Without a
 * description the name of the kind fills both lines.
 */
const documentCard =
  (glyph: "document" | "photo", kind: string): Drawing<typeof pdfDocumentCard> =>
  ({ control }) => (
    <button {...pressable(control)} class="item">
      <Sign glyph={glyph} />
      <span>
        <b>{words(control.text("description")) || textOf(kind)}</b>
        <small>{textOf(kind)}</small>
      </span>
    </button>
  );

export const mediaDrawings = {
  imageView: ImageView,
  gallery: Gallery,
  pdfDocumentCard: documentCard("document", "bxl.pdf"),
  imageDocumentCard: documentCard("photo", "bxl.image"),
  pdfView: late(async () => (await import("./pdf.tsx")).PdfView),
  qrCodeView: late(async () => (await import("./codes.tsx")).QrCode),
  barcodeView: late(async () => (await import("./codes.tsx")).Barcode),
  largeBarcode: late(async () => (await import("./codes.tsx")).LargeBarcode),
};
