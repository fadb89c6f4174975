// What a user does while he walks along the lanes, in both position scans.

import { whyNotDone } from "#library/orders/menu/cancel-order.ts";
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
  {
    validate,
    isInspectedFirst,
  }: { validate?: (code: string) => Action | Nothing; isInspectedFirst?: boolean } = {},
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
        awaitReport(values, isInspectedFirst),
        setDialogValue(values.scannedPlace, place),
        setDialogValue(values.scannedCode, code),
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
      { onSuccess: () => openStartDialog() },
    ),
  );
export const finishScan = (order: string): Action =>
  runRequest({
    request: ResourceApi.finishOrder({
      key: order,
      finishOrderRequest: [{ key: order, additionalFields: [] }],
    }),
    onSuccess: (answer) => {
      const refusal = whyNotDone(answer, "zib.finishNotPossible");
      return refusal ? showToast({ message: refusal, type: "ERROR" }) : openStartDialog();
    },
  });
