import { effect } from "@preact/signals-core";
import { app } from "#platform/app.ts";
import { isNative } from "#platform/device/this-device.ts";
import { log } from "#platform/feedback.ts";

const halfMinute = 30_000;
const hour = 3_600_000;

/** An installed app has its files with it. Where a page came over plain HTTP, browsers keep none. */
export async function keepFiles() {
  const workers = navigator.serviceWorker;
  if (import.meta.env.DEV || isNative() || !workers) return;
  let areKept = false;
  void workers.ready.then(() => {
    areKept = true;
  });
  effect(() => {
    const language = app.around.texts.language?.toLowerCase();
    void workers.ready.then(({ active }) => active?.postMessage(language));
  });
  // A hole in the line ends the worker before it has all files. The next one goes on from what is there.
  for (let pause = halfMinute; !areKept; pause = Math.min(2 * pause, hour)) {
    await workers
      .register("service-worker.js")
      .catch((reason) => log.info(`The browser keeps no files: ${reason}`));
    await new Promise((go) => setTimeout(go, pause));
  }
}
