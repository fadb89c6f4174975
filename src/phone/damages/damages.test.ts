import { expect, test } from "vitest";
import { does, openDialog } from "#platform";
import { failures } from "#platform/backend/wire.ts";
import { type Driver, drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { yard } from "#yard";
import { withPositionScanOfflineSession } from "../position-scan/offline-scan.ts";
import { DamageListDialog } from "./damage-list-dialog.ts";
import { DamageScanVinDialog } from "./damage-scan-vin-dialog.ts";
import { EasyDamageScanVinDialog } from "./easy-damage-report-dialog.ts";

/** An inspector of vehicles. The second one has no damages yet, the first an open and a released one. */
function inspector({
  rights: more = ["ZIB.DAMAGE_EDIT", "ZIB.DAMAGE_RESOLVE"],
  flags = [],
}: {
  rights?: AccessRight[];
  flags?: FeatureFlag[];
} = {}) {
  const rights: AccessRight[] = ["ZIB.DAMAGEINSPECTOR", ...more];
  const backend = yard({ rights, flags });
  const app = drive({ send: backend.send, rights, flags });
  const damagesOf = (vin: string) => backend.terminal.units.find(({ key }) => key === vin)!.damages;
  return { backend, app, damagesOf };
}
const [first, second] = ["WTARV000000000001", "WTARV000000000002"] as const;

test("an inspector takes photos, taps the picture, saves, edits and resolves", async () => {
  const { backend, app, damagesOf } = inspector({
    rights: ["ZIB.DAMAGE_BUTTERFLY", "ZIB.DAMAGE_EDIT", "ZIB.DAMAGE_RESOLVE"],
    flags: ["PHOTOINSTRUCTIONS"],
  });
  await app.open(DamageScanVinDialog);
  await app.scan(second);
  expect([app.front, app.rows("damage-list")]).toEqual(["damage-list-dialog", []]);

  await app.tap("add-damage");
  const door = app
    .controls("butterfly-image-outline")
    .findIndex((outline) => outline.text("label") === "20-Left door");
  await app.tap("butterfly-image-outline", door);
  expect(app.chosen("area-select")).toEqual(["20-Left door"]);
  await app.choose("type-select", "02-Dent");
  await app.choose("severity-select", "2: 3 to 10 cm");
  expect(app.textIn("aiag-input")).toBe("20022");
  expect(app.show("create-damage", "disabledDescription")).toMatch("The damage from near");
  app.photo = "data:image/jpeg;base64,near";
  await app.tap("CLOSE");
  app.photo = "data:image/jpeg;base64,whole";
  await app.tap("damage-pictures-add");
  await app.openTab("segment-image");
  expect(app.control("create-damage").isEnabled).toBe(true);
  await app.tap("create-damage");

  expect([app.front, app.show("damage", "identifier")]).toEqual([
    "damage-list-dialog",
    "zib.damageCode 20022",
  ]);
  await app.tap("damage");
  expect([app.textIn("type"), app.textIn("classification")]).toEqual(["02-Dent", "..."]);
  await app.tap("edit-damage");
  await app.type("damage-remark", "down to the metal");
  await app.tap("create-damage");
  expect([app.front, app.textIn("damage-remark")]).toEqual([
    "damage-detail-dialog",
    "down to the metal",
  ]);
  const [damage] = damagesOf(second);
  expect(damage?.photos).toEqual([
    { imageCode: "data:image/jpeg;base64,near", instructionKey: "CLOSE" },
    { imageCode: "data:image/jpeg;base64,whole" },
  ]);

  await app.tap("resolve-damage");
  await app.type("signature", "data:image/png;base64,~");
  app.photo = "data:image/jpeg;base64,repaired";
  await app.tap("photos-add");
  expect(app.control("resolve-damage").isEnabled).toBe(false);
  await app.tap("requiredPicture");
  backend.next(DamageApi.damageResolve).fails({ message: "Closed" });
  await app.tap("resolve-damage");
  expect([app.front, app.toasts]).toEqual(["damage-resolve", ["Closed"]]);
  await app.tap("resolve-damage");
  expect([app.front, app.controls("edit-damage")]).toEqual(["damage-detail-dialog", []]);
  expect(damage).toMatchObject({ released: true, signature: "data:image/png;base64,~" });
  expect(app.errors).toEqual([]);
});

test.each([
  ["nothing", "", undefined, ["zib.unknownVin"], "scanVin"],
  ["a refusal", "W", { code: 500, message: "No search now" }, ["No search now"], "scanVin"],
  ["no vehicle", "W", { code: 200, handlingUnits: [] }, ["zib.unknownVin"], "scanVin"],
  [
    "one, whatever else the code says",
    "W",
    { code: 404, handlingUnits: [{ key: first }] },
    [],
    "damage-list-dialog",
  ],
  [
    "several",
    "W",
    { handlingUnits: [{ key: first }, { key: second }] },
    [],
    "handling-unit-list-dialog",
  ],
])("a scan that finds %s", async (_, code, answer, toasts, front) => {
  const { backend, app } = inspector();
  if (answer) backend.next(DamageApi.searchHandlingUnitsDamage).answers(answer);
  await app.open(DamageScanVinDialog);
  await app.scan(code);
  expect([app.toasts, app.front]).toEqual([toasts, front]);
  if (front !== "handling-unit-list-dialog") return;
  await app.tap("handling-unit", 1);
  expect([app.front, app.show("vin-detail", "identifier")]).toEqual(["damage-list-dialog", second]);
});

test("a damage that was saved shows in the list, also when that could not be read at once", async () => {
  const { backend, app } = inspector();
  await app.open(DamageListDialog, { vin: { key: second } });
  await app.tap("add-damage");
  await app.type("aiag-input", "30031");
  backend.next(DamageApi.getDamagesForHandlingUnit).fails();
  await app.tap("create-damage");
  expect([app.front, app.rows("damage-list").length]).toEqual(["damage-list-dialog", 1]);
});

test("whoever must sign does so once, before a new damage is saved", async () => {
  const { backend, app, damagesOf } = inspector({
    rights: ["ZIB.DAMAGE_EDIT", "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED"],
  });
  await app.open(DamageListDialog, { vin: { key: second } });
  await app.tap("add-damage");
  await app.type("aiag-input", "30031");
  await app.tap("create-damage");
  expect([app.front, backend.sent(DamageApi.saveDamage)]).toEqual([
    "add-damage-signature-dialog",
    [],
  ]);
  expect(app.control("set-damage-signature").isEnabled).toBe(false);
  await app.type("signature-sheet", "data:image/png;base64,~");
  await app.tap("set-damage-signature");
  expect(app.dialogs).toEqual(["damage-list-dialog"]);

  await app.tap("damage");
  await app.tap("edit-damage");
  await app.tap("create-damage");
  expect(app.front).toBe("damage-detail-dialog");
  expect(damagesOf(second)).toMatchObject([
    { area: { name: "Roof" }, type: { name: "Crack" }, signature: "data:image/png;base64,~" },
  ]);
});

test("a damage whose answer got lost is sent again as it was, with its signature, and stored once", async () => {
  const { backend, app, damagesOf } = inspector({
    rights: ["ZIB.DAMAGE_EDIT", "ZIB.DAMAGEINSPECTOR_SIGNATURE_NEEDED"],
  });
  await app.open(DamageListDialog, { vin: { key: second } });
  await app.tap("add-damage");
  await app.type("aiag-input", "30031");
  await app.tap("create-damage");
  await app.type("signature-sheet", "data:image/png;base64,~");
  backend.next(DamageApi.saveDamage).losesAnswer();
  await app.tap("set-damage-signature");
  expect(app.control("signature-sheet").isReadonly).toBe(true);
  await app.goBack();
  expect(app.control("damage-remark").isReadonly).toBe(true);
  await app.tap("damage-cause-card-item");
  expect(app.control("remark").isReadonly).toBe(true);
  await app.tap("set-damage-cause");
  await app.tap("create-damage");
  await app.tap("set-damage-signature");
  expect([app.front, damagesOf(second).length]).toEqual(["damage-list-dialog", 1]);
});

test("a refusal opens the form again that a broken line has locked: a photo can be left out", async () => {
  const { backend, app, damagesOf } = inspector({ rights: ["ZIB.DAMAGE_EDIT"] });
  await app.open(DamageListDialog, { vin: { key: second } });
  await app.tap("add-damage");
  await app.type("aiag-input", "30031");
  const isLocked = () => app.control("damage-remark").isReadonly;
  backend.isReachable = false;
  await app.tap("create-damage");
  expect(isLocked()).toBe(true);
  backend.isReachable = true;
  backend.next(DamageApi.saveDamage).fails(failures.tooLong);
  await app.tap("create-damage");
  expect([isLocked(), app.toasts]).toEqual([false, ["bxl.connection.tooLong"]]);
  await app.tap("create-damage");
  expect(damagesOf(second)).toHaveLength(1);
});

test("the weather is asked for once on a device, and goes with every damage", async () => {
  const rights: AccessRight[] = ["ZIB.WKD.DAMAGE_WEATHER_CONDITION"];
  const { backend, app } = inspector({ rights });
  const add = async (there: Driver) => {
    await there.open(DamageListDialog, { vin: { key: second } });
    await there.tap("add-damage");
    await there.type("aiag-input", "30031");
  };
  await add(app);
  expect(app.show("create-damage", "disabledDescription")).toMatch("zib.weather-conditions");
  await app.choose("weather-condition", "FOG");
  const later = drive({ send: backend.send, rights, device: app.device, userName: "colleague" });
  await add(later);
  await later.tap("create-damage");
  expect(backend.sent(DamageApi.saveDamage)).toMatchObject([
    { damage: { weatherCondition: "FOG" } },
  ]);
});

test("a cause counts once it is saved", async () => {
  const { app, damagesOf } = inspector();
  await app.open(DamageListDialog, { vin: { key: first } });
  await app.tap("damage");
  await app.tap("edit-damage");
  const enterCause = async () => {
    await app.tap("damage-cause-card-item");
    await app.choose("cause-select", "WEATHER-Weather");
    await app.choose("org-select", "CARRIER-The carrier");
    await app.type("remark", "Hail");
  };
  await enterCause();
  await app.goBack();
  expect(app.show("damage-cause-card-item", "title")).toBe("noSelection");
  await enterCause();
  await app.tap("set-damage-cause");
  await app.tap("create-damage");
  expect(damagesOf(first)[0]?.cause).toEqual({
    type: { key: "WEATHER", name: "Weather" },
    organization: { key: "CARRIER", name: "The carrier" },
    remark: "Hail",
  });
});

test("a quick report takes marks and a comment, and survives a failure", async () => {
  const { backend, app } = inspector({ rights: ["ZIB.WKD.EASY_DAMAGE"] });
  await app.open(EasyDamageScanVinDialog);
  await app.scan(first);
  const [round, sharp] = [
    { type: "CIRCLE", x: 0.2, y: 0.4 },
    { type: "TRIANGLE", x: 0.8, y: 0.7 },
  ];
  const canSave = () => app.control("save-easy-damage").isEnabled;
  expect(canSave()).toBe(false);
  await app.type("butterfly", [round, sharp]);
  await app.tap("undo-last");
  await app.tap("undo-last");
  expect(canSave()).toBe(false);
  await app.tap("add-comment");
  await app.type("damage-comment", "Never mind");
  await app.goBack();
  expect(canSave()).toBe(false);
  await app.tap("add-comment");
  await app.type("damage-comment", "Wet seats");
  await app.tap("save-easy-damage-comment");
  await app.type("butterfly", [round]);

  backend.next(DamageApi.saveEasyDamage).fails({ message: "Closed" });
  await app.tap("save-easy-damage");
  expect([app.front, app.toasts]).toEqual(["easy-damage-report-dialog", ["Closed"]]);
  await app.tap("save-easy-damage");
  expect([app.front, app.toasts]).toEqual(["easy-damage-scan-vin", [`zib.damagesSaved|${first}`]]);
  expect(backend.sent(DamageApi.saveEasyDamage).at(-1)).toEqual({
    key: first,
    damage: { damagePicture: [round], comment: "Wet seats" },
  });
});

test("marks whose answer got lost can only be sent again as they were", async () => {
  const { backend, app, damagesOf } = inspector({ rights: ["ZIB.WKD.EASY_DAMAGE"] });
  await app.open(EasyDamageScanVinDialog);
  await app.scan(second);
  await app.type("butterfly", [{ type: "CIRCLE", x: 0.2, y: 0.4 }]);
  backend.next(DamageApi.saveEasyDamage).losesAnswer();
  await app.tap("save-easy-damage");
  const canChange = ["add-comment", "undo-last"].map((id) => app.control(id).isEnabled);
  expect([app.control("butterfly").isReadonly, canChange]).toEqual([true, [false, false]]);
  await app.tap("save-easy-damage");
  expect([app.front, damagesOf(second).length]).toEqual(["easy-damage-scan-vin", 1]);
});

test("a unit that is being received can only be received to the end", async () => {
  const { app } = inspector();
  let isDone = false;
  const end = does(() => {
    isDone = true;
  });
  await app.open(DamageListDialog, {
    vin: { key: first },
    useCase: "RECEIVEHANDLINGUNIT",
    hideBackButtonAndMainMenu: true,
    postReceiveActions: [end],
  });
  expect(app.hasMenu).toBe(false);
  await app.tap("finish-receive-button");
  expect([isDone, app.toasts]).toEqual([
    true,
    ["zib.advanced-receive.successfully-received.toast"],
  ]);
});

test("without a connection damages are captured and changed, and lose no photo", async () => {
  const { backend, app, damagesOf } = inspector({
    flags: ["PHOTOINSTRUCTIONS", "OFFLINEPOSITIONSCANANDDAMAGECAPTURE"],
  });
  const old = damagesOf(first)[0]!;
  old.photos = [{ imageCode: "old" }];
  await app.open(DamageScanVinDialog);
  const listOf = (key: string) =>
    openDialog({ dialog: DamageListDialog, parameter: { vin: { key } } });
  await app.run(withPositionScanOfflineSession({ start: "A1" }, listOf(first)));
  backend.isReachable = false;
  await app.connect(false);

  await app.tap("damage");
  await app.tap("edit-damage");
  expect([app.controls("damage-pictures"), app.controls("damage-photos-unknown")]).toMatchObject([
    [],
    [{}],
  ]);
  await app.type("damage-remark", "deeper");
  await app.tap("create-damage");
  await app.goBack();
  await app.goBack();

  await app.run(listOf(second));
  await app.tap("add-damage");
  await app.type("aiag-input", "30031");
  app.photo = "data:image/jpeg;base64,1";
  await app.tap("damage-pictures-add");
  await app.tap("create-damage");
  await app.tap("damage");
  await app.tap("edit-damage");
  app.photo = "data:image/jpeg;base64,2";
  await app.tap("damage-pictures-add");
  await app.tap("create-damage");
  expect(app.toasts).toEqual([]);

  backend.isReachable = true;
  await app.connect(true);
  expect(damagesOf(first)[0]).toMatchObject({ remark: "deeper", photos: [{ imageCode: "old" }] });
  const photos: Damage["photos"] = ["1", "2"].map((name) => ({
    imageCode: `data:image/jpeg;base64,${name}`,
  }));
  expect(damagesOf(second)).toMatchObject([{ area: { name: "Roof" }, photos }]);

  // The inspector still stands before the damage that the device had named by itself.
  for (const _ of ["before it is read again", "and after"]) {
    expect([app.textIn("area"), app.controls("damage-pictures-further").length]).toEqual([
      "30-Roof",
      2,
    ]);
    await app.refresh();
  }
  await app.tap("resolve-damage");
  await app.type("signature", "data:image/png;base64,~");
  await app.tap("requiredPicture");
  await app.tap("resolve-damage");
  expect(damagesOf(second)).toMatchObject([{ released: true }]);
  expect(app.toasts).toEqual([
    "damage-resolve.damage-resolve-dialog.resolve-damage.success-toast.message",
  ]);
});
