// The way of an order on a map, for orders that ask for it.
import {
  bound,
  type Content,
  type Control,
  type DialogValues,
  type HereConfig,
  mapView,
  observeActive,
  requestModel,
  setDialogValue,
  tabView,
} from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { routeOnMap, userOnMap } from "../../map-features.ts";

export interface RouteMapValues {
  orderRoute?: { points: GpsCoordinates[] };
  currentResourcePosition?: GpsCoordinates | null;
  hereConfig?: HereConfig;
}

export const hasRouteMap = (order: Order | null | undefined): order is Order =>
  !!order?.orderDisplayOptions?.includes("ROUTEMAP");

/** Reads the way of the order on screen, and where the resource is. */
export function loadRouteMap(values: DialogValues<RouteMapValues & { currentOrder?: Order }>) {
  const { currentOrder, orderRoute, currentResourcePosition } = values;
  values.hereConfig = requestModel(ResourceApi.getHereConfig({}), {
    fallbackValue: {},
    dependsOn: [currentOrder],
    loadDataCondition: hasRouteMap,
  });
  observeActive(
    [currentOrder],
    (order) =>
      hasRouteMap(order) && [
        setDialogValue(
          orderRoute,
          TransportOrderApi.getRoute({ key: order.nr, subOrderType: order.subOrderType ?? "LOAD" }),
        ),
        setDialogValue(currentResourcePosition, ResourceApi.getCurrentGPSPosition({})),
      ],
  );
}

/** The order and, on a second tab, its way with the place where the resource is. */
export const getTabs = (
  content: Content,
  { orderRoute, currentResourcePosition, hereConfig }: DialogValues<RouteMapValues>,
): Control =>
  tabView({
    tabs: [
      { id: "order-tab", title: "zib.orderDetail", content },
      {
        id: "map-tab",
        title: "zib.map",
        content: mapView({
          id: "order-map",
          maxInitialZoom: 18,
          features: bound([orderRoute, currentResourcePosition], (route, resource) => [
            ...routeOnMap(route?.points ?? []),
            ...userOnMap(resource),
          ]),
          hereConfig,
        }),
      },
    ],
  });
