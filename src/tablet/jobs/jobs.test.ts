import { expect, test } from "vitest";
import { topSurface } from "#platform/dialogs/surface.ts";
import { drive } from "#platform/testing/drive.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { emptyPageText } from "#platform/views/resolve.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobTab } from "#services/jobs/jobs.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { activity, job } from "../../../yard/first/jobs.ts";
import { checkList } from "../../../yard/first/orders.ts";
import { vehicle, vin } from "../../../yard/first/units.ts";
import type { YardJob } from "../../../yard/terminal.ts";
import shared from "../../texts/shared/en.json" with { type: "json" };
import tablet from "../../texts/tablet/en.json" with { type: "json" };
import { JobSelectionDialog } from "../openers.ts";

const wheelChange = (...jobTabs: JobTab[]) => ({ code: "WHEELS", name: "Wheel change", jobTabs });

/** In the workshop, before the list of his jobs; the first one is J-100. */
async function technician(
  more: Partial<YardJob> = {},
  { rights = ["ZIB.YMT.JOBS"] as AccessRight[], others = [] as YardJob[] } = {},
) {
  const backend = yard({
    user: "technician",
    resource: "TEC-1",
    rights,
    change(terminal) {
      terminal.units.push(vehicle(17, { position: "V1" }));
      terminal.resources.find((one) => one.resourceCode === "TEC-1")!.lastHandlingUnitKey = vin(10);
      terminal.jobs = [
        job({ key: "J-100", jobType: wheelChange(), unit: vin(17), plannedFor: "TEC-1", ...more }),
        ...others,
      ];
    },
  });
  const app = drive({
    send: backend.send,
    rights,
    catalogues: [tablet, shared] as unknown as Catalogue[],
  });
  await app.open(JobSelectionDialog);
  const stored = backend.terminal.jobs[0]!;
  const main = (id: string) => app.control(id);
  return { app, backend, stored, main };
}

test("a wheel is changed: the right vehicle, all activities, a warning that is read, and it is off his list", async () => {
  const { app, backend, main } = await technician({
    jobType: wheelChange("ACTIVITIES"),
    confirmationCodes: { codes: [{ code: vin(17) }] },
    warning: "Torque not recorded",
    activities: [activity("A-1", "Take off"), activity("A-2", "Put on")],
  });
  expect(app.rows("my-jobs-list").map((row) => row.text("title" as never))).toEqual([
    "Wheel change",
  ]);
  await app.tap("job");
  expect(app.show("start-job", "label")).toBe("Start Wheel change");
  await app.tap("start-job");
  expect([app.title, main("start-job").isEnabled]).toEqual(["Additional Information", false]);
  await app.scan(vin(10));
  expect([app.toasts, main("start-job").isEnabled]).toEqual([["Invalid Scan Code"], false]);
  await app.scan(vin(17));
  await app.tap("start-job");
  const request = { jobClassification: "ORDER" };
  expect(backend.sent(JobApi.startJob)).toEqual([{ jobKey: "J-100", request }]);
  expect([app.popover, app.title]).toEqual([undefined, "J-100 - In Progress"]);

  await app.openTab("job-activities-tab");
  for (const index of [0, 1]) {
    const isOn = (id: string) => app.control(id, index).isEnabled;
    expect([main("complete-job").isEnabled, isOn("complete-activity")]).toEqual([false, false]);
    await app.tap("start-activity", index);
    expect(isOn("start-activity")).toBe(false);
    await app.tap("complete-activity", index);
  }
  const states = app.rows("job-activities").map((row) => row.get("tags" as never) as unknown);
  expect(states).toMatchObject(Array(2).fill([{ value: "zib.jobStatus.COMPLETED" }]));
  expect(app.popover).toBeUndefined();
  expect(backend.sent(JobApi.startJob).map(({ jobKey }) => jobKey)).toEqual([
    "J-100",
    "A-1",
    "A-2",
  ]);

  await app.tap("complete-job");
  expect(app.popover).toBe("finish-job");
  await app.tap("finish-order");
  const finish = { completeForCurrentResource: false, ...request };
  expect(backend.sent(JobApi.finishJob).slice(2)).toEqual([
    { jobKey: "J-100", request: { ...finish, forceCompletion: false } },
    { jobKey: "J-100", request: { ...finish, forceCompletion: true } },
  ]);
  expect([app.front, app.rows("my-jobs-list"), backend.sent(JobApi.getJobs).length]).toEqual([
    "job-selection",
    [],
    2,
  ]);
});

