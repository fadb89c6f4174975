import { positionSelect } from "#library/selects.ts";
import {
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  momentText,
  observe,
  openDialog,
  requestModel,
  searchField,
  setDialogValue,
  text,
  textLabel,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { type Shuttle, ShuttleApi } from "#services/shuttle-api.ts";
import { ShuttleDetailDialog } from "./shuttle-detail-dialog.ts";

interface FinishShuttleValues {
  startedShuttles?: { shuttles: Shuttle[] };
  searchKey: string;
  orderFinishPositions: Position[];
  finishPosition?: Position | null;
}
type Values = DialogValues<FinishShuttleValues>;

const endsOf = ({ orders }: Shuttle): Position[] =>
  (orders ?? []).flatMap(({ endPosition }) => endPosition ?? []);

/** Where the orders on shuttles end, each position once. Two may have the same name. */
const finishPositionsOf = (shuttles: readonly Shuttle[]): Position[] =>
  shuttles
    .flatMap(endsOf)
    .filter(({ code }, index, all) => all.findIndex((one) => one.code === code) === index);

/** Which of the started shuttles has arrived? */
export function FinishShuttleDialog(values: Values): DialogView {
  const { startedShuttles, searchKey, orderFinishPositions, finishPosition } = values;
  values.startedShuttles = requestModel(ShuttleApi.getStartedShuttles({}));
  searchKey.value = "";
  orderFinishPositions.value = [];
  observe([startedShuttles], (answer) => {
    const positions = finishPositionsOf(answer?.shuttles ?? []);
    const isOffered = positions.some(({ code }) => code === finishPosition.value?.code);
    return [
      setDialogValue(orderFinishPositions, positions),
      // A filter that nobody sees would hide all shuttles.
      !isOffered && setDialogValue(finishPosition, undefined),
    ];
  });
  return dialogView({
    id: "finish-shuttle-dialog",
    header: { title: "zib.dialog.finish-shuttle.title" },
    reads: [startedShuttles],
    content: [
      textLabel({ id: "shuttle-filters", text: "zib.shuttle.shuttle-filters" }),
      searchField({ id: "shuttle-search", data: searchKey }),
      positionSelect({
        id: "finish-position-filter",
        label: "zib.shuttle.finish-position-filter",
        items: orderFinishPositions,
        data: finishPosition,
      }),
      textLabel({ id: "started-shuttles-label", text: "zib.shuttle.started-shuttles" }),
      list<Shuttle>({
        id: "started-shuttles-list",
        data: startedShuttles.member("shuttles"),
        filter: bound(
          [searchKey, finishPosition],
          (search, position) => (shuttle: Shuttle) =>
            shuttle.key.includes(search ?? "") &&
            (!position || endsOf(shuttle).some(({ code }) => code === position.code)),
        ),
        noDataInfo: { title: "zib.shuttle.noStartedShuttles" },
        listItem: (shuttle) => shuttleRow(values, shuttle),
      }),
    ],
  });
}

function shuttleRow(values: Values, shuttle: Shuttle): Control {
  const { startedShuttles, finishPosition, orderFinishPositions: finishPositions } = values;
  const { key, startTime, startPosition, orders = [] } = shuttle;
  const [end, ...others] = new Set(orders.map(({ endPosition }) => endPosition?.name ?? ""));
  const start = text(startPosition?.name || "zib.noKnownStartPosition");
  return listItem({
    id: "started-shuttle",
    title: key,
    identifier: text(
      orders.length === 1 ? "zib.shuttle.order" : "zib.shuttle.orders",
      orders.length,
    ),
    timeInfo: momentText(startTime),
    subTitle: bound([start], (from) => `${from} -> ${others.length ? "..." : (end ?? "")}`),
    action: openDialog({
      dialog: ShuttleDetailDialog,
      parameter: { startedShuttles, finishPosition, shuttle, finishPositions },
    }),
  });
}
