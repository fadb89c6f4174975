import { log } from "../feedback.ts";
import { isNative } from "./this-device.ts";

const refused = (what: string) => (reason: unknown) => log.info(`${what}: ${reason}`);

let isWantedOn = false;
let lock: Promise<WakeLockSentinel> | undefined;
/** Browsers let go of it whenever the page is out of sight. */
function holdScreenOn() {
  if (isWantedOn && document.visibilityState === "visible")
    lock = navigator.wakeLock?.request("screen");
  lock?.catch(refused("screen on"));
}
export function keepScreenOn(isOn: boolean) {
  if (isOn === isWantedOn) return;
  isWantedOn = isOn;
  if (isOn) {
    holdScreenOn();
    document.addEventListener("visibilitychange", holdScreenOn);
  } else {
    document.removeEventListener("visibilitychange", holdScreenOn);
    lock?.then((held) => held.release()).catch(refused("screen off"));
    lock = undefined;
  }
}

type Orientation = "LANDSCAPE" | "PORTRAIT";
let turnedTo: Orientation | undefined;
/** As the device is held, unless one is given. Browsers mostly refuse, and nobody needs to know. */
export async function turnScreen(orientation?: Orientation) {
  if (orientation === turnedTo) return;
  turnedTo = orientation;
  try {
    const { ScreenOrientation } = await import("@capacitor/screen-orientation");
    if (!orientation) await ScreenOrientation.unlock();
    else
      await ScreenOrientation.lock({
        orientation: orientation === "PORTRAIT" ? "portrait" : "landscape",
      });
  } catch (reason) {
    refused("orientation")(reason);
  }
}

let theme: "DARK" | "LIGHT" | undefined;
export async function colorStatusBar(wanted?: "DARK" | "LIGHT") {
  if (wanted === theme || !isNative()) return;
  theme = wanted;
  try {
    const { StatusBar, Style } = await import("@capacitor/status-bar");
    const styles = { DARK: Style.Dark, LIGHT: Style.Light };
    await StatusBar.setStyle({ style: wanted ? styles[wanted] : Style.Default });
  } catch (reason) {
    refused("status bar")(reason);
  }
}
