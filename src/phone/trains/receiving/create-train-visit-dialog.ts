import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  reportFailure,
  requestModel,
  runRequest,
  textInput,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ReceiveTrainApi } from "#services/trains/receive-train-api.ts";
import { offerTracks, type TrackValues, trackSelect } from "./track-select.ts";

interface NewVisit extends TrackValues, CreatingValues {
  carriers?: Organization[];
  carrier?: Organization | null;
  position?: Position | null;
  trainNo?: string | null;
}

/** A train has come in that nobody has announced. */
export function CreateTrainVisitDialog(
  values: DialogValues<NewVisit>,
  { postCreateAction }: { postCreateAction: (visitKey: string) => Action },
): DialogView {
  const { carrier, position, trainNo } = values;
  values.carriers = requestModel(ReceiveTrainApi.getTrainCarriers({}));
  offerTracks(values, position, undefined);
  return dialogView({
    id: "create-visit-dialog",
    header: { title: "zib.receive-train.create-visit.dialog.title" },
    reads: [whileMissing(values.carriers), whileMissing(values.positions)],
    readonly: values.unanswered,
    content: [
      catalogueSelect<Organization>({
        id: "carrier",
        label: "zib.receive-train.carrier",
        items: values.carriers,
        data: carrier,
        required: true,
      }),
      trackSelect(values, position),
      textInput({
        id: "train-number",
        label: "zib.receive-train.train-number",
        data: trainNo,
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
              carrier.value &&
              position.value &&
              trainNo.value &&
              runRequest({
                request: ReceiveTrainApi.addTrainVisit({
                  request: {
                    carrierCode: carrier.value.code,
                    positionCode: position.value.code,
                    trainNo: trainNo.value,
                  },
                }),
                onSuccess: (answer) =>
                  answer?.visitKey
                    ? [closeDialog(), postCreateAction(answer.visitKey)]
                    : reportFailure({ message: "zib.serverError" }),
              }),
          ),
        }),
      ],
    }),
  });
}
