import { buttonDrawings } from "./buttons.tsx";
import { containerDrawings } from "./containers.tsx";
import { displayDrawings } from "./display.tsx";
import { addDrawings } from "./draw.tsx";
import { inputDrawings } from "./inputs/inputs.tsx";

/** Every kind of control. What brings a library comes through `late`, with its first use. */
export const addAllDrawings = () =>
  addDrawings({
    ...buttonDrawings,
    ...containerDrawings,
    ...displayDrawings,
    ...inputDrawings,
  });
