// Trailers, as both builds handle them. What is said here is the phone's own.

import {
  changeTrailerPositionSearchDialog,
  confirmNewPosition,
  type NewTrailerPositionValues,
  newPositionSelect,
  type TrailerPlace,
} from "#library/trailers/change-trailer-position.ts";
import {
  TrailerReportFreeListDialog,
  TrailerReportFullListDialog,
} from "#library/trailers/report-trailer.ts";
import { trailerSearchDialog } from "#library/trailers/trailer-information.ts";
import { trailerMenuDialog } from "#library/trailers/trailer-menu.ts";
import {
  createTrailerMoveDialog,
  createTrailerMoveListDialog,
  RequestEmptyTrailerDialog,
} from "#library/trailers/trailer-orders.ts";
import {
  actionBar,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  listItem,
  openDialog,
  outputField,
  whileMissing,
} from "#platform";
import { OrderDetailDialog } from "../openers.ts";
import { ReceiveTrailerDialog } from "./receive-trailer-dialog.ts";
import { trailerTasks } from "./trailer-tasks.ts";

/**
 * Built once while the module loads, so OrderDetailDialog is read then and not when a dialog
 * opens. The menu below uses the result twice: in the list for new moves and in the trailer
 * search.
 */
const CreateTrailerMoveDialog = createTrailerMoveDialog(OrderDetailDialog);
/**
 * Supplies the row for each place found. The tapped place travels as the parameter and arrives as
 * the second argument of the dialog below. That one may stand further down because function
 * declarations are hoisted.
 */
const ChangeTrailerPositionSearchDialog = changeTrailerPositionSearchDialog((place) =>
  listItem({
    id: "trailer",
    title: place.trailerKey,
    subTitle: place.trailerPosition,
    action: openDialog({
      dialog: SelectNewTrailerPositionPopover,
      transition: "forward",
      parameter: place,
    }),
  }),
);

/** On the phone it takes the whole screen. */
function SelectNewTrailerPositionPopover(
  values: DialogValues<NewTrailerPositionValues>,
  place: TrailerPlace,
): DialogView {
  // Key and old position are shown from the place handed in, so they need no request; the reads
  // concern the positions to choose from. The closing action is passed to confirmNewPosition,
  // because here a whole dialog has to be closed and not a popover.
  return dialogView({
    id: "select-new-trailer-position-popover",
    reads: [whileMissing(values.positions)],
    header: { title: "zib.select-new-trailer-position-title" },
    content: [
      outputField({ id: "trailer", label: "zib.trailer", value: place.trailerKey }),
      outputField({
        id: "trailer-position",
        label: "zib.trailer-position",
        value: place.trailerPosition,
      }),
      newPositionSelect(values),
    ],
    footer: actionBar({
      id: "select-new-trailer-position-action",
      actions: [confirmNewPosition(values, place, closeDialog({ closeModalSession: true }))],
    }),
  });
}

/**
 * The keys are the ids in trailerTasks, so a new task needs an entry in both. The openers are
 * created while the module loads, which is why the two constants above must come first.
 */
export const TrailerMenuDialog = trailerMenuDialog(trailerTasks, {
  "create-trailer-move": openDialog({
    dialog: createTrailerMoveListDialog(CreateTrailerMoveDialog),
  }),
  "create-trailer-request": openDialog({ dialog: RequestEmptyTrailerDialog }),
  "trailer-full": openDialog({ dialog: TrailerReportFullListDialog }),
  "trailer-free": openDialog({ dialog: TrailerReportFreeListDialog }),
  "trailer-info": openDialog({ dialog: trailerSearchDialog(CreateTrailerMoveDialog) }),
  "receive-trailer": openDialog({ dialog: ReceiveTrailerDialog, transition: "root" }),
  "change-trailer-position": openDialog({
    dialog: ChangeTrailerPositionSearchDialog,
    transition: "root",
  }),
});
