import { captureDrawings } from "./captures.tsx";
import { choiceDrawings } from "./choices.tsx";
import { fieldDrawings } from "./fields.tsx";
import { pictureDrawings } from "./pictures.tsx";
import { scanDrawings } from "./scans.tsx";

export const inputDrawings = {
  ...fieldDrawings,
  ...choiceDrawings,
  ...scanDrawings,
  ...captureDrawings,
  ...pictureDrawings,
};
