import { type Control, type InputOptions, segmentedButtons } from "#platform";
import type { PositionScanDirection } from "#services/master-data/positions.ts";
import { getIcon } from "../icons.ts";

const directions = ["DOWN", "UP"] as const satisfies readonly PositionScanDirection[];

/** Which way slots are counted. */
export const positionScanDirectionButtons = (
  options: Pick<InputOptions<PositionScanDirection | null | undefined>, "data">,
): Control =>
  segmentedButtons<PositionScanDirection>({
    id: "direction",
    label: "zib.direction",
    ...options,
    buttons: directions.map((direction) => ({
      id: direction,
      value: direction,
      title: `zib.${direction}`,
      icon: getIcon("PositionScanDirection", direction),
    })),
  });
