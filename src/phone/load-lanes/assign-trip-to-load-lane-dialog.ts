import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  requestModel,
  returnToDialog,
  runRequest,
  selectionList,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import type { Trip } from "#services/visits/visits.ts";

interface AssignTripValues {
  positionsResponse?: { positions: Position[] };
  selectedLoadlane?: Position;
}

export function AssignTripToLoadLaneDialog(
  values: DialogValues<AssignTripValues>,
  { trip }: { trip: Trip },
): DialogView {
  const { positionsResponse, selectedLoadlane } = values;
  values.positionsResponse = requestModel(
    MasterDataApi.getPositionByType({ positionType: "Lane" }),
  );
  return dialogView({
    id: "assign-trip-to-loadlane-dialog",
    header: { title: formatDisplayName(trip) },
    markForGoBackAction: true,
    reads: [positionsResponse],
    content: selectionList<Position>({
      id: "load-lane-select",
      items: positionsResponse.member("positions"),
      title: formatDisplayName,
      data: selectedLoadlane,
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "assign-trip-to-loadlane",
          label: "zib.assign-trip-to-loadlane-dialog.button.label",
          primary: true,
          isEnabled: selectedLoadlane,
          action: callbackAction(() => {
            const loadLane = selectedLoadlane.value;
            return (
              loadLane &&
              runRequest({
                request: LoadVerificationApi.completeLoadVerification({
                  tripkey: trip.key,
                  request: { loadLane },
                }),
                onSuccess: returnToDialog(),
              })
            );
          }),
        },
      ],
    }),
  });
}
