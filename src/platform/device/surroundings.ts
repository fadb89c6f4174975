import type { DeviceStorage, Surroundings } from "../app.ts";
import { systemClock } from "../clock.ts";
import { goBack, setForeground } from "../dialogs/input.ts";
import { log } from "../feedback.ts";
import { playsSounds, vibrates } from "../preferences/settings.ts";
import { lookForCamera } from "./camera.ts";
import { listenForKeys } from "./key-scanner.ts";
import { play, prepareSounds } from "./sounds.ts";
import { isNative, thisDevice } from "./this-device.ts";

/** The task after the next frame: on a slow device one before it would keep the picture back. */
export function afterPicture(work: () => void) {
  if (document.hidden) setTimeout(work);
  else requestAnimationFrame(() => setTimeout(work));
}

const storage: DeviceStorage = {
  get: (key) => localStorage.getItem(key) ?? undefined,
  set(key, text) {
    try {
      localStorage.setItem(key, text);
    } catch (reason) {
      log.warn(`${key} could not be stored: ${reason}`); // the value holds until the page closes
    }
  },
  delete: (key) => localStorage.removeItem(key),
};

/** Long enough for a hand in a glove. */
const buzz = 200;
async function vibrate() {
  // Web views of one maker have no vibration of their own.
  if (navigator.vibrate || !isNative()) return navigator.vibrate?.(buzz);
  const { Haptics } = await import("@capacitor/haptics");
  await Haptics.vibrate({ duration: buzz });
}

const nativeApp = () => import("@capacitor/app");

/** What the page and its device give to the app: everything but the texts and the backend. */
export const deviceSurroundings = (): Omit<
  Surroundings,
  "texts" | "send" | "openCommandStore"
> => ({
  clock: systemClock,
  storage,
  afterPicture,
  device: thisDevice,
  play(sound) {
    if (playsSounds.value) play(sound);
  },
  vibrate() {
    if (vibrates.value) vibrate().catch((reason) => log.info(`vibration: ${reason}`));
  },
  closeApp: isNative() ? () => void nativeApp().then(({ App }) => App.exitApp()) : undefined,
});

/** In a browser a step back is one in the app, too: it must not leave the page with the work on it. */
function holdHistory() {
  const hold = () => history.pushState(null, "");
  // Browsers pass over what a page has added before anybody touched it.
  addEventListener("pointerdown", hold, { once: true });
  addEventListener("popstate", () => {
    goBack();
    hold();
  });
}

/** From now on the app hears what happens to the device. */
export function listenToDevice() {
  listenForKeys();
  lookForCamera();
  navigator.mediaDevices?.addEventListener("devicechange", lookForCamera);
  for (const touch of ["pointerdown", "keydown"]) addEventListener(touch, prepareSounds);
  document.addEventListener("visibilitychange", () =>
    setForeground(document.visibilityState === "visible"),
  );
  if (isNative()) void nativeApp().then(({ App }) => App.addListener("backButton", goBack));
  else holdHistory();
}
