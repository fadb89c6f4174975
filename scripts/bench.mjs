// How quick the screen is on a slow handheld, beside a page that does the same with the DOM alone.
import { findBrowser, installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
process.env.TARVIO_BROWSER = findBrowser();
const { runnerImport } = await import("vite");
const { module } = await runnerImport("./bench/run.ts");
await module.run();
process.exit();
