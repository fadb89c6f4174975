import type { AppDefinition } from "#platform";
import { beginSession } from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { App, install } from "#platform/app.ts";
import { noServices } from "#platform/device/services.ts";
import { afterPicture } from "#platform/device/surroundings.ts";
import { startInput } from "#platform/dialogs/input.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { MemoryStore } from "#platform/offline/memory-store.ts";
import { bareDefinition } from "#platform/testing/bare-definition.ts";
import { translate } from "#platform/texts/translate.ts";
import en from "../texts/phone/en.json";
import shared from "../texts/shared/en.json";

const catalogues = [en, shared];

/** The dialog layer without a backend: requests are answered late and with nothing. */
export function installSampleApp(appMenu: AppDefinition["appMenu"] = () => ({ items: [] })) {
  // The menu comes after the spread, so it replaces one that the bare definition may have.
  install(
    new App(
      {
        clock: {
          now: () => Date.now(),
          steady: () => performance.now(),
          after: (delay, work) => {
            // The caller gets a function that cancels the work as long as the delay has not
            // passed.
            const timer = setTimeout(work, delay);
            return () => clearTimeout(timer);
          },
        },
        storage: new Map<string, string>(),
        texts: { translate: (text, ...parameters) => translate(text, catalogues, parameters) },
        send: ({ operation }) =>
          new Promise((resolve) => {
            // An "unanswered" request leaves its promise pending for good, which keeps a waiting
            // state on screen. The others resolve with null after 1.5 seconds, and none is ever
            // rejected.
            if (operation !== "unanswered") setTimeout(() => resolve({ answer: null }), 1500);
          }),
        play: () => {},
        vibrate: () => {},
        afterPicture,
        device: noServices,
        openCommandStore: async () => new MemoryStore(),
      },
      { ...bareDefinition, appMenu },
    ),
  );
  startInput();
  const driver = { userName: "driver", connectionType: "YMT", featureFlags: [] };
  turn(() => begin("view", {}, beginSession(driver)));
}
