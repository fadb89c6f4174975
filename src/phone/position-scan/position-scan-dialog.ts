import { trackPosition } from "#library/yard/gps.ts";
import {
  bound,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  observe,
  vinInput,
} from "#platform";
import { WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import {
  cancelPositionScan,
  changeDirection,
  changeLane,
  changeMaxSlot,
  scanFooter,
  scanHeader,
} from "./scan-buttons.ts";
import { resumeTracking, scanVehicle } from "./scan-steps.ts";
import { expectedHere, hasLanes, lastConfirmedCard } from "./scan-view.ts";
import {
  beginWalk,
  type PositionScanParameters,
  type PositionScanValues,
  report,
  slotHere,
  walkOf,
} from "./walk.ts";

/** An inventory: which vehicle stands in which slot, lane after lane. */
export function PositionScanDialog(
  values: DialogValues<PositionScanValues>,
  parameters: PositionScanParameters,
): DialogView {
  const { order } = parameters;
  const walk = walkOf(values);
  beginWalk(values, parameters);
  trackPosition(values, WorkflowUseCase.POSITIONSCAN);
  observe(
    [values.selectedVin, values.scannedPlace],
    (unit, place) => unit && report(values, { ...place, unit }),
  );
  const confirm = callbackAction(() => report(values, slotHere(walk)));
  return dialogView({
    id: "position-scan",
    header: scanHeader(walk, [
      changeDirection(walk),
      changeLane(walk),
      changeMaxSlot(walk),
      cancelPositionScan(order),
    ]),
    onShow: () => resumeTracking(values),
    content: bound(
      [hasLanes(walk)],
      (isThere) =>
        isThere && [
          ...expectedHere(walk, confirm),
          heading({ id: "next-position-scan-header", text: "zib.nextPositionScan" }),
          vinInput({
            id: "scan-vin",
            label: "zib.performscan",
            data: values.vin,
            keepFocus: true,
            keepScannedValue: true,
            inTurn: "slots",
            action: conditionalAction([values.vin], (code) => code && scanVehicle(values, code)),
          }),
          heading({ id: "last-confirmed-position-header", text: "zib.lastConfirmedPosition" }),
          lastConfirmedCard("last-scanned-vin", values.lastPositionConfirmed),
        ],
    ),
    footer: scanFooter(values, { order }),
  });
}
