// A vehicle whose work is done leaves the bay. The backend keeps a position free for it while the user decides;
// that is released on every way out.
import {
  type Action,
  type ButtonOptions,
  conditionalAction,
  type Failure,
  featureFlagModel,
  type Nothing,
  noAction,
  openDialog,
  openPopover,
  reportFailure,
  returnToDialog,
  runRequest,
  type Step,
  showToast,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VehicleDetailDialog, VpcVehicleSelectionDialog } from "../openers.ts";
import { MoveOutAndNextVehiclePopover, MoveOutVehiclePopover } from "./move-out-popovers.ts";
import type { CallerContext, VehicleAction } from "./vehicle-detail-values.ts";

/** Whatever it answers, the way goes on. */
const release = ({ key }: HandlingUnit, { code }: Position): Step =>
  runRequest({
    request: HandlingUnitApi.clearPlannedPositionForHandlingUnit({
      huKey: key,
      positionKey: code,
    }),
    isByItself: true,
    onError: noAction,
  });

/** All are taken. */
const noPosition = showToast({ message: "zib.noPositions", type: "ERROR" });

export const moveOutVehicle: VehicleAction = ({ vehicle }) => ({
  id: "move-out-vehicle",
  label: "zib.vehicle-details.move-out-vehicle.label",
  primary: true,
  action: runRequest({
    request: HandlingUnitApi.getNextPositionAfterVpc({ vin: vehicle.key }),
    isByItself: true,
    onSuccess: (answer) => {
      if (!answer?.nextPosition) return noPosition;
      const { nextPosition, possiblePositions } = answer;
      return openPopover({
        popover: MoveOutVehiclePopover,
        parameters: { handlingUnit: vehicle, nextPosition, possiblePositions },
        givesBack: true,
        onSuccess: [returnToDialog(), release(vehicle, nextPosition)],
        onError: release(vehicle, nextPosition),
      });
    },
  }),
});

export const moveOutAndNextVehicle: VehicleAction = ({ vehicle, isTechnician }) => ({
  id: "move-out-and-next-vehicle",
  label: "zib.vehicle-details.move-out-and-next-vehicle.button.label",
  primary: true,
  action: openDialog({
    dialog: VpcVehicleSelectionDialog,
    parameter: { currentHandlingUnit: vehicle, isMoveOutAndNextVin: true, isTechnician },
  }),
});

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
export const selectNextVehicleActions = ({
  nextVehicle,
  ...others
}: NextVehicleOptions): (ButtonOptions | Nothing)[] => [
  {
    id: "select-vehicle",
    label: "zib.vpc-vehicle-selection-dialog.select-vehicle.button.label",
    primary: true,
    isEnabled: !!nextVehicle,
    action: nextVehicle && planExchange({ nextVehicle, ...others }),
  },
];

type Exchange = NextVehicleOptions & { nextVehicle: HandlingUnit };

const planExchange = (exchange: Exchange): Step =>
  conditionalAction(
    [featureFlagModel(FeatureFlag.VPCRESERVEHANDLINGUNITRESERVATIONENABLED)],
    (isReserving) => {
      const { currentHandlingUnit, nextVehicle } = exchange;
      const asked = { vin: nextVehicle.key };
      const free =
        isReserving &&
        runRequest({
          request: HandlingUnitApi.vpcReservationFreeHandlingUnit(asked),
          isByItself: true,
          onError: noAction,
        });
      const reserved = (position: Position, onSuccess: Action) =>
        runRequest({
          request: HandlingUnitApi.vpcReservationReserveHandlingUnit(asked),
          isByItself: true,
          isTakenBack: true,
          onSuccess,
          onError: (failure: Failure) => [
            release(currentHandlingUnit, position),
            reportFailure(failure),
            failure.unreachable && free,
          ],
        });
      return runRequest({
        request: HandlingUnitApi.getNextPositionAfterVpcNearHandlingUnit({
          vin: currentHandlingUnit.key,
          nextvin: nextVehicle.key,
        }),
        isByItself: true,
        onSuccess: (answer) => {
          if (!answer?.nextPosition) return noPosition;
          const { nextPosition } = answer;
          const confirm = confirmExchange(exchange, nextPosition, [
            release(currentHandlingUnit, nextPosition),
            free,
          ]);
          return isReserving ? reserved(nextPosition, confirm) : confirm;
        },
      });
    },
  );

function confirmExchange(exchange: Exchange, nextPosition: Position, giveBack: Action): Step {
  const { currentHandlingUnit, nextVehicle } = exchange;
  let isUnanswered = false;
  const goOn = [openNextVehicle(exchange), release(currentHandlingUnit, nextPosition)];
  return openPopover({
    popover: MoveOutAndNextVehiclePopover,
    parameters: {
      oldVin: currentHandlingUnit,
      nextVin: nextVehicle,
      nextPositionResponse: { nextPosition },
      onFailure: ({ unreachable }) => {
        isUnanswered ||= !!unreachable;
      },
    },
    givesBack: true,
    onSuccess: goOn,
    // The next vehicle stays reserved when it has been fetched after all: the finished one tells by its place.
    onError: () =>
      isUnanswered
        ? conditionalAction(
            [HandlingUnitApi.getHandlingUnit({ key: currentHandlingUnit.key })],
            (finished) => (finished?.position?.code === nextPosition.code ? goOn : giveBack),
          )
        : giveBack,
  });
}

/** In the place of the finished one, so that no step back leads there. */
const openNextVehicle = ({ nextVehicle, callerContext, isTechnician }: Exchange): Action => [
  returnToDialog({ dialogId: "vehicle-detail" }),
  openDialog({
    dialog: VehicleDetailDialog,
    transition: "replace",
    parameter: { handlingUnit: nextVehicle, callerContext, isTechnician },
  }),
];
