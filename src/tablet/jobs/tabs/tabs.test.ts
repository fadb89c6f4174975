import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { DocumentationType } from "#services/basics.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { JobPart } from "#services/jobs/jobs.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import { yard } from "#yard";
import { job } from "../../../../yard/first/jobs.ts";
import { checkList } from "../../../../yard/first/orders.ts";
import type { YardJob } from "../../../../yard/terminal.ts";
import { JobDetailDialog } from "../job-detail-dialog.ts";
import { partItemFields } from "./parts.ts";

const part = (key: string, more: Partial<JobPart> = {}): JobPart => ({
  key,
  partNumber: `P-${key}`,
  quantity: 1,
  status: "TO_CONFIRM",
  ...more,
});

const vehicle = "WTARV000000000001";

/** At a job that he has started. */
async function technician(
  papers: Partial<YardJob> = {},
  more: Partial<YardJob> = {},
  rights?: AccessRight[],
) {
  const backend = yard({
    rights,
    change(terminal) {
      terminal.jobs = [
        job({
          key: "J1",
          unit: vehicle,
          jobStatus: "STARTED",
          workers: ["TRK-1"],
          jobType: { code: "ALL", jobTabs: ["CHECKLISTS", "PARTS", "DAMAGES", "ATTACHMENTS"] },
          ...papers,
          ...more,
        }),
      ];
    },
  });
  const app = drive({ send: backend.send, rights });
  await app.open(JobDetailDialog, { jobKey: "J1", jobClassification: "ORDER" });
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
  await app.openTab("checklists");
  await app.tap("checklist-1");
  await app.tap("checkListItem_1");
  expect(app.control("confirm-check-list").isEnabled).toBe(false);
  await app.tap("checkListItem_2");
  backend.every(JobApi.getChecklistsForJob).fails({ message: "No connection" });
  await app.tap("confirm-check-list");
  await app.goBack();
  expect(app.controls("checklist-0")).toHaveLength(1);
  expect(["checklist-0", "checklist-1"].map((id) => app.show(id, "description"))).toEqual([
    "zib.zbCheckListState.OPEN",
    "zib.zbCheckListState.PASSED",
  ]);
  expect(app.control("complete-job").isEnabled).toBe(false);
  await app.tap("checklist-0");
  await app.tap("checkListItem_1");
  await app.tap("confirm-check-list");
  await app.goBack();
  expect(app.control("complete-job").isEnabled).toBe(true);
  expect(stored.checkLists?.map((list) => list.checkListState)).toEqual(["PASSED", "PASSED"]);
});

test("what a colleague answers in the same list meanwhile stays, whatever is saved here", async () => {
  const points = ["One", "Two", "Three"].map((name) => ({ name }));
  const { app, backend, stored } = await technician({
    checkLists: [checkList(1, "Doors", points)],
  });
  const [list] = stored.checkLists!;
  const states = () => list!.checkListItems.map((item) => item.checkListItemState);
  await app.openTab("checklists");
  await app.tap("checklist-0");
  await app.tap("checkListItem_1");
  list!.checkListItems[1]!.checkListItemState = "NOK";
  backend.next(JobApi.getChecklistsForJob).neverArrives();
  await app.tap("save-check-list");
  expect([app.toasts, states()]).toEqual([["bxl.connection.lost"], [undefined, "NOK", undefined]]);
  await app.tap("save-check-list");
  expect([app.toasts, states()]).toEqual([["zib.saved"], ["OK", "NOK", "NOTCHECKED"]]);

  await app.tap("photo-button-check-list-item-1");
  for (const at of [0, 2]) list!.checkListItems[at]!.checkListItemState = at ? "OK" : "NOK";
  await app.type("checklist-item-remark", "Worn");
  await app.tap("save-item-data");
  expect([...states(), list!.checkListItems[0]!.remark]).toEqual(["NOK", "NOK", "OK", "Worn"]);

  list!.checkListItems[2]!.checkListItemState = "NOTCHECKED";
  await app.tap("confirm-check-list");
  expect(list!.checkListState).toBe("OPEN");
  expect(app.control("confirm-check-list").isEnabled).toBe(false);

  await app.tap("checkListItem_3");
  list!.checkListState = "FAILED";
  await app.tap("save-check-list");
  expect([app.toasts, states()]).toEqual([
    ["Doors: zib.zbCheckListState.FAILED"],
    ["NOK", "NOK", "NOTCHECKED"],
  ]);
  await app.tap("checkListItem_3");
  await app.tap("save-check-list");
  expect([app.toasts, states()]).toEqual([["zib.saved"], ["NOK", "NOK", "OK"]]);
});

test("what a colleague enters in the data fields of a check list stays, too, unless the same was changed here", async () => {
  const items = ["A", "B"].map((code) => ({ code, name: `Oil ${code}` }));
  const { app, stored } = await technician({
    checkLists: [
      checkList(1, "Engine", [
        {
          name: "Filled up",
          orderDataFields: [
            { key: "oil", label: "Oil", type: "SELECT", items },
            { key: "litres", label: "Litres", type: "NUMBER" },
          ],
        },
      ]),
    ],
  });
  const fields = () => stored.checkLists![0]!.checkListItems[0]!.orderDataFields!;
  const entered = () => fields().map(({ value }) => value);
  await app.openTab("checklists");
  await app.tap("checklist-0");
  await app.choose("order-data-field-oil", "Oil A");
  fields()[1]!.value = "5";
  await app.tap("save-check-list");
  expect(entered()).toEqual(["A", "5"]);

  fields()[0]!.value = "B";
  await app.type("order-data-field-litres", "6");
  fields()[1]!.value = "7";
  await app.tap("save-check-list");
  expect(entered()).toEqual(["B", "6"]);
});

