import { signal } from "@preact/signals";
import { textOf } from "../models/bound.ts";
import { groupsOf, moveItem, type SortedPlace, shiftItem, sortedPlaceOf } from "../views/lists.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import { type Drawing, draw } from "./draw.tsx";
import { Sign } from "./icon.tsx";
import { words } from "./words.tsx";

/** The row that is on its way, and the place where it would land. */
const lifted = signal<{ row: ResolvedControl; over?: SortedPlace } | undefined>(undefined);
/** Whether the finger has left the row: else it was a tap. */
let isDragged = false;

export const isSortable = (row: ResolvedControl) => row.list?.kind.name === "sortableList";
const placeOf = (row: ResolvedControl) => sortedPlaceOf(row.list!, row.entry);
const isSamePlace = (one?: SortedPlace, other?: SortedPlace) =>
  !!one && one.group === other?.group && one.index === other.index;

/** How a row shows that it is on its way, or that another would land here. */
export function sortingClass(row: ResolvedControl): string | undefined {
  if (!isSortable(row) || !lifted.value) return;
  const { row: moving, over } = lifted.value;
  if (moving.path === row.path) return "lifted";
  return isSamePlace(placeOf(row), over) ? "target" : undefined;
}

function placeAt({ clientX, clientY }: PointerEvent): SortedPlace | undefined {
  const line = document.elementFromPoint(clientX, clientY)?.closest(".item, h3");
  const place = line?.matches("[data-place]") ? line : line?.querySelector("[data-place]");
  const { place: group, index } = (place as HTMLElement | undefined)?.dataset ?? {};
  return group === undefined ? undefined : { group, index: Number(index) };
}
/** Near the edge of the screen the list moves on. */
function scrollAlong(element: HTMLElement, { clientY }: PointerEvent) {
  const edge = innerHeight / 5;
  const by = clientY < edge ? -12 : clientY > innerHeight - edge ? 12 : 0;
  if (by) element.closest(".body")?.scrollBy(0, by);
}
function drop(over: SortedPlace | undefined) {
  const row = lifted.peek()?.row;
  lifted.value = undefined;
  if (row && over) moveItem(row.list!, row.entry, over);
}

/** Takes the drag. A tap lifts the row and the next tap sets it down; the arrow keys move it, too. */
export function Grip({ row }: { row: ResolvedControl }) {
  const place = placeOf(row);
  return (
    <button
      type="button"
      class="ico grip"
      aria-label={textOf("bxl.move")}
      aria-pressed={lifted.value?.row.path === row.path}
      data-place={place?.group}
      data-index={place?.index}
      onPointerDown={(event) => {
        isDragged = false;
        event.currentTarget.setPointerCapture(event.pointerId);
      }}
      onPointerMove={(event) => {
        if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
        const over = placeAt(event);
        isDragged ||= !!over && !isSamePlace(place, over);
        if (!isDragged) return;
        scrollAlong(event.currentTarget, event);
        lifted.value = { row, over };
      }}
      onPointerUp={() => {
        if (isDragged) drop(lifted.peek()?.over);
      }}
      onPointerCancel={() => drop(undefined)}
      onClick={() => {
        if (isDragged) return;
        if (lifted.peek()) drop(place);
        else lifted.value = { row };
      }}
      onKeyDown={({ key }) => {
        if (key === "ArrowUp" || key === "ArrowDown")
          shiftItem(row.list!, row.entry, key === "ArrowUp" ? -1 : 1);
      }}
    >
      <Sign glyph="grip" />
    </button>
  );
}

const SortableList: Drawing = ({ control }) => {
  const rows = control.rows();
  let next = 0;
  return (
    <div class="list" data-id={control.id}>
      {groupsOf(control).map(({ id, title, items }) => [
        <h3 key={`group ${id}`} data-place={id} data-index={0}>
          {words(textOf(title))}
        </h3>,
        ...items.map(() => draw(rows[next++]!)),
      ])}
    </div>
  );
};
export const sortableDrawings = { sortableList: SortableList };
