import { effect } from "@preact/signals-core";
import { app } from "#platform/app.ts";
import { isNative } from "#platform/device/this-device.ts";
import { log } from "#platform/feedback.ts";

/** An installed app has its files with it. Where a page came over plain HTTP, browsers keep none. */
export async function keepFiles() {
  const workers = navigator.serviceWorker;
  if (import.meta.env.DEV || isNative() || !workers) return;
  try {
    await workers.register("service-worker.js");
    effect(() => {
      const language = app.around.texts.language?.toLowerCase();
      void workers.ready.then(({ active }) => active?.postMessage(language));
    });
  } catch (reason) {
    log.info(`The browser keeps no files: ${reason}`);
  }
}
