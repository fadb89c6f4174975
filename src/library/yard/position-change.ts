// A unit is moved to another place. The backend may ask back before it agrees.
import {
  type Action,
  callbackAction,
  closePopover,
  conditionalAction,
  confirmation,
  type DataModel,
  type Failure,
  openPopover,
  popoverView,
  type Readable,
  reportFailure,
  runRequest,
  type Step,
  scanInput,
  setDialogValue,
} from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type HandlingUnitPositionChangeRequest,
  PositionChangeErrorCode,
} from "#services/units/unit-requests.ts";

type Change = Omit<HandlingUnitPositionChangeRequest, "driver" | "gpsCoordinates"> & {
  gpsCoordinates?: Readable<GpsCoordinates>;
};

interface PositionChange {
  unit: Pick<HandlingUnit, "key">;
  change: Change;
  onSuccess: Action;
  /** Who agrees sends the same change once more, with this code as its `confirmationCode`. */
  onOccupied: (code: PositionChangeErrorCode, failure: Failure) => Action;
  /** Keeps the driver, whom the user is asked for when the backend wants to know him. */
  driver: DataModel<string | null | undefined>;
  onRefused: (failure: Failure) => Action;
}

export const changePosition = (asked: PositionChange): Step =>
  conditionalAction([asked.driver], (driver) =>
    send(asked, driver, asked.onSuccess, (failure) => {
      const { CONFIRMOCCUPIED, DRIVERREQUIRED } = PositionChangeErrorCode;
      if (failure.code === CONFIRMOCCUPIED) return asked.onOccupied(CONFIRMOCCUPIED, failure);
      if (failure.code === DRIVERREQUIRED) return askForDriver(asked, failure);
      return [
        // He may be the reason, and then somebody else has to be named.
        !failure.unreachable && setDialogValue(asked.driver, undefined),
        asked.onRefused(failure),
      ];
    }),
  );

/** For whoever only needs to agree: an occupied place is confirmed in a question of its own. */
export const moveUnit = (asked: Omit<PositionChange, "onOccupied" | "onRefused">): Step =>
  changePosition({
    ...asked,
    onOccupied: (confirmationCode, { message }) =>
      confirmation({
        title: "zib.stock-check.confirm-blocked-position",
        message,
        onSuccess: moveUnit({ ...asked, change: { ...asked.change, confirmationCode } }),
      }),
    onRefused: reportFailure,
  });

const send = (
  { unit: { key }, change }: PositionChange,
  driver: string | null | undefined,
  onSuccess: Action,
  onError: (failure: Failure) => Action,
) =>
  runRequest({
    request: HandlingUnitApi.handlingUnitPositionChange({
      key,
      positionChangeParameter: { ...change, driver: driver || undefined },
    }),
    onSuccess,
    onError,
  });

/** The very same change goes out again with the driver. Refused, the question stays for another one. */
const askForDriver = (asked: PositionChange, { message }: Failure): Step =>
  openPopover({
    popover: () =>
      popoverView({
        id: "driver-scan-popover",
        about: { record: asked.unit },
        header: {
          title: "zib.stock-check.driver-scan.title",
          description: message || "zib.enter-driver",
        },
        content: scanInput({
          id: "scan-driver",
          label: "zib.stock-check.driver-scan.scanDriver",
          data: asked.driver,
          keepFocus: true,
          keepScannedValue: true,
          action: callbackAction(() => {
            const driver = asked.driver.value;
            const onSuccess = [closePopover(), asked.onSuccess];
            return driver && send(asked, driver, onSuccess, reportFailure);
          }),
        }),
      }),
  });
