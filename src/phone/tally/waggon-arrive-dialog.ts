/*
 * Shows a railcar with its visit, its positions and the handling units on it, and takes it in as
 * arrived. The main button opens a popover that asks for the positions, and its confirm button
 * sends the request. On success a toast appears and the popover closes, which leads back to the
 * tally's scan dialog with a reload hint. Dialog and popover share the same parameters, so the
 * keys that are sent belong to the railcar on show.
 */
import {
  actionBar,
  bound,
  callbackAction,
  closePopover,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openPopover,
  outputField,
  popoverView,
  returnToDialog,
  runRequest,
  showToast,
  textInput,
} from "#platform";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";

/**
 * With "as const" the value keeps its literal type, so a dialog that gets the hint can compare it
 * with this member instead of a loose string.
 */
export const TallyReloadHint = { RELOAD_DISPLAY_MESSAGE: "RELOAD_DISPLAY_MESSAGE" } as const;

/**
 * The railcar is a plain value, fixed when the dialog opens, while the visit is a model that can
 * change underneath. The key of the first finds its newer state in the second.
 */
interface ArrivalParameters {
  waggon: Trip;
  /** Of the tally. */
  visit: DataModel<Visit>;
}

/** The railcar of a vehicle that is to be unloaded has only just come in. */
export function WaggonArriveDialog(
  _: DialogValues<object>,
  parameters: ArrivalParameters,
): DialogView {
  const { waggon: found, visit } = parameters;
  // Follows the visit: whenever it changes, the trip with the same key is looked up again. While
  // the trips are missing, or none has that key, the railcar handed in is shown, so the fields do
  // not go blank.
  const waggon = bound(
    [visit],
    ({ trips }) => trips?.find(({ key }) => key === found.key) ?? found,
  );
  return dialogView({
    id: "waggon-arrive-dialog",
    reads: [visit],
    header: { title: "zib.waggon-arrive-dialog.title" },
    content: [
      outputField({
        id: "waggon",
        label: "zib.waggon-arrive.receive-waggon.waggon-number.label",
        value: bound([waggon], ({ wagonInformation }) => wagonInformation?.wagonNo),
      }),
      outputField({
        id: "visit",
        label: "zib.waggon-arrive.receive-waggon.visit.label",
        value: visit.member("key"),
      }),
      outputField({
        id: "waggon-position",
        label: "zib.waggon-arrive.receive-waggon.waggon-position.label",
        value: bound([waggon], ({ position }) => position?.code),
      }),
      outputField({
        id: "waggon-planned-position",
        label: "zib.waggon-arrive.receive-waggon.waggon-planned-position.label",
        value: bound([waggon], ({ loadLane }) => loadLane?.code),
      }),
      list({
        id: "handlingUnits-on-waggon",
        data: bound([waggon], ({ handlingUnits }) => handlingUnits ?? []),
        // The same text for every unit puts them all into one group, and so it serves as the
        // heading of the list.
        groupBy: () => "zib.waggon-arrive.handlingUnits-on-waggon.label",
        listItem: ({ key }) => listItem({ id: "handling-unit", title: key }),
      }),
    ],
    footer: actionBar({
      actions: [
        {
          id: "waggon-arrive",
          label: "zib.waggon-arrive.receive-waggon.button.label",
          primary: true,
          action: openPopover({
            popover: WaggonArrivePositionPopover,
            parameters,
            onSuccess: returnToDialog({
              dialogId: "tally-scan-incoming-dialog",
              reloadHint: TallyReloadHint.RELOAD_DISPLAY_MESSAGE,
            }),
          }),
        },
      ],
    }),
  });
}

/**
 * The first position is required: blanks alone are trimmed to an empty text and keep the button
 * disabled. The planned one may be missing and is then sent as "". Both are read when the button
 * is tapped, not when the popover is built. Closing belongs to the success steps, so a failed
 * request does not close it.
 */
function WaggonArrivePositionPopover(
  { position, plannedPositon }: DialogValues<{ position?: string; plannedPositon?: string }>,
  { waggon, visit }: ArrivalParameters,
) {
  return popoverView({
    id: "waggon-arrive-position-input-popover",
    header: { title: "zib.waggon-arrive.position-input-popover.title" },
    content: [
      textInput({
        id: "railcar-position-input",
        label: "zib.waggon-arrive.position-input-popover.railcar-position-input.label",
        data: position,
      }),
      textInput({
        id: "planned-position-input",
        label: "zib.waggon-arrive.position-input-popover.position-input.label",
        data: plannedPositon,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "receive-waggon-with-pos",
          label: "zib.waggon-arrive.position-input-popover.receive-waggon.label",
          primary: true,
          isEnabled: bound([position], (text) => !!text?.trim()),
          action: callbackAction(() =>
            runRequest({
              request: VisitApi.receiveTrip({
                request: {
                  visitKey: visit.value.key,
                  tripKey: waggon.key,
                  position: position.value ?? "",
                  plannedPositon: plannedPositon.value ?? "",
                },
              }),
              onSuccess: [
                showToast({ message: "zib.waggon-arrive.receive-trip.success" }),
                closePopover(),
              ],
            }),
          ),
        },
      ],
    }),
  });
}
