export interface Coordinates {
  latitude: number;
  longitude: number;
  /** Metres. */
  accuracy?: number;
}
/** A fix of the device's position. */
export interface GpsPosition {
  coords: Coordinates;
}
/** Metres per second squared, gravity included. */
export interface Acceleration {
  x: number;
  y: number;
  z: number;
}

/**
 * What a handheld, phone or tablet can do beside showing pages. Whatever it lacks stays silent: nothing waits for
 * a position, a tag or a sensor.
 */
export interface DeviceServices {
  /** Where the page came from. The backend is there, too, unless the user has chosen another one. */
  readonly origin: string;
  /** The server no longer has the files of this release: another one has come since the app was opened. */
  hasNewRelease(): Promise<boolean>;
  /** Tells every fix until the returned function is called. */
  watchPosition(hear: (position: GpsPosition) => void): () => void;
  watchMotion(hear: (acceleration: Acceleration) => void): () => void;
  /** While it is on, the text of every tag arrives as a scan. */
  setNfcReaderActive(isActive: boolean): void;
  /** With a scanner that is built in; nothing when the user has given up. Rejects when there is none. */
  readCode(): Promise<string | undefined>;
  /** Scaled down, as a data address; nothing when the user has given up. */
  takePhoto(): Promise<string | undefined>;
  /** Rejects when the label could not be printed. */
  print(label: string): Promise<unknown>;
  /** In a window or an app of its own, which can't reach this one. */
  open(address: string): void;
  /** Entries that the company has put on its devices. */
  managedServers(): Promise<readonly unknown[]>;
}

/** For tests, and for a page that has no device to show. */
export const noServices: DeviceServices = {
  origin: "",
  hasNewRelease: async () => false,
  watchPosition: () => () => {},
  watchMotion: () => () => {},
  setNfcReaderActive() {},
  readCode: () => Promise.reject("There is no scanner"),
  takePhoto: async () => undefined,
  print: () => Promise.reject("There is no printer"),
  open() {},
  managedServers: async () => [],
};
