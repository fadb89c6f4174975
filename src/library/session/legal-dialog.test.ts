import { afterEach, expect, test, vi } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { LegalDialog } from "./legal-dialog.ts";

afterEach(() => vi.unstubAllGlobals());

test("what is built in is named, with its licence word for word", async () => {
  const preact = { name: "preact", version: "11.3.0", text: "The MIT License" };
  vi.stubGlobal("fetch", async () => ({ json: async () => [preact] }));
  const app = drive({ send: async () => ({ answer: null }) });
  await app.open(LegalDialog);
  await app.tap("component");
  expect([app.title, app.show("license-text", "text")]).toEqual(["preact", "The MIT License"]);
});

test("without a connection the notice says so", async () => {
  vi.stubGlobal("fetch", async () => {
    throw new Error("no connection");
  });
  const app = drive({ send: async () => ({ answer: null }) });
  await app.open(LegalDialog);
  expect([app.front, app.toasts]).toEqual(["legal-dialog", ["bxl.connection.lost"]]);
});
