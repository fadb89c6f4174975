import { Geolocation } from "@capacitor/geolocation";
import { log } from "../feedback.ts";
import { MotionDetection } from "./plugins.ts";
import type { DeviceServices } from "./services.ts";

type Watch<Name extends "watchPosition" | "watchMotion"> = (
  hear: Parameters<DeviceServices[Name]>[0],
) => Promise<() => unknown>;

/** In a browser the plugin fetches a part of itself with its first use. */
export const fetchSensors = () => Geolocation.checkPermissions();

export const watchPosition: Watch<"watchPosition"> = async (hear) => {
  const options = { enableHighAccuracy: true, maximumAge: 5_000 };
  const id = await Geolocation.watchPosition(options, (position, error) => {
    if (!position) return log.info(`No position: ${error?.message ?? error}`);
    // A browser's own record can't be sent: its members are no members of its own.
    const { latitude, longitude, accuracy } = position.coords;
    hear({ coords: { latitude, longitude, accuracy } });
  });
  return () => Geolocation.clearWatch({ id });
};

/** By the plugin where there is one, else as browsers tell it. */
export const watchMotion: Watch<"watchMotion"> = async (hear) => {
  try {
    const listening = await MotionDetection.addListener("motion", hear);
    await MotionDetection.start({});
    return () => Promise.all([listening.remove(), MotionDetection.stop()]);
  } catch {
    const stop = new AbortController();
    const onMotion = ({ accelerationIncludingGravity: felt }: DeviceMotionEvent) => {
      if (felt?.x != null) hear({ x: felt.x, y: felt.y ?? 0, z: felt.z ?? 0 });
    };
    addEventListener("devicemotion", onMotion, stop);
    return () => stop.abort();
  }
};
