import {
  type Action,
  type ButtonOptions,
  type Failure,
  readAgain,
  reportFailure,
  returnToDialog,
  runRequest,
  showToast,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VehicleAtWork } from "./vehicle-detail-values.ts";

/** Whoever works where vehicles are reserved says first that this one is his. */
export function reserveVehicle({ vehicle }: VehicleAtWork): ButtonOptions {
  const asked = { vin: vehicle.key };
  const onError = (failure: Failure): Action =>
    failure.unreachable
      ? [reportFailure(failure), readAgain]
      : [
          returnToDialog(),
          showToast({ message: failure.message || "zib.serverError", type: "ERROR" }),
        ];
  return vehicle.vpcReservation
    ? {
        id: "vpc-free-handlingunit",
        label: "zib.vehicle-details.vpc-free-handlingunit.button.label",
        primary: true,
        action: runRequest({
          request: HandlingUnitApi.vpcReservationFreeHandlingUnit(asked),
          onSuccess: readAgain,
          onError,
        }),
      }
    : {
        id: "vpc-reserve-handlingunit",
        label: "zib.vehicle-details.vpc-reserve-handlingunit.button.label",
        primary: true,
        action: runRequest({
          request: HandlingUnitApi.vpcReservationReserveHandlingUnit(asked),
          onSuccess: readAgain,
          onError,
        }),
      };
}
