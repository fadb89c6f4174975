/*
 * Tells what a scanned code stands for, by looking for it among the units, shuttles, positions and
 * orders of the terminal. It also checks that a container or shuttle holds something before its
 * loading list is printed.
 */
import type {
  BarcodeTypeInfo,
  InformationObjectType,
  ResourceApi,
} from "#services/resources/resource-api.ts";
import type { HandlingUnitType } from "#services/units/handling-units.ts";
import { type Handlers, refuse } from "../desk.ts";
import { unitRecord } from "../records.ts";
import type { Terminal } from "../terminal.ts";
import { shuttleUnit } from "./shuttles.ts";

/**
 * A unit type that is not named here, or a unit without a type, is reported as GENERIC.
 */
const kinds: Partial<Record<HandlingUnitType, InformationObjectType>> = {
  CONTAINER: "CONTAINER",
  GENERAL_CARGO: "PACKET",
};

/** All that bears this code. */
function kindsOf(terminal: Terminal, code: string): BarcodeTypeInfo[] {
  // The searches don't exclude each other. A code that is both a unit's key and an order's number
  // gives two entries, the unit first.
  const found: BarcodeTypeInfo[] = [];
  const unit = terminal.units.find(({ key }) => key === code);
  if (unit)
    found.push({
      informationObjectType: (unit.type && kinds[unit.type]) ?? "GENERIC",
      remark: unit.remark,
    });
  if (terminal.shuttles.some(({ key }) => key === code))
    found.push({ informationObjectType: "SHUTTLE" });
  const position = terminal.positions.find((one) => one.code === code);
  if (position) found.push({ informationObjectType: "POSITION", remark: position.name });
  // Orders are compared by their number, not by their key.
  if (terminal.orders.some(({ nr }) => nr === code)) found.push({ informationObjectType: "ORDER" });
  return found;
}

export const information = {
  ResourceApi: {
    getTypeOfBarcode: ({ barcode }, { terminal }) => kindsOf(terminal, barcode),
    /** Of whatever is in there now. */
    printLoadingList({ request: { container } }, { terminal }) {
      const unit = terminal.units.find(({ key }) => key === container.key);
      // The key may be that of a unit or of a shuttle; the shuttle is asked only if no unit has
      // it.
      const holder = unit ? unitRecord(terminal, unit) : shuttleUnit(terminal, container.key);
      // An unknown key and an empty holder are refused alike. Otherwise the call answers with
      // nothing.
      if (!holder?.linkedHandlingUnits?.length) refuse(`There is nothing in ${container.key}`);
    },
  } satisfies Handlers<typeof ResourceApi>,
};
