import { app } from "../app.ts";
import { resetAtLogout } from "../dialogs/session.ts";
import { Cell, type DataModel, type Model } from "../models/model.ts";
import { currentScope } from "../models/scope.ts";
import type { DialogValues } from "../models/values.ts";
import type { Coordinates, GpsPosition } from "./services.ts";

/** Listens to the device only while somebody shows, observes or tracks it. */
class LivePosition extends Cell<GpsPosition | undefined> {
  #keepers = 0;
  #stop = () => {};
  heardAt = 0;

  override keep() {
    if (!this.#keepers++)
      this.#stop = app.around.device.watchPosition((position) => {
        this.heardAt = app.clock.now();
        this.put(position, "answer");
      });
    return () => {
      if (!--this.#keepers) this.#stop();
    };
  }
}
const live = new LivePosition(undefined, true);
resetAtLogout(() => live.put(undefined, "quiet"));

/** Where the device is. Empty without a fix, never a failure. */
export function gpsLocation(): DataModel<GpsPosition | undefined> {
  currentScope()?.own(live.keep());
  return live;
}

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
  isEnabled.listen({ hear: follow, reacts: () => true });
  follow();
  // Of the dialog, not of the content builder that may have called this: one tracker outlives its rebuilds.
  currentScope()?.surface?.scope.own(stop);
}

/** The last fix, unless it is too old to say where the device is now. */
export function lastGpsPosition(): Coordinates | undefined {
  const coords = live.peek()?.coords;
  const isFresh = app.clock.now() - live.heardAt <= lifeTime * 1000;
  return isFresh && coords?.latitude && coords.longitude ? coords : undefined;
}
