import {
  emptyReceiveForm,
  initReceiveDataModels,
  initReceiveObserves,
  type ReceiveForm,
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
  setDialogValue,
  showToast,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { AdvancedReceiveReloadHint } from "./next-vehicle.ts";
import { receivePages } from "./receive-pages.ts";

const id = "advanced-receive-cargo-dialog";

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
    onShow: (_, reloadHint) =>
      reloadHint === AdvancedReceiveReloadHint.CLEAR_SELECTED_VIN && emptyReceiveForm(values),
    content: [
      scanInput({
        id: "handling-unit-scanned",
        label: "zib.vin",
        data: scannedHandlingUnit,
        required: true,
        keepScannedValue: true,
        action: [
          // While nobody knows what was scanned, the vehicle before must not be received in its place.
          setDialogValue(selectedHandlingUnit, undefined),
          scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsReceive, values, true),
        ],
      }),
      receiveVehicleDataContent(values, receivePages),
    ],
    footer: receiveActionBar(
      values,
      receivePages,
      showToast({ message: "zib.advanced-receive.successfully-received.toast" }),
      returnToDialog({ dialogId: id, reloadHint: AdvancedReceiveReloadHint.CLEAR_SELECTED_VIN }),
    ),
  });
}
