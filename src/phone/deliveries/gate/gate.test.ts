import { expect, test } from "vitest";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../../yard/terminal.ts";
import phone from "../../../texts/phone/en.json";
import shared from "../../../texts/shared/en.json";
import {
  ChecklistOverviewDialog,
  CurrentGateTasksDialog,
  DeliveryCommentsDialog,
  EntryExitDeliveriesDialog,
} from "../../openers.ts";

/** Somebody at the gate. */
function gateKeeper({
  flags = ["DELVIERYCHECKLISTSPHOTOS"],
  change,
}: {
  flags?: FeatureFlag[];
  change?: (terminal: Terminal) => void;
} = {}) {
  const rights: AccessRight[] = ["ZIB.LOADINGSITE_ENTRY_EXIT_TASKS", "ZIB.LOADINGSITE_ENTRY_EXIT"];
  const backend = yard({ rights, flags, change });
  const app = drive({ send: backend.send, rights, flags, catalogues: [phone, shared] });
  const truck = () => backend.terminal.deliveries.find(({ key }) => key === "DL-1")!;
  return { backend, app, truck };
}

async function openCheckList(app: Driver) {
  await app.open(ChecklistOverviewDialog, { delivery: "DL-1" });
  await app.run(app.rows("zib.checklist-overview.list")[0]!.get("action"));
}
/** Of the first item. Its page stays open. */
async function takePhoto(app: Driver, photo: string) {
  await app.tap("photo-button");
  app.photo = photo;
  await app.tap("checklist-item-photos-sequence-add");
}

test("a truck with the wrong plate is looked at, corrected and let in", async () => {
  const { backend, app, truck } = gateKeeper();
  await app.open(CurrentGateTasksDialog);
  const [task] = app.rows("current-gate-tasks-list");
  expect([task!.text("title"), task!.text("shortText")]).toEqual(["Lane 2", "Wrong Licence plate"]);
  await app.tap("gate-task");
  await app.tap("checklist-quantity-item");
  await app.run(app.rows("zib.checklist-overview.list")[0]!.get("action"));

  await app.tap("check-list-item-1");
  await app.tap("check-list-item-2");
  await app.tap("check-list-item-2");
  await app.tap("photo-button", 1);
  app.photo = "data:,torn";
  await app.tap("checklist-item-photos-sequence-add");
  await app.goBack();
  expect(backend.sent(DeliveryApi.putCheckListItemPhotos)).toEqual([
    {
      checkListNr: 12,
      checkListItemNr: 2,
      checkListItemPhotosRequest: { checkListItemPhotos: [{ photo: "data:,torn" }] },
    },
  ]);
  await app.tap("complete-action");
  const [{ key, checkList } = { key: "", checkList: [] }] = backend.sent(
    DeliveryApi.completeCheckList,
  );
  expect([key, checkList.map(({ checkListItemState }) => checkListItemState)]).toEqual([
    "12",
    ["OK", "NOK", "NOTCHECKED"],
  ]);

  await app.goBack();
  await app.type("vehicle-licence-plate-input", "B-TR 477");
  await app.tap("gate-task-detail-open-barrier");
  expect(backend.sent(DeliveryApi.completeGateTask)).toEqual([
    {
      key: "88",
      completeGateTaskRequest: { openBarrier: true, vehicleLicencePlate: "B-TR 477" },
    },
  ]);
  expect(app.control("current-gate-tasks-list").get("noDataInfo")).toEqual({
    title: "zib.current-gate-tasks.list.empty-placeholder",
  });
  expect(truck()).toMatchObject({ licensePlate: "B-TR 477", inPlant: true });
});

test.each([
  ["before the stored ones have come", "waits"],
  ["though the first sending fails", "fails"],
  ["though the user goes on without them", "isLeft"],
  ["once, though the answer is lost and the user goes on", "isLost"],
])("photos of a check reach the backend, %s", async (_, what) => {
  const { backend, app, truck } = gateKeeper({
    change: ({ deliveries }) => {
      deliveries[0]!.checkLists![0]!.checkListItems[0]!.photos = ["stored"];
    },
  });
  const photos = () => truck().checkLists![0]!.checkListItems[0]!.photos;
  await openCheckList(app);
  if (what === "waits") backend.next(DeliveryApi.getCheckListItemPhotos).waits(5);
  await takePhoto(app, "data:,new");
  const next = backend.next(DeliveryApi.putCheckListItemPhotos);
  if (what === "isLost") next.losesAnswer();
  else if (what !== "waits") next.fails({ message: "Full" });
  await app.goBack();
  if (what === "fails") {
    expect([app.toasts, app.title]).toEqual([[], "Photos not sent. Send them again?"]);
    await app.answer(true);
  }
  if (what === "isLeft" || what === "isLost") {
    await app.answer(false);
    await app.tap("photo-button");
    await app.goBack();
  }
  await app.pass(5);
  expect(photos()).toEqual(["stored", "data:,new"]);
  expect(app.control("photo-card").get("header")).toEqual({ title: 2 });

  await app.tap("photo-button");
  await app.goBack();
  expect(backend.sent(DeliveryApi.putCheckListItemPhotos)).toHaveLength(what === "waits" ? 1 : 2);
});

