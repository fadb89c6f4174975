import { code128, drawingSVG, qrcode, type RenderOptions } from "bwip-js/browser";
import { app } from "../app.ts";
import type { qrCodeView } from "../views/media.ts";
import { pressable } from "./buttons.tsx";
import type { Drawing } from "./draw.tsx";
import { classes } from "./icon.tsx";
import { words } from "./words.tsx";

type Encode = (options: RenderOptions, drawing: ReturnType<typeof drawingSVG>) => string;

/** Drawn on the device. A value that the code can't hold shows as its text alone. */
function pictureOf(encode: Encode, value: string): string | undefined {
  if (!value) return;
  try {
    const picture = encode({ bcid: "", text: value }, drawingSVG());
    return picture.replace("<svg ", '<svg preserveAspectRatio="none" '); // bars may be stretched
  } catch (reason) {
    app.log("warn", `No code for ${value.length} characters: ${reason}`);
    return;
  }
}
const code =
  (encode: Encode, kind: string): Drawing<typeof qrCodeView> =>
  ({ control }) => {
    const { hideText, width } = control.options;
    const value = control.text("value");
    const picture = pictureOf(encode, value);
    const Frame = control.kind.tap ? "button" : "div";
    return (
      <Frame
        {...(control.kind.tap ? pressable(control) : { "data-id": control.id })}
        class={classes("print", kind, width === "SMALL" && "small")}
      >
        {picture && (
          <img
            src={`data:image/svg+xml,${encodeURIComponent(picture)}`}
            alt={control.text("label") || value}
          />
        )}
        {(!hideText || !picture) && words(value)}
      </Frame>
    );
  };

export const QrCode = code(qrcode as unknown as Encode, "square");
export const Barcode = code(code128 as unknown as Encode, "bars");
export const LargeBarcode = code(code128 as unknown as Encode, "bars large");
