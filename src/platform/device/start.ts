import { App, install, type Surroundings } from "../app.ts";
import { Channel } from "../backend/channel.ts";
import { startInput, update } from "../dialogs/input.ts";
import { sessionEnded } from "../dialogs/session.ts";
import type { AppDefinition, Configuration } from "../dialogs/start-up.ts";
import { log } from "../feedback.ts";
import { readDevice } from "../models/stored-values.ts";
import { followLanguage, followScreenSettings } from "../preferences/follow.ts";
import { currentHost, readManagedHosts } from "../preferences/hosts.ts";
import { Texts } from "../texts/texts.ts";
import { isOfflineByChoice, setReachable } from "./connection.ts";
import { post } from "./post.ts";
import { deviceSurroundings, listenToDevice } from "./surroundings.ts";
import { isNative, thisDevice } from "./this-device.ts";

const openCommandStore = async () => (await import("../offline/device-store.ts")).openDeviceStore();

async function loadRest() {
  const [rest, { useOfflineWork }] = await Promise.all([
    import("../backend/after-sign-in.ts"),
    import("../offline/offline-work.ts"),
  ]);
  useOfflineWork();
  return rest;
}
let rest: ReturnType<typeof loadRest> | undefined;
/** What the first answer needs. Once, however many ask: what the device keeps has one keeper. */
export function fetchRest() {
  rest ??= loadRest().catch((reason) => {
    rest = undefined; // the next try may find it
    throw reason;
  });
  return rest;
}

function openChannel({ transport, backendUrl, websocketUrl }: Configuration) {
  const channel = new Channel({
    host: () => currentHost().address,
    transport,
    commandPath: backendUrl,
    pushPath: websocketUrl,
    clock: deviceSurroundings().clock,
    post,
    fetchRest,
    hasNewRelease: thisDevice.hasNewRelease,
    Socket: WebSocket,
    log: log.warn,
    onConnection: setReachable,
    onSessionEnd: sessionEnded,
    onUpdate: update,
  });
  for (const change of ["online", "offline"])
    addEventListener(change, () => channel.networkChanged());
  // While the device slept its sockets may have died, and nobody has told either end.
  document.addEventListener("visibilitychange", () => document.hidden || channel.networkChanged());
  return channel;
}

/** The native side shows what the office sends while the app is closed. */
async function registerForMessages({ activatePushNotifications, pushSenderId }: Configuration) {
  if (!isNative() || !activatePushNotifications || !pushSenderId) return;
  const { PushMessages } = await import("./plugins.ts");
  await PushMessages.register({ senderId: pushSenderId });
}

/** Brings a build to life on this device: everything but its first dialog and the drawing. */
export async function startOnDevice(definition: AppDefinition) {
  const { configuration } = definition;
  const texts = new Texts({ ...definition, deviceLanguages: navigator.languages });
  const channel = openChannel(configuration);
  const around: Surroundings = {
    ...deviceSurroundings(),
    texts,
    send: channel.send,
    lookForBackend: async () => isOfflineByChoice() || channel.look(),
    openCommandStore,
  };
  install(new App(around, definition));
  startInput();
  readDevice();
  void readManagedHosts(); // needed for the sign-in, not for the first picture
  await followLanguage(texts);
  followScreenSettings();
  listenToDevice();
  registerForMessages(configuration).catch((reason) => log.info(`push messages: ${reason}`));
}
