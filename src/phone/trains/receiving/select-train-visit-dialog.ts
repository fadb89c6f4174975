import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import {
  type Action,
  actionBar,
  callbackAction,
  closePopover,
  type DialogValues,
  type DialogView,
  dialogView,
  hiddenUnlessRight,
  list,
  listItem,
  momentText,
  openDialog,
  openPopover,
  type PopoverView,
  popoverView,
  requestModel,
  runRequest,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ReceiveTrainApi, type TrainVisit } from "#services/trains/receive-train-api.ts";
import { CreateTrainVisitDialog } from "./create-train-visit-dialog.ts";
import { offerTracks, type TrackValues, trackSelect } from "./track-select.ts";
import { WagonOverviewDialog } from "./wagon-overview-dialog.ts";

type Values = DialogValues<{ visits?: TrainVisit[] }>;

/** Which train is to be received? */
export function SelectTrainVisitDialog(values: Values): DialogView {
  values.visits = requestModel(ReceiveTrainApi.getRTVisits({}));
  return dialogView({
    id: "select-train-visit-dialog",
    header: { title: "zib.receive-train.select-train-visit.dialog.title" },
    reads: [values.visits],
    content: list<TrainVisit>({
      id: "visit-list",
      data: values.visits,
      listItem: (visit, index) =>
        listItem({
          id: "visit",
          timeInfo: momentText(visit.arrival),
          identifier: displayNameOf(visit.position),
          title: formatDisplayName(visit),
          tags: [
            {
              id: `visit-status-${index}`,
              value: visit.status,
              color: getColor("VisitStatus", visit.status),
            },
          ],
          action: openTrainVisit(visit),
        }),
    }),
    footer: actionBar({
      id: "footer",
      hidden: hiddenUnlessRight("ZIB.YMT.RECEIVE_TRAIN.CREATE_VISIT"),
      actions: [
        {
          id: "create-visit",
          label: "zib.receive-train.create-visit.dialog.title",
          action: openDialog({
            dialog: CreateTrainVisitDialog,
            transition: "modal",
            parameter: { postCreateAction: openWagonOverview },
          }),
        },
      ],
    }),
  });
}

const openWagonOverview = (visitKey: string): Action =>
  openDialog({ dialog: WagonOverviewDialog, parameter: { visitKey } });

/** Of a train that has only just come in, somebody must say where it stands. */
const openTrainVisit = (visit: TrainVisit): Action =>
  visit.status === "ANNOUNCED" || visit.status === "ARRIVED"
    ? openPopover({
        popover: ConfirmVisitOperationalPopover,
        parameters: { visit },
        onSuccess: openWagonOverview(visit.key),
      })
    : openWagonOverview(visit.key);

function ConfirmVisitOperationalPopover(
  values: DialogValues<TrackValues & { position?: Position | null }>,
  { visit }: { visit: TrainVisit },
): PopoverView {
  const { position } = values;
  offerTracks(values, position, visit.position);
  return popoverView({
    id: "confirm-visit-operational-popover",
    header: {
      title: "zib.receive-train.confirm-visit-operational.popover.title",
      description: formatDisplayName(visit),
    },
    content: trackSelect(values, position),
    footer: actionBar({
      id: "footer",
      actions: [
        {
          id: "confirm",
          label: "zib.confirm",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(
            () =>
              position.value &&
              runRequest({
                request: ReceiveTrainApi.setVisitOperational({
                  visitKey: visit.key,
                  request: { positionCode: position.value.code },
                }),
                onSuccess: closePopover(),
              }),
          ),
        },
      ],
    }),
  });
}
