import "./older-web-views.ts";
import "./loading.css";
import { tablet } from "../tablet/tablet.ts";
import { isPhoneForced } from "./forced-phone.ts";
import { run } from "./run.ts";

// Back to the launcher, which opens the build that the user has chosen.
if (isPhoneForced()) location.replace("./");
else void run(tablet, () => import("../tablet/work.ts"));
