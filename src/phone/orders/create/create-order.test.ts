import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import { CreateWorkOrderDialog } from "../../openers.ts";

async function creator(rights: AccessRight[], flags: FeatureFlag[] = []) {
  const backend = yard({ rights: ["ZIB.CREATE_ORDER", ...rights], flags });
  const app = drive({ send: backend.send, rights: ["ZIB.CREATE_ORDER", ...rights], flags });
  await app.run(setLocalStorageValues({ needsResource: true }));
  return { backend, app, created: () => backend.sent(ResourceApi.createOrder) };
}

test("an order begins with the scans that a role makes, takes contents and is created once", async () => {
  const { app, created } = await creator([
    "ZIB.CREATE_ORDER.CONTENT",
    "ZIB.CREATE_ORDER.QUICKSCAN.STARTPOSITION",
    "ZIB.CREATE_ORDER.QUICKSCAN.ENDPOSITION",
  ]);
  await app.open(CreateWorkOrderDialog);
  expect(app.front).toBe("create-order-quickscan-dialog");
  await app.scan("nowhere");
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  await app.scan("a1");
  await app.scan("b1");
  expect(app.front).toBe("createworkorder");
  expect(["start-position", "end-position"].map((id) => app.textIn(id))).toEqual([
    "Lane A1",
    "Lane B1",
  ]);

  await app.scan(vin(5));
  await app.choose("transport-type", "Move");
  await app.tap("content-orderdetail-item");
  await app.scan(" P-1 ");
  await app.scan("P-2");
  await app.scan("p-1");
  expect(app.toasts).toEqual(["zib.content-orderedit.dialog.error.alreadyAssigned|p-1"]);
  expect(app.rows("content-orderedit-list").map((row) => row.text("title" as never))).toEqual([
    "P-1",
    "P-2",
  ]);
  await app.goBack();
  expect(app.show("content-orderdetail-item", "quantity")).toBe("2");

  await app.tap("save");
  const [{ orderCreateRequest: request }, ...others] = created() as [
    { orderCreateRequest: object },
  ];
  expect(others).toEqual([]);
  expect(request).toMatchObject({
    handlingUnit: vin(5),
    start: "A1",
    end: "B1",
    quantity: 1,
    selfAssign: false,
    contentInformation: [{ code: "P-1" }, { code: "P-2" }],
  });
  for (const name of ["priority", "earliestStart", "orderCreateOptions"])
    expect(request).not.toHaveProperty(name);
});
