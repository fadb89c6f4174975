import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { serve } from "./serve.ts";
import { Yard } from "./yard.ts";

const folder = mkdtempSync(join(tmpdir(), "pages-"));
let served: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => {
  mkdirSync(join(folder, "dist/assets"), { recursive: true });
  writeFileSync(join(folder, "secret.txt"), "secret");
  writeFileSync(join(folder, "dist/index.html"), "<h1>Tarvio</h1>");
  writeFileSync(join(folder, "dist/assets/phone-1a2b.js"), "work();".repeat(500));
  served = await serve({ port: 0, pages: join(folder, "dist"), yard: new Yard(), isQuiet: true });
});
afterAll(async () => {
  await served.close();
  rmSync(folder, { recursive: true });
});

/** `fetch` would tidy the path up before it asks. */
const ask = (path: string) =>
  new Promise<{ status?: number; headers: Record<string, unknown>; length: number }>((answer) => {
    const headers = { "Accept-Encoding": "gzip, br" };
    const { port } = new URL(served.url);
    request({ port, path, headers }, async (response) => {
      let length = 0;
      for await (const chunk of response) length += chunk.length;
      answer({ status: response.statusCode, headers: response.headers, length });
    }).end();
  });

test("pages are asked for anew, what has a hash in its name is packed and kept", async () => {
  expect(await ask("/")).toMatchObject({ status: 200, headers: { "cache-control": "no-cache" } });
  const script = await ask("/assets/phone-1a2b.js");
  expect(script.headers).toMatchObject({
    "content-type": "text/javascript",
    "content-encoding": "br",
    "cache-control": "max-age=31536000, immutable",
  });
  expect(script.length).toBeLessThan(100);
});

test.each([
  "/../secret.txt",
  "/assets/../../secret.txt",
  "/..%2fsecret.txt",
  "/nothing.js",
  "/assets",
])("%s is not there", async (path) => {
  expect(await ask(path)).toMatchObject({ status: 404 });
});
