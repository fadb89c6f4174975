// Looks for codes in pictures, beside the page: its own picture goes on meanwhile, and it needs no right to compile
// anything itself.
import { prepareZXingModule, readBarcodes } from "zxing-wasm/reader";
import wasm from "zxing-wasm/reader/zxing_reader.wasm?url";
import type { Code, Found } from "./code-reader.ts";

/** What stands on vehicles, labels and badges. Looking for every kind there is would take twice as long. */
const formats = [
  "Code39",
  "Code93",
  "Code128",
  "Codabar",
  "ITF",
  "EAN8",
  "EAN13",
  "UPCA",
  "UPCE",
  "QRCode",
  "DataMatrix",
  "Aztec",
  "PDF417",
] as const;

// At once: a second before the first code, else.
void prepareZXingModule({ overrides: { locateFile: () => wasm }, fireImmediately: true });

async function codesIn(picture: ImageData): Promise<Code[]> {
  const found = await readBarcodes(picture, { textMode: "Plain", formats: [...formats] });
  return found.map(({ text, position: { topLeft, bottomRight } }) => ({
    rawValue: text,
    boundingBox: {
      ...topLeft,
      width: bottomRight.x - topLeft.x,
      height: bottomRight.y - topLeft.y,
    },
  }));
}

addEventListener("message", async ({ data, ports: [answer] }: MessageEvent<ImageData>) => {
  const found: Found = await codesIn(data).then(
    (codes) => ({ codes }),
    (reason) => ({ failure: String(reason) }),
  );
  answer!.postMessage(found);
});
