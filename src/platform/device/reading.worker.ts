// Looks for codes in pictures, beside the page: its own picture goes on meanwhile, and it needs no right to compile
// anything itself.
import { BarcodeDetector, prepareZXingModule } from "barcode-detector/ponyfill";
import wasm from "zxing-wasm/reader/zxing_reader.wasm?url";
import type { Found } from "./code-reader.ts";

/** What stands on vehicles, labels and badges. Looking for every kind there is would take twice as long. */
const formats = [
  "code_39",
  "code_93",
  "code_128",
  "codabar",
  "itf",
  "ean_8",
  "ean_13",
  "upc_a",
  "upc_e",
  "qr_code",
  "data_matrix",
  "aztec",
  "pdf417",
] as const;

prepareZXingModule({ overrides: { locateFile: () => wasm } });
const reader = new BarcodeDetector({ formats: [...formats] });

async function read(picture: ImageData): Promise<Found> {
  try {
    const codes = (await reader.detect(picture)).map(
      ({ rawValue, boundingBox: { x, y, width, height } }) => ({
        rawValue,
        boundingBox: { x, y, width, height },
      }),
    );
    return { codes };
  } catch (reason) {
    return { failure: String(reason) };
  }
}
addEventListener("message", async ({ data, ports: [answer] }: MessageEvent<ImageData>) =>
  answer!.postMessage(await read(data)),
);
