import type { CatalogueSource, LanguageEntry } from "#platform/texts/texts.ts";
import type { Catalogue } from "#platform/texts/translate.ts";

/** As users find them in the list of languages. */
const displayNames = {
  DE: "Deutsch",
  EN: "English",
  ES: "Español",
  NL: "Nederlands",
  AR: "عربي",
  CS: "Ceština",
  IT: "Italiano",
  FI: "Suomi",
  FR: "Francais",
  // With combining accents.
  RO: "Roma\u0302na\u0306",
  PL: "Polski",
  HR: "hrvatski",
  MK: "Македонски",
  TR: "Türkçe",
  RU: "Русский",
  HU: "Magyar",
};
type LanguageKey = keyof typeof displayNames;

export interface CatalogueFile {
  default: Catalogue;
}
/** By path; each is loaded when its language is chosen. */
type CatalogueFiles = Record<string, () => Promise<CatalogueFile>>;

const sharedFiles = import.meta.glob<CatalogueFile>("./shared/*.json");

/** A new language needs no code: its files lie in `shared/` and in the folder of the build. */
export function languageEntries(
  keys: readonly LanguageKey[],
  buildFiles: CatalogueFiles,
): LanguageEntry[] {
  return keys.map((key) => ({
    key,
    displayName: displayNames[key],
    translations: [sharedFiles, buildFiles].flatMap((files) =>
      Object.entries(files)
        .filter(([path]) => path.endsWith(`/${key.toLowerCase()}.json`))
        .map(([, load]) => load),
    ),
  }));
}

type CustomerWords = Partial<Record<LanguageKey, CatalogueSource | readonly CatalogueSource[]>>;

/** The languages in which a customer has words of its own. */
export function customerLanguages(words: CustomerWords) {
  return Object.entries(words).map(([key, translations]) => ({
    key,
    displayName: displayNames[key as LanguageKey],
    translations,
  }));
}
