import type { YardPosition } from "./terminal.ts";

const size = 256;

/** Where a place lies on the map of a zoom level, counted in tiles. */
function onMap({ longitude, latitude }: { longitude: number; latitude: number }, zoom: number) {
  const angle = (latitude * Math.PI) / 180;
  const tiles = 2 ** zoom;
  return {
    x: ((longitude + 180) / 360) * tiles,
    y: ((1 - Math.asinh(Math.tan(angle)) / Math.PI) / 2) * tiles,
  };
}

/** A plain tile with the yard's places on it, so that maps can be tried without a connection. */
export function tile(positions: YardPosition[], zoom: number, column: number, row: number) {
  const places = positions
    .filter(({ virtual }) => !virtual && zoom > 15)
    .map(({ code, gps }) => ({ code, ...onMap(gps, zoom) }))
    .filter(({ x, y }) => Math.abs(x - column - 0.5) < 1 && Math.abs(y - row - 0.5) < 1)
    .map(({ code, x, y }) => {
      const [left, top] = [(x - column) * size, (y - row) * size];
      return `<circle cx="${left}" cy="${top}" r="3"/><text x="${left + 6}" y="${top + 4}">${inMarkup(code)}</text>`;
    });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" font-family="sans-serif" font-size="12" fill="#5b6770"><path d="M0 0H${size}V${size}H0Z" fill="#eef1f2"/><path d="M0 0H${size}M0 0V${size}" stroke="#d5dbde" stroke-width="2"/>${places.join("")}</svg>`;
}

const inMarkup = (text: string) => text.replace(/[<&]/g, (letter) => `&#${letter.charCodeAt(0)};`);
