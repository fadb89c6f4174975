// Where an order ends: scanned or chosen from a list, with or without a slot.
import {
  type Control,
  callbackAction,
  type DataModel,
  type InputOptions,
  modelOf,
  type Readable,
  scanInput,
  setDialogValue,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { refuseScan } from "../../commands.ts";
import { parseScannedPosition } from "../../scanned-codes.ts";
import { positionSelect } from "../../selects.ts";
import { slotInput } from "../../yard/slot-input.ts";

export interface EndChoice {
  positions: Readable<Position[] | undefined>;
  position: DataModel<Position | null | undefined>;
  slot: DataModel<number | null | undefined>;
}

/** A scan fills position and slot at once: "A12-7". `isAlone`: no list says which position it is. */
export function positionScan(
  { positions, position, slot }: EndChoice,
  { isAlone = false } = {},
): Control {
  const scanned = modelOf<string | null | undefined>("");
  return scanInput({
    id: "end-position-scan",
    label: "zib.newEndPosition",
    data: scanned,
    keepScannedValue: isAlone,
    found: isAlone ? [position, slot] : [],
    action: callbackAction(() => {
      const found = parseScannedPosition(scanned.value, positions.value);
      return found.position
        ? [setDialogValue(position, found.position), setDialogValue(slot, found.slot)]
        : refuseScan("bxl.actionScan.unknownValue");
    }),
  });
}
export const endPositionSelect = ({ positions, position }: EndChoice): Control =>
  positionSelect({
    id: "end-position-select",
    label: "zib.newEndPosition",
    items: positions,
    data: position,
    required: true,
  });
export const endSlotInput = (
  { position, slot }: Omit<EndChoice, "positions">,
  options: Pick<InputOptions<unknown>, "hidden" | "required">,
): Control =>
  slotInput({
    id: "end-slot",
    label: "zib.newEndSlot",
    place: position.member("code"),
    data: slot,
    ...options,
  });
