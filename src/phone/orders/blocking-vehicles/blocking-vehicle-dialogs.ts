// Other vehicles stand between the driver and the one that he is to fetch.
import { positionSelect } from "#library/selects.ts";
import { lookUpUnit } from "#library/yard/look-up-unit.ts";
import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  closePopover,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  openPopover,
  outputField,
  paragraph,
  popoverView,
  requestModel,
  row,
  runRequest,
  setDialogValue,
  showToast,
  vinInput,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VinWithNewPosition } from "#services/units/unit-requests.ts";
import { openCurrentOrder } from "../../routing.ts";

type Scanned = string | null | undefined;

const findVehicle = (scanned: Scanned, onFound: (unit: HandlingUnit) => Action): Action => {
  const unknown = showToast({ message: "zib.wrong-input", type: "ERROR" });
  return scanned ? lookUpUnit({ code: scanned, onFound, onUnknown: unknown }) : unknown;
};

/** A vehicle has one new place: told again, it takes the place of the first. */
export const withNewPosition = (
  told: readonly VinWithNewPosition[],
  moved: VinWithNewPosition,
): VinWithNewPosition[] =>
  told.some(({ vin }) => vin === moved.vin)
    ? told.map((one) => (one.vin === moved.vin ? moved : one))
    : [moved, ...told];

/** The driver has put them somewhere else himself, and reports all of them together. */
export function ChangeBlockingVehiclePositionsDialog(
  values: DialogValues<{
    vin?: Scanned;
    positions?: Position[];
    newPositions?: { vinsWithNewPositions: VinWithNewPosition[] };
  }>,
): DialogView {
  const { vin, positions, newPositions } = values;
  values.positions = requestModel(MasterDataApi.getAllPositions({}));

  const askPosition = (unit: HandlingUnit) =>
    openPopover({
      popover: (popover: DialogValues<{ selectedPosition?: Position | null }>) => {
        const { selectedPosition } = popover;
        selectedPosition.value = unit.position;
        const confirm = callbackAction(() => {
          const told = newPositions.value?.vinsWithNewPositions ?? [];
          const moved = { vin: unit.key, lanePosition: selectedPosition.value!.code };
          return [
            setDialogValue(newPositions, { vinsWithNewPositions: withNewPosition(told, moved) }),
            closePopover(),
          ];
        });
        return popoverView({
          id: "new-position",
          header: { title: "zib.enter-new-position.title", description: unit.key },
          content: positionSelect({
            id: "enter-new-position",
            label: "zib.enter-new-position.label",
            items: positions,
            data: selectedPosition,
          }),
          footer: actionBar({
            id: "confirm-position",
            actions: [
              {
                id: "confirm-new-position",
                label: "zib.confirm-new-position",
                primary: true,
                isEnabled: selectedPosition,
                action: confirm,
              },
            ],
          }),
        });
      },
    });

  return dialogView({
    id: "change-vehicle-position-dialog",
    header: { title: "zib.change-position" },
    reads: [whileMissing(positions)],
    content: [
      vinInput({
        id: "vin",
        label: "zib.perform-blocking-vehicle.change-position.scan",
        data: vin,
        keepFocus: true,
        action: callbackAction(() => findVehicle(vin.value, askPosition)),
      }),
      column({
        content: bound(
          [newPositions],
          (told) => told?.vinsWithNewPositions.flatMap(movedVehicle) ?? [],
        ),
      }),
    ],
    footer: actionBar({
      id: "save-new-positions",
      actions: [
        {
          id: "save-new-positions",
          label: "zib.save-new-positions.action",
          primary: true,
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.changePositionsOfBlockingVehicles({
                newPositions: newPositions.value,
              }),
              onSuccess: [
                showToast({ message: "zib.change-vehicle-position.dialog.toast.success" }),
                closeDialog(),
                openCurrentOrder,
              ],
            }),
          ),
        },
      ],
    }),
  });
}

const movedVehicle = ({ vin, lanePosition }: VinWithNewPosition) => [
  heading({ id: "vehicles-list-label", text: "", style: "form-header" }),
  row({
    justify: "space-around",
    paddedItems: false,
    content: [
      outputField({ id: "vin", label: "zib.handlingUnit.vin.label", value: vin }),
      outputField({
        id: "new-position",
        label: "zib.handlingUnit.new-position",
        value: lanePosition,
      }),
    ],
  }),
];

/** Somebody else is sent to clear the way. */
export function MoveBlockingVehicleDialog({ vin }: DialogValues<{ vin?: Scanned }>): DialogView {
  return dialogView({
    id: "change-vehicle-position-dialog",
    header: { title: "zib.move-vehicle" },
    content: [
      paragraph({ id: "move-vehicle-description", text: "zib.move-vehicle-description" }),
      vinInput({
        id: "vin",
        label: "zib.perform-blocking-vehicle.scan",
        data: vin,
        action: callbackAction(() =>
          findVehicle(vin.value, ({ key }) =>
            runRequest({
              request: HandlingUnitApi.moveBlockingVehicle({ key }),
              onSuccess: [openCurrentOrder, closeDialog()],
            }),
          ),
        ),
      }),
    ],
  });
}
