import { effect } from "@preact/signals-core";
import { app } from "../app.ts";
import { reportMissingFile } from "../backend/door.ts";
import { colorStatusBar, keepScreenOn, turnScreen } from "../device/display.ts";
import type { Model } from "../models/model.ts";
import type { Texts } from "../texts/texts.ts";
import { currentHost } from "./hosts.ts";
import { forcePortrait, keepAwake, languageSetting } from "./settings.ts";

/** Ends when there are texts to show. From then on they follow the user's language and his server's words. */
export async function followLanguage(texts: Texts) {
  effect(() => void texts.chooseCustomer(currentHost().customer).catch(() => {}));
  await texts.start(languageSetting.value);
  const choose = () =>
    texts.chooseLanguage(languageSetting.value).catch(() => {
      // Its texts could not be loaded: the language before stays, in the settings as well.
      languageSetting.value = texts.language;
      return reportMissingFile();
    });
  (languageSetting as Model<unknown>).listen({ hear: choose, reacts: () => false });
}

/** The screen is as the dialog in front needs it, else as the user has set it. */
export function followScreenSettings() {
  effect(() => keepScreenOn(keepAwake.value));
  effect(() => {
    const { orientation, statusBarTheme } = app.stack.value.at(-1)?.view ?? {};
    turnScreen(orientation ?? (forcePortrait().value ? "PORTRAIT" : undefined));
    colorStatusBar(statusBarTheme);
  });
}
