import { wait } from "../actions/runs.ts";
import { type Step, step } from "../actions/step.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import { connectionInfoModel } from "../dialogs/session.ts";
import { read, type Source } from "../models/readable.ts";
import { refreshOfflineSources } from "../offline/offline-session.ts";

let isReachable = true;
/** What the user has chosen, and whether it holds yet. */
let wantsOffline = false;
let staysOffline = false;

/** Offline is offline, whoever wants it: everybody follows this one state. */
function tellState() {
  const connected = isReachable && !staysOffline;
  const model = connectionInfoModel();
  if (model.value.connected !== connected) model.value = { connected };
}

/** The backend can be reached, or no longer. */
export function setReachable(isNow: boolean) {
  isReachable = isNow;
  tellState();
}

/** The state to work in. Before the device goes offline by choice it reads once more what the work needs. */
export const setOnlineState = ({ online }: { online: Source<unknown> }): Step =>
  step(function* () {
    wantsOffline = !read(online);
    if (wantsOffline && !staysOffline) yield* wait(refreshOfflineSources());
    staysOffline = wantsOffline; // by now he may have changed his mind
    tellState();
    return true;
  });

/** Who works offline by choice looks for nobody. */
export const isOfflineByChoice = () => staysOffline;

resetAtLogout(() => {
  wantsOffline = false;
  staysOffline = false;
  tellState();
});
