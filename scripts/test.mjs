// Types, lint, scenarios, then the journeys in a browser. `npm test -- name` runs the tests of that name alone.
import { spawn } from "node:child_process";
import { findBrowser, installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
process.env.TARVIO_BROWSER = findBrowser();

/** Ends the run when it fails. */
const step = (name, command, ...words) =>
  new Promise((done) => {
    console.log(name);
    spawn("npx", ["--no-install", command, ...words], { stdio: "inherit" }).on("exit", (status) => {
      if (status === 0) return done();
      console.error(`${name}: failed`);
      process.exit(status ?? 1);
    });
  });

await Promise.all([
  step("Types", "tsc"),
  step("Lint", "biome", "check", "."),
  step("Pages", "vite", "build", "--logLevel", "warn"),
]);
await step("Tests", "vitest", "run", ...process.argv.slice(2));
