import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { noDataOf } from "#platform/views/lists.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { job } from "../../../yard/first/jobs.ts";
import { vin } from "../../../yard/first/units.ts";
import type { YardJob } from "../../../yard/terminal.ts";
import { VpcOrdersForHandlingUnitDialog } from "../openers.ts";

/** He has scanned vehicle 10. */
const technician = (...jobs: Partial<YardJob>[]) =>
  technicianWith(["VPCORDERSPARTSHANDLING"], jobs);
async function technicianWith(flags: FeatureFlag[], jobs: Partial<YardJob>[]) {
  const rights: AccessRight[] = ["ZIB.YMT.VPC", "ZIB.YMT.JOBS.LEAVE", "ZIB.REPRINT_SERVICE_LIST"];
  const backend = yard({
    user: "technician",
    resource: "TEC-1",
    rights,
    flags,
    change(terminal) {
      terminal.jobs = jobs.map((fields, index) => job({ key: `J-${index + 1}`, ...fields }));
    },
  });
  const app = drive({ send: backend.send, rights, flags });
  await app.open(VpcOrdersForHandlingUnitDialog);
  expect(noDataOf(app.control("open-vpc-orders") as never)?.title).toBe(
    "zib.create-order.scan-vehicle.description",
  );
  await app.scan(vin(10));
  return { app, backend, jobs: backend.terminal.jobs };
}

test("the parts of a job are scanned one after the other before it can be finished", async () => {
  const part = { quantity: 1, status: "TO_CONFIRM", scanRequired: true } as const;
  const { app, backend, jobs } = await technician({
    parts: [
      { ...part, key: "P1", partNumber: "N1", displayCode: "Sensor", serialNumberRequired: true },
      { ...part, key: "P2", partNumber: "N2", displayCode: "Valve", serialNumberRequired: true },
      { ...part, key: "P3", partNumber: "N3", displayCode: "Cap", scanProcess: "ONLYPARTNUMBER" },
    ],
  });
  await app.tap("vpc-order");
  await app.tap("start-order");
  expect(app.control("finish-order").isEnabled).toBe(false);
  await app.tap("scan-part");
  await app.scan("N1");
  backend.next(JobApi.confirmPart).fails({ message: "The store is being counted" });
  await app.scan("S1");
  expect(app.toasts).toEqual(["The store is being counted"]);
  backend.next(JobApi.confirmPart).losesAnswer();
  await app.scan("S1");
  await app.scan("S1");
  await app.scan("N1"); // and then he turns to the next part
  await app.tap("next-part");
  await app.scan("N2");
  await app.scan("S2");
  await app.tap("next-part");
  await app.scan("N3");
  await app.tap("next-part");
  expect(backend.sent(JobApi.confirmPart).map(({ request }) => request)).toEqual([
    { partKey: "P1", quantity: 1, partNumber: "N1", serialNumbers: ["S1"] }, // refused
    { partKey: "P1", quantity: 1, partNumber: "N1", serialNumbers: ["S1"] },
    { partKey: "P2", quantity: 1, partNumber: "N2", serialNumbers: ["S2"] },
    { partKey: "P3", quantity: 1, partNumber: "N3" },
  ]);
  expect(app.front).toBe("vpc-orders-detail-dialog");
  await app.tap("finish-order");
  expect([app.front, jobs[0]!.jobStatus]).toEqual([
    "vpc-orders-for-handlingunit-dialog",
    "COMPLETED",
  ]);
});

test("the next part is scanned while the list of parts is still being read", async () => {
  const part = { quantity: 1, status: "TO_CONFIRM", scanRequired: true } as const;
  const { app, backend, jobs } = await technician({
    parts: ["1", "2"].map((n) => ({
      ...part,
      key: `P${n}`,
      partNumber: `N${n}`,
      scanProcess: "ONLYPARTNUMBER",
    })),
  });
  await app.tap("vpc-order");
  await app.tap("start-order");
  await app.tap("scan-part");
  const read = backend.next(JobApi.getPartsByJob).holds();
  await app.scan("N1");
  await app.tap("next-part");
  await app.scan("N2");
  await app.tap("next-part");
  expect([app.front, app.sounds]).toEqual(["vpc-orders-detail-dialog", []]);
  read();
  await app.settle();
  expect(jobs[0]!.parts!.map(({ status }) => status)).toEqual(["CONFIRMED", "CONFIRMED"]);
  expect(app.control("finish-order").isEnabled).toBe(true);
});

