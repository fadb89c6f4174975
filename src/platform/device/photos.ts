import { Camera } from "@capacitor/camera";

/** Pixels of the longer side: enough to read a plate in the background, small enough for a weak connection. */
const size = 1600;

async function scaled(picture: Blob) {
  const image = await createImageBitmap(picture);
  const scale = Math.min(1, size / Math.max(image.width, image.height));
  const canvas = document.createElement("canvas");
  canvas.width = image.width * scale;
  canvas.height = image.height * scale;
  canvas.getContext("2d")!.drawImage(image, 0, 0, canvas.width, canvas.height);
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
