import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import { yard } from "#yard";
import { TrainInspectionLoginDialog } from "../../openers.ts";

const [first, second, third] = ["081745210934", "081745210942", "317045108826"];
const container = "TARU1234565";

async function inspector(...more: AccessRight[]) {
  const rights: AccessRight[] = ["ZIB.TRAININSPECTION", ...more];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(TrainInspectionLoginDialog);
  await app.choose("track", "Track 2");
  await app.tap("start-inspection");
  const stored = () => backend.terminal.trainInspections.at(-1)!.railcars;
  return {
    backend,
    app,
    stored,
    railcar: (code: string) => stored().find((one) => one.code === code)!,
  };
}
type Scene = Awaited<ReturnType<typeof inspector>>;
const problem = async ({ app }: Scene, code: string, entry: string) => {
  await app.tap(`${code}-error`);
  await app.tap(entry);
};

test("a track is walked: each railcar and container is checked; whoever has left goes on with it", async () => {
  const { app, backend, stored } = await inspector();
  expect([app.title, app.rows("railcars").map(({ id }) => id)]).toEqual([
    "zib.train-inspection.track.title|Track 2",
    [first, container, "TARU7654321", second, third],
  ]);
  await app.tap(`${first}-check`);
  await app.tap(`${container}-check`);
  expect(stored()[0]).toMatchObject({
    inspectionStatus: "checked",
    containers: [{ code: container, inspectionStatus: "checked" }, {}],
  });
  app.openContextMenu();
  expect(app.contextMenu?.entries).toEqual(["cancel-inspection"]);

  await app.open(TrainInspectionLoginDialog);
  await app.choose("track", "Track 2");
  await app.choose("train", "TR1");
  expect(app.chosen("track")).toEqual([]);
  await app.choose("track", "Track 2");
  await app.tap("start-inspection");
  expect(app.control(first!).get("header" as never)).toMatchObject({ color: "green" });
  backend.next(TrainInspectionApi.finishInspection).losesAnswer();
  await app.tap("finish-inspection");
  await app.answer(true);
  expect(app.front).toBe("train-inspection-dialog");
  await app.tap("finish-inspection");
  await app.answer(true);
  expect([app.dialogs, app.toasts.at(-1)]).toEqual([
    ["train-inspection-login-dialog"],
    "zib.train-inspection-finish.success.label",
  ]);
});

test("quick taps on a slow connection: no railcar is left out, and none loses what was said of it", async () => {
  const { app, backend, railcar } = await inspector();
  const release = backend.next(TrainInspectionApi.saveRailcar).holds();
  await app.tap(`${first}-check`);
  await app.tap(`${second}-check`);
  await app.tap(`${first}-error`);
  await app.tap("create-damage");
  await app.choose("damage-category", "Dent");
  await app.tap("save-damage");
  release();
  await app.settle();
  expect(railcar(first!)).toMatchObject({ inspectionStatus: "damaged", damages: [{ nr: 1 }] });
  expect(railcar(second!).inspectionStatus).toBe("checked");
  expect([app.front, app.control(second!).get("header" as never)]).toMatchObject([
    "train-inspection-dialog",
    { color: "green" },
  ]);
});

test("a damage is added with its photo, edited and removed, and keeps its number", async () => {
  const scene = await inspector();
  const { app, railcar } = scene;
  const damages = () => railcar(first!).containers![0]!.damages;
  for (const category of ["Scratch", "Dent"]) {
    await problem(scene, container, "create-damage");
    await app.choose("damage-category", category);
    await app.type("damage-remark", category);
    app.photo = "data:image/png;base64,AAAA";
    await app.tap("damage-photos-add");
    await app.tap("save-damage");
  }
  await problem(scene, container, "edit-damage");
  await app.tap("remove-damage");
  await app.answer(true);
  await app.tap("damage");
  expect(app.title).toBe("zib.train-inspection-railcar-options.create-damage.title|2");
  await app.type("damage-code", "07");
  await app.tap("save-damage");
  const dent = { nr: 2, code: "07", remark: "Dent", pictures: ["data:image/png;base64,AAAA"] };
  expect([app.dialogs, damages()]).toMatchObject([["train-inspection-dialog"], [dent]]);

  await problem(scene, container, "create-damage");
  expect(app.title).toBe("zib.train-inspection-railcar-options.create-damage.alternative-title||3");
});

