// Where the browser has no reader of its own, this one comes with the app: nothing is fetched from elsewhere.
import wasm from "zxing-wasm/reader/zxing_reader.wasm?url";

interface Code {
  rawValue: string;
  boundingBox: { x: number; y: number; width: number; height: number };
}
interface Reader {
  detect(picture: HTMLVideoElement): Promise<Code[]>;
}
interface ReaderClass {
  new (): Reader;
  getSupportedFormats(): Promise<readonly string[]>;
}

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

async function browsersReader(): Promise<ReaderClass | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: ReaderClass };
  // Some devices have the class and can read nothing with it.
  return (await BarcodeDetector?.getSupportedFormats())?.length ? BarcodeDetector : undefined;
}
const ownReader = () => import("barcode-detector/ponyfill");

/** So that the browser has it when the connection is gone. */
export async function fetchReader() {
  if (await browsersReader()) return;
  await ownReader();
  await (await fetch(wasm)).arrayBuffer();
}

async function makeReader(): Promise<Reader> {
  const BrowsersReader = await browsersReader();
  if (BrowsersReader) return new BrowsersReader();
  const { BarcodeDetector, prepareZXingModule } = await ownReader();
  prepareZXingModule({ overrides: { locateFile: () => wasm } });
  return new BarcodeDetector({ formats: [...formats] });
}

/** Labels carry several codes side by side; the user holds the one he means into the middle. */
function inTheMiddle(codes: readonly Code[], { videoWidth, videoHeight }: HTMLVideoElement) {
  const distance = ({ boundingBox: { x, y, width, height } }: Code) =>
    Math.hypot(x + width / 2 - videoWidth / 2, y + height / 2 - videoHeight / 2);
  return [...codes].sort((one, other) => distance(one) - distance(other))[0]?.rawValue;
}

const nextPicture = () => new Promise((done) => requestAnimationFrame(done));

/** Ends with the code, or with nothing once it has been stopped. Rejects when the camera may not be used. */
export async function readFromCamera(
  video: HTMLVideoElement,
  stop: AbortSignal,
): Promise<string | undefined> {
  const reading = makeReader();
  reading.catch(() => {}); // told below, unless the camera is refused first
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: "environment", width: { ideal: 1280 }, height: { ideal: 720 } },
  });
  try {
    if (stop.aborted) return undefined;
    video.srcObject = stream;
    await video.play();
    const reader = await reading;
    let last: string | undefined;
    while (!stop.aborted) {
      const code = inTheMiddle(await reader.detect(video), video);
      // Twice the same: many bar codes have no check digit, and half of one may read as another.
      if (code && code === last) return code;
      last = code;
      await nextPicture();
    }
    return undefined;
  } finally {
    for (const track of stream.getTracks()) track.stop();
  }
}
