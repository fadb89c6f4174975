// What all lists of trucks have in common, at the gate and at the loading sites.

import { deliveryStateColor } from "#library/deliveries/presentation.ts";
import { isBlankText } from "#library/search.ts";
import {
  type Action,
  bound,
  conditionalAction,
  type DataModel,
  type ListItemOptions,
  showToast,
} from "#platform";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { Value } from "#services/enumeration.ts";
import { translateDeliveryState } from "./presentation.ts";

/** From which step of the work a delivery is opened: it decides what can be done there. */
export const GateTaskStep = { ENTRY: 0, ACTIONHANDLING: 1, EXIT: 2 } as const;
export type GateTaskStep = Value<typeof GateTaskStep>;

type Entered = DataModel<string | null | undefined>;

const unknownDelivery = showToast({ message: "zib.unknownDelivery", type: "ERROR" });

/** By the barcode on its papers. */
export const openScannedDelivery = (scanned: Entered, open: (key: string) => Action): Action =>
  conditionalAction([scanned], (code) =>
    isBlankText(code)
      ? unknownDelivery
      : conditionalAction([DeliveryApi.getDelivery({ key: code! })], (found) =>
          found?.key ? open(found.key) : unknownDelivery,
        ),
  );

/** Rows that have no texts to search in stay. */
export const searchIn = <Row>(
  search: Entered,
  textsOf: (row: Row) => readonly (string | undefined)[] | undefined,
) =>
  bound([search], (sought) => {
    const found = sought?.toLowerCase();
    return found
      ? (row: Row) => textsOf(row)?.some((text) => text?.toLowerCase().includes(found)) ?? true
      : undefined;
  });

export const deliveryTexts = ({ key, licensePlate, carrier, supplier, description }: Delivery) => [
  key,
  licensePlate,
  carrier,
  supplier || description,
];

export const deliveryRow = (delivery: Delivery): ListItemOptions => ({
  id: "delivery",
  identifier: delivery.key,
  title: delivery.licensePlate,
  subTitle: delivery.carrier,
  shortText: delivery.supplier,
  longText: [delivery.description, delivery.remark].filter(Boolean).join(", "),
  tags: [
    !!delivery.deliveryState && {
      id: `state-${delivery.deliveryState}`,
      value: translateDeliveryState(delivery),
      color: deliveryStateColor(delivery),
    },
  ],
});
