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
  detect(picture: HTMLCanvasElement): Promise<Code[]>;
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

/** The view shows the middle of what the camera takes. A code beside it is none that the user means, and costs time. */
class Sight {
  readonly canvas = document.createElement("canvas");
  readonly pen = this.canvas.getContext("2d", { willReadFrequently: true })!;

  /** Nothing as long as there is no picture. */
  take(video: HTMLVideoElement): HTMLCanvasElement | undefined {
    const { videoWidth, videoHeight, clientWidth, clientHeight } = video;
    const scale = Math.min(videoWidth / clientWidth, videoHeight / clientHeight);
    const [width, height] = [Math.round(clientWidth * scale), Math.round(clientHeight * scale)];
    if (!width || !height) return undefined;
    Object.assign(this.canvas, { width, height });
    this.pen.drawImage(video, (width - videoWidth) / 2, (height - videoHeight) / 2);
    return this.canvas;
  }
}

class OwnReader implements Reader {
  detect(canvas: HTMLCanvasElement) {
    const picture = canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height);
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
function inTheMiddle(codes: readonly Code[], picture: HTMLCanvasElement) {
  const distance = ({ boundingBox: { x, y, width, height } }: Code) =>
    Math.hypot(x + width / 2 - picture.width / 2, y + height / 2 - picture.height / 2);
  return [...codes].sort((one, other) => distance(one) - distance(other))[0]?.rawValue;
}

/** Of the camera, not of the screen: the same picture read twice proves nothing. */
const nextPicture = (video: HTMLVideoElement, stop: AbortSignal) =>
  new Promise<unknown>((done) => {
    if ("requestVideoFrameCallback" in video) video.requestVideoFrameCallback(done);
    else requestAnimationFrame(done);
    stop.addEventListener("abort", done, { once: true });
  });

/** Ends with the code, or with nothing once it has been stopped. Rejects when the camera may not be used. */
export async function readFromCamera(
  video: HTMLVideoElement,
  stop: AbortSignal,
): Promise<string | undefined> {
  const reading = makeReader();
  reading.catch(() => {}); // told below, unless the camera is refused first
  // An upright phone may give an upright picture: long bar codes need its width.
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: "environment", width: { ideal: 1920 }, height: { ideal: 1080 } },
  });
  try {
    if (stop.aborted) return undefined;
    video.srcObject = stream;
    await video.play();
    const reader = await reading;
    const sight = new Sight();
    let last: string | undefined;
    while (!stop.aborted) {
      const picture = sight.take(video);
      const code = picture && inTheMiddle(await reader.detect(picture), picture);
      // Twice the same: many bar codes have no check digit, and half of one may read as another.
      if (code && code === last) return code;
      last = code ?? last;
      await nextPicture(video, stop);
    }
    return undefined;
  } finally {
    for (const track of stream.getTracks()) track.stop();
  }
}
