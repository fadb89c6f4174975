import { readdirSync, readFileSync } from "node:fs";
import { defineConfig } from "vitest/config";

/** They put something else in the place of a module, or of what a browser has: each needs modules of its own. */
const mocking = readdirSync("src", { recursive: true, encoding: "utf8" })
  .filter((file) => file.endsWith(".test.ts"))
  .map((file) => `src/${file.replaceAll("\\", "/")}`)
  .filter((file) => /\bvi\.mock\(|\bglobalThis\b/.test(readFileSync(file, "utf8")));

export default defineConfig({
  test: {
    // What a test provokes is in the log of the device, too: that tells something only where one fails.
    silent: "passed-only",
    projects: [
      {
        test: {
          name: "scenarios",
          include: ["src/**/*.test.ts", "yard/**/*.test.ts", "scripts/**/*.test.ts"],
          exclude: mocking,
          // Each file would compile and load the same house anew.
          isolate: false,
          // A test that opens the first dialog of a family compiles the family.
          testTimeout: 20_000,
        },
      },
      { test: { name: "mocking", include: mocking, testTimeout: 20_000 } },
      {
        // In a real browser, against the built pages.
        test: {
          name: "journeys",
          include: ["journeys/**/*.test.ts"],
          testTimeout: 30_000,
          hookTimeout: 60_000,
          maxWorkers: 3,
          // Each file would load the tools that build and drive the pages anew.
          isolate: false,
          // After the scenarios, with the machine to themselves.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
