// Puts the device in the place of the backend for what it can do itself. Loaded behind the login form: nobody works before.
import { app } from "../app.ts";
import { sendOut, useDeviceWork } from "../backend/door.ts";
import type { BackendRequest } from "../backend/request.ts";
import { userNameModel, useSessionWork } from "../dialogs/session.ts";
import { currentHost } from "../preferences/hosts.ts";
import { KeptCommands } from "./kept-commands.ts";
import {
  connection,
  declaredWork,
  isOffline,
  isOutOfReach,
  keepCommandsIn,
  keptCommands,
} from "./offline-session.ts";
import { showWhatIsLeft } from "./what-is-left.ts";

/**
 * Tells whether nothing is left that goes before this request. Whoever has to wait for it reads how much there is still
 * to send.
 */
export async function letKeptGoFirst(request?: BackendRequest<unknown>) {
  const kept = keptCommands();
  const isFree = async () => !(await kept.areWaiting(kept.heldIn(request)));
  if (await isFree()) return true;
  if (isOffline() && (await isOutOfReach())) return false;
  const hide = showWhatIsLeft(kept);
  await kept
    .sendAll()
    .then(() => kept.sendPhotosOf(kept.heldIn(request)))
    .finally(hide);
  return isFree();
}

/** Lets the device answer in the place of the backend, and sends what it has kept as soon as it can. */
export function useOfflineWork() {
  const { openCommandStore: openStore } = app.around;
  const kept = new KeptCommands({ openStore, send: sendOut, isConnected: () => !isOffline() });
  keepCommandsIn(kept);
  useDeviceWork({
    answer: (request) => declaredWork()?.answer(request),
    letKeptGoFirst,
    get keptGoes() {
      return kept.soon;
    },
    withRealKeys: (request) => kept.keys.inPlace(request),
    get isBehind() {
      return isOffline() || kept.isBehind;
    },
    get isAlone() {
      return !!declaredWork() && isOffline();
    },
    isOutOfReach,
  });
  useSessionWork({
    begin() {
      const { address: host, tenant } = currentHost();
      kept.beginSession({ host, tenant, user: userNameModel().value });
      void kept.sendAll();
    },
    finish: () => letKeptGoFirst(),
  });
  stopListening?.();
  stopListening = connection().listen({
    hear: () => kept.sendBeside(),
    reacts: () => false,
  });
}
let stopListening: (() => void) | undefined;
