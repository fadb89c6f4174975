import { writeFile } from "node:fs/promises";
import codes from "bwip-js/node";

interface Matrix {
  pixs: number[];
  pixx: number;
  pixy: number;
}
/** Whether a module of the code is dark. */
function drawing(kind: "qrcode" | "code39", text: string) {
  const [code] = codes.raw({ bcid: kind, text }) as unknown as [Matrix | { sbs: number[] }];
  if ("pixs" in code)
    return {
      columns: code.pixx,
      rows: code.pixy,
      at: (x: number, y: number) => code.pixs[y * code.pixx + x],
    };
  // Widths of bars and gaps in turn.
  const bars = code.sbs.flatMap((size, index) => Array<number>(size).fill((index + 1) % 2));
  return { columns: bars.length, rows: bars.length / 4, at: (x: number) => bars[x] };
}

/** A film of one picture, in the form in which Chromium takes it for a camera's. */
export async function filmCode(
  file: string,
  kind: "qrcode" | "code39",
  text: string,
  { width = 640, height = 480, fills = 0.85, middle = 0.5 } = {},
) {
  const { columns, rows, at } = drawing(kind, text);
  const size = Math.floor(Math.min((width * fills) / columns, (height * fills) / rows));
  const [left, top] = [width * middle - (columns * size) / 2, (height - rows * size) / 2];
  const light = Buffer.alloc(width * height, 235);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const [column, row] = [Math.floor((x - left) / size), Math.floor((y - top) / size)];
      const isInside = column >= 0 && column < columns && row >= 0 && row < rows;
      if (isInside && at(column, row)) light[y * width + x] = 16;
    }
  const noColor = Buffer.alloc((width * height) / 2, 128);
  const frame = Buffer.concat([Buffer.from("FRAME\n"), light, noColor]);
  const head = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`);
  await writeFile(file, Buffer.concat([head, frame, frame]));
}
