import { batch, signal } from "@preact/signals-core";
import { type Catalogue, type Showable, translate } from "./translate.ts";

/** A catalogue, or what loads it once it is needed: `() => import("./en.json")`. */
export type CatalogueSource = Catalogue | (() => Promise<{ default: Catalogue }>);

export interface LanguageEntry {
  /** Two capital letters: "EN". */
  key: string;
  /** The language's own name for itself, shown as it is. */
  displayName: string;
  /** Later ones win: what all builds share first, the build's own last. */
  translations: readonly CatalogueSource[];
}

/** Some texts in the words of one customer, laid over the regular ones. */
export interface CustomerTextSet {
  customer: string;
  /** Asked before English for what the current language lacks. */
  fallbackLanguage?: string;
  languages: readonly (Omit<LanguageEntry, "translations"> & {
    translations: CatalogueSource | readonly CatalogueSource[];
  })[];
}

export interface TextsConfiguration {
  translations: () => readonly LanguageEntry[];
  customerTranslation?: () => readonly CustomerTextSet[];
  /** As the device prefers them: ["de-AT", "en"]. */
  deviceLanguages?: readonly string[];
}

const english = "EN";

/** Of a device that calls its language by a name of its own ("en_US@posix") nobody knows the country. */
function regionOf(device = ""): string | undefined {
  try {
    return new Intl.Locale(device).maximize().region;
  } catch {
    return undefined;
  }
}

/** The texts in the current language. Whatever asks here while it is drawn follows a change at once. */
export class Texts {
  readonly languages: readonly LanguageEntry[];
  readonly #customers: readonly CustomerTextSet[];
  readonly #deviceLanguages: readonly string[];
  readonly #catalogues = signal<readonly Catalogue[]>([]);
  readonly #language = signal(english);
  #customer?: string;
  #wanted = english;
  #loads = 0;

  constructor(configuration: TextsConfiguration) {
    this.languages = configuration.translations();
    this.#customers = configuration.customerTranslation?.() ?? [];
    this.#deviceLanguages = configuration.deviceLanguages ?? [];
  }

  /** Handed on by itself, so it keeps its `this`. */
  readonly translate = (text: Showable, ...parameters: readonly Showable[]): string =>
    translate(text, this.#catalogues.value, parameters);

  /** The key of the language that is shown. */
  get language(): string {
    return this.#language.value;
  }

  get direction(): "ltr" | "rtl" {
    return this.language === "AR" ? "rtl" : "ltr";
  }

  /** For `Intl`: the words of the language, the date order and clock of the device's country, and one kind of digits, as codes have them. */
  get locale(): string {
    const region = regionOf(this.#deviceLanguages[0]);
    const ways = { numberingSystem: "latn", ...(region && { region }) };
    // Some browsers know no Macedonian and would write as the device does. Serbian dates read the same.
    const [language = "sr"] = Intl.DateTimeFormat.supportedLocalesOf(this.language.toLowerCase());
    const own = new Intl.Locale(language, ways).toString();
    // English of a country that has none of its own would put the month first.
    const { locale } = new Intl.DateTimeFormat(own).resolvedOptions();
    const isAmerican = region && language === "en" && !locale.includes(region);
    return isAmerican ? new Intl.Locale("en-150", { numberingSystem: "latn" }).toString() : own;
  }

  /** The first texts. A language that can't be loaded costs the language, not the start. */
  async start(storedLanguage?: string): Promise<void> {
    await this.chooseLanguage(storedLanguage).catch(() => this.#load(english));
  }

  /** The language that the start had to do without. */
  async fetchMissing(): Promise<void> {
    if (this.language !== this.#wanted) await this.#load();
  }

  /** Ends when the texts are there. Without a key, or with one not offered, the device's language. */
  async chooseLanguage(key?: string): Promise<void> {
    this.#wanted = this.#offers(key) ? key : this.#deviceLanguage();
    await this.#load();
  }

  /** The customer of the chosen host; most have no words of their own. */
  async chooseCustomer(customer?: string): Promise<void> {
    this.#customer = customer;
    await this.#load();
  }

  async #load(language = this.#wanted): Promise<void> {
    const load = ++this.#loads;
    const catalogues = await Promise.all(this.#sources(language).map(loadCatalogue));
    // Somebody has chosen again while this was on its way.
    if (load !== this.#loads) return;
    batch(() => {
      this.#language.value = language;
      this.#catalogues.value = catalogues;
    });
  }

  /** In the order in which a key is looked for. */
  #sources(language: string): CatalogueSource[] {
    const set = this.#customers.find((set) => set.customer === this.#customer);
    const languages = new Set([language, set?.fallbackLanguage ?? english, english]);
    return [...languages].flatMap((key) => {
      const own = set?.languages.find((entry) => entry.key === key)?.translations ?? [];
      const regular = this.languages.find((entry) => entry.key === key)?.translations ?? [];
      return [...[own].flat().reverse(), ...regular.toReversed()];
    });
  }

  #offers(key: string | undefined): key is string {
    return this.languages.some((entry) => entry.key === key);
  }

  #deviceLanguage(): string {
    const keys = this.#deviceLanguages.map((tag) => tag.split("-")[0]?.toUpperCase());
    return keys.find((key) => this.#offers(key)) ?? english;
  }
}

const loadCatalogue = async (source: CatalogueSource): Promise<Catalogue> =>
  typeof source === "function" ? (await source()).default : source;
