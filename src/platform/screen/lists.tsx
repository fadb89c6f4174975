import type { VNode } from "preact";
import { useEffect, useReducer, useRef } from "preact/hooks";
import { app } from "../app.ts";
import type { Control } from "../views/control.ts";
import { isLoading, type list, noDataOf } from "../views/lists.ts";
import type { PlacedRow, ResolvedControl } from "../views/resolve.ts";
import { Empty } from "./display.tsx";
import { type Drawing, draw, useWhileInFront } from "./draw.tsx";
import { classes } from "./icon.tsx";
import { rowDrawings } from "./rows.tsx";
import { words } from "./words.tsx";

/** Made when it is drawn: what `listItem` reads, this row alone follows. */
function RowOf({ list, row }: { list: ResolvedControl<unknown>; row: PlacedRow }) {
  return useWhileInFront(list.surface, () => {
    const control = list.resolveRow(row);
    const drawing = rowDrawings[control.kind.name];
    if (!drawing) return draw(control);
    return control.isHidden ? null : (drawing as Drawing)({ control }); // no second component
  });
}

interface KeptRow {
  row: PlacedRow;
  /** Of an older one, `listItem` may say something else. */
  by: Control;
  drawn: VNode;
}
/** As many as the screen shows; then as many as a slow device draws without seeming deaf to a touch. */
const slices = { first: () => Math.ceil(screen.height / rowHeight), next: 250 };
/** Of most rows, in pixels. */
const rowHeight = 84;

/**
 * Rows whose entry has not changed are not drawn again, so that a filter over hundreds of them follows the typing. Of
 * many new ones the first are drawn at once, the others when the picture has come.
 */
export function useRows<Options>(
  list: ResolvedControl<Options>,
  rows: readonly PlacedRow[],
): KeptRow[] {
  const { control: by } = list;
  const kept = useRef(new Map<string, KeptRow>());
  const [, drawMore] = useReducer((count: number, _: undefined) => count + 1, 0);
  const before = kept.current;
  const now = new Map<string, KeptRow>();
  let left = before.size ? slices.next : slices.first();
  for (const row of rows) {
    const { path, entry, index } = row;
    const old = before.get(path);
    const isSame = old?.by === by && old.row.entry === entry && old.row.index === index;
    if (isSame || (old && left <= 0)) now.set(path, isSame ? { ...old, row } : old!);
    else if (left-- > 0)
      now.set(path, { row, by, drawn: <RowOf key={path} list={list} row={row} /> });
  }
  kept.current = now;
  list.surface.rows.set(list.path, rows);
  useEffect(() => {
    if (left <= 0) app.around.afterPicture(() => drawMore(undefined));
  });
  return [...now.values()];
}

const List: Drawing<typeof list> = ({ control }) => {
  const all = control.placedRows();
  const rows = useRows(control, all);
  const noData = all.length ? undefined : noDataOf(control);
  return (
    <div
      class={classes("list", control.options.boxes && "boxes")}
      data-id={control.id}
      aria-busy={isLoading(control) || undefined}
    >
      {rows.flatMap(({ row: { heading, path }, drawn }) =>
        heading ? [<h3 key={`above ${path}`}>{words(heading)}</h3>, drawn] : drawn,
      )}
      {noData && <Empty {...noData} />}
    </div>
  );
};

export const listDrawings = { list: List };