test("tabs follow the type of the job, also when the office changes it, and nothing else is asked for", async () => {
  const { app, backend, stored } = await technician({
    jobType: wheelChange("PARTS", "ACTIVITIES"),
  });
  await app.tap("job");
  const asked = () =>
    [JobApi.getPartsByJob, JobApi.getChecklistsForJob].map((one) => backend.sent(one).length);
  await app.openTab("parts");
  await app.openTab("job-activities-tab");
  await expect(app.openTab("checklists")).rejects.toThrow();
  expect(asked()).toEqual([1, 0]);
  stored.jobType = wheelChange("CHECKLISTS");
  await app.refresh();
  await app.openTab("checklists");
  await expect(app.openTab("parts")).rejects.toThrow();
  expect(asked()).toEqual([1, 1]);
});

test("nobody completes a job before its check lists have come and are closed", async () => {
  const { app, backend, main, stored } = await technician({
    jobType: wheelChange("CHECKLISTS"),
    jobStatus: "STARTED",
    workers: ["TEC-1"],
    checkLists: [checkList(1, "Wheels", [{ name: "Tight" }])],
  });
  const answer = backend.next(JobApi.getChecklistsForJob).holds();
  await app.tap("job");
  expect(main("complete-job").isEnabled).toBe(false);
  answer();
  await app.settle();
  expect(main("complete-job").isEnabled).toBe(false);
  stored.checkLists![0]!.checkListState = "PASSED";
  await app.refresh();
  expect(main("complete-job").isEnabled).toBe(true);
});

test("data are asked for first; the warning then keeps them, and whoever thinks again has finished nothing", async () => {
  const { app, backend, stored } = await technician({
    jobStatus: "STARTED",
    workers: ["TEC-1"],
    warning: "Torque not recorded",
    orderDataFields: [{ key: "km", label: "Mileage", type: "NUMBER", mandatory: true }],
  });
  await app.tap("job");
  await app.tap("complete-job");
  expect(app.control("confirm").isEnabled).toBe(false);
  await app.type("order-data-field-km", 12);
  await app.tap("confirm");
  expect(app.popover).toBe("finish-job");
  await app.tap("cancel-finish-order");
  expect([app.popover, app.front, stored.jobStatus]).toEqual([
    undefined,
    "job-detail-dialog",
    "STARTED",
  ]);
  await app.tap("complete-job");
  await app.type("order-data-field-km", 12);
  await app.tap("confirm");
  await app.tap("finish-order");
  expect(backend.sent(JobApi.finishJob).at(-1)!.request).toEqual({
    completeForCurrentResource: false,
    jobClassification: "ORDER",
    forceCompletion: true,
    orderDataFields: [{ key: "km", value: "12" }],
  });
  expect([app.front, stored.jobStatus]).toEqual(["job-selection", "COMPLETED"]);
});

test.each<[string, Partial<YardJob>, button: string, isOn: boolean, share?: boolean]>([
  ["a blocked one", { jobStatus: "BLOCKED" }, "start-job", false],
  ["one of others", { jobStatus: "STARTED", workers: ["TEC-2"] }, "start-job", true],
  [
    "one of a loner",
    { jobStatus: "STARTED", workers: ["TEC-2"], canJoin: false },
    "start-job",
    false,
  ],
  ["one without a start", { completeWithoutStart: true }, "complete-job", true, true],
  ["his own", { jobStatus: "STARTED", workers: ["TEC-1"] }, "complete-job", true, false],
  [
    "his own, whose type would have check lists",
    { jobStatus: "STARTED", workers: ["TEC-1"], jobType: wheelChange("CHECKLISTS") },
    "complete-job",
    true,
    false,
  ],
])("the next step of %s", async (_, more, button, isOn, share) => {
  const { app, backend, main } = await technician(more);
  await app.tap("job");
  expect(main(button).isEnabled).toBe(isOn);
  if (share === undefined) return;
  await app.tap(button);
  expect(backend.sent(JobApi.finishJob)[0]?.request.completeForCurrentResource).toBe(share);
});

