import { type Signal, signal } from "@preact/signals";
import type { ComponentType } from "preact";
import type { ResolvedControl } from "../views/resolve.ts";

/** Draws one kind of control. Whatever value it reads, it follows; the rules stand on the kind. */
export type Drawing = ComponentType<{ control: ResolvedControl }>;

const drawings = new Map<string, Drawing>();
/** By the name of their kind. */
export function addDrawings(more: Record<string, Drawing>) {
  for (const [kind, drawing] of Object.entries(more)) drawings.set(kind, drawing);
}

export function Draw({ control }: { control: ResolvedControl }) {
  const Drawing = drawings.get(control.kind.name);
  return Drawing && !control.isHidden ? <Drawing control={control} /> : null;
}
/** Keyed by their place in the view, so that a rebuild updates what stands. */
export const DrawAll = ({ controls }: { controls: readonly ResolvedControl[] }) => (
  <>
    {controls.map((control) => (
      <Draw key={control.path} control={control} />
    ))}
  </>
);

/** A drawing that is fetched with its first use: maps, documents, bar codes, whatever brings a library. */
export function late(load: () => Promise<Drawing>): Drawing {
  let found: Signal<Drawing | undefined> | undefined;
  return function Late({ control }) {
    if (!found) {
      const drawing = signal<Drawing | undefined>(undefined);
      found = drawing;
      load().then(
        (loaded) => {
          drawing.value = loaded;
        },
        () => {
          found = undefined; // no connection: asked for again when it is drawn again
        },
      );
    }
    const Found = found.value;
    return Found ? <Found control={control} /> : <div class="late" aria-busy="true" />;
  };
}
