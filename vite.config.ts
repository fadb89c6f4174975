import { defineConfig } from "vite";
import { yardPlugin } from "./yard/vite-plugin.ts";

export default defineConfig({
  plugins: [yardPlugin()],
  build: {
    target: "es2022",
    // Shown by the legal notice.
    license: { fileName: "licenses.json" },
    rolldownOptions: {
      input: ["index.html", "phone.html", "tablet.html"],
      checks: { circularDependency: true },
      output: {
        codeSplitting: {
          // What both builds need before anybody signs in comes in one file.
          groups: [{ name: "ground", tags: ["$initial"], minShareCount: 2 }],
        },
      },
    },
  },
});
