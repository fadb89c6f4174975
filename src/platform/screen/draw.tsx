import { type Signal, signal } from "@preact/signals";
import type { ComponentType, VNode } from "preact";
import { useRef } from "preact/hooks";
import { app } from "../app.ts";
import { reportNewRelease } from "../backend/door.ts";
import type { Surface } from "../dialogs/surface.ts";
import { guarded } from "../errors.ts";
import type { CommonOptions, Control } from "../views/control.ts";
import type { ResolvedControl } from "../views/resolve.ts";

interface DrawingProps<Options = CommonOptions> {
  control: ResolvedControl<Options>;
}
/**
 * Draws one kind of control: `Drawing<typeof badge>`. Whatever value it reads, it follows; the rules stand on the kind.
 */
export type Drawing<Builder = CommonOptions> = (
  props: DrawingProps<OptionsOf<Builder>>,
) => VNode | null;
type OptionsOf<Builder> = Builder extends (options: infer Options) => Control ? Options : Builder;
/** By the name of their kind. Each gets controls of that kind alone. */
export type Drawings = Record<string, Drawing<never>>;

const drawings = new Map<string, ComponentType<DrawingProps>>();
export function addDrawings(more: Drawings) {
  for (const [kind, drawing] of Object.entries(more))
    drawings.set(kind, whileInFront(drawing as Drawing));
}

/** A covered dialog stays as it is and is drawn again on return, so that the way back is quick. */
export function useWhileInFront(surface: Surface, draw: () => VNode | null): VNode | null {
  const last = useRef<VNode | null>(null);
  if (!last.current || !isCovered(surface)) last.current = guarded(draw, null);
  return last.current;
}
const whileInFront = (drawing: Drawing): ComponentType<DrawingProps> =>
  function Drawn(props) {
    const { control } = props;
    return useWhileInFront(control.surface, () => (control.isHidden ? null : drawing(props)));
  };
/** Followed by those alone that have something to make up. */
const isCovered = ({ dialog }: Surface) =>
  app.stack.peek().at(-1) !== dialog && app.stack.value.at(-1) !== dialog;

/** A build draws its login form before the rest has come. */
export async function fetchDrawings() {
  const { addAllDrawings } = await import("./drawings.ts");
  addAllDrawings();
}
const onItsWay = (kind: string): Drawing =>
  late(async () => {
    const placeholder = drawings.get(kind);
    await fetchDrawings();
    const drawing = drawings.get(kind) as Drawing;
    return drawing === placeholder ? () => null : drawing;
  });

/** Keyed by its place in the view, so that a rebuild updates what stands. */
export function draw(control: ResolvedControl): VNode | null {
  const { name } = control.kind;
  if (!drawings.has(name)) addDrawings({ [name]: onItsWay(name) });
  const Drawn = drawings.get(name)!;
  return <Drawn key={`${control.kind.name} ${control.path}`} control={control} />;
}

/** Neighbours of these kinds stand in one frame: rows in a list, large choices side by side. */
const frames: Record<string, string> = {
  iconButton: "tiles",
  navigationTile: "list",
  listItem: "list",
  actionListItem: "list",
  statusListItem: "list",
  pdfDocumentCard: "list",
  imageDocumentCard: "list",
};
export function drawAll(controls: readonly ResolvedControl[]): (VNode | null)[] {
  const drawn: (VNode | null)[] = [];
  for (let next = 0; next < controls.length; ) {
    const first = next;
    const frame = frames[controls[first]!.kind.name];
    while (frame && frames[controls[next]?.kind.name ?? ""] === frame) next++;
    if (!frame) drawn.push(draw(controls[next++]!));
    else
      drawn.push(
        <div key={`${frame} ${first}`} class={frame}>
          {controls.slice(first, next).map(draw)}
        </div>,
      );
  }
  return drawn;
}

/** A drawing that is fetched with its first use: maps, documents, bar codes, whatever brings a library. */
export function late<Builder>(load: () => Promise<Drawing<Builder>>): Drawing<Builder> {
  const found: Signal<{ drawing?: Drawing<Builder> }> = signal({});
  let isAsked = false;
  const ask = () => {
    isAsked = true;
    load().then(
      (drawing) => {
        found.value = { drawing };
      },
      () => {
        isAsked = false; // no connection: asked for again when it is drawn again
        void reportNewRelease();
      },
    );
  };
  return function Late({ control }) {
    const { drawing: Found } = found.value;
    if (Found) return <Found control={control} />;
    if (!isAsked) ask();
    return <div class="late" aria-busy="true" />;
  };
}
