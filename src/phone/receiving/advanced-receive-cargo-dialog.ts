import {
  emptyReceiveForm,
  initReceiveDataModels,
  initReceiveObserves,
  type ReceiveForm,
  receiveReads,
  receiveVehicleDataContent,
  startReceiveGpsTracking,
} from "#library/receiving/receive-form.ts";
import { receiveActionBar } from "#library/receiving/receive-vehicle.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type DialogView,
  dialogView,
  globalValues,
  returnToDialog,
  scanInput,
  showToast,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { receivePages } from "./receive-pages.ts";

const id = "advanced-receive-cargo-dialog";
/** The way back to the scan: the vehicle before is done. */
const nextVehicle = "CLEAR_SELECTED_VIN";

/** Takes vehicles over, one after the other. */
export function AdvancedReceiveCargoDialog(values: ReceiveForm): DialogView {
  const { scannedHandlingUnit, selectedHandlingUnit } = values;
  globalValues.globalReceivingVehicleStates.value = [];
  initReceiveDataModels(values);
  initReceiveObserves(values);
  startReceiveGpsTracking(values);
  return dialogView({
    id,
    header: { title: "zib.advanced-receive-cargo.title" },
    readonly: values.unanswered,
    markForGoBackAction: true,
    reads: receiveReads(values),
    onShow: (_, hint) => hint === nextVehicle && emptyReceiveForm(values),
    content: [
      scanInput({
        id: "handling-unit-scanned",
        label: "zib.vin",
        instruction: "zib.scanVehicle",
        data: scannedHandlingUnit,
        required: true,
        keepScannedValue: true,
        found: [selectedHandlingUnit],
        action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsReceive, values, true),
      }),
      receiveVehicleDataContent(values, receivePages),
    ],
    footer: receiveActionBar(
      values,
      receivePages,
      showToast({ message: "zib.advanced-receive.successfully-received.toast" }),
      returnToDialog({ dialogId: id, reloadHint: nextVehicle }),
    ),
  });
}