test("an item that is opened again while its photos are on their way shows them, and the next one replaces none", async () => {
  const { backend, app, truck } = gateKeeper();
  await openCheckList(app);
  await takePhoto(app, "data:,first");
  const refuse = backend
    .next(DeliveryApi.putCheckListItemPhotos)
    .fails({ message: "Full" })
    .holds();
  await app.goBack();
  await app.tap("photo-button");
  refuse();
  await app.settle();
  await app.answer(true);
  app.photo = "data:,next";
  await app.tap("checklist-item-photos-sequence-add");
  await app.goBack();
  expect(truck().checkLists![0]!.checkListItems[0]!.photos).toEqual(["data:,first", "data:,next"]);
});

test("an item whose photos are still on their way does not open over the one that the user has gone on with", async () => {
  const { backend, app, truck } = gateKeeper();
  await openCheckList(app);
  await takePhoto(app, "data:,first");
  const arrive = backend.next(DeliveryApi.putCheckListItemPhotos).holds();
  await app.goBack();
  await app.tap("photo-button");
  const [first, second] = truck().checkLists![0]!.checkListItems;
  expect(app.toasts).toEqual([`Still to be sent from this device: ${first!.name}`]);
  await app.tap("photo-button", 1);
  arrive();
  await app.settle();
  app.photo = "data:,second";
  await app.tap("checklist-item-photos-sequence-add");
  await app.goBack();
  expect([first!.photos, second!.photos]).toEqual([["data:,first"], ["data:,second"]]);
});

test.each([
  ["finished", "complete-action", []],
  ["signed", "complete-with-signature-action", ["DELVIERYCHECKLISTSSIGNATURE"]],
] as const)("a check list is %s only after its photos", async (_, button, flags) => {
  const { backend, app, truck } = gateKeeper({ flags: ["DELVIERYCHECKLISTSPHOTOS", ...flags] });
  await openCheckList(app);
  await takePhoto(app, "data:,new");
  backend.next(DeliveryApi.putCheckListItemPhotos).waits(5);
  await app.goBack();
  await app.tap(button);
  expect([app.front, truck().checkLists![0]!.checkListState]).toEqual([
    "checklist-complete-dialog",
    "OPEN",
  ]);
  await app.pass(5);
  if (flags.length) {
    await app.type("signature-sheet", "data:,signed");
    await app.tap("complete-action");
    await app.goBack();
  }
  expect([app.front, truck().checkLists![0]!.checkListState]).toEqual([
    "checklist-overview-dialog",
    "PASSED",
  ]);
});

test("a task of an unknown truck shows what is wrong, and nothing of a delivery", async () => {
  const { app } = gateKeeper({
    change: ({ gateTasks }) => {
      gateTasks[0]!.transportId = undefined;
    },
  });
  await app.open(CurrentGateTasksDialog);
  await app.tap("gate-task");
  expect([app.toasts, app.controls("checklist-quantity-item")]).toEqual([[], []]);
});

test("a task that a colleague has finished is left with his word", async () => {
  const { backend, app } = gateKeeper();
  await app.open(CurrentGateTasksDialog);
  await app.tap("gate-task");
  backend.change((terminal) => {
    terminal.gateTasks = [];
  });
  await app.tap("gate-task-detail-solve");
  expect([app.dialogs, app.toasts]).toEqual([
    ["current-gate-tasks-dialog"],
    ["Gate task 88 is finished already", "No longer available: 88"],
  ]);
});

test("a check list that a colleague has closed meanwhile says so and shows his answers", async () => {
  const { backend, app, truck } = gateKeeper({ flags: ["DELVIERYCHECKLISTSSIGNATURE"] });
  await openCheckList(app);
  await app.tap("check-list-item-1");
  await app.tap("complete-with-signature-action");
  backend.change(() => {
    const [list] = truck().checkLists!;
    list!.checkListState = "FAILED";
    list!.checkListItems[0]!.checkListItemState = "NOK";
  });
  await app.type("signature-sheet", "data:,signed");
  await app.tap("complete-action");
  expect(app.toasts).toEqual(["Truck at the gate is closed already"]);
  await app.goBack();
  expect([
    app.control("check-list-item-1").data.value,
    app.control("complete-with-signature-action").isEnabled,
  ]).toEqual(["NO", false]);

  backend.change(() => {
    truck().checkLists = [];
  });
  await app.refresh();
  expect([app.front, app.toasts]).toEqual([
    "checklist-overview-dialog",
    ["No longer available: Truck at the gate"],
  ]);
});

