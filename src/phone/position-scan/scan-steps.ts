// What a user does while he walks along the lanes, in both position scans.

import { refusalOf, refusalText } from "#library/commands.ts";
import { isGpsTracking } from "#library/yard/gps.ts";
import {
  createValidatedVehicleAction,
  createVehicleHandlingUnit,
  ownUnitScan,
} from "#library/yard/unit-scan.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  featureFlagModel,
  globalValues,
  modelOf,
  type Nothing,
  openStartDialog,
  playFeedback,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { giveBack } from "../orders/shared-dialogs.ts";
import { awaitReport, type PositionScanValues, slotHere, walkOf } from "./walk.ts";

type Values = DialogValues<PositionScanValues>;

export const resumeTracking = (values: Values): Action =>
  conditionalAction(
    [isGpsTracking()],
    (isTracked) => isTracked && setDialogValue(values.isGpsEnabled, true),
  );

/**
 * Looks for the vehicle that stands here, by its code. `selectedVin` gets it, be it found, chosen among
 * several, or new.
 */
export const scanVehicle = (
  values: Values,
  code: string,
  validate?: (code: string) => Action | Nothing,
): Action =>
  conditionalAction(
    [
      featureFlagModel(FeatureFlag.CREATEHUFORPOSITIONSCAN),
      featureFlagModel(FeatureFlag.VINVALIDATION),
      isGpsTracking(),
    ],
    (creationOfHuAllowed, isVinValidation, isTracked) => {
      const place = slotHere(walkOf(values));
      if (!place.slot) return playFeedback({ sound: "ERROR" });
      const { vin, selectedVin } = values;
      const create = (key: string) =>
        isVinValidation
          ? createValidatedVehicleAction(
              { vin, selectedVin, vinValidators: globalValues.vinValidators },
              { key },
              isTracked,
            )
          : createVehicleHandlingUnit({ selectedVin }, { key }, isTracked);
      return [
        awaitReport(values),
        setDialogValue(values.scannedPlace, place),
        ownUnitScan({
          scanned: modelOf(code),
          selected: selectedVin,
          search: (key) => HandlingUnitApi.searchHandlingUnitsPositionScan({ key }),
          validate,
          onMissing: creationOfHuAllowed ? create : undefined,
        }),
      ];
    },
  );

export const cancelScan = (order: string): Action =>
  conditionalAction([ResourceApi.getOrder({ key: order })], (orders) =>
    giveBack(
      { key: order, cancelReasons: orders?.[0]?.cancelReasons },
      { onSuccess: (answer) => endUnlessRefused(answer, "zib.cancelNotPossible") },
    ),
  );
export const finishScan = (order: string): Action =>
  runRequest({
    request: ResourceApi.finishOrder({
      key: order,
      finishOrderRequest: [{ key: order, additionalFields: [] }],
    }),
    onSuccess: (answer) => endUnlessRefused(answer, "zib.finishNotPossible"),
  });
/** The scan is over, unless the backend has kept its order open. */
function endUnlessRefused(answer: OrderCommandAnswer | null, sentence: string): Action {
  const refusal = refusalOf(answer, "results");
  return refusal
    ? showToast({ message: refusalText(sentence, refusal), type: "ERROR" })
    : openStartDialog();
}
