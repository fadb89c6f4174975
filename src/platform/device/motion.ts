import { app } from "../app.ts";
import { SensorModel } from "./sensor-model.ts";
import type { Acceleration } from "./services.ts";

const live = new SensorModel<Acceleration>((hear) => app.around.device.watchMotion(hear));

/** How the device is shaken and held; empty where it can't feel that. */
export const accelerationModel = () => live.shown();
