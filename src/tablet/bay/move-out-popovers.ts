import { displayVin, formatDisplayName, formatPosition } from "#library/formatters.ts";
import { slotInput } from "#library/yard/slot-input.ts";
import {
  actionBar,
  bound,
  type Control,
  callbackAction,
  closePopover,
  column,
  type DialogValues,
  type Failure,
  type Glyph,
  iconView,
  type PopoverView,
  popoverView,
  reportFailure,
  row,
  runRequest,
  select,
  showToast,
  sideBySideColumns,
  type TextSource,
  textInput,
  textLabel,
} from "#platform";
import { type Position, PositionType } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { NextPositionAfterVpcAnswer } from "#services/units/unit-requests.ts";

interface MoveOutVehicleValues {
  nextPosition?: Position | null;
  possiblePositions?: Position[];
  nextPositionSlot?: number | null;
}
/** The user may choose another one of the positions that the backend allows. */
export function MoveOutVehiclePopover(
  values: DialogValues<MoveOutVehicleValues>,
  {
    handlingUnit,
    nextPosition: proposed,
    possiblePositions,
  }: NextPositionAfterVpcAnswer & { handlingUnit: HandlingUnit },
): PopoverView {
  const { nextPosition, nextPositionSlot } = values;
  nextPosition.value = proposed;
  nextPositionSlot.value = proposed.slot || undefined; // 0 stands for none
  values.possiblePositions.value = possiblePositions ?? [proposed];
  return popoverView({
    id: "move-out-vehicle-popover",
    header: { title: "zib.vehicle-details.move-out-vehicle-popover.title" },
    content: [
      select<Position>({
        id: "next-position",
        label: "zib.vehicle-details.move-out-vehicle-popover.next-position.label",
        items: values.possiblePositions,
        title: formatDisplayName,
        data: nextPosition,
        required: true,
      }),
      slotInput({
        id: "next-position-slot",
        label: "zib.vehicle-details.move-out-vehicle-popover.next-position-slot.label",
        place: nextPosition.member("code"),
        data: nextPositionSlot,
        hidden: bound([nextPosition], (position) => position?.type !== PositionType.Lane),
      }),
    ],
    footer: actionBar({
      id: "move-out-vehicle-action-bar",
      actions: [
        {
          id: "confirm",
          label: "zib.vehicle-details.move-out-vehicle-popover.confirm.label",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.handlingUnitPositionChange({
                key: handlingUnit.key,
                positionChangeParameter: placeIn(nextPosition.value, nextPositionSlot.value),
              }),
              onSuccess: closePopover(),
            }),
          ),
        },
      ],
    }),
  });
}
const placeIn = (position: Position | null | undefined, slot: number | null | undefined) => ({
  newPosition: position?.code,
  ...(slot ? { newSlot: String(slot) } : {}),
});

export interface MoveOutAndNextVehicleParameters {
  /** The finished vehicle. */
  oldVin: HandlingUnit;
  nextVin: HandlingUnit;
  nextPositionResponse: Pick<NextPositionAfterVpcAnswer, "nextPosition">;
  onFailure: (failure: Failure) => void;
}
/** Where the finished vehicle goes, and where the next one is picked up. */
export function MoveOutAndNextVehiclePopover(
  _: DialogValues<object>,
  { oldVin, nextVin, nextPositionResponse, onFailure }: MoveOutAndNextVehicleParameters,
): PopoverView {
  const { nextPosition } = nextPositionResponse;
  return popoverView({
    id: "move-out-and-next-vehicle-popover",
    header: {
      title: "zib.move-out-and-next-vehicle-popover.header.title",
      description: "zib.move-out-and-next-vehicle-popover.header.description",
    },
    content: sideBySideColumns({
      content: [
        vehicleWay(
          "old-vin",
          "unload",
          "zib.move-out-and-next-vehicle-popover.old-vin.title",
          oldVin,
          {
            position: nextPosition,
            slot: nextPosition.slot,
          },
        ),
        vehicleWay(
          "new-vin",
          "load",
          "zib.move-out-and-next-vehicle-popover.next-vin.title",
          nextVin,
          nextVin,
        ),
      ],
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "submit-next-vehicle-pick-up",
          label: "zib.move-out-and-next-vehicle-popover.confirm-next-vehicle-pick-up.button.label",
          primary: true,
          action: runRequest({
            request: HandlingUnitApi.vpcVehicleExchange({
              request: {
                positionAfterVpc: nextPosition,
                currentHuKey: oldVin.key,
                nextHuKey: nextVin.key,
              },
            }),
            onSuccess: [
              closePopover(),
              showToast({
                message:
                  "zib.move-out-and-next-vehicle-popover.confirm-next-vehicle-pick-up.toast.success.message",
              }),
            ],
            onError: (failure) => {
              onFailure(failure);
              return reportFailure(failure);
            },
          }),
        },
      ],
    }),
  });
}

const vehicleWay = (
  id: string,
  glyph: Glyph,
  title: TextSource,
  vehicle: HandlingUnit,
  place: Pick<HandlingUnit, "position" | "slot">,
): Control =>
  column({
    align: "center",
    content: [
      textLabel({ text: title }),
      row({
        align: "center",
        justify: "center",
        content: [
          iconView({ id: `${id}-icon`, glyph, color: "light-grey" }),
          textInput({
            id,
            label: displayVin(vehicle),
            preset: formatPosition(place),
            readonly: true,
          }),
        ],
      }),
    ],
  });
