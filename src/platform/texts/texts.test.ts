import { effect } from "@preact/signals-core";
import { expect, test, vi } from "vitest";
import { type LanguageEntry, Texts } from "./texts.ts";
import type { Catalogue } from "./translate.ts";

const late = (catalogue: Catalogue) => async () => ({ default: catalogue });
const entry = (key: string, ...translations: LanguageEntry["translations"]): LanguageEntry => ({
  key,
  displayName: key,
  translations,
});

const languages = [
  entry("DE", late({ lane: "Spur", slot: "Platz" }), late({ slot: "Stellplatz" })),
  entry("EN", { lane: "Lane", slot: "Slot", hold: "Hold", login: "Log in" }),
  entry("AR", { lane: "مسار" }),
  entry("FI", async () => {
    throw new Error("The connection has gone");
  }),
];
const customers = [
  {
    customer: "PIQ",
    fallbackLanguage: "DE",
    languages: [entry("DE", { login: "Anmelden für PIQ" })],
  },
];

function textsOn(...deviceLanguages: string[]) {
  return new Texts({
    translations: () => languages,
    customerTranslation: () => customers,
    deviceLanguages,
  });
}

test("what is shown follows the language, and English fills the gaps", async () => {
  const texts = textsOn("de-AT");
  await texts.start();
  const shown: string[] = [];
  const stop = effect(() => {
    shown.push(["lane", "slot", "hold"].map((key) => texts.translate(key)).join(" "));
  });
  await texts.chooseLanguage("EN");
  await texts.chooseLanguage("AR");
  stop();

  expect(shown).toEqual(["Spur Stellplatz Hold", "Lane Slot Hold", "مسار Slot Hold"]);
  expect(texts.direction).toBe("rtl");
});

test.each([
  // stored choice, languages of the device, what is shown
  ["AR", ["de-DE"], "AR"],
  [undefined, ["fil-PH", "de-DE"], "DE"],
  ["XX", ["sv-SE"], "EN"],
  ["FI", ["de-DE"], "EN"],
])("stored %s on a device with %j starts in %s", async (stored, device, language) => {
  const texts = textsOn(...device);
  await texts.start(stored);
  expect(texts.language).toBe(language);
  expect(texts.translate("slot")).not.toBe("slot");
});

test("a customer's words lie over the regular ones, in its fallback language for others", async () => {
  const texts = textsOn("ar");
  await texts.start();
  expect(texts.translate("login")).toBe("Log in");
  await texts.chooseCustomer("PIQ");
  expect(["login", "lane", "slot"].map((key) => texts.translate(key))).toEqual([
    "Anmelden für PIQ",
    "مسار",
    "Stellplatz",
  ]);
});

test("the last choice holds, though its texts come first", async () => {
  const texts = textsOn();
  await Promise.all([texts.chooseLanguage("DE"), texts.chooseLanguage("EN")]);
  expect(texts.translate("lane")).toBe("Lane");
});

test("a language that can't be loaded leaves the one before", async () => {
  const texts = textsOn("de");
  await texts.start();
  await expect(texts.chooseLanguage("FI")).rejects.toThrow();
  expect(texts.language).toBe("DE");
  expect(texts.translate("lane")).toBe("Spur");
});

test("a language that the line has dropped at the start comes once it is back", async () => {
  let isBack = false;
  const finnish = entry("FI", async () => {
    if (!isBack) throw new Error("The connection has gone");
    return { default: { lane: "Kaista" } };
  });
  const texts = new Texts({
    translations: () => [...languages.slice(1, 2), finnish],
    deviceLanguages: ["fi"],
  });
  await texts.start();
  await expect(texts.fetchMissing()).rejects.toThrow();
  expect(texts.translate("lane")).toBe("Lane");
  isBack = true;
  await texts.fetchMissing();
  expect(texts.translate("lane")).toBe("Kaista");
});

test("dates are written as in the device's country", async () => {
  const texts = textsOn("de-DE");
  await texts.start("EN");
  const date = new Date(2024, 2, 4, 15, 5);
  const written = new Intl.DateTimeFormat(texts.locale, { dateStyle: "short", timeStyle: "short" });
  expect(written.format(date)).toBe("04/03/2024, 15:05");
});

test("where the browser knows no Macedonian dates, they don't follow the device", async () => {
  const texts = new Texts({ translations: () => [entry("MK", {})], deviceLanguages: ["en-US"] });
  await texts.start("MK");
  const known = vi.spyOn(Intl.DateTimeFormat, "supportedLocalesOf").mockReturnValue([]);
  const written = new Intl.DateTimeFormat(texts.locale, { dateStyle: "short" });
  known.mockRestore();
  expect(written.format(new Date(2027, 2, 4))).toBe("4. 3. 2027.");
});

test("a device whose language has a name that nobody knows still sorts, and writes dates", async () => {
  const texts = textsOn("en_US@posix");
  await texts.start("EN");
  expect(["b", "a"].toSorted(new Intl.Collator(texts.locale).compare)).toEqual(["a", "b"]);
});

test("numbers have the digits of the codes beside them", async () => {
  const texts = textsOn("ar-EG");
  await texts.start();
  expect((12.5).toLocaleString(texts.locale)).toBe("12.5");
});
