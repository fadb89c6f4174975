// What can be done with the vehicle, each in a file of its own. The office lists which of them are there.
import {
  actionBar,
  bound,
  type Control,
  featureFlagModel,
  type Nothing,
  type Readable,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import type { VehicleDetailAction } from "#services/units/unit-requests.ts";
import { addAdHocJob } from "./add-ad-hoc-job.ts";
import { addDamage, damageOptions } from "./add-damage.ts";
import { changePosition } from "./change-position.ts";
import { editVehicleRemark } from "./edit-remark.ts";
import { moveOutAndNextVehicle, moveOutVehicle } from "./move-out.ts";
import { reserveVehicle } from "./reserve-vehicle.ts";
import type { VehicleDetailParts } from "./vehicle-detail-config.ts";
import type { VehicleAction, VehicleAtWork } from "./vehicle-detail-values.ts";

type ListedActions = readonly (readonly [keyof typeof VehicleDetailAction, VehicleAction])[];
const besideJobs: ListedActions = [
  ["AdHocJob", addAdHocJob],
  ["MoveOutVehicle", moveOutVehicle],
  ["MoveOutAndNextVehicle", moveOutAndNextVehicle],
];
const besideDetails: ListedActions = [
  ["ChangePosition", changePosition],
  ["EditVehicleRemark", editVehicleRemark],
  ["MoveOutVehicle", moveOutVehicle],
];
const besideDamages: ListedActions = [
  ["ShowDamageOptions", damageOptions],
  ["AddDamage", addDamage],
];

export type AtWork = Readable<VehicleAtWork | Nothing>;
const listed = (actions: ListedActions, parts: VehicleDetailParts, at: VehicleAtWork) =>
  actions.map(([name, action]) => parts.actions[name] && action(at));

/** Where vehicles are reserved, that comes before all else. */
export const jobActions = (id: string, parts: VehicleDetailParts, atWork: AtWork): Control =>
  actionBar({
    id,
    actions: bound(
      [atWork, featureFlagModel(FeatureFlag.VPCRESERVEHANDLINGUNITRESERVATIONENABLED)],
      (at, isReserving) => {
        if (!at) return;
        return isReserving && at.vehicle.position?.isVpcReservable
          ? [reserveVehicle(at)]
          : listed(besideJobs, parts, at);
      },
    ),
  });

export const detailActions = (parts: VehicleDetailParts, atWork: AtWork): Control =>
  actionBar({
    id: "details-action-bar",
    actions: bound([atWork], (at) => at && listed(besideDetails, parts, at)),
  });

export const damageActions = (parts: VehicleDetailParts, atWork: AtWork): Control =>
  actionBar({
    id: "damages-action-bar",
    actions: bound([atWork], (at) => at && listed(besideDamages, parts, at)),
  });
