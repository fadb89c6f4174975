import {
  type Action,
  actionBar,
  type BackendRequest,
  bound,
  closeDialog,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  modelOf,
  outputField,
  requestModel,
  runRequest,
  select,
  setDialogValue,
  showToast,
  type TextSource,
  text,
  vinInput,
  whileMissing,
} from "#platform";
import type { Delivery, DeliveryAction, WorkingArea } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { GateTaskStep } from "./delivery-rows.ts";
import { shortActionName } from "./presentation.ts";
import { selectedWorkingAreas } from "./working-areas.ts";

interface ArrivalValues {
  workingAreas?: WorkingArea[];
  newScanPosition?: string | null;
  selectedNewPosition?: WorkingArea | null;
}
export interface ArrivalParameters {
  delivery: DataModel<Delivery | null | undefined>;
  /** The one that is next. */
  action?: DeliveryAction;
  clientState: GateTaskStep;
}

/** For a truck that stands elsewhere than planned; at the gate it gets its waiting position here. */
export function ArrivalAtOtherPositionDialog(
  values: DialogValues<ArrivalValues>,
  parameters: ArrivalParameters,
): DialogView {
  const { workingAreas, newScanPosition, selectedNewPosition } = values;
  const mine = selectedWorkingAreas().value;
  values.workingAreas = mine.length
    ? modelOf<WorkingArea[] | undefined>(mine)
    : requestModel(DeliveryApi.getWorkingAreas({}));

  return dialogView({
    id: "delivery-arrival-at-other-position-dialog",
    header: { title: "zib.changeDestinationPosition" },
    content: [
      outputField({
        id: "delivery-supplier",
        label: "zib.message",
        value: "zib.scanNewDestinationPosition",
      }),
      vinInput({
        id: "scan-position",
        label: "zib.scan",
        data: newScanPosition,
        action: conditionalAction([newScanPosition, workingAreas], (code, areas) => {
          const scanned = areas?.findLast((area) => area.code === code);
          return scanned
            ? setDialogValue(selectedNewPosition, scanned)
            : showToast({ message: "zib.scannedPositionNotInWorkingArea", type: "ERROR" });
        }),
      }),
      select<WorkingArea>({
        id: "new-destination-position",
        label: "zib.newDestinationPosition",
        sheetTitle: "zib.chooseDestinationPosition",
        items: workingAreas,
        title: "name",
        data: selectedNewPosition,
      }),
    ],
    reads: [parameters.delivery, whileMissing(workingAreas)],
    footer: actionBar({
      id: "delivery-action-bar",
      actions: bound([parameters.delivery], (delivery) =>
        delivery ? arrivalButtons(delivery, parameters, selectedNewPosition) : [],
      ),
    }),
  });
}

function arrivalButtons(
  { key, deliveryState }: Delivery,
  { action, clientState }: ArrivalParameters,
  position: DataModel<WorkingArea | null | undefined>,
) {
  const code = position.member("code");
  const send = (request: BackendRequest<void>, done: TextSource): Action =>
    runRequest({
      request,
      onSuccess: [closeDialog(), showToast({ message: done })],
    });
  const arrive = {
    id: "confirm-arrival-at-other-pos",
    label: "zib.confirmArrival",
    primary: true,
    isEnabled: position,
    action: send(
      DeliveryApi.deliveryArrived({ key, deliveryArrivedRequest: { position: code } }),
      text("zib.confirmArrivalSuccessfull", position.member("name")),
    ),
  };
  if (clientState !== GateTaskStep.ACTIONHANDLING) return [arrive];
  if (!action) return [];
  const isOnItsWay = deliveryState === "CALLED" || deliveryState === "ATPLANT";
  return [
    isOnItsWay && arrive,
    (isOnItsWay || deliveryState === "ATPOSITION") && {
      id: "start-action-at-other-pos",
      label: text("zib.startAction", shortActionName(action)),
      isEnabled: position,
      action: send(
        DeliveryApi.deliveryActionStarted({
          key: action.key,
          deliveryActionStartedRequest: { position: code },
        }),
        text("zib.actionStartedSuccessfully", action.name),
      ),
    },
  ];
}
