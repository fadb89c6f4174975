import { expect, test } from "vitest";
import phone from "./phone/en.json";
import shared from "./shared/en.json";
import tablet from "./tablet/en.json";

const sources = import.meta.glob<string>(
  ["../**/*.{ts,tsx}", "!../**/*.test.*", "!../texts/**", "!../platform/testing/**"],
  { query: "?raw", import: "default", eager: true },
);

/** What a build consists of, without what only the other one has. */
const filesOf = (build: string) =>
  Object.keys(sources).filter(
    (path) => /^..\/(platform|library)\//.test(path) || path.startsWith(`../${build}/`),
  );

/** Some controls have ids that look like keys. */
const quoted = /(?<!\bid: )(["'`])(?:::)?([\w-]+\.(?:(?!\1|::).)*)/g;

/**
 * What of a file reads like a text key and is none. Of a key that is put together at run time
 * ("zib.state." + state, or a template), at least one key must look so.
 */
function unknownKeys(file: string, keys: readonly string[]) {
  const families = new Set(keys.map((key) => key.split(".")[0]));
  const isKnown = (text: string) => {
    const parts = text.split(/\$\{[^}]*\}/).map((part) => part.replace(/\W/g, "\\$&"));
    const key = new RegExp(`^${parts.join(".+")}${/[.-]$/.test(text) ? ".+" : ""}$`);
    return keys.some((known) => key.test(known));
  };
  return [...sources[file]!.matchAll(quoted)]
    .map(([, , text]) => text!)
    .filter((text) => families.has(text.split(".")[0]!) && !isKnown(text))
    .map((text) => `${file}: ${text}`);
}

test.each([
  ["phone", { ...shared, ...phone }],
  ["tablet", { ...shared, ...tablet }],
])("every text that the %s asks for exists in English", (build, texts) => {
  const keys = Object.keys(texts);
  expect(filesOf(build).flatMap((file) => unknownKeys(file, keys))).toEqual([]);
});
