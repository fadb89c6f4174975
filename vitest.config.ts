import { defineConfig } from "vitest/config";

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: "scenarios",
          include: ["src/**/*.test.ts", "yard/**/*.test.ts", "scripts/**/*.test.ts"],
          // A test that opens the first dialog of a family compiles the family.
          testTimeout: 20_000,
        },
      },
      {
        // In a real browser, against the built pages.
        test: {
          name: "journeys",
          include: ["journeys/**/*.test.ts"],
          testTimeout: 30_000,
          hookTimeout: 60_000,
          maxWorkers: 2,
          // After the scenarios, with the machine to themselves.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
