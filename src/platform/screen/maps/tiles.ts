import type ImageTile from "ol/ImageTile.js";
import XYZ from "ol/source/XYZ.js";
import type Tile from "ol/Tile.js";
import { app } from "../../app.ts";
import { currentHost } from "../../preferences/hosts.ts";
import type { HereConfig } from "../../views/maps.ts";
import { tileSettings } from "./tile-settings.ts";

const { plainTiles, credits, hereHost } = tileSettings(import.meta.env);

const hereTiles = {
  normal: { base: "base", scheme: "normal.day" },
  satellite: { base: "aerial", scheme: "satellite.day" },
  hybrid: { base: "aerial", scheme: "hybrid.day" },
};

export function hereTileUrl({ apiKey, tileType = "normal" }: HereConfig): string {
  if (!apiKey) throw new Error("Here Maps require an apiKey to be configured in SystemParameters");
  const { base, scheme } = hereTiles[tileType] ?? hereTiles.normal;
  const path = `maptile/2.1/maptile/newest/${scheme}/{z}/{x}/{y}/256/png`;
  return `https://{1-4}.${base}.${hereHost}/${path}?apiKey=${encodeURIComponent(apiKey)}`;
}

export function hereSource(url: string): XYZ {
  const terms = `<a href="https://legal.here.com/terms" target="_blank" rel="noopener noreferrer">HERE</a>`;
  const year = new Date(app.clock.now()).getFullYear();
  return new XYZ({ url, attributions: `Map Tiles © ${year} ${terms}` });
}

/** A page shows pictures of its own server alone, but may ask the one that the user has chosen for anything. */
async function fetchTile(tile: Tile, address: string) {
  const image = (tile as ImageTile).getImage() as HTMLImageElement;
  image.addEventListener("load", () => URL.revokeObjectURL(image.src), { once: true });
  image.src = await fetch(address).then(
    async (answer) => URL.createObjectURL(await answer.blob()),
    () => "data:,", // no picture: the map asks again when the connection is back
  );
}

/** An address without a server is one of the backend's. */
export const plainSource = () =>
  plainTiles.startsWith("/")
    ? new XYZ({
        url: currentHost().address + plainTiles,
        attributions: credits,
        tileLoadFunction: fetchTile,
      })
    : new XYZ({ url: plainTiles, attributions: credits });
