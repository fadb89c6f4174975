import { fetchEarly, type LoadWork } from "./fetch-early.ts";
import { keepFiles } from "./keep-files.ts";

/** While the user signs in. */
export async function prepareWork(loadWork: LoadWork) {
  await fetchEarly(loadWork);
  await keepFiles();
}
