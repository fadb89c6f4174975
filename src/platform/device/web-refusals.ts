// What a browser answers in the place of the native plugins. The reasons are plain texts.
import { WebPlugin } from "@capacitor/core";

const refuse = (reason: string) => (): Promise<never> => Promise.reject(reason);

export class RN5ManagedConfigWeb extends WebPlugin {
  getConfiguredServers = refuse("android only");
  getPreferences = refuse("android only");
  getRN5Config = refuse("android only");
}

/** Raises at the call itself: a caller that only waits for a failed result would not notice. */
export class MotionDetectionWeb extends WebPlugin {
  start(_options: object): never {
    throw new Error("Method not implemented.");
  }
  stop(): never {
    throw new Error("Method not implemented.");
  }
  isRunning(): never {
    throw new Error("Method not implemented.");
  }
}

const notOnWeb = refuse("Not implemented for web");

export class ZebraPrinterWeb extends WebPlugin {
  async echo<Value>(value: Value): Promise<Value> {
    console.log("ECHO", value);
    return value;
  }
  connect = notOnWeb;
  disconnect = notOnWeb;
  discover = notOnWeb;
  isConnected = notOnWeb;
  print = notOnWeb;
  printerStatus = notOnWeb;
}

export class BrantelScannerWeb extends WebPlugin {
  scan = refuse("Method not implemented. Android only!");
}
