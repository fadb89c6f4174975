/*
 * Builds the move, inspection and picking orders that a terminal starts with, and the helper that
 * other code uses to make more. Each one passes through order(), which spreads the given fields
 * last, so they win over the defaults. Left out, nr repeats the key, and the status follows from
 * the resource: assigned with one, new without. Check list items are numbered from 1 in the order
 * given.
 */
import type { CheckListItem } from "#services/orders/check-lists.ts";
import type { PartPickingItem } from "#services/parts/part-picking-list-api.ts";
import type { Terminal, YardCheckList, YardOrder } from "../terminal.ts";
import { contacts } from "./breaks.ts";
import { vin } from "./units.ts";

/** A new order to move a unit; name what is different. */
export const order = (fields: Partial<YardOrder> & { key: string }): YardOrder => ({
  nr: fields.key,
  status: fields.resource ? "assigned" : "new",
  workOrderType: "MOVE",
  subOrderType: "LOAD",
  orderType: { name: "Move" },
  quantity: 1,
  priority: "MEDIUM",
  ...fields,
});

/**
 * Each call builds new orders. Where an order has a unit, its start is the place that units()
 * gives that unit, such as A1 for vin(1) or D1 for TRL-2; change both together. Order 508 expects
 * PKG-2 on the left and nothing named on the right, where the pattern ".+" accepts any code that
 * is not empty. The helpers below are constants, so this may run only once the module has loaded.
 */
export const orders = (): YardOrder[] => [
  order({
    key: "501",
    nr: "1001",
    unit: vin(1),
    start: "A1",
    end: "B1",
    resource: "TRK-1",
  }),
  order({
    key: "502",
    nr: "1002",
    unit: vin(2),
    start: "A1",
    end: "B1",
    confirmationCodes: {
      codes: [
        { code: vin(2), group: "MATERIAL", type: "FIX" },
        { code: "B1", group: "ENDPOSITION", type: "FIX" },
      ],
    },
  }),
  order({
    key: "503",
    nr: "1003",
    unit: vin(3),
    start: "A1",
    end: "B2",
    signatureFieldOption: "REQUIRED",
  }),
  order({
    key: "504",
    nr: "1004",
    unit: vin(4),
    start: "A1",
    end: "A1",
    workOrderType: "INSPECTION",
    subOrderType: "SUPPLY",
    orderType: { name: "Inspection" },
    priority: "LOW",
    cancelReasons: [
      { code: "BLOCKED", displayText: "Cannot be reached", requiresRemark: false },
      { code: "OTHER", displayText: "Another reason", requiresRemark: true },
    ],
    possibleProblems: [{ code: "NOKEY", name: "Key is missing" }],
  }),
  order({
    key: "505",
    nr: "1005",
    start: "S1",
    end: "V1",
    workOrderType: "PICKING",
    subOrderType: "SUPPLY",
    orderType: { name: "Part picking" },
    priority: "LOW",
    pickingList: {
      key: "PL-1",
      displayCode: "Parts for V1",
      couldSetContainerBin: true,
      items: [
        pickingItem({ partNumber: "4711-1", name: "Brake pad", quantity: 4 }),
        pickingItem({
          partNumber: "4711-2",
          name: "Brake fluid",
          quantity: 2,
          measurementUnitDisplayCode: "l",
        }),
        pickingItem({
          partNumber: "4711-3",
          name: "Control unit",
          quantity: 1,
          specificSerialNumber: true,
          serialNumber: "SN-77",
        }),
      ],
    },
  }),
  order({
    key: "506",
    nr: "1006",
    unit: "TRL-1",
    start: "Y1",
    end: "D2",
    quantity: 4,
    positionQuestion: "Does the trailer stand at the dock?",
  }),
  order({
    key: "507",
    nr: "1007",
    unit: vin(5),
    start: "A2",
    end: "B2",
    priority: "LOW",
    remark: "The key lies on the left front wheel",
    orderDisplayOptions: ["ROUTEMAP"],
    contactDetails: contacts()[0],
    orderRetourOption: "OPTIONAL",
    orderDataFields: [
      { key: "mileage", label: "Mileage", type: "NUMBER", mandatory: true, subOrderType: "UNLOAD" },
    ],
    refuelingInstruction: {
      quantity: 20,
      unit: "l",
      suggestedFuelType: petrol,
      allowedFuelTypes: [petrol],
    },
  }),
  order({
    key: "508",
    nr: "1008",
    unit: "TRL-2",
    start: "D1",
    end: "Y2",
    priority: "LOW",
    loadItems: [loadItem("Left", "PKG-2"), loadItem("Right")],
    checkLists: [
      checkList(41, "Doors", [{ name: "Doors are closed" }]),
      checkList(42, "Straps", [
        { name: "Straps are tight" },
        { name: "Tension", description: "In daN", useNumeric: true },
      ]),
    ],
  }),
];

/**
 * One object serves as both the suggested and the allowed fuel of order 507, in every list that
 * orders() returns, so changing it in place would show in all of them.
 */
const petrol = { code: "PETROL", name: "Petrol" };

/** What must lie at one place of a trailer; nothing when left out. */
const loadItem = (location: string, expected?: string) => ({
  location,
  expected,
  status: "UNCHECKED" as const,
  confirmationCodes: {
    codes: [
      { code: location, group: "LOCATION" as const, type: "FIX" as const },
      { code: expected ?? ".+", group: "MATERIAL" as const, type: "REGEX" as const },
    ],
  },
});

/**
 * The shelf is fixed to S1, the start of order 505; an item lying elsewhere would need a position
 * of its own here.
 */
const pickingItem = (part: PartPickingItem["part"]): PartPickingItem => ({
  status: "IN_STORAGE",
  part,
  pickupPosition: { code: "S1", name: "Shelf 1" },
});

/** Open, with nothing answered. */
export const checkList = (
  nr: number,
  code: string,
  items: readonly Omit<CheckListItem, "nr">[],
): YardCheckList => ({
  nr,
  code,
  checkListState: "OPEN",
  checkListItems: items.map((item, index) => ({ nr: index + 1, ...item })),
});

/**
 * These orders are kept apart from orders(), so their keys must not occur there. The one here has
 * no resource and therefore starts as new, with SG-1-1 as its number too. Its start V0 is where
 * units() puts vehicle 11.
 */
export const standingOrderGroups = (): Terminal["standingOrderGroups"] => [
  {
    key: "SG-1",
    name: "Empty the buffer",
    selfAssignable: true,
    orders: [order({ key: "SG-1-1", unit: vin(11), start: "V0", end: "B2" })],
  },
];
