/** By the number that a camera writes for how it was held: quarter turns to the right. */
const turns: Readonly<Record<number, number>> = { 3: 2, 6: 1, 8: 3 };

/** What has to be turned, by what stands at the beginning of a photo's file. */
export function turnsIn(file: DataView): number {
  const isPart = (at: number) => at + 8 <= file.byteLength && file.getUint8(at) === 0xff;
  for (let at = 2; isPart(at); at += 2 + file.getUint16(at + 2)) {
    if (file.getUint32(at + 4) !== 0x45786966) continue; // "Exif"
    const start = at + 10;
    const isSmallFirst = file.getUint16(start) === 0x4949;
    const list = start + file.getUint32(start + 4, isSmallFirst);
    const end = list + 2 + 12 * file.getUint16(list, isSmallFirst);
    for (let entry = list + 2; entry < end; entry += 12)
      if (file.getUint16(entry, isSmallFirst) === 0x0112)
        return turns[file.getUint16(entry + 8, isSmallFirst)] ?? 0;
  }
  return 0;
}

/** Web views before 81 show a photo as the sensor lay in the device. */
export async function turnsOf(picture: Blob): Promise<number> {
  if (CSS.supports("image-orientation", "from-image")) return 0;
  try {
    return turnsIn(new DataView(await picture.slice(0, 0x10000).arrayBuffer()));
  } catch {
    return 0; // a photo that lies on its side is better than none
  }
}
