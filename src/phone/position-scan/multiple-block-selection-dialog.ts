import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { compareStrings } from "#library/search.ts";
import {
  bound,
  button,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  multiSelectList,
  openDialog,
  paragraph,
  requestModel,
  row,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { CreatePositionScanDialog } from "./create-position-scan-dialog.ts";
import { scanCreator } from "./create-scan.ts";
import { withPositionScanOfflineSession } from "./offline-scan.ts";

interface BlockValues extends CreatingValues {
  blockPositions?: { positions: Position[] };
  positions?: Position[];
  multiSelectedBlocks?: Position[] | null;
}
/** As many as one walk can hold. */
const mostBlocks = 5;
const byCode = (one: Position, other: Position) => compareStrings(one.code, other.code);

/** A scan of whole blocks. Where it begins is chosen once its lanes are known. */
export function MultipleBlockSelectionDialog(values: DialogValues<BlockValues>): DialogView {
  const { multiSelectedBlocks } = values;
  values.blockPositions = requestModel(MasterDataApi.getAllAvailableBlockPositions({}));
  values.positions = requestModel(MasterDataApi.getLanePositions({}));
  const createScan = scanCreator();

  const next = conditionalAction(
    [multiSelectedBlocks, values.positions],
    (chosen, lanes: Position[] = []) => {
      const selectedBlocks = (chosen ?? []).toSorted(byCode);
      const isIn = (block: Position | undefined) => (lane: Position) => lane.master === block?.code;
      const startPosition = lanes.find(isIn(selectedBlocks[0]));
      const end = lanes.findLast(isIn(selectedBlocks.at(-1)));
      const blocks = selectedBlocks.map(({ code }) => code);
      return createScan(
        { start: startPosition?.code ?? "", end: end?.code ?? "", direction: "UP" },
        { blocks },
        (scan) =>
          withPositionScanOfflineSession(
            { blocks },
            openDialog({
              dialog: CreatePositionScanDialog,
              transition: "root",
              parameter: {
                withDamage: true,
                isMultipleBlockSelectionEnabled: true,
                selectedBlocks,
                ...scan,
              },
            }),
          ),
      );
    },
  );
  return dialogView({
    id: "multiple-block-selection",
    header: { title: "zib.select-blocks" },
    reads: [values.blockPositions, whileMissing(values.positions)],
    readonly: values.unanswered,
    content: bound(
      [values.blockPositions],
      (answer) =>
        answer && [
          paragraph({ id: "selected-blocks", text: "zib.multiple-block-selection" }),
          multiSelectList<Position>({
            id: "block-selection",
            items: answer.positions,
            title: "code",
            sort: byCode,
            search: true,
            data: multiSelectedBlocks,
            required: true,
          }),
        ],
    ),
    footer: row({
      justify: "center",
      padded: false,
      content: button(
        creatingButton(values, {
          id: "next-button",
          label: "zib.next-button",
          primary: true,
          isEnabled: bound(
            [multiSelectedBlocks],
            (blocks) => !!blocks?.length && blocks.length <= mostBlocks,
          ),
          disabledDescription: "zib.multiple-block-selection",
          create: next,
        }),
      ),
    }),
  });
}
