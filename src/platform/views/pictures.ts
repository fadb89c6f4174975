import type { Steps } from "../actions/runs.ts";
import { type Action, does, type Nothing, perform, type Step, step } from "../actions/step.ts";
import { enter } from "../dialogs/input.ts";
import { closePopover, openPopover } from "../dialogs/popovers.ts";
import { frontDialog } from "../dialogs/surface.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import { type DataModel, modelOf } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { radioList } from "./choices.ts";
import { type Control, type ControlOptions, control, type InputOptions } from "./control.ts";
import type { Picture } from "./display.ts";
import { findSame } from "./matching.ts";
import { controlsOf, type ResolvedControl } from "./resolve.ts";
import { popoverView } from "./view.ts";

// ---- Areas of a picture

/** An outline on the picture, with what it may stand for. */
export interface ImageArea<Item> {
  areas: readonly Item[];
  /** Points x, y in pixels of the picture. */
  polyline: readonly (readonly number[])[];
}
export interface ImageAreaOptions<Item> extends InputOptions<NoInfer<Item> | null | undefined> {
  image: Picture;
  areas: Source<readonly ImageArea<Item>[] | null | undefined>;
  title: (item: Item) => TextSource;
  sort?: (one: Item, other: Item) => number;
  /** Follows each choice. */
  action?: Action | Nothing;
}

type AreaPicture = ResolvedControl<ImageAreaOptions<unknown>>;

function* takeArea(picture: AreaPicture, item: unknown): Steps {
  picture.data.value = item;
  return yield* perform(picture.options.action);
}

export interface OutlineOptions extends ControlOptions {
  polyline: ImageArea<unknown>["polyline"];
  isChosen: boolean;
  action: Action;
}
const outline = control<OutlineOptions>("imageOutline");

function outlinesOf(picture: AreaPicture): Control[] {
  const { title, sort } = picture.options;
  const areas = picture.get("areas") ?? [];
  return areas.map(({ areas, polyline }) => {
    const items = sort ? areas.toSorted(sort) : areas;
    return outline({
      id: `${picture.id}-outline`,
      label: items.map((item) => textOf(title(item))).join(", "),
      isEnabled: picture.isEnabled && !picture.isReadonly,
      polyline,
      isChosen: findSame(items, picture.data.value) !== undefined,
      action:
        items.length > 1 ? askForArea(picture, items) : step(() => takeArea(picture, items[0])),
    });
  });
}
function askForArea(picture: AreaPicture, items: readonly unknown[]): Step {
  const picked = modelOf<unknown>(undefined);
  const { title } = picture.options;
  return openPopover({
    popover: () =>
      popoverView({
        id: `${picture.id}-sheet`,
        header: { title: picture.options.label },
        content: radioList({
          id: `${picture.id}-items`,
          items,
          title,
          data: picked as DataModel<never>,
          onSelect: closePopover(),
        }),
      }),
    onSuccess: () => step(() => takeArea(picture, picked.value)),
  });
}

/** A tap on the picture takes the area, or asks when its outline has several. */
export const imageAreaSelect: <Item>(options: ImageAreaOptions<Item>) => Control = control(
  "imageAreaSelect",
  { inside: (picture: AreaPicture) => ({ outlines: outlinesOf(picture) }) },
);

// ---- Marks on a picture

export type MarkerType = "CIRCLE" | "TRIANGLE";
/** Its place is told in parts of the picture's width and height, so that it stays at any size. */
export interface ImageMark {
  type: MarkerType;
  x: number;
  y: number;
}
type Marks = ImageMark[] | null | undefined;
export interface ImageMarkerOptions extends InputOptions<Marks> {
  image: Picture;
  /** Of the next mark. */
  markerType?: Source<MarkerType | undefined>;
  /** Pixels. */
  size?: number;
}
export const imageMarkerInput = control<ImageMarkerOptions>("imageMarkerInput");

export function addMark(picture: ResolvedControl<ImageMarkerOptions>, x: number, y: number) {
  const type = picture.get("markerType") ?? "CIRCLE";
  enter(picture, [...((picture.data.value as Marks) ?? []), { type, x, y }]);
}
/** On the picture of the dialog in front. */
export const undoLastMarker = (): Step =>
  does(() => {
    const front = frontDialog();
    const pictures = front ? controlsOf(front, { rows: false }) : [];
    const picture = pictures.find(({ kind }) => kind.name === "imageMarkerInput");
    if (picture) picture.data.value = ((picture.data.value as Marks) ?? []).slice(0, -1);
  });
