import {
  type Action,
  type ButtonOptions,
  type Failure,
  reloadDialogValue,
  reportFailure,
  returnToDialog,
  runRequest,
  showToast,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VehicleAtWork } from "./vehicle-detail-values.ts";

/** Whoever works where vehicles are reserved says first that this one is his. */
export function reserveVehicle({ vehicle, values }: VehicleAtWork): ButtonOptions {
  const asked = { vin: vehicle.key };
  // Nothing else has changed: whoever begins to work doesn't wait for all the rest.
  const reload = reloadDialogValue(values.handlingUnit);
  const onError = (failure: Failure): Action =>
    failure.unreachable
      ? [reportFailure(failure), reload]
      : [
          returnToDialog(),
          showToast({ message: failure.message || "zib.serverError", type: "ERROR" }),
        ];
  return vehicle.vpcReservation
    ? {
        id: "vpc-free-handlingunit",
        label: "zib.vehicle-details.vpc-free-handlingunit.button.label",
        destructive: true,
        action: runRequest({
          request: HandlingUnitApi.vpcReservationFreeHandlingUnit(asked),
          onSuccess: reload,
          onError,
        }),
      }
    : {
        id: "vpc-reserve-handlingunit",
        label: "zib.vehicle-details.vpc-reserve-handlingunit.button.label",
        primary: true,
        action: runRequest({
          request: HandlingUnitApi.vpcReservationReserveHandlingUnit(asked),
          onSuccess: reload,
          onError,
        }),
      };
}
