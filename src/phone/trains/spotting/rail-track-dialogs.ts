import { getIcon } from "#library/icons.ts";
import {
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  requestModel,
  runRequest,
  userValue,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import {
  RailPlanApi,
  type RailPlanEntry,
  type RailPlanTrack,
} from "#services/trains/rail-plan-api.ts";
import { type LeftEntry, RailInspectorDialog } from "./rail-inspector-dialog.ts";
import { freeSlot } from "./spotting-form.ts";

/** The tracks that the office plans with, and how many railcars have been found there. */
export function ActiveRailPlanDialog(
  values: DialogValues<{ railtracks?: RailPlanTrack[] }>,
): DialogView {
  values.railtracks = requestModel(RailPlanApi.getTracksForActiveRailplans({}));
  return dialogView({
    id: "active-rail-plan-dialog",
    header: { title: "zib.dialog.selectRailTracks.title" },
    reads: [values.railtracks],
    content: list<RailPlanTrack>({
      id: "tracks",
      data: values.railtracks,
      noDataInfo: { title: "qev.noTracks" },
      listItem: (track, index) =>
        listItem({
          id: "track",
          identifier: track.key,
          title: track.name,
          subTitle: bound([], () => `${track.spottedrailcars} ${textOf("zib.spotted")}`),
          tags: [{ id: `track-${index}`, value: track.plan.name, color: "primary" }],
          action: openDialog({
            dialog: ActiveRailEntryDialog,
            parameter: {
              trackKey: track.key,
              trackName: track.name,
              maxSlots: track.slots,
              plan: track.plan.key,
            },
          }),
        }),
    }),
  });
}

interface TrackParameters {
  trackKey: string;
  trackName: string;
  maxSlots: number;
  plan: string;
}

/** The railcars of one track, slot by slot. */
export function ActiveRailEntryDialog(
  values: DialogValues<{ railEntries?: RailPlanEntry[] }>,
  { trackKey, trackName, maxSlots, plan }: TrackParameters,
): DialogView {
  const { railEntries } = values;
  values.railEntries = requestModel(
    RailPlanApi.getRailplanEntries({ planKey: plan, key: trackKey }),
  );
  const leftEntries = userValue<Record<string, LeftEntry[]>>("spottedRailcars", {}).member(
    `${plan} ${trackKey}`,
  );
  const inspect = (currentSlot: number) =>
    openDialog({
      dialog: RailInspectorDialog,
      parameter: { railEntries, leftEntries, maxSlots, currentSlot, track: trackKey, plan },
    });
  const free = bound([railEntries], (entries) => entries && freeSlot(entries, maxSlots));
  return dialogView({
    id: "active-rail-entry-dialog",
    header: { title: trackName },
    reads: [railEntries],
    content: list<RailPlanEntry>({
      id: "rail-plan-entries",
      data: railEntries,
      noDataInfo: { title: "qev.noRailEntries" },
      sort: (one, other) => one.slot - other.slot,
      listItem: ({ railcar, slot, direction, problems = [] }) => {
        const place = bound([], () => `${textOf("zib.slot")} ${slot}`);
        return listItem({
          id: "rail-plan-entry",
          timeInfo: place,
          title: railcar.railcartype,
          identifier: railcar.key,
          icon: direction && getIcon("Direction", direction),
          tags: problems.map((problem, index) => ({
            id: `prob-${index}`,
            value: problem,
            color: "error" as const,
          })),
          leftSwipeAction: {
            id: "railentry-delete",
            label: "zib.delete",
            icon: "remove",
            destructive: true,
            action: runRequest({
              request: RailPlanApi.deleteRailPlanEntry({ key: railcar.key ?? "", slot }),
              confirmation: {
                title: railcar.key,
                message: place,
                confirmLabel: "zib.delete",
                cancelLabel: "zib.cancel",
                destructive: true,
              },
            }),
          },
          action: inspect(slot),
        });
      },
    }),
    footer: actionBar({
      id: "footer",
      actions: [
        {
          id: "spot-new-railcar",
          label: "zib.spotRailCar",
          primary: true,
          isEnabled: free,
          action: conditionalAction([free], (slot) => slot && inspect(slot)),
        },
      ],
    }),
  });
}
