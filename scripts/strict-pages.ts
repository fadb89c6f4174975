import type { Plugin } from "vite";
import { tileSettings } from "../src/platform/screen/maps/tile-settings.ts";

/** The servers that an address with places to fill in stands for: "https://{a-c}.tile.example/{z}/{x}/{y}". */
export const serversOf = (address: string) =>
  address
    .match(/^https?:\/\/[^/]+/i)
    ?.map((server) => server.replace(/[^/]*\{[^}]*\}[^.]*/, "*")) ?? [];

/**
 * Nothing runs on a page but its own scripts, whatever comes in with data. `isDev`: the dev server writes styles
 * into the page.
 */
export function contentPolicy(settings: Record<string, string | undefined>, isDev = false) {
  const { plainTiles, hereHost } = tileSettings(settings);
  const rules = {
    "default-src": ["'self'"],
    // Users choose their server, and may add one.
    "connect-src": ["*", "blob:", "data:"],
    "img-src": ["'self'", "blob:", "data:", `https://*.${hereHost}`, ...serversOf(plainTiles)],
    "style-src": ["'self'", ...(isDev ? ["'unsafe-inline'"] : [])],
    "object-src": ["'none'"],
    "base-uri": ["'none'"],
    "form-action": ["'none'"],
  };
  return Object.entries(rules)
    .map(([name, sources]) => [name, ...sources].join(" "))
    .join("; ");
}

/** Pages that keep to a strict policy, and that any server can serve. */
export function strictPages(): Plugin {
  let settings: Record<string, string | undefined> = {};
  return {
    name: "strict-pages",
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            // Not every server knows that an ".mjs" is a script, and browsers run nothing else.
            assetFileNames: ({ names }) =>
              `assets/[name]-[hash]${names[0]?.endsWith(".mjs") ? ".js" : "[extname]"}`,
          },
        },
      },
    }),
    configResolved({ env }) {
      settings = env;
    },
    transformIndexHtml: (_, { server }) => [
      {
        tag: "meta",
        attrs: {
          "http-equiv": "Content-Security-Policy",
          content: contentPolicy(settings, !!server),
        },
        injectTo: "head-prepend",
      },
    ],
  };
}
