// The plugins that this app brings itself. On a device the bridge calls their native side.
import { type PluginListenerHandle, registerPlugin } from "@capacitor/core";
import type { Acceleration } from "./services.ts";

type Hears<Event extends string, Data> = {
  addListener(event: Event, hear: (data: Data) => void): Promise<PluginListenerHandle>;
};

export interface ManagedConfigPlugin {
  getConfiguredServers(): Promise<{ servers?: unknown[] }>;
  getPreferences(): Promise<Record<string, unknown>>;
  getRN5Config(): Promise<Record<string, unknown>>;
}
export interface MotionDetectionPlugin extends Hears<"motion", Acceleration> {
  start(options: object): Promise<void>;
  stop(): Promise<void>;
  isRunning(): Promise<{ running: boolean }>;
}
export interface ZebraPrinterPlugin {
  /** Tells whether the plugin is there, also where nothing can be printed. */
  echo<Value>(value: Value): Promise<Value>;
  connect(options: { address: string }): Promise<void>;
  disconnect(): Promise<void>;
  discover(): Promise<{ printers: { address: string }[] }>;
  isConnected(): Promise<{ connected: boolean }>;
  print(options: { label: string }): Promise<void>;
  printerStatus(): Promise<Record<string, unknown>>;
}
export interface BrantelScannerPlugin {
  /** Without a code the user has given up. */
  scan(): Promise<{ code?: string }>;
}
export interface NfcReaderPlugin extends Hears<"tag", { text: string }> {
  start(): Promise<void>;
  stop(): Promise<void>;
}
export interface PushMessagesPlugin {
  /** Messages of this sender are shown while the app is closed. */
  register(options: { senderId: string }): Promise<void>;
}

const refusals = () => import("./web-refusals.ts");

export const ManagedConfig = registerPlugin<ManagedConfigPlugin>("RN5ManagedConfig", {
  web: async () => new (await refusals()).RN5ManagedConfigWeb(),
});
export const MotionDetection = registerPlugin<MotionDetectionPlugin>("MotionDetection", {
  web: async () => new (await refusals()).MotionDetectionWeb(),
});
export const ZebraPrinter = registerPlugin<ZebraPrinterPlugin>("ZebraPrinter", {
  web: async () => new (await refusals()).ZebraPrinterWeb(),
});
export const BrantelScanner = registerPlugin<BrantelScannerPlugin>("BrantelScanner", {
  web: async () => new (await refusals()).BrantelScannerWeb(),
});
export const PushMessages = registerPlugin<PushMessagesPlugin>("PushMessages");
export const NfcReader = registerPlugin<NfcReaderPlugin>("NfcReader");
