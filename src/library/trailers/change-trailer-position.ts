// A trailer stands somewhere else than the office thinks.
import {
  type Action,
  type ButtonOptions,
  type Control,
  conditionalAction,
  type Dialog,
  type DialogValues,
  dialogView,
  requestModel,
  scanInput,
  showToast,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { displayNameOf } from "../formatters.ts";
import { positionSelect } from "../selects.ts";
import { moveUnit } from "../yard/position-change.ts";
import { type TrailerListValues, trailerList } from "./trailer-list.ts";

export interface TrailerPlace {
  trailerKey: string;
  /** Its name; empty for a trailer without one. */
  trailerPosition: string;
}

/** `row` is a row of the build, which opens the choice of the new position. */
export const changeTrailerPositionSearchDialog =
  (row: (place: TrailerPlace) => Control): Dialog<object> =>
  (values: DialogValues<TrailerListValues>) => {
    const { trailers, trailer } = values;
    values.trailers = requestModel(
      HandlingUnitApi.getHandlingUnitsByUnitType({ handlingUnitType: "TRAILER" }),
    );
    return dialogView({
      id: "change-trailer-position-search-dialog",
      header: { title: "zib.change.trailer-position-search-dialog.title" },
      reads: [trailers],
      content: [
        scanInput({
          id: "scan-trailer",
          label: "zib.scanOrSelection",
          data: trailer,
          focus: true,
          keepScannedValue: true,
        }),
        trailerList(values, ({ key, position }: HandlingUnit) =>
          row({ trailerKey: key, trailerPosition: displayNameOf(position) }),
        ),
      ],
    });
  };

export interface NewTrailerPositionValues {
  positions?: Position[];
  selectedPosition?: Position | null;
  driver?: string | null;
}
export const newPositionSelect = (values: DialogValues<NewTrailerPositionValues>): Control => {
  values.positions = requestModel(MasterDataApi.getTrailerPositions({}));
  return positionSelect({
    id: "new-position",
    label: "zib.select-new-trailer-position-popover.newposition.label",
    items: values.positions,
    data: values.selectedPosition,
    required: true,
  });
};
/** `close` takes away what has asked for the position. */
export const confirmNewPosition = (
  { selectedPosition, driver }: DialogValues<NewTrailerPositionValues>,
  { trailerKey }: TrailerPlace,
  close: Action,
): ButtonOptions => ({
  id: "select-new-trailer-position-action-confirm",
  label: "zib.select-new-trailer-position.popover.confirm",
  primary: true,
  isEnabled: selectedPosition,
  action: conditionalAction(
    [selectedPosition],
    (position) =>
      position &&
      moveUnit({
        unit: { key: trailerKey },
        change: { newPosition: position.code },
        driver,
        onSuccess: [
          close,
          showToast({ message: "zib.select-new-trailer-position.popover.success" }),
        ],
      }),
  ),
});
