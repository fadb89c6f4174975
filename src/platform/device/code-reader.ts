// Where the browser has no reader of its own, this one comes with the app: nothing is fetched from elsewhere.
import wasm from "zxing-wasm/reader/zxing_reader.wasm?url";
import ReadingWorker from "./reading.worker.ts?worker";

export interface Code {
  rawValue: string;
  boundingBox: { x: number; y: number; width: number; height: number };
}
/** What a worker answers to a picture. */
export type Found = { codes: Code[] } | { failure: string };
interface Reader {
  detect(picture: HTMLVideoElement): Promise<Code[]>;
}
interface ReaderClass {
  new (): Reader;
  getSupportedFormats(): Promise<readonly string[]>;
}

async function browsersReader(): Promise<ReaderClass | undefined> {
  const { BarcodeDetector } = globalThis as { BarcodeDetector?: ReaderClass };
  // Some devices have the class and can read nothing with it.
  return (await BarcodeDetector?.getSupportedFormats())?.length ? BarcodeDetector : undefined;
}

/** Stays for the next code, but not when something went wrong: the next one may find the connection back. */
let reading: { worker: Worker; broken: Promise<never> } | undefined;
function giveUp(reason: unknown): never {
  reading?.worker.terminate();
  reading = undefined;
  throw reason;
}
function startReading() {
  const worker = new ReadingWorker();
  const broken = new Promise<never>((_, fail) => {
    worker.onerror = () => fail(new Error("its reader could not be fetched"));
  }).catch(giveUp);
  broken.catch(() => {}); // told to whoever waits for a code
  return { worker, broken };
}

class OwnReader implements Reader {
  readonly #canvas = document.createElement("canvas");

  detect(video: HTMLVideoElement) {
    const { videoWidth: width, videoHeight: height } = video;
    Object.assign(this.#canvas, { width, height });
    const pen = this.#canvas.getContext("2d", { willReadFrequently: true })!;
    pen.drawImage(video, 0, 0);
    const picture = pen.getImageData(0, 0, width, height);
    const { port1: answer, port2: question } = new MessageChannel();
    reading ??= startReading();
    reading.worker.postMessage(picture, [picture.data.buffer, question]);
    const found = new Promise<Code[]>((tell, fail) => {
      answer.onmessage = ({ data }: MessageEvent<Found>) =>
        "codes" in data ? tell(data.codes) : fail(new Error(data.failure));
    });
    return Promise.race([found, reading.broken]).catch(giveUp);
  }
}

/** So that it is there when the connection is gone. */
export async function fetchReader() {
  if (await browsersReader()) return;
  reading ??= startReading();
  await (await fetch(wasm)).arrayBuffer();
}

async function makeReader(): Promise<Reader> {
  const BrowsersReader = await browsersReader();
  return BrowsersReader ? new BrowsersReader() : new OwnReader();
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
