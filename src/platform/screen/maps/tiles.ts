import XYZ from "ol/source/XYZ.js";
import { app } from "../../app.ts";
import { currentHost } from "../../preferences/hosts.ts";
import type { HereConfig } from "../../views/maps.ts";

// Settings of a build: whose tiles the maps take, and what their owner wants to read below them.
const {
  VITE_MAP_TILES: plainTiles = "/tiles/{z}/{x}/{y}",
  VITE_MAP_CREDITS: credits,
  VITE_HERE_HOST: hereHost = "maps.ls.hereapi.com",
} = import.meta.env as Record<string, string | undefined>;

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

/** An address without a server is one of the backend's. */
export const plainSource = () =>
  new XYZ({
    url: plainTiles.startsWith("/") ? currentHost().address + plainTiles : plainTiles,
    attributions: credits,
  });
