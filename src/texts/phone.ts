import type { CustomerTextSet } from "#platform/texts/texts.ts";
import { type CatalogueFile, customerLanguages, languageEntries } from "./languages.ts";

const languages = languageEntries(
  ["DE", "EN", "ES", "NL", "AR", "CS", "IT", "FI", "FR", "RO", "PL", "HR", "MK", "TR", "RU", "HU"],
  import.meta.glob<CatalogueFile>("./phone/*.json"),
);

const customers: CustomerTextSet[] = [
  {
    customer: "PIQ",
    fallbackLanguage: "DE",
    languages: customerLanguages({
      DE: () => import("./customers/piq-de.json"),
      EN: () => import("./customers/piq-en.json"),
      // The regular words.
      NL: languages.find((entry) => entry.key === "NL")!.translations,
    }),
  },
  {
    customer: "TWB",
    fallbackLanguage: "DE",
    languages: customerLanguages({
      DE: () => import("./customers/twb-de.json"),
      EN: () => import("./customers/twb-en.json"),
    }),
  },
  {
    customer: "RIVEX",
    fallbackLanguage: "EN",
    languages: customerLanguages({ NL: () => import("./customers/rivex-nl.json") }),
  },
  {
    customer: "QUMA",
    fallbackLanguage: "EN",
    languages: customerLanguages({
      DE: () => import("./customers/quma-de.json"),
      EN: () => import("./customers/quma-en.json"),
    }),
  },
];

export const getPhoneLanguages = () => languages;
export const getPhoneCustomerTranslations = () => customers;
