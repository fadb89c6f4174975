import type { CustomerTextSet } from "#platform/texts/texts.ts";
import { type CatalogueFile, customerLanguages, languageEntries } from "./languages.ts";

const languages = languageEntries(
  ["DE", "EN", "ES", "CS", "IT", "FI", "FR", "HR", "MK", "TR", "RU", "PL", "HU", "NL"],
  import.meta.glob<CatalogueFile>("./tablet/*.json"),
);

const customers: CustomerTextSet[] = [
  {
    customer: "LQV",
    languages: customerLanguages({
      DE: { "zib.login.yourWorkingEnvironment": "Arbeitsplatz bei LQV" },
      EN: { "zib.login.yourWorkingEnvironment": "Your workplace at LQV" },
      ES: { "zib.login.yourWorkingEnvironment": "Su puesto en LQV" },
    }),
  },
];

export const getTabletLanguages = () => languages;
export const getTabletCustomerTranslations = () => customers;
