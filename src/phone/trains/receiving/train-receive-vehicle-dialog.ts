import { formatDisplayName } from "#library/formatters.ts";
import {
  flags,
  initReceiveDataModels,
  initReceiveObserves,
  type ReceiveForm,
  receiveReads,
  receiveVehicleDataContent,
  startReceiveGpsTracking,
} from "#library/receiving/receive-form.ts";
import { receiveActionBar } from "#library/receiving/receive-vehicle.ts";
import {
  type Action,
  type DialogView,
  dialogView,
  modelOf,
  observe,
  outputField,
  returnToDialog,
  setDialogValue,
  showToast,
  text,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { TrainInfo } from "#services/units/unit-requests.ts";
import { receivePages } from "../../receiving/receive-pages.ts";

interface TrainReceiveParameters {
  handlingUnit: HandlingUnit;
  trainInfo: TrainInfo;
  wagonPositionCode?: string;
  /** Once the user is back at his scan. */
  postReceiveActions: Action;
}

/** The vehicle stands on its wagon, and is received there. */
export function TrainReceiveVehicleDialog(
  values: ReceiveForm,
  { handlingUnit, trainInfo, wagonPositionCode, postReceiveActions }: TrainReceiveParameters,
): DialogView {
  const name = formatDisplayName(handlingUnit);
  values.trainInfo.value = trainInfo;
  values.selectedHandlingUnit.value = handlingUnit;
  initReceiveDataModels(values);
  // The form writes to that of the login, and a track is none to begin the next shift with. Until it is known whether the
  // wagon's own can be chosen, there is none: whoever is quick would receive the vehicle where it doesn't stand.
  const { value: ofLogin } = values.selectedPosition;
  const isTrackDue = wagonPositionCode && !flags.hidesDefaultInputs().value;
  values.selectedPosition = modelOf(isTrackDue ? undefined : ofLogin);
  initReceiveObserves(values);
  observe([values.positions], (positions) => {
    const track = positions?.find(({ code }) => code === wagonPositionCode);
    const chosen = track ?? values.selectedPosition.value ?? ofLogin;
    return positions && setDialogValue(values.selectedPosition, chosen);
  });
  startReceiveGpsTracking(values);
  return dialogView({
    id: "receive-vehicle-dialog",
    header: { title: "zib.receive-train.receive-vehicle.dialog.title" },
    reads: receiveReads(values),
    readonly: values.unanswered,
    markForGoBackAction: true,
    content: [
      outputField({ id: "vin", label: "zib.vin", value: name }),
      receiveVehicleDataContent(values, receivePages),
    ],
    footer: receiveActionBar(
      values,
      receivePages,
      showToast({ message: text("zib.receive-train.receive-vehicle.success.message", name) }),
      returnToDialog({ dialogId: "scan-vehicles-dialog" }),
      postReceiveActions,
    ),
  });
}
