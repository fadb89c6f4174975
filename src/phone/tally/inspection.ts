// The way from the tally to the inspection of a vehicle, and back.
import type { TallyScan } from "#library/visits/tally-scan.ts";
import {
  type Action,
  type DataModel,
  globalValues,
  observe,
  openDialog,
  setDialogValue,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { InspectionOrderDialog } from "../openers.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** Inspected just now: the tally that has asked for it goes on with this vehicle. */
    inspectionOrderVin?: HandlingUnit;
  }
}

export interface InspectionOrderParameters {
  selectedHandlingUnit: DataModel<HandlingUnit | null | undefined>;
  vinInformationView: boolean;
  allOrders: boolean;
  /** Of the dialog that it returns to. */
  dialogId: string;
  /** To begin with. */
  orderKey?: string;
}
export const inspectUnit = (
  selectedHandlingUnit: InspectionOrderParameters["selectedHandlingUnit"],
  dialogId: string,
): Action =>
  openDialog({
    dialog: InspectionOrderDialog,
    parameter: { selectedHandlingUnit, dialogId, vinInformationView: false, allOrders: false },
  });

export function resumeAfterInspection(scan: Pick<TallyScan, "resume">) {
  const { inspectionOrderVin } = globalValues;
  observe(
    [inspectionOrderVin],
    (unit) => unit && [setDialogValue(inspectionOrderVin, undefined), scan.resume(unit)],
  );
}
