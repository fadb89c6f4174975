// Types, lint, scenarios, then the journeys in a browser. `npm test -- name` runs the tests of that name alone.
import { spawnSync } from "node:child_process";
import { findBrowser, installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
process.env.TARVIO_BROWSER = findBrowser();

const only = process.argv.slice(2);
const steps = [
  ["Types", "tsc"],
  ["Lint", "biome", "check", "."],
  ["Pages", "vite", "build", "--logLevel", "warn"],
  ["Tests", "vitest", "run", ...only],
];
for (const [name, command, ...words] of steps) {
  console.log(`\n${name}`);
  const { status } = spawnSync("npx", ["--no-install", command, ...words], { stdio: "inherit" });
  if (status) {
    console.error(`${name}: failed`);
    process.exit(status);
  }
}
