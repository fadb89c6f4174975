/*
 * Gives the packages, purchase items and stock of a site, tied together by part number: 4711 is
 * packed, ordered and in stock, while 4712 has no stock. Each call returns new objects.
 */
import type { Package, PartsOnSite, PurchaseItem } from "../terminal.ts";

/**
 * All boxes start unchecked at D1; the number only makes the barcode, so it must differ for each
 * box.
 */
const box = (
  number: number,
  partNumber: string,
  partDescription: string,
  labelType: Package["labelType"] = "VDA",
): Package => ({
  barcode: `MOVRA-${number}`,
  partNumber,
  partDescription,
  labelType,
  position: "D1",
  isChecked: false,
});

/**
 * Nothing counts as received unless stated: 90020 has 6 ordered and 2 received, which leaves 4.
 */
const item = (
  purchaseOrderNumber: string,
  nr: string,
  partNr: string,
  orderedQuantitySum: number,
  receivedQuantitySum = 0,
): PurchaseItem => ({
  nr,
  partNr,
  purchaseOrderNumber,
  itemStatus: "ORDERED",
  orderedQuantitySum,
  receivedQuantitySum,
});

export const parts = (): PartsOnSite => ({
  // Their part-number labels read "VDA-4711" and "GTL-4712".
  packages: [
    box(1, "4711", "Wheel bolt M14"),
    box(2, "4712", "Floor mat, front", "GTL"),
    box(3, "4713", "Wiper blade"),
  ],
  overridePin: "2580",
  purchaseItems: [
    item("PO-9", "90010", "4711", 20),
    item("PO-9", "90020", "4712", 6, 2),
    { ...item("PO-12", "120010", "4713", 8), itemStatus: "REQUESTED" },
  ],
  stock: [
    { partNo: "4711", position: "S1", quantity: 40 },
    { partNo: "4711", position: "S2", quantity: 15 },
    { partNo: "4713", position: "S2", quantity: 4 },
  ],
  damages: [],
});
