// The visit of a truck ends once it is loaded.

import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { whileThere } from "#library/one-of-a-list.ts";
import { matchesSearch } from "#library/search.ts";
import {
  actionBar,
  badge,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  momentText,
  openDialog,
  outputField,
  requestModel,
  returnToDialog,
  runRequest,
  showToast,
  textInput,
} from "#platform";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import {
  findsVisit,
  firstLaneOf,
  truckDataDialog,
  visitFields,
  visitStatusTag,
} from "./truck-visits.ts";

interface SelectVisitValues {
  visitsResponse?: { visits: Visit[] };
  search?: string | null;
}

export function CompleteTruckSelectVisitDialog(
  values: DialogValues<SelectVisitValues>,
): DialogView {
  const { visitsResponse, search } = values;
  values.visitsResponse = requestModel(VisitApi.getVisitsCompleteTruck({}));
  return dialogView({
    id: "select-visit",
    header: { title: "zib.complete-truck.select-visit-dialog.title" },
    markForGoBackAction: true,
    reads: [visitsResponse],
    content: [
      textInput({
        id: "search",
        type: "search",
        label: "zib.complete-truck.select-visit-dialog.search.label",
        data: search,
      }),
      list<Visit>({
        id: "visits",
        data: visitsResponse.member("visits"),
        filter: bound(
          [search],
          (text) => (visit: Visit) =>
            findsVisit(text, visit) ||
            matchesSearch(text, ...(visit.trips ?? []).map((trip) => displayNameOf(trip.loadLane))),
        ),
        listItem: completeTruckVisitRow,
      }),
    ],
  });
}

const completeTruckVisitRow = (visit: Visit, index: number) =>
  listItem({
    id: "visit",
    title: formatDisplayName(visit),
    identifier: firstLaneOf(visit),
    timeInfo: momentText(visit.estimatedDeparture),
    tags: [visitStatusTag(`badge-${index}`, visit)],
    action: openDialog({ dialog: CompleteTruckDialog, parameter: { visit } }),
  });

const texts = "zib.complete-truck.complete-truck-dialog.";
const EditTruckDetailsModal = truckDataDialog(
  "zib.complete-truck-dialog.edit-visit-details-modal.",
);

function CompleteTruckDialog(
  values: DialogValues<{ visit?: Visit }>,
  { visit: chosen }: { visit: Visit },
): DialogView {
  const { visit } = values;
  const { key } = chosen;
  values.visit = requestModel(VisitApi.getVisit({ key }));
  whileThere(visit, formatDisplayName(chosen));
  return dialogView({
    id: "complete-truck",
    header: {
      title: `${texts}title`,
      ribbon: bound([visit], (loaded = chosen) => ({
        title: loaded.licensePlate,
        description: displayNameOf(loaded.carrier),
        color: getColor("VisitStatus", loaded.visitStatus),
      })),
      contextMenu: {
        title: key,
        actions: [
          {
            id: "edit-truck-details",
            label: `${texts}context-menu.edit-truck-details.label`,
            isEnabled: visit,
            action: openDialog({
              dialog: EditTruckDetailsModal,
              transition: "modal",
              parameter: { visit },
            }),
          },
        ],
      },
    },
    markForGoBackAction: true,
    reads: [visit],
    content: bound([visit], (loaded = chosen) => [
      badge({ ...visitStatusTag("visit-status", loaded), label: `${texts}visit-status.label` }),
      ...visitFields(visit, loaded, {
        texts,
        number: outputField({
          id: "visit-nr",
          label: `${texts}visit-nr.label`,
          value: formatDisplayName(loaded),
        }),
        trips: { header: "trips-header", list: "trips", texts: "zib.complete-truck-dialog." },
      }),
    ]),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "complete-truck-btn",
          label: `${texts}complete-truck.label`,
          primary: true,
          action: runRequest({
            request: VisitApi.completeVisit({ visitKey: key, request: {} }),
            onSuccess: [returnToDialog(), showToast({ message: `${texts}success-toast.message` })],
          }),
        },
      ],
    }),
  });
}
