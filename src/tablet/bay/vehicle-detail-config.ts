// What the office may want to see at a bay. The detail offers what it lists for the vehicle, and nothing else.
import { buildDialogConfig, type DialogConfig } from "#library/dialog-config.ts";
import { bound, type DataModel, jointLoad, type Readable } from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import {
  VehicleDetailAction,
  VehicleDetailControl,
  VehicleDetailTab,
} from "#services/units/unit-requests.ts";

export type VehicleDetailParts = DialogConfig<
  typeof VehicleDetailAction,
  typeof VehicleDetailTab,
  typeof VehicleDetailControl
>;

const defaultVehicleDetailConfig: DialogConfiguration = {
  tabs: ["OpenJobs", "OtherJobs", "Details", "Damages"],
  actions: ["StartStopJob", "CompleteJob", "ShowJobDetail", "ShowAllParts", "ChangePosition"],
};

/** Without an answer the usual parts are there. */
export const partsOf = (answer: DialogConfiguration | null | undefined): VehicleDetailParts =>
  buildDialogConfig(
    answer ?? defaultVehicleDetailConfig,
    VehicleDetailAction,
    VehicleDetailTab,
    VehicleDetailControl,
  );

/** Nothing as long as the first answer is on its way: what is not listed must not even flash up. */
export function shownParts(
  config: DataModel<DialogConfiguration | undefined>,
): Readable<VehicleDetailParts | undefined> {
  let isAsked = true;
  // An empty answer is one, too. What it stands for stays while the page is read again.
  const known = bound([config, jointLoad(config)], (answer, load) => {
    isAsked &&= load === "loading";
    return answer ?? (isAsked ? undefined : defaultVehicleDetailConfig);
  });
  return bound([known], (answer) => answer && partsOf(answer));
}
