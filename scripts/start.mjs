// Installs, builds and serves everything on one port.
import { installPackages, readSettings, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { build, runnerImport } = await import("vite");
await build({ logLevel: "warn" });
const { module } = await runnerImport("./yard/serve.ts");
const { PORT: port = 8080, TARVIO_HOST: host } = readSettings();
await module.serve({ port: Number(port), host });
