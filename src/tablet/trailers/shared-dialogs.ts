// Trailers, as both builds handle them. What is said here is the tablet's own.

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
  closePopover,
  type DialogValues,
  openDialog,
  openPopover,
  type PopoverView,
  popoverView,
  text,
  threeColumnListItem,
} from "#platform";
import { OrderDetailDialog } from "../openers.ts";
import { trailerTasks } from "./trailer-tasks.ts";

/**
 * Made once and used by two entries of the menu below, the list of trailer moves and the trailer
 * search, so both lead to the same dialog.
 */
const CreateTrailerMoveDialog = createTrailerMoveDialog(OrderDetailDialog);
/**
 * Draws one trailer of the search result. Tapping it passes the whole `place` to the popover,
 * which needs the trailer's key and its present position. The popover can be named before its
 * declaration because function declarations are hoisted.
 */
const ChangeTrailerPositionSearchDialog = changeTrailerPositionSearchDialog((place) =>
  threeColumnListItem({
    id: "trailer",
    titleLeft: { id: "trailerKey", text: place.trailerKey },
    subtitleLeft: { id: "actualPosition", text: place.trailerPosition },
    action: openPopover({
      popover: SelectNewTrailerPositionPopover,
      parameters: place,
    }),
  }),
);

/**
 * Asks for the new position of the trailer that was tapped. `newPositionSelect` writes the choice
 * into `values`, and `confirmNewPosition` takes it from there together with `place`. The closing
 * action is passed to it and not run here, so the popover can stay open until the change is
 * through.
 */
function SelectNewTrailerPositionPopover(
  values: DialogValues<NewTrailerPositionValues>,
  place: TrailerPlace,
): PopoverView {
  // A trailer without a known position gets a title but no description, as the `&&` passes the
  // empty value on.
  return popoverView({
    id: "select-new-trailer-position-popover",
    header: {
      title: text("zib.select-new-trailer-position.popover.title", place.trailerKey),
      description:
        place.trailerPosition &&
        text("zib.select-new-trailer-position.popover.description", place.trailerPosition),
    },
    content: newPositionSelect(values),
    footer: actionBar({
      id: "select-new-trailer-position-action",
      actions: [confirmNewPosition(values, place, closePopover())],
    }),
  });
}

/**
 * Ties each task in `trailerTasks` to the dialog it opens. A task added to that list needs an
 * entry here under the same key. The dialogs are made while the module loads, so the constants
 * they use have to be declared above.
 */
export const TrailerMenuDialog = trailerMenuDialog(trailerTasks, {
  "create-trailer-move": openDialog({
    dialog: createTrailerMoveListDialog(CreateTrailerMoveDialog),
  }),
  "create-trailer-request": openDialog({ dialog: RequestEmptyTrailerDialog }),
  "trailer-full": openDialog({ dialog: TrailerReportFullListDialog }),
  "trailer-free": openDialog({ dialog: TrailerReportFreeListDialog }),
  "change-trailer-position": openDialog({ dialog: ChangeTrailerPositionSearchDialog }),
  "trailer-info": openDialog({ dialog: trailerSearchDialog(CreateTrailerMoveDialog) }),
});
