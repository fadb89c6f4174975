// Installs, builds and serves everything on one port.
import { installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { build, runnerImport } = await import("vite");
await build({ logLevel: "warn" });
const { module } = await runnerImport("./yard/serve.ts");
await module.serve({ port: Number(process.env.PORT ?? 8080) });
