import { formatDisplayName } from "#library/formatters.ts";
import { compareStrings, matchesSearch } from "#library/search.ts";
import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  requestModel,
  searchField,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ReceiveCargoDialog } from "./receive-cargo-dialog.ts";

interface SelectReceivingPositionValues {
  positions?: Position[];
  search?: string;
}

/** Where does the cargo arrive? */
export function SelectReceivingPositionDialog(
  values: DialogValues<SelectReceivingPositionValues>,
): DialogView {
  values.positions = requestModel(MasterDataApi.getAllPositions({}));
  return dialogView({
    id: "select-receiveing-position",
    header: { title: "zib.chooseReceivePosition" },
    reads: [values.positions],
    content: [
      searchField({ id: "position-search", data: values.search }),
      list<Position>({
        id: "position-list",
        data: values.positions,
        filter: bound(
          [values.search],
          (search) =>
            ({ name, code }: Position) =>
              matchesSearch(search, name, code),
        ),
        sort: (one, other) => compareStrings(formatDisplayName(one), formatDisplayName(other)),
        noDataInfo: { title: "zib.noPositions" },
        listItem: (receivingPosition) =>
          listItem({
            id: "position",
            title: formatDisplayName(receivingPosition),
            subTitle: receivingPosition.code,
            action: openDialog({
              dialog: ReceiveCargoDialog,
              transition: "forward",
              parameter: { receivingPosition },
            }),
          }),
      }),
    ],
  });
}
