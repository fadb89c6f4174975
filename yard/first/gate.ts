import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { YardCheckList, YardGateTask, YardRelation } from "../terminal.ts";
import { checkList } from "./orders.ts";

export const gateTasks = (): YardGateTask[] => [
  {
    nr: 88,
    lane: "2",
    type: "WRONG_LICENCEPLATE",
    direction: "ENTRY",
    transportId: "DL-1",
    trailerLicencePlate: "HB KN 90",
    scannedVehicleLicencePlate: "B TR 477",
    scannedTrailerLicencePlate: "HB KN 90",
    creationTime: new Date(Date.now() - 4 * 60_000).toISOString(),
  },
];
/** What the gate looks at before a truck comes in. */
export const truckCheckList = (): YardCheckList =>
  checkList(12, "Truck at the gate", [
    { name: "Tyres", description: "No cuts, enough tread" },
    { name: "Tarpaulin", description: "Closed and not torn" },
    { name: "Wheel chocks on board" },
  ]);

/** Where goods come from and go to, with those who drive there. */
export const relations = (): YardRelation[] => [
  { code: "PLANT", name: "Parts for the plant", carriers: ["NORDLINE", "RAILCO"] },
  { code: "EMPTIES", name: "Empties to suppliers", carriers: ["RAILCO"] },
];
export const deliveryFields = (): AdditionalDataDefinition[] => [
  { key: "licensePlate", name: "License plate", type: "TEXT", mandatory: true },
  {
    key: "vehicleType",
    name: "Kind of truck",
    type: "SELECT",
    items: [
      { code: "BOX", name: "Box truck" },
      { code: "SEMI", name: "Semi-trailer" },
    ],
  },
  { key: "pallets", name: "Pallets", type: "NUMBER" },
];
