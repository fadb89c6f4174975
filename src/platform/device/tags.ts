import { does, type Step } from "../actions/step.ts";
import { app } from "../app.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import { read, type Source } from "../models/readable.ts";

resetAtLogout(() => app.around?.device.setNfcReaderActive(false));

/** While it is on, the text of every tag that is held to the device arrives as a scan. */
export const setNfcReaderActive = (isActive: Source<unknown>): Step =>
  does(() => app.around.device.setNfcReaderActive(!!read(isActive)));
