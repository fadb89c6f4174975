// The device that the page runs on. Whatever needs a plugin or much code comes with its first use.
import { log } from "../feedback.ts";
import type { DeviceServices } from "./services.ts";

interface Bridges {
  androidBridge?: object;
  webkit?: { messageHandlers?: { bridge?: object } };
}
/** In the installed app, not in a browser. Asked without the plugins' library, which a browser may never need. */
export function isNative() {
  const { androidBridge, webkit } = globalThis as Bridges;
  return !!(androidBridge ?? webkit?.messageHandlers?.bridge);
}

/** The page names it, and each release has another one. */
export const releaseFile = () =>
  document.querySelector<HTMLScriptElement>("script[src]")?.src ?? "";

/** Many servers send their first page in the place of a file that has gone. */
async function hasNewRelease() {
  try {
    const { ok, headers } = await fetch(releaseFile(), { method: "HEAD", cache: "no-store" });
    return !ok || /html/.test(headers.get("Content-Type") ?? "");
  } catch {
    return false; // nobody can be asked
  }
}

/** For what may fail without anybody waiting for it. */
const quietly = (what: string) => (reason: unknown) => log.info(`${what}: ${reason}`);

/** Gives the end of something that begins late, also when it is called off before. */
function begin(what: string, start: () => Promise<() => unknown>): () => void {
  const begun = start().catch((reason) => {
    quietly(what)(reason);
    return () => {};
  });
  return () => void begun.then((end) => end()).catch(quietly(what));
}

let stopReading: (() => void) | undefined;

export const thisDevice: DeviceServices = {
  origin: globalThis.location?.origin,
  hasNewRelease,
  watchPosition: (hear) =>
    begin("position", async () => (await import("./sensors.ts")).watchPosition(hear)),
  watchMotion: (hear) =>
    begin("motion", async () => (await import("./sensors.ts")).watchMotion(hear)),
  setNfcReaderActive(isActive) {
    if (isActive) stopReading ??= begin("tags", async () => (await import("./nfc.ts")).readTags());
    else {
      stopReading?.();
      stopReading = undefined;
    }
  },
  async readCode() {
    const { BrantelScanner } = await import("./plugins.ts");
    return (await BrantelScanner.scan()).code;
  },
  takePhoto: async () => (await import("./photos.ts")).takePhoto(),
  print: async (label) => (await import("./printer.ts")).print(label),
  open(address) {
    if (address.startsWith("tel:")) location.assign(address);
    else window.open(address, "_blank", "noopener,noreferrer"); // that page can't reach ours
  },
  async managedServers() {
    if (!isNative()) return [];
    const { ManagedConfig } = await import("./plugins.ts");
    return (await ManagedConfig.getConfiguredServers()).servers ?? [];
  },
};
