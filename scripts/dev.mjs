// The same pages, reloading while you work.
import { installPackages, readSettings, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { createServer } = await import("vite");
const server = await createServer({ server: { host: readSettings().TARVIO_HOST } });
await server.listen();
server.printUrls();
