import { expect, test } from "vitest";
import { type DialogValues, dialogView, tabView } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job, JobPart } from "#services/jobs/jobs.ts";
import { yard } from "#yard";
import { job as yardJob } from "../../../../yard/first/jobs.ts";
import { checkList } from "../../../../yard/first/orders.ts";
import type { YardJob } from "../../../../yard/terminal.ts";
import { type ChecklistsValues, checklistsTab } from "./checklists.ts";
import { type PartsValues, partItemFields, partsTab } from "./parts.ts";

const part = (key: string, more: Partial<JobPart> = {}): JobPart => ({
  key,
  partNumber: `P-${key}`,
  quantity: 1,
  status: "TO_CONFIRM",
  ...more,
});

/** At a job that he has started. */
async function technician(papers: Partial<YardJob>, more: Partial<Job> = {}) {
  const backend = yard({
    change(terminal) {
      terminal.jobs = [yardJob({ key: "J1", ...papers })];
    },
  });
  const job: Job = { key: "J1", jobClassification: "ORDER", jobStatus: "STARTED", ...more };
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<ChecklistsValues & PartsValues>) =>
    dialogView({
      id: "job",
      markForGoBackAction: true,
      header: {},
      content: tabView({ tabs: [checklistsTab(values, job), partsTab(values, job)] }),
    }),
  );
  const stored = backend.terminal.jobs[0]!;
  return { app, backend, stored };
}

test("each check list is answered by itself, and shows its verdict at the job though it can't be read again", async () => {
  const { app, backend, stored } = await technician({
    checkLists: [
      checkList(1, "Doors", [{ name: "Closed" }]),
      checkList(2, "Wheels", [{ name: "Tight" }, { name: "Whole" }]),
    ],
  });
  await app.tap("checklist-1");
  await app.tap("check-list-item-1");
  expect(app.control("confirm-check-list").isEnabled).toBe(false);
  await app.tap("check-list-item-2");
  backend.every(JobApi.getChecklistsForJob).fails({ message: "No connection" });
  await app.tap("confirm-check-list");
  await app.goBack();
  expect(app.controls("checklist-0")).toHaveLength(1);
  expect(["checklist-0", "checklist-1"].map((id) => app.show(id, "description"))).toEqual([
    "zib.zbCheckListState.OPEN",
    "zib.zbCheckListState.PASSED",
  ]);
  expect(stored.checkLists?.map((list) => list.checkListState)).toEqual(["OPEN", "PASSED"]);
});

test("a check list is confirmed only once the work has begun", async () => {
  const { app } = await technician(
    { checkLists: [checkList(1, "Doors", [{ name: "Closed" }])] },
    { jobStatus: "NEW" },
  );
  await app.tap("checklist-0");
  await app.tap("check-list-item-1");
  expect(["save-check-list", "confirm-check-list"].map((id) => app.control(id).isEnabled)).toEqual([
    true,
    false,
  ]);
});

test("each piece gets a serial number of its own, whichever field has the focus", async () => {
  const { app, backend, stored } = await technician({
    parts: [part("1", { serialNumberRequired: true, quantity: 3 })],
  });
  await app.openTab("parts");
  await app.tap("confirm-part");
  const numbers = () => [0, 1, 2].map((index) => app.textIn(`scan-q-${index}`));
  await app.scan("A");
  await app.scan("B");
  await app.scan("a");
  expect([numbers(), app.toasts, app.control("confirm-part").isEnabled]).toEqual([
    ["A", "B", ""],
    ["zib.confirm-part-modal.known-serial-nr|a"],
    false,
  ]);
  await app.type("scan-q-2", "B");
  expect(app.control("confirm-part").isEnabled).toBe(false);
  await app.type("scan-q-2", "");
  await app.scan("C");
  await app.scan("D");
  expect([numbers(), app.toasts]).toEqual([
    ["A", "B", "C"],
    ["zib.confirm-part-modal.all-serial-nrs|D"],
  ]);
  backend.next(JobApi.confirmPart).losesAnswer();
  await app.tap("confirm-part");
  expect(app.control("scan-q-0").isReadonly).toBe(true);
  await app.tap("confirm-part");
  expect([app.front, stored.parts]).toMatchObject([
    "job",
    [{ status: "CONFIRMED", serialNumber: "A, B, C" }],
  ]);
  expect(app.controls("confirm-part")).toEqual([]);
});

test("a piece that is known by its number is confirmed at once, others by their quantity", async () => {
  const { app, backend } = await technician({
    parts: [
      part("1", { serialNumberRequired: true, serialNumber: "S1" }),
      part("2", { quantity: 4 }),
      part("3"),
    ],
  });
  await app.openTab("parts");
  await app.tap("confirm-part");
  await app.tap("confirm-part");
  expect(app.textIn("quantity-q-0")).toBe("4");
  await app.type("quantity-q-0", "0");
  expect(app.control("confirm-part").isEnabled).toBe(false);
  await app.type("quantity-q-0", "3");
  await app.tap("confirm-part");
  await app.tap("not-needed");
  expect(backend.sent(JobApi.confirmPart).map(({ request }) => request)).toMatchObject([
    { partKey: "1", quantity: 1, serialNumbers: ["S1"] },
    { partKey: "2", quantity: 3, serialNumbers: [] },
  ]);
  expect(backend.terminal.jobs[0]!.parts!.map(({ status }) => status)).toEqual([
    "CONFIRMED",
    "CONFIRMED",
    "NOT_NEEDED",
  ]);
});

test("a part that somebody else has settled is refused once, and then offered no more", async () => {
  const { app, backend } = await technician({ parts: [part("1"), part("2")] });
  const settle = (index: number) =>
    backend.change(({ jobs }) => {
      jobs[0]!.parts![index]!.status = "CONFIRMED";
    });
  await app.openTab("parts");
  await app.tap("confirm-part");
  settle(0);
  await app.tap("confirm-part");
  expect([app.toasts, app.control("confirm-part").isEnabled]).toEqual([
    ["Part P-1 is settled already"],
    false,
  ]);
  await app.goBack();
  settle(1);
  await app.tap("not-needed");
  expect([app.toasts, app.controls("not-needed")]).toEqual([["Part P-2 is settled already"], []]);
});

test.each<[Partial<JobPart>, string, string]>([
  [{ decimalQuantity: 2.5, measurementUnitDisplayCode: "l" }, "2.5 l", "-"],
  [{ quantity: 0, model: { key: "m", code: "M", name: "Movra" } }, "", "Movra"],
  [
    { serialNumber: "S1", serialNumberRequired: true, specificSerialNumber: true },
    "TO_CONFIRM",
    "-",
  ],
])("a part %j reads %j and %j", (more, timeInfo, subTitle) => {
  expect(partItemFields(part("1", more))).toMatchObject({ timeInfo, subTitle });
});
