import { formatDisplayName } from "#library/formatters.ts";
import { allPositions, positionSelect } from "#library/selects.ts";
import { slotInput } from "#library/yard/slot-input.ts";
import {
  actionBar,
  callbackAction,
  closePopover,
  type DialogValues,
  openPopover,
  type PopoverView,
  popoverView,
  runRequest,
  text,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VehicleAction } from "./vehicle-detail-values.ts";

export const changePosition: VehicleAction = ({ vehicle }) => ({
  id: "change-position",
  label: "zib.vehicle-details.details.change-position.label",
  action: openPopover({
    popover: ChangePositionPopover,
    parameters: { handlingUnit: vehicle },
  }),
});

interface ChangePositionValues {
  positions?: Position[];
  selectedPosition?: Position | null;
  slot?: number | null;
}
/** The vehicle stands somewhere else than the office knows, or is to. */
export function ChangePositionPopover(
  values: DialogValues<ChangePositionValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): PopoverView {
  const { positions, selectedPosition, slot } = values;
  values.positions = allPositions();
  return popoverView({
    id: "change-position-popover",
    header: {
      title: text("zib.change-position-popover.header.title", formatDisplayName(handlingUnit)),
      description: text(
        "zib.change-position-popover.current-position.description",
        formatDisplayName(handlingUnit.position),
      ),
    },
    content: [
      positionSelect({
        id: "new-position",
        label: "zib.change-position-popover.new-position.label",
        items: positions,
        data: selectedPosition,
      }),
      slotInput({
        id: "new-slot",
        label: "zib.change-position-popover.new-slot.label",
        place: selectedPosition.member("code"),
        data: slot,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm",
          label: "zib.change-position-popover.confirm.label",
          primary: true,
          isEnabled: selectedPosition,
          useDialogValidation: true,
          action: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.changeHandlingUnitPosition({
                key: handlingUnit.key,
                request: {
                  position: selectedPosition.value!.code,
                  slot: slot.value ?? undefined,
                },
              }),
              onSuccess: closePopover(),
            }),
          ),
        },
      ],
    }),
  });
}
