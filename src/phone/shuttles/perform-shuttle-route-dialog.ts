import { formatDisplayName } from "#library/formatters.ts";
import { tellChanges, tellWithdrawn } from "#library/orders/news.ts";
import {
  type Action,
  type BackendRequest,
  bound,
  button,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  jointLoad,
  list,
  listItem,
  observe,
  openDialog,
  outputField,
  readAgain,
  requestModel,
  row,
  runRequest,
  type Source,
  setDialogValue,
  text,
  textLabel,
  unlessHeld,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { type CurrentShuttleRoute, ShuttleApi } from "#services/shuttle-api.ts";
import { SelectShuttleRouteDialog } from "../openers.ts";
import { refreshOnResourceInformationUpdate } from "../routing.ts";
import {
  type Destination,
  finishPosition,
  hasAssignedOrders,
  shuttleRouteName,
  shuttleRouteText,
  startPosition as startOf,
} from "./shuttle-route.ts";
import { UpdateShuttleRouteDialog } from "./update-shuttle-route-dialog.ts";

interface PerformShuttleRouteValues {
  currentShuttleRoute?: CurrentShuttleRoute | null;
  resourceInformation?: ResourceInformation | null;
  assignedOrders?: Order[];
  destination: Destination;
}
type Values = DialogValues<PerformShuttleRouteValues>;

/** From stop to stop: one button starts the shuttle, and then tells that it has arrived. */
export function PerformShuttleRouteDialog(values: Values): DialogView {
  const { currentShuttleRoute, resourceInformation, assignedOrders, destination } = values;
  values.currentShuttleRoute = requestModel(ShuttleApi.getCurrentShuttleRoute({}));
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}));
  destination.value = {};
  observe(
    [currentShuttleRoute],
    (current) =>
      current &&
      !(current.route && current.shuttle) &&
      openDialog({ dialog: SelectShuttleRouteDialog, transition: "root" }),
  );
  endDestinationWithRun(values);
  tellWithdrawn(assignedOrders);
  tellChanges(assignedOrders);

  const routeName = bound([currentShuttleRoute], shuttleRouteName);
  const routeText = bound([currentShuttleRoute, assignedOrders, destination], shuttleRouteText);
  const isUnderWay = bound([resourceInformation], hasAssignedOrders);
  return dialogView({
    id: "perform-shuttle-route-dialog",
    reads: [currentShuttleRoute, resourceInformation, assignedOrders],
    onEntityUpdate: (entity) =>
      entity === "RESOURCEINFORMATION" &&
      refreshOnResourceInformationUpdate(["BUSY", "FREE", "SELECTION"], unlessHeld(readAgain)),
    header: {
      title: currentShuttleRoute.member("shuttle").member("key"),
      ribbon: {
        title: routeName,
        description: routeText,
        color: bound([isUnderWay], (isIt) => (isIt ? "dark-blue" : "light-blue")),
      },
      contextMenu: {
        title: routeName,
        description: routeText,
        actions: [
          {
            id: "update-shuttle",
            label: "zib.perform-shuttle-route-dialog.updateShuttle.label",
            isEnabled: isUnderWay,
            action: openDialog({
              dialog: UpdateShuttleRouteDialog,
              parameter: { currentShuttleRoute, destination },
            }),
          },
        ],
      },
    },
    content: [
      outputField({
        id: "current-position",
        label: "zib.perform-shuttle-route-dialog.current-position.label",
        value: bound(
          [currentShuttleRoute, assignedOrders],
          (current, orders) => startOf(current, orders)?.code,
        ),
      }),
      textLabel({
        id: "shuttle-list-header",
        text: "zib.perform-shuttle-route-dialog.shuttle-list-header.label",
      }),
      list<Order>({
        id: "shuttle-list",
        data: currentShuttleRoute.member("shuttle").member("orders"),
        noDataInfo: {},
        listItem: ({ startPosition, handlingUnit, endPosition }) =>
          listItem({
            identifier: formatDisplayName(startPosition),
            title: formatDisplayName(handlingUnit),
            shortText: text(
              "zib.perform-shuttle-route-dialog.shuttle-list-endposition.label",
              formatDisplayName(endPosition),
            ),
          }),
      }),
    ],
    footer: row({
      justify: "space-around",
      paddedItems: false,
      content: runButton(values),
    }),
  });
}

/** Also when the answer to the arrival was lost: the next run goes where its own orders go. */
function endDestinationWithRun({ assignedOrders, destination }: Values) {
  let carried: string | undefined;
  observe([assignedOrders], (orders) => {
    const before = carried;
    carried = orders?.[0]?.key;
    return carried !== before && setDialogValue(destination, {});
  });
}

/**
 * Can be tapped only while it is known where the shuttle is and what it carries: a stop too early is the wrong stop. It
 * keeps its place while that is read again.
 */
function runButton(values: Values): Source<Control | undefined> {
  const { currentShuttleRoute, resourceInformation, assignedOrders, destination } = values;
  const load = jointLoad(currentShuttleRoute, resourceInformation, assignedOrders);
  return bound(
    [load, currentShuttleRoute, resourceInformation, assignedOrders, destination],
    (state, current, information, orders, chosen) => {
      if (state === "failed")
        return button({
          id: "refresh-shuttle-route",
          label: "bxl.refresh",
          primary: true,
          action: readAgain,
        });
      if (!current?.shuttle || !information) return;
      const shuttle = current.shuttle.key;
      if (!hasAssignedOrders(information)) {
        const position = current.position?.code ?? "";
        return button({
          id: "start-shuttle",
          label: "zib.perform-shuttle-route.dialog.button-start.label",
          primary: true,
          isEnabled: !state && !!position,
          disabledDescription: state && "bxl.loading",
          action: move(ShuttleApi.startShuttle({ shuttleRequest: { position, shuttle } })),
        });
      }
      const position = finishPosition(current, orders, chosen)?.code ?? "";
      return button({
        id: "arrive-shuttle",
        label: "zib.perform-shuttle-route.dialog.button-arrive.label",
        primary: true,
        isEnabled: !state && !!position,
        disabledDescription: state
          ? "bxl.loading"
          : "zib.perform-shuttle-route.dialog.button-arrive.no-destination",
        action: move(
          ShuttleApi.finishShuttle({ shuttleRequest: { position, shuttle } }),
          setDialogValue(destination, {}),
        ),
      });
    },
  );
}

const move = (request: BackendRequest<void>, onSuccess?: Action): Action =>
  runRequest({
    request,
    onSuccess,
  });
