// How trailers are told apart and found.
import {
  type Action,
  type BackendRequest,
  bound,
  type Control,
  type DataModel,
  type Dialog,
  type DialogValues,
  dialogView,
  list,
  listItem,
  matchesSearch,
  requestModel,
  scanInput,
} from "#platform";
import type { Color } from "#services/basics.ts";
import type { HandlingUnit, TrailerStatus } from "#services/units/handling-units.ts";
import { compareStrings } from "../search.ts";

/**
 * Loads trailers, narrows and sorts them, and gives a trailer status its text and colour. In the
 * dialog, the answer to the request goes into values.trailers, and the scan field works on
 * values.trailer. The list reads both, so scanning or typing filters what is already loaded. A row
 * runs the action that the caller's pick returned for its trailer.
 */
export const matchesTrailerFilter = (
  { key, displayCode, position }: HandlingUnit,
  search: string | null | undefined,
): boolean => matchesSearch(search, key, displayCode, position?.code, position?.name);

/**
 * FREE becomes "zib.trailerstatus.enum.FREE". Without a status the text is empty, so no key ending
 * in "undefined" comes about.
 */
export const trailerStatusText = (status: TrailerStatus | undefined): string =>
  status ? `zib.trailerstatus.enum.${status}` : "";

/**
 * Partial, so a status may be left out here; trailerStatusColor then falls back to grey.
 */
const colors: Partial<Record<TrailerStatus, Color>> = {
  FREE: "green",
  ASSIGNED: "dark-blue",
  ALLOTTED: "dark-blue",
  COUPLED: "dark-blue",
  ON_TOUR: "light-blue",
  TO_LOAD: "orange",
  LOADING: "orange",
  TO_UNLOAD: "orange",
  UNLOADING: "orange",
};
/**
 * A missing status and one without an entry in colors both end as undefined before the ??, and so
 * both give grey.
 */
export const trailerStatusColor = (status: TrailerStatus | undefined): Color =>
  (status && colors[status]) ?? "grey";

export interface TrailerListValues {
  trailers?: HandlingUnit[];
  /** What was scanned or typed. It narrows the list, and asks for nothing. */
  trailer?: string | null;
}

export const trailerList = (
  {
    trailers,
    trailer,
  }: {
    trailers: DataModel<HandlingUnit[] | undefined>;
    trailer: DataModel<string | null | undefined>;
  },
  row: (trailer: HandlingUnit) => Control,
): Control =>
  list<HandlingUnit>({
    id: "trailers",
    data: trailers,
    filter: bound([trailer], (search) => (one: HandlingUnit) => matchesTrailerFilter(one, search)),
    // The order goes by key, which is also the title of a row in pickTrailerDialog, though the
    // search matches the display code and position as well.
    sort: (one, other) => compareStrings(one.key, other.key),
    listItem: row,
  });

/** A trailer is scanned or picked, and `pick` goes on with it. */
export const pickTrailerDialog =
  ({
    id,
    title,
    request,
    pick,
  }: {
    id: string;
    title: string;
    request: () => BackendRequest<HandlingUnit[]>;
    pick: (trailer: HandlingUnit) => Action;
  }): Dialog<object> =>
  (values: DialogValues<TrailerListValues>) => {
    // Has to come before the view is built, because both reads and trailerList take the model from
    // values.trailers.
    values.trailers = requestModel(request());
    return dialogView({
      id,
      header: { title },
      reads: [values.trailers],
      content: [
        scanInput({
          id: "scan-trailer",
          label: "zib.scan-trailer.scan.label",
          instruction: "zib.scan-trailer.scan.instruction",
          data: values.trailer,
          focus: true,
          keepScannedValue: true,
        }),
        trailerList(values, (trailer) =>
          listItem({ id: "trailer", title: trailer.key, action: pick(trailer) }),
        ),
      ],
    });
  };
