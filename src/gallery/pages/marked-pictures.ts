/*
 * Shows two controls that work on the same car drawing: one picks a part of the car from outlined
 * areas, the other holds marks placed on it. Areas use the units of the drawing's 344 by 168 view
 * box, while the marks use values between 0 and 1.
 */
import {
  button,
  type ImageMark,
  imageAreaSelect,
  imageMarkerInput,
  modelOf,
  undoLastMarker,
} from "#platform";
import { carOutline } from "../pictures.ts";
import { type Page, state } from "../state.ts";

/**
 * Four corners, clockwise from the top left, without repeating the first. The heights 24 and 144
 * are the sides of the drawn car, so box(4, 36) spans its front end. The strip from 100 to 136
 * belongs to no area.
 */
const box = (left: number, right: number) =>
  [
    [left, 24],
    [right, 24],
    [right, 144],
    [left, 144],
  ] as const;

export const markedPicturePage: Page = {
  title: "Areas and marks",
  content: () => [
    state(
      "imageAreaSelect: the front has several areas",
      imageAreaSelect({
        id: "areas",
        label: "Where is the damage?",
        image: carOutline,
        areas: [
          {
            areas: [
              { key: "10", name: "Bumper" },
              { key: "11", name: "Grille" },
            ],
            polyline: box(4, 36),
          },
          { areas: [{ key: "20", name: "Bonnet" }], polyline: box(36, 100) },
          { areas: [{ key: "30", name: "Roof" }], polyline: box(136, 226) },
        ],
        // Gives "30 - Roof" for the record chosen at the start.
        title: ({ key, name }) => `${key} - ${name}`,
        data: modelOf<{ key: string; name: string } | undefined>({ key: "30", name: "Roof" }),
      }),
    ),
    state(
      "imageMarkerInput: two marks",
      imageMarkerInput({
        id: "marks",
        label: "Damages",
        image: carOutline,
        data: modelOf<ImageMark[] | undefined>([
          { type: "CIRCLE", x: 0.2, y: 0.4 },
          { type: "TRIANGLE", x: 0.8, y: 0.7 },
        ]),
      }),
      button({ id: "undo", label: "Undo last", action: undoLastMarker() }),
    ),
  ],
};
