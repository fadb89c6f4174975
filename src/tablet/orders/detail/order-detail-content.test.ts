import { expect, test } from "vitest";
import { OrderDetailDialog } from "../../openers.ts";
import { type CabOptions, cab } from "../testing/cab.ts";

const displayFields = ["Train", "Wagon", "Departure"].map((label) => ({ label, value: "1" }));

async function show(fields: Parameters<typeof cab>[0][0], options?: CabOptions) {
  const { app } = cab([fields], options);
  await app.open(OrderDetailDialog, {});
  return app;
}
/** Ids in the rows of a section. */
const rowsOf = (app: Awaited<ReturnType<typeof show>>, id: string) =>
  app
    .control(id)
    .inside("content")
    .map((row) => row.inside("content").map((field) => field.inside("content")[0]?.id ?? field.id));

test("transport details stand two in a row, under a title unless somebody hides it", async () => {
  const transportDetails = { displayFields };
  const app = await show({ transportDetails });
  expect(rowsOf(app, "transport-details")).toEqual([
    ["transportdetail-field-label1", "transportdetail-field-label2"],
    ["transportdetail-field-label3"],
  ]);
  const title = "zib.transportdetails";
  expect(app.show("transport-details", "title")).toBe(title);
  const hidden = await show({ transportDetails, orderDisplayOptions: ["HIDEBADGES"] });
  expect(hidden.show("transport-details", "title")).toBe("");
  const flags = ["ORDERDETAILSHIDETRANPORTDETAILHEADER"] as const;
  const flagged = await show({ transportDetails }, { flags: [...flags] });
  expect(flagged.show("transport-details", "title")).toBe("");
  expect((await show({})).controls("transport-details")).toEqual([]);
});

test("a role without tags reads the number in the order, and its kind as the title", async () => {
  const app = await show({}, { rights: ["ZIB.ORDER_DETAIL_NO_TAGROW"] });
  expect([app.title, app.show("ordernumber")]).toEqual(["zib.subOrder.unload", "N1"]);
});

test.each([
  ["WTARV000000000001", "vehicle-details", ["hu-code", "hu-make-model", "hu-color"]],
  ["TRL-1", "trailer-details", ["trailer-type"]],
  ["CON-1", "container-details", ["container-code", "container-size"]],
])("what the order tells of %s", async (unit, section, fields) => {
  const app = await show({ unit });
  const shown = app.control(section).inside("content")[0]!.inside("content");
  expect(shown.filter(({ isHidden }) => !isHidden).map(({ id }) => id)).toEqual(fields);
});