test("a check list is confirmed only once the work has begun", async () => {
  const { app } = await technician(
    { checkLists: [checkList(1, "Doors", [{ name: "Closed" }])] },
    { jobStatus: "NEW" },
  );
  await app.openTab("checklists");
  await app.tap("checklist-0");
  await app.tap("checkListItem_1");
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
    "job-detail-dialog",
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

test("whoever confirms part after part from their menus waits for no reading", async () => {
  const { app, backend } = await technician({ parts: [part("1"), part("2")] });
  await app.openTab("parts");
  const read = backend.next(JobApi.getPartsByJob).holds();
  for (const index of [0, 1]) {
    await app.pass(1);
    app.openContextMenu("part", index);
    await app.chooseEntry("not-needed");
  }
  expect(backend.sent(JobApi.partNotNeeded)).toHaveLength(2);
  read();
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

test("a damage is changed with its fields, its photos and its signature, by whoever may do so", async () => {
  const rights: AccessRight[] = [
    "ZIB.YMT.JOBS.EDIT_DAMAGE",
    "ZIB.DAMAGE_BUTTERFLY",
    "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED",
  ];
  const { app, backend } = await technician({}, {}, rights);
  const damages = () => backend.terminal.units.find(({ key }) => key === vehicle)!.damages;
  const open = damages().find(({ released }) => !released)!;
  open.photos = [{ imageCode: "data:,before" }];
  open.signature = "data:,~";
  const mandatory = ["a", "b", "c", "d", "e"].map((key) => ({ key, name: key, mandatory: true }));
  backend
    .every(MasterDataApi.getAdditionalDataDamageCapture)
    .answers({ additionalData: mandatory });
  await app.openTab("damages");
  expect(app.rows("damage-list").map((row) => row.get("highlightColor"))).toEqual(
    damages().map(({ released }) => (released ? "green" : "dark-orange")),
  );
  const release = backend.next(DamageApi.getAllDamagePhotos).holds();
  await app.tap(`edit-damage-${open.key}`);
  await app.openTab("segment-code");
  expect(app.controls("damage-pictures-add")).toEqual([]);
  release();
  await app.settle();
  app.photo = "data:,after";
  await app.tap("damage-pictures-add");
  for (const { key } of mandatory) {
    expect(app.control("save-damage").isEnabled).toBe(false);
    await app.type(key, `${key}!`);
  }
  await app.tap("save-damage");
  expect([app.front, damages().find(({ key }) => key === open.key)]).toMatchObject([
    "job-detail-dialog",
    {
      photos: [{ imageCode: "data:,before" }, { imageCode: "data:,after" }],
      signature: "data:,~",
      additionalData: mandatory.map(({ key }) => ({ key, value: `${key}!` })),
    },
  ]);
});

test("a new damage is signed for, begins at the outline, and is there once though its answer got lost", async () => {
  const rights: AccessRight[] = [
    "ZIB.YMT.JOBS.CAPTURE_DAMAGE",
    "ZIB.DAMAGE_BUTTERFLY",
    "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED",
  ];
  const { app, backend } = await technician({}, {}, rights);
  const unit = backend.terminal.units.find(({ key }) => key === vehicle)!;
  unit.damages = [];
  await app.openTab("damages");
  await app.tap("job-options");
  await app.tap("add-hu-damage");
  await app.tap("butterfly-image-outline");
  expect(app.chosen("area-select")).toHaveLength(1);
  await app.choose("type-select", "02-Dent");
  expect(app.show("save-damage", "disabledDescription")).toMatch("zib.signature");
  await app.tap("signature-card");
  await app.type("signature-card-pad", "data:,~");
  await app.tap("signature-card-take");
  backend.next(DamageApi.saveDamage).losesAnswer();
  await app.tap("save-damage");
  expect(app.control("damage-remark").isReadonly).toBe(true);
  await app.tap("save-damage");
  expect([app.front, unit.damages]).toMatchObject([
    "job-detail-dialog",
    [{ signature: "data:,~" }],
  ]);
  expect(app.toasts.at(-1)).toBe("zib.order-damage.dialog.message.creationSuccessful");
  expect(app.rows("damage-list")).toHaveLength(1);
});

test("documents and photos of a job: photos are added and deleted, and a refusal shows what there is", async () => {
  const attachment = (key: string, documentationType: DocumentationType) => ({
    key,
    documentationType,
    content: `https://yard/${key}`,
  });
  const { app, backend, stored } = await technician({
    attachments: [
      attachment("u", "URL"),
      attachment("1", "PHOTO"),
      attachment("t", "TEXT"),
      attachment("p", "PDF"),
      attachment("2", "PHOTO"),
    ],
  });
  await app.openTab("attachments");
  await app.tap("card-u");
  expect(app.opened).toEqual(["https://yard/u"]);
  app.photo = "data:,3";
  backend.next(JobApi.addJobAttachment).losesAnswer();
  await app.tap("photos-add");
  await app.answer(true);
  const photos = () =>
    stored.attachments!.flatMap((one) => (one.documentationType === "PHOTO" ? one.content : []));
  expect(photos()).toEqual(["https://yard/1", "https://yard/2", "data:,3"]);
  const remove = async (key: string) => {
    await app.tap(key);
    await app.tap("delete-photo");
    await app.answer(true);
  };
  await remove("2");
  expect([photos(), app.controls("2")]).toEqual([["https://yard/1", "data:,3"], []]);
  backend.change(() => {
    stored.attachments = stored.attachments!.filter(({ key }) => key !== "1");
  });
  await remove("1");
  expect([app.toasts, app.controls("1")]).toEqual([
    ["zib.job-attachments-fragment.toast.error.photo-deletion-failed Attachment 1 is unknown"],
    [],
  ]);
});
