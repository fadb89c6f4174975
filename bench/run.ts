/*
 * Runs the parts of the bench one after another, all with the same browser and the same built
 * pages. `parts` ties the names a caller may give to their functions, and its order decides which
 * comes first, whatever the order of `names`.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "vite";
import { launch } from "../journeys/browser.ts";
import { showBoard } from "./board.ts";
import { slowdown } from "./handheld.ts";
import { showLine } from "./line.ts";
import { showMemory } from "./memory.ts";
import { showRows } from "./rows.ts";
import type { Site } from "./site.ts";
import { showStart } from "./start.ts";
import { showTaps } from "./taps.ts";
import { showVerdicts } from "./verdicts.ts";

const parts: Record<string, (site: Site) => Promise<void>> = {
  start: showStart,
  line: showLine,
  taps: showTaps,
  rows: showRows,
  board: showBoard,
  verdicts: showVerdicts,
  memory: showMemory,
};

/** All parts, or those that are named. */
export async function run(names: readonly string[]) {
  // Looked up before the folder and the browser exist, so a wrong name leaves nothing to clean up.
  const unknown = names.find((name) => !parts[name]);
  if (unknown) return console.log(`"${unknown}" is none of ${Object.keys(parts).join(", ")}`);
  console.log(`As on a handheld, ${slowdown} times slower than this machine; medians`);
  const pages = await mkdtemp(join(tmpdir(), "bench-"));
  const browser = await launch();
  try {
    await build({ logLevel: "error", build: { outDir: pages, emptyOutDir: true } });
    for (const [name, show] of Object.entries(parts))
      if (!names.length || names.includes(name)) await show({ browser, pages });
  } finally {
    // Reached also when the build or a part fails; the error then goes on to the caller, and the
    // parts after it don't run.
    await browser.close();
    await rm(pages, { recursive: true });
  }
}
