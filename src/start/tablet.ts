import "./older-web-views.ts";
import "./loading.css";
import { startApp } from "#platform/screen/start.ts";
import { tablet } from "../tablet/tablet.ts";
import { fetchEarly } from "./fetch-early.ts";
import { isPhoneForced } from "./forced-phone.ts";
import { keepFiles } from "./keep-files.ts";

if (isPhoneForced()) {
  // Back to the launcher, which opens the build that the user has chosen.
  location.replace("./");
} else {
  await startApp(tablet);
  await fetchEarly(() => import("../tablet/work.ts"));
  keepFiles();
}
