import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  actionBar,
  callbackAction,
  closeDialog,
  closePopover,
  type DialogValues,
  type DialogView,
  dialogView,
  type PopoverView,
  popoverView,
  runRequest,
  text,
  textInput,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import {
  ReceiveTrainApi,
  type TrainVisit,
  type TrainWagon,
} from "#services/trains/receive-train-api.ts";
import { offerTracks, type TrackValues, trackSelect } from "./track-select.ts";

interface NewWagon extends TrackValues, CreatingValues {
  position?: Position | null;
  /** A text: it may begin with 0. */
  wagonNo?: string | null;
}

/** Most stand where their train does. */
export function CreateWagonDialog(
  values: DialogValues<NewWagon>,
  { visit }: { visit: TrainVisit },
): DialogView {
  const { position, wagonNo } = values;
  offerTracks(values, position, visit.position);
  return dialogView({
    id: "create-wagon-dialog",
    header: { title: "zib.receive-train.create-wagon.dialog.title" },
    reads: [whileMissing(values.positions)],
    readonly: values.unanswered,
    content: [
      trackSelect(values, position),
      textInput({
        id: "wagon-number",
        label: "zib.receive-train.wagon-number",
        data: wagonNo,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "footer",
      actions: [
        creatingButton(values, {
          id: "confirm",
          label: "zib.confirm",
          primary: true,
          useDialogValidation: true,
          create: callbackAction(
            () =>
              position.value &&
              wagonNo.value &&
              runRequest({
                request: ReceiveTrainApi.addWagon({
                  visitKey: visit.key,
                  request: { positionCode: position.value.code, wagonNo: wagonNo.value },
                }),
                onSuccess: closeDialog(),
              }),
          ),
        }),
      ],
    }),
  });
}

/** The wagon has been shunted to another track. */
export function EditWagonPopover(
  values: DialogValues<TrackValues & { selectedPosition?: Position | null }>,
  { visitKey, wagon }: { visitKey: string; wagon: TrainWagon },
): PopoverView {
  const { selectedPosition } = values;
  offerTracks(values, selectedPosition, wagon.position);
  return popoverView({
    id: "edit-wagon-popover",
    header: { title: text("zib.receive-train.edit-wagon.popover.title", wagon.wagonNo) },
    content: trackSelect(values, selectedPosition, "new-position"),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm",
          label: "zib.confirm",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(
            () =>
              selectedPosition.value &&
              runRequest({
                request: ReceiveTrainApi.editWagon({
                  visitKey,
                  wagonKey: wagon.key,
                  request: { positionCode: selectedPosition.value.code },
                }),
                onSuccess: closePopover(),
              }),
          ),
        },
      ],
    }),
  });
}
