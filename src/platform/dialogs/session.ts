import { currentStrand, endOf, outliveSession, turn, wait } from "../actions/runs.ts";
import { type Action, calling, does, noAction, perform, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import {
  type CachedDataSource,
  forgetAnswers,
  keepAnswers,
  report,
  send,
} from "../backend/door.ts";
import type { BackendRequest } from "../backend/request.ts";
import { failures } from "../backend/wire.ts";
import { Bound, bound } from "../models/bound.ts";
import { Cell, type DataModel } from "../models/model.ts";
import { endSessionObservers } from "../models/observers.ts";
import type { Readable } from "../models/readable.ts";
import { forgetLastAnswers } from "../models/request-model.ts";
import { handDeviceTo } from "../models/stored-values.ts";
import { emptyValues } from "../models/values.ts";
import { currentBackend } from "../preferences/hosts.ts";
import { globalValues } from "./global-values.ts";
import { menuEntries } from "./menu.ts";
import { fetched, openDialog } from "./navigation.ts";
import { resetAll } from "./resets.ts";
import { begin, closeFrom, endPopover, frontDialog, hasRequestOut } from "./surface.ts";

// Rights, flags and system type exist once and are emptied at logout: constants name them before anybody
// has signed in.

export type AccessLevel = "READONLY" | "FULL";
export interface RoleAccessItem {
  key: string;
  accessLevel?: AccessLevel;
}
/** What a successful sign-in tells. */
export interface SignedIn {
  userName: string;
  connectionType: string;
  featureFlags: readonly string[];
}

const roleAccessItems = new Cell<RoleAccessItem[]>([], true);
const connectionType = new Cell("", true);
const userName = new Cell("", true);
const connection = new Cell({ connected: true }, true);
const flags = new Map<string, Cell<boolean>>();
let flagsOn: readonly string[] = [];

/** Those of the chosen role; none before. */
export const roleAccessItemsModel = (): DataModel<RoleAccessItem[]> => roleAccessItems;
/** The backend's kind. */
export const connectionTypeModel = (): DataModel<string> => connectionType;
export const userNameModel = (): DataModel<string> => userName;
export const appIdentifierModel = (): Readable<string> =>
  new Bound(() => app.definition.appIdentifier);
/** `connected` is false while offline work is chosen, too. */
export const connectionInfoModel = (): DataModel<{ connected: boolean }> => connection;
/** Always true or false. */
export function featureFlagModel(flag: string): DataModel<boolean> {
  const found = flags.get(flag) ?? new Cell(flagsOn.includes(flag), true);
  flags.set(flag, found);
  return found;
}

const levels: readonly AccessLevel[] = ["READONLY", "FULL"];
/** With a level, only an item of that level or more counts. One without a level is not limited. */
export const hasAccessRight = (
  items: readonly RoleAccessItem[] | undefined,
  key: string,
  level?: AccessLevel,
): boolean =>
  !!items?.some(
    (item) =>
      item.key === key &&
      (!level || !item.accessLevel || levels.indexOf(item.accessLevel) >= levels.indexOf(level)),
  );
export const hiddenUnlessRight = (key: string, level?: AccessLevel): Readable<boolean> =>
  bound([roleAccessItems], (items) => !hasAccessRight(items, key, level));
export const setRoleAccessItems = (items: RoleAccessItem[]): Step =>
  does(() => {
    roleAccessItems.value = items;
  });

// ---- Beginning and end

/** What else begins and ends with a session. */
interface SessionWork {
  begin(): void;
  /** The logout waits for it. */
  finish(): Promise<unknown>;
}
let sessionWork: SessionWork | undefined;
export function useSessionWork(work: SessionWork) {
  sessionWork = work;
}

/** Empties everything that belongs to a user. */
function forgetSession({ userName: name, connectionType: type, featureFlags }: SignedIn) {
  outliveSession();
  endSessionObservers();
  forgetAnswers();
  forgetLastAnswers();
  resetAll();
  emptyValues(globalValues);
  roleAccessItems.put([], "write");
  userName.put(name, "write");
  flagsOn = featureFlags;
  for (const [flag, model] of flags) model.put(featureFlags.includes(flag), "write");
  connectionType.put(type, "write");
}
const nobody: SignedIn = { userName: "", connectionType: "", featureFlags: [] };

/** Everything that the sign-in has told is there before the dialog in front hears of it. */
export const beginSession = (signedIn: SignedIn): Step =>
  step(function* () {
    forgetSession(signedIn);
    handDeviceTo(signedIn.userName, currentBackend());
    app.toasts.value = []; // a wrong password is no longer worth a word; refusals that were kept are told again
    sessionWork?.begin();
    return yield* perform(tellFront(LOGIN_SUCCESS_EVENT));
  });
export const LOGIN_SUCCESS_EVENT = "LOGIN_SUCCESS";

const tellFront = (event: string): Step =>
  does(() => {
    const front = frontDialog();
    if (front) begin("user", front.place(), calling(front.view.onEvent?.[event]));
  });

/** Equal requests take the kept answer until it is that old. */
export const cacheDataSources = (sources: readonly CachedDataSource[]): Step =>
  does(() => keepAnswers(sources));

let isLeaving = false;
/** Ends everything of the session. Then the login dialog is there, and whatever `before` could not do is left. */
const leave = (before?: () => Promise<unknown>): Step =>
  step(function* () {
    if (isLeaving) return true;
    isLeaving = true;
    const { loginDialog } = app.definition;
    const ready = async () => {
      await before?.();
      return fetched(loginDialog);
    };
    const dialog = yield* wait(
      ready().finally(() => {
        isLeaving = false;
      }),
    );
    closeFrom(0); // first, or the old dialogs react to their values being emptied
    forgetSession(nobody);
    currentStrand()!.place = {};
    return yield* perform(openDialog({ dialog, transition: "root" }));
  });

const logoutRequest: BackendRequest<void> = {
  service: "LoginApi",
  operation: "logout",
  record: {},
};
/** What popovers have reserved for the user goes back, but for what a command is just using. */
async function giveBack() {
  const reserved = app.popovers.peek().filter((one) => one.givesBack && !hasRequestOut(one));
  const given = reserved.map(({ givesBack }) => endOf(givesBack!));
  turn(() => {
    for (const popover of reserved) endPopover(popover, false);
  });
  await Promise.all(given);
}
/** Sends what the device has kept, tells the backend, and ends the session whatever it answers. */
export const logoutAction: Step = leave(async () => {
  await giveBack();
  await sessionWork?.finish();
  await send(logoutRequest);
});
/** The backend knows this session no more. Who is just logging out has wanted that. */
export const sessionEnded = () =>
  turn(() => {
    if (isLeaving) return;
    report(failures.signedOut);
    begin("view", {}, leave());
  });

// ---- Where a session leads

/** "app" is the only path: the work of the user who has signed in. */
export const navigateToPath = (_path: "app"): Step =>
  does(() => {
    if (userName.peek()) begin("view", {}, app.definition.appDialog);
  });

/** `onError` follows when the role has nothing to start. */
export const openStartDialog = ({ onError = noAction }: { onError?: Action } = {}): Step =>
  step(function* () {
    yield* perform(openDialog({ dialog: app.definition.startDialog, transition: "root" }));
    return menuEntries().value.length ? true : yield* perform(onError);
  });
