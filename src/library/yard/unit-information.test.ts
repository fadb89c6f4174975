import { expect, test } from "vitest";
import { button, type DialogValues, dialogView, showToast } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { order } from "../orders/testing/samples.ts";
import {
  initUnitInformation,
  type UnitInformationValues,
  unitInformationContent,
} from "./unit-information.ts";
import { searchUnitsAction, type UnitSearchValues, unitSearchFilters } from "./unit-search.ts";

const [one, other]: HandlingUnit[] = [
  { key: "W1", customer: { name: "Alder" } },
  { key: "W2", customer: { name: "Birch" } },
];

test("units are searched by what is entered, and by their customer here", async () => {
  const backend = new ScriptedBackend({ searchHandlingUnits: { handlingUnits: [one, other] } });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<UnitSearchValues>) => {
    values.positions.value = [{ code: "A1" }];
    return dialogView({
      id: "search",
      header: { title: "" },
      content: unitSearchFilters(values),
      footer: button({
        id: "search",
        action: searchUnitsAction(values, {
          onOne: ({ key }) => showToast({ message: key }),
          onSeveral: (units, filters) =>
            showToast({ message: [units.length, ...filters].join("|") }),
        }),
      }),
    });
  });
  await app.tap("search");
  expect([app.toasts, backend.sent("searchHandlingUnits")]).toEqual([["zib.searchKeyToShort"], []]);
  await app.choose("hu-position", "A1");
  for (const [customer, told] of [
    ["", "2|A1"],
    ["birch", "W2"],
    ["oak", "zib.noHandlingUnits"],
  ]) {
    await app.type("hu-customer", customer);
    await app.tap("search");
    expect(app.toasts).toEqual([told]);
  }
  expect(backend.sent("searchHandlingUnits")).toEqual(Array(3).fill({ position: "A1" }));
});

test("the unit shows at once, then what the backend knows, with its open orders counted", async () => {
  const backend = new ScriptedBackend({
    getAllPositions: [],
    getHandlingUnit: { ...one, position: { code: "A1" }, slot: 3 },
    getOrdersForHandlingunit: [order(), order({ status: "completed" })],
    getAdditionalData: { additionalData: [{ key: "port", name: "Port", value: "North" }] },
  });
  const app = drive({ send: backend.send });
  backend.hold("getHandlingUnit");
  await app.open((values: DialogValues<UnitInformationValues>) => {
    initUnitInformation(values, { handlingUnit: one! });
    const content = unitInformationContent(values, page("orders"));
    return dialogView({ id: "unit", header: { title: "" }, content });
  });
  expect(app.show("hu-customer")).toBe("Alder");
  backend.release("getHandlingUnit");
  await app.settle();
  expect([app.show("hu-position"), app.textIn("port")]).toEqual(["A1-3", "North"]);
  expect(app.control("open-orders").get("quantity")).toBe(1);
});
