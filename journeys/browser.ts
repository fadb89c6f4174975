import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { findBrowser } from "../scripts/prepare.mjs";
import { serve } from "../yard/serve.ts";

/** Hands out a new page of the browser for each test, phone-sized. */
export const launch = (args: readonly string[] = []): Promise<Browser> =>
  chromium.launch({ executablePath: findBrowser(), args: [...args] });

/** Builds a page that belongs to the tests alone, and serves it. */
export async function serveTestPage(path: string) {
  const folder = await mkdtemp(join(tmpdir(), "page-"));
  await build({
    configFile: false,
    logLevel: "error",
    build: { outDir: folder, emptyOutDir: true, rolldownOptions: { input: path } },
  });
  const { url, close } = await serve({ port: 0, pages: folder, isQuiet: true });
  return {
    url: `${url}/${path}`,
    async close() {
      await close();
      await rm(folder, { recursive: true });
    },
  };
}

/** What a page asks of other servers. Nothing, if all is well. */
export function strangersAskedBy(page: Page) {
  const asked: string[] = [];
  page.on("request", (request) => {
    const { protocol, hostname } = new URL(request.url());
    if (/^(https?|wss?):$/.test(protocol) && hostname !== "localhost") asked.push(request.url());
  });
  return asked;
}
