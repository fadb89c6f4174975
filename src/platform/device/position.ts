import { app } from "../app.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import type { Model } from "../models/model.ts";
import { currentScope } from "../models/scope.ts";
import type { DialogValues } from "../models/values.ts";
import { SensorModel } from "./sensor-model.ts";
import type { Coordinates, GpsPosition } from "./services.ts";

const live = new SensorModel<GpsPosition>((hear) => app.around.device.watchPosition(hear));
resetAtLogout(() => live.put(undefined, "quiet"));

/** Where the device is. Empty without a fix, never a failure. */
export const gpsLocation = () => live.shown();

const defaultLifeTime = 60;
let lifeTime = defaultLifeTime;
const tracked = new WeakSet<object>();

/**
 * Keeps the position current while the dialog is open and its `isGpsEnabled` is true. `seconds` is how long a
 * fix stays good.
 */
export function startGpsTracking(
  values: DialogValues<{ isGpsEnabled?: boolean }>,
  seconds = defaultLifeTime,
) {
  lifeTime = seconds;
  if (tracked.has(values)) return;
  tracked.add(values);
  const isEnabled = values.isGpsEnabled as Model<boolean | undefined>;
  let release: (() => void) | undefined;
  const follow = () => {
    if (isEnabled.peek()) release ??= live.keep();
    else stop();
  };
  const stop = () => {
    release?.();
    release = undefined;
  };
  const forget = isEnabled.listen({ hear: follow, reacts: () => true }); // it may outlive the dialog
  follow();
  // Of the dialog, not of the content builder that may have called this: one tracker outlives its rebuilds.
  currentScope()?.surface?.scope.own(() => {
    forget();
    stop();
  });
}

/** The last fix, unless it is too old to say where the device is now. */
export function lastGpsPosition(): Coordinates | undefined {
  const coords = live.peek()?.coords;
  const isFresh = live.age() <= lifeTime * 1000;
  return isFresh && coords?.latitude && coords.longitude ? coords : undefined;
}
