// What an order tells, section by section, for every dialog that shows one.

import { getTagBarRow } from "#library/orders/presentation.ts";
import { orderQrCode, transportDetailRows } from "#library/orders/sections/order-blocks.ts";
import {
  addOrderDetailFields,
  hidesBadges,
  orderDetailSections,
} from "#library/orders/sections/order-fields.ts";
import { processDetails } from "#library/orders/sections/process-details.ts";
import { getTabs, hasRouteMap, type RouteMapValues } from "#library/orders/sections/route-map.ts";
import { unitDetails } from "#library/orders/sections/unit-details.ts";
import {
  type Control,
  column,
  type DialogValues,
  hasAccessRight,
  type Nothing,
  outputField,
  type RoleAccessItem,
  row,
  sideBySideColumns,
  stickyTopLayout,
  titledSection,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { HandlingUnitType } from "#services/units/handling-units.ts";

type Rights = readonly RoleAccessItem[];

export function orderDetailContent(
  values: DialogValues<RouteMapValues>,
  order: Order | undefined,
  rights: Rights,
  hidesTransportTitle: boolean,
): Control | undefined {
  if (!order?.key) return undefined;
  const showsNumber = hasAccessRight(rights, "ZIB.ORDER_DETAIL_NO_TAGROW");
  const content = [
    !showsNumber && getTagBarRow(order, true),
    sideBySideColumns({
      content: [
        ...orderDetailSections(
          order,
          showsNumber ? orderNumberDetails : orderDetailFields,
          orderRemarkDetails,
          documentSection,
        ),
        handlingUnitDetailSection(order, rights),
        transportDetailsSection(order, hidesTransportTitle),
      ],
    }),
    orderQrCode(order),
  ];
  return stickyTopLayout({ content: hasRouteMap(order) ? getTabs(content, values) : content });
}

/** One row of fields; no section without any. */
const section = (id: string, title: string | undefined, fields: readonly (Control | Nothing)[]) =>
  fields.some(Boolean)
    ? titledSection({ id, title, content: row({ content: fields }) })
    : undefined;

const orderDetailFields = (order: Order) =>
  section("order-details", "zib.orderDetail", addOrderDetailFields(order));
const orderNumberDetails = (order: Order) =>
  section(
    "order-details",
    "zib.orderDetail",
    addOrderDetailFields(
      order,
      outputField({ id: "ordernumber", label: "zib.ordernumber", value: order.nr }),
    ),
  );
export const orderRemarkDetails = ({ remark, additionalDetail }: Order) =>
  section("remark-details", undefined, [
    remark && outputField({ id: "remark", label: "zib.remark", value: remark }),
    additionalDetail && outputField({ id: "additionalDetail", ...additionalDetail }),
  ]);

function documentSection(order: Order): Control | undefined {
  const content = processDetails(order);
  return content.length ? column({ content }) : undefined;
}

const unitSections: Partial<Record<HandlingUnitType, string>> = {
  VEHICLE: "vehicle-details",
  CONTAINER: "container-details",
  TRAILER: "trailer-details",
};
/** The vehicle, container or trailer that the order moves. */
export function handlingUnitDetailSection(order: Order, rights: Rights): Control | undefined {
  const details = unitDetails(order, rights);
  const type = order.handlingUnit?.type;
  if (!details || !type) return undefined;
  const { heading, code, fields, more } = details;
  // A trailer's code stands above, in the ribbon.
  const isTrailer = type === "TRAILER";
  return section(unitSections[type]!, isTrailer ? undefined : heading[1], [
    !isTrailer && code,
    ...fields,
    more,
  ]);
}

/** What the backend wants to be read about the transport. */
export function transportDetailsSection(order: Order, hidesTitle: boolean): Control | undefined {
  const content = transportDetailRows(order, 2);
  if (!content.length) return undefined;
  const title = hidesTitle || hidesBadges(order) ? undefined : "zib.transportdetails";
  return titledSection({ id: "transport-details", title, content });
}
