// Installs, builds and serves everything on one port.
import { installPackages, readSettings, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { build, runnerImport } = await import("vite");
await build({ logLevel: "warn" });
const { module } = await runnerImport("./yard/serve.ts");
const { PORT: port = 8080, TARVIO_HOST: host } = readSettings();
try {
  await module.serve({ port: Number(port), host });
} catch (error) {
  if (error.code !== "EADDRINUSE") throw error;
  console.error(`Port ${port} is in use. Take another one: PORT=${Number(port) + 1} npm start`);
  process.exit(1);
}
