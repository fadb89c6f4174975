import { formatDisplayName } from "#library/formatters.ts";
import { validateVin } from "#library/scanned-codes.ts";
import { beginOfflineWork } from "#library/tools/offline-switch.ts";
import { trackPosition } from "#library/yard/gps.ts";
import {
  bound,
  callbackAction,
  card,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  heading,
  observe,
  openDialog,
  setDialogValue,
  showToast,
  text,
  unlessUnsent,
  vinInput,
} from "#platform";
import { WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import type { BlocksToChoose } from "./change-lane-dialog.ts";
import { DamageListWithPositionScanDialog } from "./damage-list-with-position-scan-dialog.ts";
import { PositionScanReloadHint, reportInspection, scanWithDamageId } from "./inspection.ts";
import {
  cancelPositionScan,
  changeDirection,
  changeLane,
  changeMaxSlot,
  reportEmpty,
  scanFooter,
  scanHeader,
} from "./scan-buttons.ts";
import { resumeTracking, scanVehicle } from "./scan-steps.ts";
import { expectedHere, hasLanes, lastConfirmedCard } from "./scan-view.ts";
import {
  awaitReport,
  beginWalk,
  noteReported,
  type PositionScanParameters,
  type PositionScanValues,
  slotHere,
  walkOf,
} from "./walk.ts";

/** The walk along the lanes with a look at every vehicle: its position counts once its damages are noted. */
export function PositionScanWithDamageDialog(
  values: DialogValues<PositionScanValues>,
  parameters: PositionScanParameters & BlocksToChoose,
): DialogView {
  const { order, isMultipleBlockSelectionEnabled, selectedBlocks } = parameters;
  const walk = walkOf(values);
  const lastHu = values.lastPositionConfirmed.member("unit");
  const hasNoLastHu = bound([lastHu], (unit) => !unit);
  beginWalk(values, parameters);
  trackPosition(values, WorkflowUseCase.POSITIONSCANWITHDAMAGE);
  const endOfflineWork = beginOfflineWork();

  const confirmInspected = callbackAction(() => {
    const unit = values.selectedVin.value;
    return (
      unit && [
        showToast({
          message: text("zib.positionAndDamageConfirmedForHu", formatDisplayName(unit)),
        }),
        noteReported(values, { ...values.scannedPlace.value, unit }),
      ]
    );
  });
  const inspectsAtOnce = featureFlagModel(FeatureFlag.MULTIPLEBLOCKSELECTIONFORPOSITIONSCAN);
  observe(
    [values.selectedVin, values.scannedPlace, inspectsAtOnce],
    (unit, place, isInspectedAtOnce) =>
      unit &&
      (isInspectedAtOnce
        ? [awaitReport(values), reportInspection(place, unit, { onSuccess: confirmInspected })]
        : openDialog({
            dialog: DamageListWithPositionScanDialog,
            parameter: { vin: unit, ...place, useCase: "POSITIONSCAN", orderKey: order },
          })),
  );

  const scan = (code: string) =>
    scanVehicle(values, code, { validate: refuseInvalid, isInspectedFirst: !inspectsAtOnce.value });
  const confirmExpected = unlessUnsent(
    callbackAction(() => {
      const { unit } = slotHere(walk);
      return unit ? scan(unit.key) : reportEmpty(values);
    }),
  );
  return dialogView({
    id: scanWithDamageId,
    markForGoBackAction: true,
    onClosed: () => endOfflineWork,
    header: scanHeader(walk, [
      changeDirection(walk),
      changeMaxSlot(walk),
      cancelPositionScan(order),
      changeLane(walk, { isMultipleBlockSelectionEnabled, selectedBlocks }),
    ]),
    onShow: (isFirst, hint) => [
      resumeTracking(values),
      hint === PositionScanReloadHint.SHOW_DAMAGE_CONFIRMED &&
        showToast({ message: text("zib.damageStateConfirmedForHu", lastHu.member("key")) }),
      hint === PositionScanReloadHint.POSITION_CHANGED_DAMAGE_CONFIRMED && confirmInspected,
      !isFirst && setDialogValue(values.vin, ""),
    ],
    content: bound(
      [hasLanes(walk)],
      (isThere) =>
        isThere && [
          ...expectedHere(walk, confirmExpected),
          heading({
            id: "next-position-scan-with-damage-header",
            text: "zib.nextPositionScanWithDamage",
          }),
          vinInput({
            id: "scan-vin-position-scan-with-damages",
            label: "zib.performscan",
            data: values.vin,
            keepFocus: true,
            keepScannedValue: true,
            inTurn: "slots",
            action: conditionalAction([values.vin], (code) => code && scan(code)),
          }),
          heading({
            id: "last-confirmed-position-with-damages-header",
            text: "zib.lastConfirmedPositionAndDamages",
          }),
          lastConfirmedCard("last-scanned-vin-with-damages", values.lastPositionConfirmed, {
            hidden: hasNoLastHu,
          }),
          card({
            id: "last-hu-damages",
            title: "zib.damages",
            hidden: hasNoLastHu,
            action: conditionalAction(
              [lastHu],
              (vin) =>
                vin &&
                openDialog({
                  dialog: DamageListWithPositionScanDialog,
                  parameter: {
                    vin,
                    onlyEditDamages: true,
                    useCase: "POSITIONSCAN",
                    orderKey: order,
                  },
                }),
            ),
          }),
        ],
    ),
    footer: scanFooter(values, { order, withDamage: true, offlineSwitchEnabled: true }),
  });
}

/** What can be no VIN is not searched. */
function refuseInvalid(code: string) {
  const { failedValidation } = validateVin(code, globalValues.vinValidators.value);
  return (
    failedValidation &&
    showToast({ message: `zib.vinValidationType.${failedValidation}`, type: "ERROR" })
  );
}
