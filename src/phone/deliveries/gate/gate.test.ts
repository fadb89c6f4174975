import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import type { Terminal } from "../../../../yard/terminal.ts";
import phone from "../../../texts/phone/en.json";
import shared from "../../../texts/shared/en.json";
import { CurrentGateTasksDialog } from "../../openers.ts";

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