test("a start whose answer got lost is given once, and one that comes too late is not offered again", async () => {
  const { app, backend, main, stored } = await technician({
    confirmationCodes: { codes: [{ code: vin(17) }] },
  });
  await app.tap("job");
  await app.tap("start-job");
  await app.scan(vin(17));
  backend.next(JobApi.startJob).losesAnswer();
  await app.tap("start-job");
  expect(app.popover).toBe("start-job-additional-info-popover");
  await app.tap("start-job");
  expect([app.popover, app.title, stored.workers]).toEqual([
    undefined,
    "J-100 - In Progress",
    ["TEC-1"],
  ]);
  app.toasts;
  stored.jobStatus = "CANCELLED";
  await app.tap("complete-job");
  expect([app.toasts, app.title, app.controls("complete-job")]).toEqual([
    ["J-100 is over already"],
    "J-100 - Cancelled",
    [],
  ]);
  expect(main("job-options").isEnabled).toBe(true);
});

test("the options: he pauses, comments, leaves and gives back his job", async () => {
  const { app, backend, stored } = await technician(
    {
      jobStatus: "STARTED",
      workers: ["TEC-1"],
      cancelReasons: [{ code: "X", displayText: "No parts", requiresRemark: false }],
    },
    { rights: ["ZIB.YMT.JOBS", "ZIB.YMT.JOBS.LEAVE", "ZIB.YMT.JOBS.ADD_COMMENT"] },
  );
  const choose = async (entry: string) => {
    await app.tap("job-options");
    await app.tap(entry);
  };
  await app.tap("job");
  await choose("add-job-comment");
  await app.type("comment", "Bolt is missing");
  await app.tap("add-comment");
  expect([app.popover, app.show("remark")]).toEqual([undefined, "Bolt is missing"]);
  await choose("pause-job");
  expect(app.title).toBe("J-100 - Paused");
  await app.tap("start-job");
  await choose("leave-job");
  expect([app.front, stored.jobStatus]).toEqual(["job-selection", "PAUSED"]);
  await app.tap("job");
  await choose("cancel-job");
  await app.choose("cancelreason", "No parts");
  await app.tap("cancel-order-button");
  expect([app.front, stored.jobStatus]).toEqual(["job-selection", "CANCELLED"]);
  expect(backend.sent(JobApi.finishJob)[0]!.request.completeForCurrentResource).toBe(true);
});

test("what can't be read is said: the job, and its activities, which keep it open", async () => {
  const { app, backend, main } = await technician({
    jobType: wheelChange("ACTIVITIES"),
    jobStatus: "STARTED",
    workers: ["TEC-1"],
  });
  backend.next(JobApi.getJob).fails({ message: "Busy" });
  backend.next(JobApi.getActivitiesByJob).fails({ message: "Busy" });
  await app.tap("job");
  expect([app.title, emptyPageText(topSurface()!)]).toEqual(["J-100", "Can't be shown now"]);
  await app.refresh();
  expect([main("complete-job").isEnabled, app.show("complete-job", "disabledDescription")]).toEqual(
    [false, "Can't be shown now"],
  );
  await app.refresh();
  expect(main("complete-job").isEnabled).toBe(true);
});

test("a second tap neither completes the job that the first one has started, nor agrees to a warning", async () => {
  const { app, backend, stored } = await technician({ warning: "Torque not recorded" });
  await app.tap("job");
  await app.tap("start-job");
  await app.tapAgain("complete-job");
  expect(backend.sent(JobApi.finishJob)).toEqual([]);
  await app.tap("complete-job");
  await app.tapAgain("finish-order");
  expect([app.popover, stored.jobStatus]).toEqual(["finish-job", "STARTED"]);
});

test("the office ends a job while somebody gives it back or goes on with it: the refusal shows how it stands", async () => {
  const { app, backend, stored } = await technician({
    jobType: wheelChange("ACTIVITIES"),
    jobStatus: "STARTED",
    workers: ["TEC-1"],
    cancelReasons: [{ code: "X", displayText: "No parts", requiresRemark: false }],
    activities: [activity("A-1", "Take off")],
  });
  await app.tap("job");
  await app.tap("job-options");
  await app.tap("cancel-job");
  await app.choose("cancelreason", "No parts");
  stored.jobStatus = "COMPLETED";
  await app.tap("cancel-order-button");
  await app.goBack();
  expect([app.toasts, app.title]).toEqual([["J-100 is over already"], "J-100 - Completed"]);

  stored.jobStatus = "STARTED";
  await app.refresh();
  await app.openTab("job-activities-tab");
  stored.jobStatus = "CANCELLED";
  backend.next(JobApi.startJob).fails({ message: "J-100 is over already" });
  await app.tap("start-activity");
  expect([app.toasts, app.title]).toEqual([["J-100 is over already"], "J-100 - Cancelled"]);
});