test("a job does not wait for parts where nobody can see them", async () => {
  const part = { key: "P1", partNumber: "N1", quantity: 1, status: "TO_CONFIRM" } as const;
  const { app } = await technicianWith([], [{ parts: [{ ...part, scanRequired: true }] }]);
  await app.tap("vpc-order");
  await app.tap("start-order");
  expect(app.control("finish-order").isEnabled).toBe(true);
});

test("a job without parts can be finished, though the empty list is left out", async () => {
  const { app, backend, jobs } = await technician({});
  backend.leavesOutEmptyLists = true;
  await app.tap("vpc-order");
  await app.tap("start-order");
  await app.tap("finish-order");
  expect(jobs[0]!.jobStatus).toBe("COMPLETED");
});

test("who only leaves a job leaves it to others, whatever he is warned of", async () => {
  const { app, backend, jobs } = await technician({
    jobStatus: "STARTED",
    workers: ["TEC-1", "TEC-2"],
    warning: "Torque not recorded",
  });
  await app.openTab("orders-in-progress");
  await app.tap("vpc-order");
  app.openContextMenu();
  await app.chooseEntry("leave-job");
  expect(app.popover).toBe("finish-order-popover");
  await app.tap("finish-order");
  expect(backend.sent(JobApi.finishJob).map(({ request }) => request)).toEqual([
    { jobClassification: "ORDER", completeForCurrentResource: true },
    { jobClassification: "ORDER", completeForCurrentResource: true, forceCompletion: true },
  ]);
  expect(jobs[0]).toMatchObject({ jobStatus: "STARTED", workers: ["TEC-2"] });
});

test("the next vehicle is scanned while a job is opened: the job stays with its own", async () => {
  const { app, backend } = await technician({}, { unit: vin(11) });
  const found = backend.next(HandlingUnitApi.searchHandlingUnitsVpc).holds();
  app.scanNow(vin(11));
  await app.tap("vpc-order");
  found();
  await app.settle();
  expect(app.ribbon).toEqual({ title: "SERVICE", description: vin(10) });
  await app.goBack();
  expect(app.ribbon?.title).toBe(vin(11));
  expect(app.rows("open-vpc-orders")).toHaveLength(1);
});

test("no service list of the vehicle before is printed while the next one is looked up", async () => {
  const { app, backend } = await technician({});
  backend.next(HandlingUnitApi.searchHandlingUnitsVpc).holds();
  await app.scan(vin(11));
  app.openContextMenu();
  await app.chooseEntry("complete-and-set-left");
  expect([backend.sent(HandlingUnitApi.printServiceList), app.sounds]).toEqual([[], ["ERROR"]]);
});

test("a job that somebody else has finished is refused once, and then offered no more", async () => {
  const { app, jobs } = await technician({ jobStatus: "STARTED", workers: ["TEC-1"] });
  await app.openTab("orders-in-progress");
  await app.tap("vpc-order");
  jobs[0]!.jobStatus = "COMPLETED";
  await app.tap("finish-order");
  expect([app.toasts, app.front, app.controls("finish-order")]).toEqual([
    ["J-1 is over already"],
    "vpc-orders-detail-dialog",
    [],
  ]);
});

test("a job that was just started can be given back, and its vehicle's list is read again", async () => {
  const { app, jobs } = await technician({
    cancelReasons: [{ code: "X", displayText: "No parts", requiresRemark: false }],
  });
  await app.tap("vpc-order");
  await app.tap("start-order");
  app.openContextMenu();
  await app.chooseEntry("cancel-vpc-order");
  await app.tap("save");
  expect([app.front, jobs[0]!.jobStatus, app.rows("open-vpc-orders")]).toEqual([
    "vpc-orders-for-handlingunit-dialog",
    "CANCELLED",
    [],
  ]);
});

test("a job that somebody else has finished can't be given back, and is offered no more", async () => {
  const { app, jobs } = await technician({
    jobStatus: "STARTED",
    workers: ["TEC-1"],
    cancelReasons: [{ code: "X", displayText: "No parts", requiresRemark: false }],
  });
  await app.openTab("orders-in-progress");
  await app.tap("vpc-order");
  app.openContextMenu();
  await app.chooseEntry("cancel-vpc-order");
  jobs[0]!.jobStatus = "COMPLETED";
  await app.tap("save");
  expect(app.toasts).toEqual(["J-1 is over already"]);
  await app.goBack();
  expect([app.front, app.controls("finish-order")]).toEqual(["vpc-orders-detail-dialog", []]);
});
