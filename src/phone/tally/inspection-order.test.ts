import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ServiceOrderApi } from "#services/orders/service-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight, SystemType } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import type { YardOrder } from "../../../yard/terminal.ts";
import { TallyConfigurationDialog } from "./tally-configuration-dialog.ts";

const inspected = vin(6);

/** A vehicle that was inspected once already has to be looked at again, twice. */
async function checker(systemType: SystemType = "YMT", more: Partial<YardOrder> = {}) {
  const rights: AccessRight[] = ["ZIB.YMT.TALLY"];
  const backend = yard({
    rights,
    systemType,
    resource: null,
    change: ({ orders }) => {
      const inspection = orders.find(({ workOrderType }) => workOrderType === "INSPECTION")!;
      const copy = (key: string, fields: Partial<YardOrder>) =>
        orders.push({
          ...inspection,
          unit: inspected,
          key,
          nr: `I${key}`,
          status: "assigned",
          ...fields,
        });
      copy("901", { status: "completed" });
      copy("902", more);
      copy("903", {});
    },
  });
  const app = drive({ send: backend.send, rights, connectionType: systemType });
  await app.open(TallyConfigurationDialog, { isYzf: false });
  await app.choose("loading-direction", "zib.LOADING");
  await app.choose("transport-means", "zib.VESSEL");
  await app.tap("confirm");
  await app.tap("visit");
  await app.tap("tally-restrictions-save");
  await app.scan(inspected);
  const scans = () => backend.sent(VisitApi.handleOutgoingTallyScan).length;
  return { app, backend, scans };
}

test("the vehicle is scanned again by itself after each inspection, and loaded after the last one", async () => {
  const { app, backend, scans } = await checker();
  expect([app.front, app.title, app.subTitle]).toEqual([
    "inspection-order-dialog",
    "I902",
    "zib.orderDetailHeaderSubtitle|2|3",
  ]);
  await app.tap("complete");
  await app.tapAgain("complete"); // meant the one before
  expect([app.front, app.title, scans()]).toEqual(["inspection-order-dialog", "I903", 2]);
  await app.tap("complete");
  expect([app.dialogs.slice(-1), app.show("info-box", "title"), scans()]).toEqual([
    ["tally-scan-outgoing-dialog"],
    "zib.vinLoaded",
    3,
  ]);
  expect(backend.terminal.orders.filter(({ unit }) => unit === inspected)).toMatchObject([
    { status: "completed" },
    { status: "completed" },
    { status: "completed" },
  ]);
});

test("a refused or unanswered inspection stays on the screen, to be finished once", async () => {
  const { app, backend, scans } = await checker();
  backend
    .next(ResourceApi.finishOrder)
    .answers({ result: [{ code: 1, message: "Photo missing" }] });
  await app.tap("complete");
  expect([app.title, app.toasts, scans()]).toEqual([
    "I902",
    ["zib.finishNotPossible|Photo missing"],
    1,
  ]);
  backend.next(ResourceApi.finishOrder).losesAnswer();
  await app.tap("complete");
  expect([app.title, app.toasts, scans()]).toEqual(["I902", ["bxl.connection.lost"], 1]);
  await app.tap("complete");
  expect([app.title, app.toasts, scans()]).toEqual(["I903", ["Inspection is open"], 2]);
});

test.each<[string, (backend: Awaited<ReturnType<typeof checker>>["backend"]) => void]>([
  ["as a failure", (b) => b.next(ResourceApi.finishOrder).fails({ message: "Order is gone" })],
  [
    "in its answer",
    (b) =>
      b.next(ResourceApi.finishOrder).answers({ result: [{ code: 1, message: "Order is gone" }] }),
  ],
])(
  "an inspection that the office has withdrawn, refused %s, is offered no longer",
  async (_, refuse) => {
    const { app, backend } = await checker();
    backend.terminal.orders = backend.terminal.orders.filter(({ nr }) => nr !== "I902");
    refuse(backend);
    await app.tap("complete");
    expect([app.title, app.toasts.length]).toEqual(["I903", 1]);
    backend.terminal.orders = [];
    refuse(backend);
    await app.tap("complete");
    expect([app.title, app.controls("complete")]).toEqual(["zib.noOrders", []]);
  },
);

test.each<[string, SystemType, Partial<YardOrder>, number]>([
  ["YMT: begun elsewhere", "YMT", { status: "started" }, 0],
  ["YMT: a document is missing", "YMT", { neededDocuments: ["PHOTO"] }, 0],
  ["YZF: begun elsewhere", "YZF", { status: "started" }, 1],
])("who may finish the inspection: %s", async (_, systemType, more, buttons) => {
  const { app } = await checker(systemType, more);
  expect([app.title, app.controls("complete").length]).toEqual(["I902", buttons]);
});

test("on YZF the inspection ends as a service order, and the vehicle is scanned by hand", async () => {
  const { app, backend, scans } = await checker("YZF");
  await app.tap("complete");
  expect(backend.sent(ServiceOrderApi.completeServiceOrder)).toHaveLength(1);
  expect([app.front, scans()]).toEqual(["tally-scan-outgoing-dialog", 1]);
});

test("pulling down an empty list calls for an order, as on the orders' own page", async () => {
  const { app, backend } = await checker();
  const { terminal } = backend;
  terminal.orders = terminal.orders.filter(({ unit }) => unit !== inspected);
  await app.refresh();
  expect(backend.sent(ResourceApi.callOrder)).toHaveLength(1);
});
