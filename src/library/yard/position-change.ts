// A unit is moved to another place. The backend may ask back before it agrees.
import {
  type Action,
  callbackAction,
  closePopover,
  type DataModel,
  type Failure,
  openPopover,
  popoverView,
  type Readable,
  reportFailure,
  runRequest,
  type Step,
  scanInput,
} from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type HandlingUnitPositionChangeRequest,
  PositionChangeErrorCode,
} from "#services/units/unit-requests.ts";

type Change = Omit<HandlingUnitPositionChangeRequest, "gpsCoordinates"> & {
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
  send(asked, asked.change, asked.onSuccess, (failure) => {
    const { CONFIRMOCCUPIED, DRIVERREQUIRED } = PositionChangeErrorCode;
    if (failure.code === CONFIRMOCCUPIED) return asked.onOccupied(CONFIRMOCCUPIED, failure);
    return failure.code === DRIVERREQUIRED
      ? askForDriver(asked, failure)
      : asked.onRefused(failure);
  });

const send = (
  { unit: { key } }: PositionChange,
  positionChangeParameter: Change,
  onSuccess: Action,
  onError: (failure: Failure) => Action,
) =>
  runRequest({
    request: HandlingUnitApi.handlingUnitPositionChange({ key, positionChangeParameter }),
    onSuccess,
    onError,
  });

/** The very same change goes out again with the driver. Refused, the question stays for another one. */
const askForDriver = (asked: PositionChange, { message }: Failure): Step =>
  openPopover({
    popover: () =>
      popoverView({
        id: "driver-scan-popover",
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
            return driver && send(asked, { ...asked.change, driver }, onSuccess, reportFailure);
          }),
        }),
      }),
  });
