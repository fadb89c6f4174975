import { type Plugin, runnerImport } from "vite";

/** Brings the stand-in backend into the dev server. */
export const yardPlugin = (): Plugin => ({
  name: "yard",
  apply: "serve",
  async configureServer(server) {
    // Imported here, so that a build does not load the yard.
    const { module } = await runnerImport<typeof import("./dev.ts")>("./yard/dev.ts");
    module.openIn(server);
  },
});
