import { defineConfig } from "vitest/config";

/** They put something else in a module's place, for which each needs modules of its own. */
const mocking = [
  "src/phone/app-menu.test.ts",
  "src/phone/orders/detail/order-detail-dialog.test.ts",
  "src/phone/orders/detail/order-detail-finish.test.ts",
  "src/phone/orders/available/free-scan.test.ts",
  "src/phone/orders/lists/assigned-orders-dialog.test.ts",
  "src/phone/orders/random-user.test.ts",
  "src/phone/routing.test.ts",
  "src/platform/device/native.test.ts",
  "src/tablet/routing.test.ts",
];

export default defineConfig({
  test: {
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
          maxWorkers: 2,
          // After the scenarios, with the machine to themselves.
          sequence: { groupOrder: 1 },
        },
      },
    ],
  },
});
