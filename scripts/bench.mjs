// How quick the app is on a slow handheld. `npm run bench -- taps` runs that part alone.
import { findBrowser, installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
process.env.TARVIO_BROWSER = findBrowser();
// Else the import below says "development", and the pages are built with more code than users get.
process.env.NODE_ENV = "production";
const { runnerImport } = await import("vite");
const { module } = await runnerImport("./bench/run.ts");
await module.run(process.argv.slice(2));
process.exit();
