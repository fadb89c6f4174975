import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobTab } from "#services/jobs/jobs.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { activity, job } from "../../../yard/first/jobs.ts";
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
    expect(main("complete-job").isEnabled).toBe(false);
    await app.tap("start-activity", index);
    await app.tap("complete-activity", index);
  }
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
