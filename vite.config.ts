import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { defineConfig, type Plugin } from "vite";
import { olderStyles } from "./scripts/older-styles.ts";
import { strictPages } from "./scripts/strict-pages.ts";
import { groupBy } from "./src/platform/group-by.ts";
import { yardPlugin } from "./yard/vite-plugin.ts";

/**
 * A page says that it is loading before its styles are there: the browser shows what stands above their link. Those that
 * come later build on them, and have to stand below.
 */
const stylesBelowLoader: Plugin = {
  name: "styles-below-loader",
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler: (code) => code.replace("document.head.appendChild", "document.body.appendChild"),
  },
  transformIndexHtml: {
    order: "post",
    handler(html) {
      const [link] = html.match(/ *<link rel="stylesheet".*>\n/) ?? [];
      if (!link || !html.includes('class="loading"')) return html;
      return html.replace(link, "").replace(/ *<\/body>/, `${link}$&`);
    },
  },
};

/**
 * Most browsers ask but once for a module: whatever a weak line has dropped would be missing until the page is opened anew.
 * What comes late is fetched first, as often as it takes, and the import finds it on the device.
 */
const fetchedFirst: Plugin = {
  name: "fetched-first",
  apply: "build",
  config: () => ({
    build: {
      modulePreload: {
        resolveDependencies: (file, others, { hostType }) =>
          hostType === "js" ? [...new Set([file, ...others])] : others,
      },
    },
  }),
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler: (code) =>
      code.replace(
        /const link = document\.createElement\("link"\);/,
        `if (!isCss) return fetch(dep).then(async (answer) => {
          if (!answer.ok) throw new Error(dep.href + " has gone");
          await answer.blob();
        });
        $&`,
      ),
  },
};

/** Whatever the language, English stands in for what it lacks: its texts come along with the code, not after it has run. */
let base: string;
const englishWithCode: Plugin = {
  name: "english-with-code",
  configResolved(config) {
    base = config.base;
  },
  transformIndexHtml: {
    order: "post",
    handler(_html, { path, bundle = {} }) {
      const [build] = path.match(/phone|tablet/) ?? [];
      const texts = new RegExp(`/texts/(shared|${build})/en\\.json$`);
      return Object.values(bundle)
        .filter((file) => build && file.type === "chunk" && texts.test(file.facadeModuleId ?? ""))
        .map(({ fileName }) => ({
          tag: "link",
          attrs: { rel: "modulepreload", crossorigin: true, href: base + fileName },
          injectTo: "head",
        }));
    },
  },
};

/** All texts but those that stand in for missing ones. */
const language = /\/texts\/(?:shared|phone|tablet)\/(?!en\b)(\w+)\.json$/;

/** The worker that keeps the files knows them all, and stands where it reaches every page. */
const fileName = "service-worker.js";
const serviceWorker: Plugin = {
  name: "service-worker",
  apply: "build",
  enforce: "post",
  buildStart() {
    this.emitFile({ type: "chunk", id: "src/start/service-worker.ts", fileName });
  },
  generateBundle: {
    order: "post",
    handler(_, bundle) {
      const { [fileName]: worker, ...others } = bundle;
      if (worker?.type !== "chunk") return;
      const languageOf = (file: string) => {
        const made = others[file];
        const [, key] = language.exec((made?.type === "chunk" && made.facadeModuleId) || "") ?? [];
        return key ?? "";
      };
      const grouped = groupBy(Object.keys(others), languageOf);
      const { "": files, ...languages } = Object.fromEntries(grouped);
      const pages = Object.values(others).map((file) => (file.type === "asset" ? file.source : ""));
      const name = createHash("sha256")
        .update(JSON.stringify([files, languages, pages]))
        .digest("hex");
      worker.code = `const release = ${JSON.stringify({ name, files, languages })};\n${worker.code}`;
    },
  },
};

/** A page that can't run a module still runs a plain script, in a file of its own as its content policy wants it. */
const tooOldNotice: Plugin = {
  name: "too-old-notice",
  apply: "build",
  buildStart() {
    const source = readFileSync("src/start/too-old.js", "utf8");
    this.emitFile({ type: "asset", fileName: "too-old.js", source });
  },
  transformIndexHtml: {
    order: "post",
    handler: (html) =>
      html.includes('class="loading"')
        ? [{ tag: "script", attrs: { src: `${base}too-old.js`, defer: true }, injectTo: "body" }]
        : [],
  },
};

/** Old data is handed on by a page that runs nothing of the app: what all pages preload with stands among its code. */
const nothing = "\0nothing";
const migrationAlone: Plugin = {
  name: "migration-alone",
  enforce: "pre",
  resolveId: (id, page) =>
    id === "vite/modulepreload-polyfill" && page?.endsWith("/migration.html") ? nothing : undefined,
  load: (id) => (id === nothing ? "" : undefined),
};

export default defineConfig({
  // The same pages serve at the root of a server and below any path.
  base: "./",
  plugins: [
    yardPlugin(),
    strictPages(),
    olderStyles,
    tooOldNotice,
    stylesBelowLoader,
    fetchedFirst,
    englishWithCode,
    migrationAlone,
    serviceWorker,
  ],
  build: {
    // For web views that came with the device years ago; what they lack besides syntax stands in `start/older-web-views.ts`.
    target: "chrome74",
    cssTarget: "chrome78",
    // The reader of papers comes only with a paper.
    chunkSizeWarningLimit: 600,
    // Shown by the legal notice.
    license: { fileName: "licenses.json" },
    rolldownOptions: {
      input: ["index.html", "phone.html", "tablet.html", "migration.html"],
      checks: { circularDependency: true },
      // Left to itself, the bundler keeps them to itself.
      onLog(level, log, handle) {
        if (log.code === "CIRCULAR_DEPENDENCY") throw new Error(log.message);
        handle(level, log);
      },
      output: {
        codeSplitting: {
          groups: [
            // What both builds need before anybody signs in comes in one file.
            { name: "ground", tags: ["$initial"], minShareCount: 2, priority: 1 },
            // So does what most dialogs need: on a weak line each file takes its time, however small it is.
            { name: "services", test: /\/src\/services\/|-socket\.ts$|after-sign-in\.ts$/ },
            { name: "library", test: /\/src\/library\//, minShareCount: 8 },
          ],
        },
      },
    },
  },
});
