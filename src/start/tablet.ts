import { startApp } from "../platform/screen/start.ts";
import { tablet } from "../tablet/tablet.ts";
import { isPhoneForced } from "./forced-phone.ts";

// Back to the launcher, which opens the build that the user has chosen.
if (isPhoneForced()) location.replace("./");
else void startApp(tablet);
