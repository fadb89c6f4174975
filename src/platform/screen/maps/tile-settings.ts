/** Settings of a build: whose tiles the maps take, and what their owner wants to read below them. */
export const tileSettings = ({
  VITE_MAP_TILES: plainTiles = "/tiles/{z}/{x}/{y}",
  VITE_MAP_CREDITS: credits,
  VITE_HERE_HOST: hereHost = "maps.ls.hereapi.com",
}: Record<string, string | undefined>) => ({ plainTiles, credits, hereHost });
