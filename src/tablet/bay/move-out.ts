import type { ButtonOptions, Nothing } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { CallerContext, VehicleAction } from "./vehicle-detail-values.ts";

export const moveOutVehicle: VehicleAction = () => undefined;
export const moveOutAndNextVehicle: VehicleAction = () => undefined;

export interface NextVehicleOptions {
  /** Nothing before one has been chosen. */
  nextVehicle: HandlingUnit | undefined;
  /** The one that is moved out. */
  currentHandlingUnit: HandlingUnit;
  /** Of the list that the next one stands in. */
  callerContext: CallerContext;
  isTechnician: boolean;
}
/** For the list of vehicles while one is moved out. */
export const selectNextVehicleActions = (_: NextVehicleOptions): (ButtonOptions | Nothing)[] => [];
