// The same pages, reloading while you work.
import { installPackages, root } from "./prepare.mjs";

process.chdir(root);
installPackages();
const { createServer } = await import("vite");
const server = await createServer();
await server.listen();
server.printUrls();