test("a photo is kept once, with its remark, though its answer is lost", async () => {
  const { backend, app, truck } = gateKeeper();
  await app.open(DeliveryCommentsDialog, { deliveryKey: "DL-1" });
  app.photo = "data:,torn";
  await app.tap("delivery-photos-add");
  await app.type("comment-input", "Torn at the back");
  backend.next(DeliveryApi.createUserComment).fails({ message: "Too large" });
  await app.tap("delivery-upload-comment-right");
  expect(app.toasts).toEqual(["Comment could not be uploaded\nToo large"]);
  backend.next(DeliveryApi.createUserComment).losesAnswer();
  await app.tap("delivery-upload-comment-right");
  expect([app.front, app.control("comment-input").isReadonly]).toEqual([
    "delivery-upload-comment-dialog",
    true,
  ]);
  await app.tap("delivery-upload-comment-right");
  expect(truck().comments).toEqual([
    { delivery: "DL-1", picture: "data:,torn", comment: "Torn at the back" },
  ]);
  expect([app.front, app.toasts]).toEqual(["delivery-show-comments-dialog", ["Comment saved"]]);
});

// ---- Entry and exit

test("a truck pays its deposit, comes in and leaves again", async () => {
  const { app, truck } = gateKeeper({
    change: ({ deliveries: [first, , third] }) => {
      first!.plannedEnd = "2999-01-01T00:00:00Z";
      third!.plannedEnd = undefined;
    },
  });
  const rows = (list: string) => app.rows(list).map((row) => row.text("identifier"));
  await app.open(EntryExitDeliveriesDialog);
  expect(rows("deliveries-entry-overview")).toEqual(["DL-1"]);
  await app.scan("DL-1");
  await app.tap("deposit-received");
  await app.answer(true);
  await app.tap("allow-entry");
  expect([app.front, rows("deliveries-entry-overview")]).toEqual([
    "entry-exit-deliveries-dialog",
    [],
  ]);
  await app.openTab("exit-deliveries");
  expect(rows("deliveries-exit-overview")).toEqual(["DL-2", "DL-1", "DL-3"]);
  await app.type("delivery-exit-search", "hb kn");
  await app.tap("delivery");
  await app.tap("exit");
  expect(truck()).toMatchObject({ inPlant: false, depositPayed: true });
  await app.scan("nobody");
  expect(app.toasts).toEqual(["Unknown Delivery"]);
});

test("whoever looks at the next truck before the answer about the last one comes stays there", async () => {
  const { backend, app } = gateKeeper();
  await app.open(EntryExitDeliveriesDialog);
  await app.openTab("exit-deliveries");
  const answer = backend.next(DeliveryApi.deliveryExit).holds();
  await app.tap("delivery", 1);
  await app.tap("exit");
  await app.goBack();
  await app.tap("delivery");
  answer();
  await app.settle();
  expect(app.front).toBe("delivery-detail-dialog");
});

test("a new delivery never gets a carrier of the relation before", async () => {
  const { backend, app } = gateKeeper({ flags: ["CREATEDELIVERYFORENTRYANDEXIT"] });
  const canCreate = () => app.control("create").isEnabled;
  const before = backend.terminal.deliveries.length;
  await app.open(EntryExitDeliveriesDialog);
  app.openContextMenu();
  await app.chooseEntry("create-new-delivery");
  await app.choose("relation", "Parts for the plant");
  await app.choose("carrier", "Nordline");
  expect(canCreate()).toBe(false);
  await app.type("licensePlate", "OL X 1");
  expect(canCreate()).toBe(true);

  backend.next(DeliveryApi.getCarriers).waits(5);
  await app.choose("relation", "Empties to suppliers");
  expect(canCreate()).toBe(false);
  await app.pass(5);
  expect([app.textIn("carrier"), canCreate()]).toEqual(["", false]);
  await app.choose("carrier", "Railco");
  backend.next(DeliveryApi.getCarriers).fails();
  await app.choose("relation", "Parts for the plant");
  expect(canCreate()).toBe(false);
  await app.choose("relation", "Empties to suppliers");
  await app.choose("carrier", "Railco");
  await app.choose("vehicleType", "Box truck");
  await app.type("pallets", "0");

  backend.next(DeliveryApi.deliveryCreate).losesAnswer();
  await app.tap("create");
  await app.tap("create");
  expect(backend.sent(DeliveryApi.deliveryCreate).at(-1)).toEqual({
    createDeliveryRequest: {
      relation: "EMPTIES",
      carrier: "RAILCO",
      additionalDataValues: [
        { key: "licensePlate", value: "OL X 1" },
        { key: "vehicleType", value: "BOX" },
      ],
    },
  });
  expect(backend.terminal.deliveries).toHaveLength(before + 1);
  expect(app.rows("deliveries-entry-overview")).toHaveLength(2);
});