test("a railcar is taken out, put back and moved; what was found on it stays", async () => {
  const scene = await inspector("ZIB.TRAIN_INSPECTION.REMOVE_RAILCAR");
  const { app, stored, railcar } = scene;
  const order = () => stored().map(({ code, removed }) => (removed ? "-" : code));
  await app.tap(`${first}-check`);
  await problem(scene, first!, "remove");
  await app.answer(true);
  expect([order(), app.rows("railcars").length]).toEqual([["-", second, third], 3]);
  expect(app.show("container-count", "text")).toBe("zib.train-inspection.container-count|2");
  await app.tap(`${first}-undo`);
  await app.type("railcar-position", "3");
  await app.tap("save-railcar");
  expect(order()).toEqual([second, third, first]);
  expect(railcar(first!)).toMatchObject({ inspectionStatus: "checked", containers: [{}, {}] });
});

test("a missing railcar is added with its leading zero, and only once though its answer gets lost", async () => {
  const { app, backend, stored } = await inspector("ZIB.TRAIN_INSPECTION.ADD_RAILCAR");
  app.openContextMenu();
  await app.chooseEntry("add-railcar");
  await app.type("railcar-number", "0817 4521 0950");
  expect(app.control("save-railcar").isEnabled).toBe(false);
  await app.type("railcar-position", "2");
  backend.next(TrainInspectionApi.saveRailcar).losesAnswer();
  await app.tap("save-railcar");
  await app.type("railcar-number", "1");
  await app.tap("save-railcar");
  expect(stored().map(({ code }) => code)).toEqual([first, "081745210950", second, third]);
  expect(app.front).toBe("train-inspection-dialog");
});

test("a refusal leaves the form as it is", async () => {
  const scene = await inspector();
  const { app, backend, railcar } = scene;
  await problem(scene, second!, "create-damage");
  await app.choose("damage-category", "Dent");
  backend.next(TrainInspectionApi.saveRailcar).fails({ message: "The train has left" });
  await app.tap("save-damage");
  expect([app.toasts, app.chosen("damage-category")]).toEqual([["The train has left"], ["Dent"]]);
  expect(railcar(second!).damages).toBeUndefined();
});

test("who finishes while railcars are being saved is asked at once, and they are saved before the end", async () => {
  const { app, backend } = await inspector();
  const { saveRailcar, finishInspection } = TrainInspectionApi;
  const finished = () => backend.sent(finishInspection).length;
  backend.next(saveRailcar).waits(3).fails({ message: "Shunted away" });
  await app.tap(`${first}-check`);
  await app.tap(`${second}-check`);
  await app.tap("finish-inspection");
  expect(app.popover).toBe("confirmation");
  await app.pass(5);
  await app.answer(true);
  expect([finished(), app.toasts.at(-1)]).toEqual([0, "zib.train-inspection.not-all-saved"]);

  const isSaved = backend.next(saveRailcar).holds();
  await app.tap(`${first}-check`);
  await app.tap("finish-inspection");
  await app.answer(true);
  expect([app.isLocked, finished()]).toEqual([true, 0]);
  isSaved();
  await app.settle();
  expect([finished(), backend.sent(saveRailcar).length, app.front]).toEqual([
    1,
    3,
    "train-inspection-login-dialog",
  ]);
});

test("a railcar whose check got no answer is asked about before the end", async () => {
  const { app, backend, railcar } = await inspector();
  const { saveRailcar, finishInspection } = TrainInspectionApi;
  const finish = async () => {
    await app.tap("finish-inspection");
    await app.answer(true);
  };
  backend.next(saveRailcar).neverArrives();
  await app.tap(`${first}-check`);
  await app.tap(`${second}-check`);
  backend.next(saveRailcar).neverArrives();
  await finish();
  expect(backend.sent(finishInspection)).toEqual([]);
  await finish();
  expect([railcar(first!).inspectionStatus, app.front]).toEqual([
    "checked",
    "train-inspection-login-dialog",
  ]);
});
