import { effect } from "@preact/signals-core";
import { app } from "../app.ts";
import { colorStatusBar, keepScreenOn, turnScreen } from "../device/display.ts";
import { tell } from "../feedback.ts";
import type { Texts } from "../texts/texts.ts";
import { currentHost } from "./hosts.ts";
import { forcePortrait, keepAwake, languageSetting } from "./settings.ts";

/** From now on texts and screen are as the user has set them. */
export function followPreferences(texts: Texts) {
  effect(() => {
    texts.chooseLanguage(languageSetting.value).catch(() => {
      // Its texts could not be loaded: the one before stays, here as well.
      languageSetting.value = texts.language;
      tell({ message: texts.translate("bxl.connection.lost"), type: "ERROR" });
    });
  });
  effect(() => void texts.chooseCustomer(currentHost().customer).catch(() => {}));
  effect(() => keepScreenOn(keepAwake.value));
  effect(() => {
    const { orientation, statusBarTheme } = app.stack.value.at(-1)?.view ?? {};
    turnScreen(orientation ?? (forcePortrait.value ? "PORTRAIT" : undefined));
    colorStatusBar(statusBarTheme);
  });
}
