// What the screen and the connection ask of work without a connection. All that it takes comes later.
import { app } from "../app.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import { connectionInfoModel } from "../dialogs/session.ts";
import { Bound } from "../models/bound.ts";
import type { Model } from "../models/model.ts";
import type { DeclaredWork } from "./declared-work.ts";
import type { KeptCommands } from "./kept-commands.ts";

let declared: DeclaredWork | undefined;
export const declaredWork = () => declared;
/** From now on the device answers what is declared, until the next declaration, or the logout. */
export function declare(work: DeclaredWork) {
  declared = work;
}

let kept: KeptCommands;
/** There before the first sign-in has been answered. */
export const keptCommands = () => kept;
export function keepCommandsIn(commands: KeptCommands) {
  kept = commands;
}
resetAtLogout(() => {
  declared = undefined;
  kept?.endSession();
});

export const connection = () => connectionInfoModel() as Model<{ connected: boolean }>;
export const isOffline = () => !connection().peek().connected;

/** A tap is a try: the next look by itself may be seconds away. */
export async function isOutOfReach() {
  await app.around.lookForBackend?.();
  return isOffline();
}

/** What is declared is answered by the device, at once. */
export const answersItself = new Bound(() => !connection().value.connected && !!declared);
/** Work goes on without the backend: so many commands are known to this device alone. */
export const waitingHere = (): number | undefined =>
  answersItself.value ? kept.unsent.value : undefined;

/** The key by which the backend knows what this device has created meanwhile. Others stay as they are. */
export const realKeyOf = (key: string): string => kept.keys.realOf(key);

/** Before the user goes offline of his own accord: the newest state comes along. */
export const refreshOfflineSources = async () => declared?.refresh();
