import { readFile } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname, join, normalize, sep } from "node:path";
import { promisify } from "node:util";
import { brotliCompress, constants, gzip } from "node:zlib";

const types: Record<string, string> = {
  ".css": "text/css",
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript",
  ".json": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".wasm": "application/wasm",
  ".woff2": "font/woff2",
};
const isPacked = new Set([".png", ".woff2", ".jpg", ".mp3"]);

/**
 * Sends the built pages. Each file is packed once; those with a hash in their name are kept for good. Packed as well as a
 * server for many devices would do it (`quality` 9), they take seconds of the processor, and are a tenth smaller.
 */
export function sendFiles(folder: string, quality = 4) {
  const packers = {
    br: (data: Buffer) =>
      promisify(brotliCompress)(data, { params: { [constants.BROTLI_PARAM_QUALITY]: quality } }),
    gzip: promisify(gzip),
  };
  const packed = new Map<string, Promise<Buffer>>();
  const once = (key: string, work: () => Promise<Buffer>) => {
    const data = packed.get(key) ?? work();
    packed.set(key, data);
    return data;
  };
  return async ({ url = "/", headers }: IncomingMessage, response: ServerResponse) => {
    const asked = url.replace(/[?#].*/, "").replace(/\/$/, "/index.html");
    const file = join(folder, normalize(asked));
    const type = extname(file);
    const accepted = String(headers["accept-encoding"] ?? "");
    const packer = (["br", "gzip"] as const).find((name) => accepted.includes(name));
    try {
      if (!file.startsWith(folder + sep)) throw new Error("Outside");
      const data = await once(file, () => readFile(file));
      response.setHeader("Content-Type", types[type] ?? "application/octet-stream");
      response.setHeader("X-Content-Type-Options", "nosniff");
      // The rest of the policy stands in the pages, whoever serves them.
      response.setHeader("Content-Security-Policy", "frame-ancestors 'self'");
      response.setHeader(
        "Cache-Control",
        asked.startsWith("/assets/") ? "max-age=31536000, immutable" : "no-cache",
      );
      if (!packer || isPacked.has(type)) return response.end(data);
      response.setHeader("Content-Encoding", packer);
      response.setHeader("Vary", "Accept-Encoding");
      response.end(await once(`${packer} ${file}`, () => packers[packer](data)));
    } catch {
      packed.delete(file);
      response.writeHead(404).end("Not found");
    }
  };
}
