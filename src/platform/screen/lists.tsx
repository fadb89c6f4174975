import type { VNode } from "preact";
import { useRef } from "preact/hooks";
import type { Control } from "../views/control.ts";
import { isLoading, noDataOf } from "../views/lists.ts";
import type { PlacedRow, ResolvedControl } from "../views/resolve.ts";
import { Empty } from "./display.tsx";
import { type Drawing, draw } from "./draw.tsx";
import { words } from "./words.tsx";

/** Made when it is drawn: what `listItem` reads, this row alone follows. */
const RowOf = ({ list, row }: { list: ResolvedControl; row: PlacedRow }) =>
  draw(list.resolveRow(row));

interface KeptRow {
  row: PlacedRow;
  drawn: VNode;
}
/** Rows whose entry has not changed are not drawn again: a filter over hundreds of them follows the typing. */
function useRows(list: ResolvedControl, rows: readonly PlacedRow[]): VNode[] {
  const kept = useRef<{ by?: Control; rows: Map<string, KeptRow> }>({ rows: new Map() });
  const before = kept.current.by === list.control ? kept.current.rows : new Map<string, KeptRow>();
  const now = new Map<string, KeptRow>();
  for (const row of rows) {
    const old = before.get(row.path);
    const isSame = old && old.row.entry === row.entry && old.row.index === row.index;
    now.set(
      row.path,
      isSame ? old : { row, drawn: <RowOf key={row.path} list={list} row={row} /> },
    );
  }
  kept.current = { by: list.control, rows: now };
  return [...now.values()].map(({ drawn }) => drawn);
}

const List: Drawing = ({ control }) => {
  const rows = control.placedRows();
  const drawn = useRows(control, rows);
  const noData = rows.length ? undefined : noDataOf(control);
  return (
    <div class="list" data-id={control.id} aria-busy={isLoading(control) || undefined}>
      {drawn.flatMap((row, index) => {
        const { heading, path } = rows[index]!;
        return heading ? [<h3 key={`above ${path}`}>{words(heading)}</h3>, row] : row;
      })}
      {noData && <Empty {...noData} />}
    </div>
  );
};

export const listDrawings = { list: List };
