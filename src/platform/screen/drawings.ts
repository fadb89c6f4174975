import signs from "../../assets/icons.svg?raw";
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
import "./styles/index.css";
import "./styles/work.css";

/** The signs stand in the page once; every icon refers to its own. The login form has none. */
function addSigns() {
  if (document.getElementById("signs")) return;
  const place = document.createElement("div");
  place.id = "signs";
  place.hidden = true;
  place.append(new DOMParser().parseFromString(signs, "image/svg+xml").documentElement);
  document.body.append(place);
}

/** Every kind of control. What brings a library comes through `late`, with its first use. */
export function addAllDrawings() {
  addSigns();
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
}
