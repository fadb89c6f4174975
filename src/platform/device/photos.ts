import { Camera } from "@capacitor/camera";
import { turnsOf } from "./photo-turns.ts";

/** Pixels of the longer side: enough to read a plate in the background, small enough for a weak connection. */
const size = 1600;

async function scaled(picture: Blob) {
  const image = await createImageBitmap(picture);
  const scale = Math.min(1, size / Math.max(image.width, image.height));
  const [width, height] = [image.width * scale, image.height * scale];
  const turns = await turnsOf(picture);
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = turns % 2 ? [height, width] : [width, height];
  const drawing = canvas.getContext("2d")!;
  drawing.translate(canvas.width / 2, canvas.height / 2);
  drawing.rotate((turns * Math.PI) / 2);
  drawing.drawImage(image, -width / 2, -height / 2, width, height);
  return canvas.toDataURL("image/jpeg", 0.8);
}

export async function takePhoto(): Promise<string | undefined> {
  try {
    const { webPath } = await Camera.takePhoto({ webUseInput: true, correctOrientation: true });
    return webPath && (await scaled(await (await fetch(webPath)).blob()));
  } catch (reason) {
    if (/cancel/i.test(String(reason))) return undefined;
    throw reason;
  }
}
