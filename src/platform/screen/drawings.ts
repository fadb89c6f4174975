import { buttonDrawings } from "./buttons.tsx";
import { cardDrawings } from "./cards.tsx";
import { containerDrawings } from "./containers.tsx";
import { displayDrawings } from "./display.tsx";
import { addDrawings, late } from "./draw.tsx";
import { inputDrawings } from "./inputs/drawings.ts";
import { listDrawings } from "./lists.tsx";
import { rowDrawings } from "./rows.tsx";

/** Every kind of control. What brings a library comes through `late`, with its first use. */
export const addAllDrawings = () =>
  addDrawings({
    ...buttonDrawings,
    ...cardDrawings,
    ...containerDrawings,
    ...displayDrawings,
    ...inputDrawings,
    ...listDrawings,
    ...rowDrawings,
    cameraView: late(async () => (await import("../device/camera-view.tsx")).CameraView),
  });
