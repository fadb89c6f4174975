import type { CodeAndName, DateTime } from "#services/basics.ts";
import type { LoadingSite } from "#services/deliveries/deliveries.ts";
import type { YardDelivery, YardDeliveryAction } from "../terminal.ts";
import { truckCheckList } from "./gate.ts";

/** Plans are made from the start of the yard on. */
const inMinutes = (minutes: number): DateTime => {
  const wholeMinute = Math.floor(Date.now() / 60_000);
  return new Date((wholeMinute + minutes) * 60_000).toISOString();
};

export const loadingSites = (): LoadingSite[] => [
  { code: "D1", name: "Dock 1", group: "DOCKS", groupName: "Docks", slots: 2 },
  { code: "D2", name: "Dock 2", group: "DOCKS", groupName: "Docks", slots: 1 },
];
export const eventTypes = (): CodeAndName[] => [
  { code: "LATE", name: "Driver came late" },
  { code: "PAPERS", name: "Papers are missing" },
  { code: "SECURED", name: "Load not secured" },
];
/** How a unit may be left when goods were moved inside the plant. */
export const handlingStates = (): CodeAndName[] => [
  { code: "EMPTY", name: "Empty" },
  { code: "PART", name: "Partly loaded" },
  { code: "FULL", name: "Full" },
];

/** A planned truck; name what is different. */
export const delivery = (fields: Partial<YardDelivery> & { key: string }): YardDelivery => ({
  nr: fields.key,
  deliveryState: "PLANNED",
  priority: "MEDIUM",
  plannedStart: inMinutes(30),
  plannedEnd: inMinutes(120),
  actions: [],
  events: [],
  ...fields,
});
/** An open action, to unload; name what is different. */
export const deliveryAction = (
  fields: Partial<YardDeliveryAction> & { key: string; position: string },
): YardDeliveryAction => ({
  name: fields.actionType === "Loading" ? "Load" : "Unload",
  actionState: "OPEN",
  actionType: "Unloading",
  plannedStart: inMinutes(40),
  plannedEnd: inMinutes(85),
  ...fields,
});

const engines = (key: string, bookObject: string) => ({
  key,
  bookObject: { code: bookObject, name: `Store at ${bookObject}` },
  loadingQuantity: 4,
  loadingUnit: { code: "PAL", description: "Pallets" },
});

export const deliveries = (): YardDelivery[] => [
  delivery({
    key: "DL-1",
    licensePlate: "HB KN 4821",
    carrier: "Nordline",
    supplier: "Velin Seats",
    vehicleType: "Box truck",
    depositPayed: false,
    plannedStart: inMinutes(75),
    actions: [deliveryAction({ key: "A5", position: "D1", plannedStart: inMinutes(90) })],
    checkLists: [truckCheckList()],
  }),
  delivery({
    key: "DL-2",
    licensePlate: "OL TR 117",
    carrier: "Railco",
    supplier: "Taro Engines",
    remark: "Driver waits at the gate",
    vehicleType: "Semi-trailer",
    deliveryState: "ATPLANT",
    inPlant: true,
    priority: "HIGH",
    plannedStart: inMinutes(12),
    actions: [
      deliveryAction({
        key: "A1",
        position: "D1",
        loadingQuantity: 8,
        loadingUnit: "pallets",
        requiresPalletBalance: true,
        plannedStart: inMinutes(20),
        plannedEnd: inMinutes(50),
      }),
      deliveryAction({
        key: "A2",
        position: "D2",
        actionType: "Loading",
        completeDialog: "INNERDELIVERYLOADING",
        plannedStart: inMinutes(60),
        plannedEnd: inMinutes(100),
      }),
    ],
  }),
  delivery({
    key: "DL-3",
    licensePlate: "HH AK 2290",
    carrier: "Nordline",
    supplier: "Taro Engines",
    vehicleType: "Semi-trailer",
    deliveryState: "ACTIONINPROGRESS",
    inPlant: true,
    currentPosition: "D2",
    currentSlot: 1,
    resourceActions: [
      {
        key: "R1",
        position: { code: "D2", name: "Dock 2" },
        loadingResourceName: "Crane 1",
        actualStart: inMinutes(-20),
      },
      { key: "R2", position: { code: "D2", name: "Dock 2" }, loadingResourceName: "Forklift 4" },
    ],
    plannedStart: inMinutes(-40),
    actions: [
      deliveryAction({
        key: "A3",
        position: "D2",
        actionState: "INPROGRESS",
        actionProperties: ["CONTAINSDYNAMICUNLOADING"],
        completeDialog: "DYNAMICUNLOADING",
        bookObject: { code: "D2", name: "Store at D2" },
        materials: [engines("M-100", "D2"), engines("M-101", "D1")],
        plannedStart: inMinutes(-20),
        plannedEnd: inMinutes(10),
      }),
      deliveryAction({
        key: "A4",
        position: "D1",
        bookObject: { code: "D1", name: "Store at D1" },
        materials: [engines("M-102", "D1")],
      }),
    ],
  }),
];
