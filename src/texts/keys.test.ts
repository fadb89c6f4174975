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

const familyOf = (key: string) => key.split(".")[0]!;

/** Some controls have ids that look like keys. */
const quoted = /(?<!\bid: )(["'`])(?:::)?([\w-]+\.(?:(?!\1|::).)*)/g;

/**
 * What of a file reads like a text key and is none. Of a key that is put together at run time
 * ("zib.state." + state, or a template), at least one key must look so.
 */
function unknownKeys(file: string, keys: ReadonlySet<string>, families: ReadonlySet<string>) {
  const isKnown = (text: string) => {
    if (keys.has(text)) return true;
    const parts = text.split(/\$\{[^}]*\}/).map((part) => part.replace(/\W/g, "\\$&"));
    const key = new RegExp(`^${parts.join(".+")}${/[.-]$/.test(text) ? ".+" : ""}$`);
    return [...keys].some((known) => key.test(known));
  };
  return [...sources[file]!.matchAll(quoted)]
    .map(([, , text]) => text!)
    .filter((text) => families.has(familyOf(text)) && !isKnown(text))
    .map((text) => `${file}: ${text}`);
}

test.each([
  ["phone", { ...shared, ...phone }],
  ["tablet", { ...shared, ...tablet }],
])("every text that the %s asks for exists in English", (build, texts) => {
  const keys = new Set(Object.keys(texts));
  const families = new Set([...keys].map(familyOf));
  expect(filesOf(build).flatMap((file) => unknownKeys(file, keys, families))).toEqual([]);
});
