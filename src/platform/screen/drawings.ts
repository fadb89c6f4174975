import { buttonDrawings } from "./buttons.tsx";
import { cardDrawings } from "./cards.tsx";
import { containerDrawings } from "./containers.tsx";
import { displayDrawings } from "./display.tsx";
import { addDrawings, late } from "./draw.tsx";
import { inputDrawings } from "./inputs/drawings.ts";
import { listDrawings } from "./lists.tsx";
import { mediaDrawings } from "./media.tsx";
import { placeDrawings } from "./places.tsx";
import { quantityDrawings } from "./quantity.tsx";
import { rowDrawings } from "./rows.tsx";
import { sortableDrawings } from "./sortable.tsx";

/** Every kind of control. What brings a library comes through `late`, with its first use. */
export const addAllDrawings = () =>
  addDrawings({
    ...buttonDrawings,
    ...cardDrawings,
    ...containerDrawings,
    ...displayDrawings,
    ...inputDrawings,
    ...listDrawings,
    ...mediaDrawings,
    ...placeDrawings,
    ...quantityDrawings,
    ...rowDrawings,
    ...sortableDrawings,
    cameraView: late(async () => (await import("../device/camera-view.tsx")).CameraView),
    mapView: late(async () => (await import("./maps/map-view.tsx")).MapView),
  });
