import type { AppDefinition } from "#platform/dialogs/start-up.ts";
import { startApp } from "#platform/screen/start.ts";
import { fetchEarly, type LoadWork } from "./fetch-early.ts";
import { keepFiles } from "./keep-files.ts";

/** No page awaits it at its top: a dialog that shares code with the page's own file would wait for that to end. */
export async function run(build: AppDefinition, loadWork: LoadWork) {
  await startApp(build);
  await fetchEarly(loadWork);
  await keepFiles();
}
