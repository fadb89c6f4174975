import { isNative } from "#platform/device/this-device.ts";
import { log } from "#platform/feedback.ts";

/** An installed app has its files with it. Where a page came over plain HTTP, browsers keep none. */
export function keepFiles() {
  if (import.meta.env.DEV || isNative()) return;
  navigator.serviceWorker
    ?.register("service-worker.js")
    .catch((reason) => log.info(`The browser keeps no files: ${reason}`));
}
