import type { AppDefinition } from "#platform/dialogs/start-up.ts";
import { startApp } from "#platform/screen/start.ts";
import type { LoadWork } from "./fetch-early.ts";
import { olderStyles } from "./older-web-views.ts";

/** No page awaits it at its top: a dialog that shares code with the page's own file would wait for that to end. */
export async function run(build: AppDefinition, loadWork: LoadWork) {
  await olderStyles;
  await startApp(build);
  const { prepareWork } = await fetchBehindForm();
  await prepareWork(loadWork);
}

/** A weak line may drop it. */
async function fetchBehindForm() {
  for (;;)
    try {
      return await import("./prepare-work.ts");
    } catch {
      await new Promise((go) => setTimeout(go, 30_000));
    }
}
