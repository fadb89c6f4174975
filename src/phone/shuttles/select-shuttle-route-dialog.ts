import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  openStartDialog,
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import {
  type CurrentShuttleRoute,
  type Shuttle,
  ShuttleApi,
  type ShuttleRoute,
} from "#services/shuttle-api.ts";
import { routePositionSelect } from "./route-position-select.ts";
import { shuttlesForPosition } from "./shuttle-route.ts";

interface SelectShuttleRouteValues {
  shuttleRoutes?: ShuttleRoute[];
  currentShuttleRoute?: CurrentShuttleRoute | null;
  selectedRoute?: ShuttleRoute | null;
  selectedPosition?: Position | null;
  selectedShuttle?: Shuttle | null;
  routeValidation?: boolean;
  positionValidation?: boolean;
  shuttleValidation?: boolean;
}

/** Which shuttle the user drives, on which route, and where it stands. */
export function SelectShuttleRouteDialog(
  values: DialogValues<SelectShuttleRouteValues>,
): DialogView {
  const { currentShuttleRoute, selectedRoute, selectedPosition, selectedShuttle } = values;
  const { shuttleRoutes } = values;
  values.shuttleRoutes = requestModel(ShuttleApi.getShuttleRoutes({}));
  values.currentShuttleRoute = requestModel(ShuttleApi.getCurrentShuttleRoute({}));

  /** What the user drives now, if it belongs to this route. */
  const currentOn = (route: ShuttleRoute | null | undefined) => {
    const current = currentShuttleRoute.value;
    return route && current?.route?.key === route.key ? current : undefined;
  };
  observe(
    [currentShuttleRoute],
    (current) =>
      current?.route && !selectedRoute.value && setDialogValue(selectedRoute, current.route),
  );
  observe([selectedRoute], (route) => [
    setDialogValue(selectedPosition, currentOn(route)?.position),
    setDialogValue(selectedShuttle, currentOn(route)?.shuttle),
  ]);
  observe(
    [selectedPosition],
    (position) =>
      position && setDialogValue(selectedShuttle, currentOn(selectedRoute.value)?.shuttle),
  );

  /** With its shuttles as they are now: colleagues take them, too. */
  const route = bound(
    [shuttleRoutes, selectedRoute],
    (all, chosen) => all?.find(({ key }) => key === chosen?.key) ?? chosen,
  );
  return dialogView({
    id: "select-shuttle-route-dialog",
    reads: [shuttleRoutes, currentShuttleRoute],
    header: { title: "zib.select-shuttle-route.dialog.title" },
    content: [
      catalogueSelect<ShuttleRoute>({
        id: "select-route",
        label: "zib.select-shuttle-route.dialog.select-route.label",
        items: shuttleRoutes,
        data: selectedRoute,
        required: true,
        isValid: values.routeValidation,
      }),
      routePositionSelect({
        id: "select-position",
        label: "zib.select-shuttle-route.dialog.select-position.label",
        items: bound([route], (now) => now?.positions),
        data: selectedPosition,
        required: true,
        isValid: values.positionValidation,
      }),
      catalogueSelect<Shuttle>({
        id: "select-shuttle",
        label: "zib.select-shuttle-route.dialog.select-shuttle.label",
        items: bound([route, currentShuttleRoute, selectedPosition], shuttlesForPosition),
        data: selectedShuttle,
        required: true,
        isValid: values.shuttleValidation,
      }),
    ],
    footer: actionBar({
      id: "select-shuttle-route-actionbar",
      actions: [
        {
          id: "select-shuttle-route-save",
          label: "zib.select-shuttle-route.dialog.button-save.label",
          primary: true,
          isEnabled: bound(
            [values.routeValidation, values.positionValidation, values.shuttleValidation],
            (...all) => all.every(Boolean),
          ),
          action: runRequest({
            request: ShuttleApi.setCurrentShuttleRoute({
              currentShuttleRouteRequest: {
                route: selectedRoute.member("key"),
                position: selectedPosition.member("code"),
                shuttle: selectedShuttle.member("key"),
              },
            }),
            onSuccess: [
              showToast({ message: "zib.select-shuttle-route.dialog.toast.succes" }),
              openStartDialog(),
            ],
          }),
        },
      ],
    }),
  });
}
