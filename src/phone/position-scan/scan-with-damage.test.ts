import { expect, test } from "vitest";
import { connectionInfoModel, globalValues, logoutAction } from "#platform";
import { waitingHere } from "#platform/offline/offline-session.ts";
import { type Device, type Driver, drive, newDevice } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import { CreatePositionScanDialog } from "./create-position-scan-dialog.ts";
import { MultipleBlockSelectionDialog } from "./multiple-block-selection-dialog.ts";

const rights = [
  "ZIB.DAMAGE_EDIT",
  "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE",
  "ZIB.YMT.POSITIONSCAN.CONFIRMPOSITION",
] as const;

/** Stands in lane A1, whose four slots are taken by the vehicles 1 to 4. */
async function inspector(flags: FeatureFlag[] = [], device: Device = newDevice()) {
  const backend = yard({
    rights: [...rights],
    flags,
    change: ({ units }) => units.push({ ...vehicle(90, { position: "B1", slot: 1 }), key: "V90" }),
  });
  const signIn = () => drive({ send: backend.send, rights, flags, device });
  const app = signIn();
  await startScan(app);
  return { backend, app, signIn, device };
}
async function startScan(app: Driver) {
  await app.open(CreatePositionScanDialog, { withDamage: true });
  await app.choose("start-position", "A1");
  await app.tap("start-position-scan");
}
const addDamage = async (app: Driver, remark: string) => {
  await app.tap("add-damage");
  await app.choose("area-select", "20-Left door");
  await app.choose("type-select", "01-Scratch");
  await app.type("damage-remark", remark);
  await app.tap("create-damage");
};
const place = (app: Driver) => app.show("position-scan-info", "title");

test("each vehicle is looked at before its position counts", async () => {
  const { backend, app } = await inspector();
  await app.scan("V90");
  expect(app.front).toBe("damage-list-with-position-scan-dialog");
  await addDamage(app, "Dent");
  expect(app.rows("damage-list")).toHaveLength(1);
  await app.pass(60);
  await app.tap("finish-damage-inspection");
  expect(backend.sent(ResourceApi.reportPositionScan)).toEqual([
    { reportedPositionScans: [{ newPosition: "A1", newSlot: "1", handlingUnit: "V90" }] },
  ]);
  const [inspection] = backend.sent(ResourceApi.performOrderByType);
  expect(inspection!.request).toMatchObject({
    orderType: "DAMAGE_INSPECTION",
    handlingUnitKey: "V90",
  });
  const { start, end } = inspection!.request as { start: string; end: string };
  expect(Date.parse(end) - Date.parse(start)).toBeGreaterThan(60_000);
  expect([place(app), app.toasts]).toEqual(["A1-2", ["zib.positionAndDamageConfirmedForHu|V90"]]);

  // A second look at the last vehicle reports nothing.
  await app.tap("last-hu-damages");
  await app.tap("finish-damage-inspection");
  expect([place(app), app.toasts]).toEqual(["A1-2", ["zib.damageStateConfirmedForHu|V90"]]);
  expect(backend.sent(ResourceApi.reportPositionScan)).toHaveLength(1);

  // Who goes back from the list has confirmed nothing; a tap on what is expected begins the same inspection.
  await app.tap("confirm");
  expect(app.rows("damage-list")).toHaveLength(0);
  await app.goBack();
  expect([place(app), app.errors]).toEqual(["A1-2", []]);
});

const offline: FeatureFlag[] = ["OFFLINEPOSITIONSCANANDDAMAGECAPTURE"];

test("without a connection the walk goes on; a reload later everything goes out once, in order, and a refusal is named", async () => {
  const { backend, app, signIn, device } = await inspector(offline);
  await app.connect(false);
  backend.isReachable = false;

  await app.scan(vin(3));
  await addDamage(app, "Door");
  await app.tap("damage");
  await app.tap("edit-damage");
  await app.type("damage-remark", "Left door");
  await app.tap("create-damage");
  await app.goBack();
  expect(app.rows("damage-list")).toHaveLength(1);
  await app.tap("finish-damage-inspection");
  await app.tap("empty");
  await app.scan("GHOST"); // nobody knows it, but nobody can say so now
  await app.tap("finish-damage-inspection");
  expect([place(app), app.errors]).toEqual(["A1-4", []]);
  await app.scan("GHOST");
  expect(app.front).toBe("damage-list-with-position-scan-dialog");
  expect(device.kept.commands.size).toBe(7);

  backend.isReachable = true;
  const next = signIn();
  await next.settle();
  expect(device.kept.commands.size).toBe(0);
  const sent = backend.log.slice(-7);
  expect(sent.map(({ operation, request }) => [operation, request])).toMatchObject([
    ["saveDamage", { key: vin(3), damage: { remark: "Door" } }],
    ["saveDamage", { key: vin(3), damage: { remark: "Left door", key: "9002" } }],
    ["reportPositionScan", reportOf("1", vin(3))],
    ["performOrderByType", { request: { handlingUnitKey: vin(3) } }],
    ["reportPositionScan", reportOf("2")],
    ["reportPositionScan", reportOf("3", "GHOST")],
    ["performOrderByType", { request: { handlingUnitKey: "GHOST" } }],
  ]);
  const stored = backend.terminal.units.find(({ key }) => key === vin(3))!;
  expect([stored.place, stored.damages.map(({ remark }) => remark)]).toEqual([
    { position: "A1", slot: 1 },
    ["Left door"],
  ]);
  expect(next.toasts).toEqual(["bxl.keptCommandRefused|GHOST|Unit GHOST is unknown"]);
});

test("the first damage of a vehicle is noted once, though the backend has no list of them", async () => {
  const { backend, app } = await inspector(offline);
  backend.every(DamageApi.getDamagesForHandlingUnit).answers(null as never);
  await app.scan("V90");
  await addDamage(app, "Dent");
  expect([app.front, app.errors, backend.sent(DamageApi.saveDamage).length]).toEqual([
    "damage-list-with-position-scan-dialog",
    [],
    1,
  ]);
});

test.each([
  ["what was scanned without a connection counts where nobody has been since", false, "A1", []],
  [
    "a colleague has moved it since, and that counts",
    true,
    "B2",
    [`bxl.keptCommandRefused|V90|Moved since`],
  ],
])("%s", async (_, isMoved, position, told) => {
  const { backend, app } = await inspector(offline);
  const unit = backend.terminal.units.at(-1)!;
  unit.movedAt = backend.clock.now();
  await app.connect(false);
  backend.isReachable = false;
  await app.pass(60);
  await app.scan("V90");
  await app.tap("finish-damage-inspection");
  await app.pass(1200);
  if (isMoved) Object.assign(unit, { place: { position }, movedAt: backend.clock.now() });
  await app.pass(60);
  backend.isReachable = true;
  await app.connect(true);
  await app.pass(60);
  expect([unit.place, app.toasts]).toMatchObject([{ position }, told]);
});
const reportOf = (newSlot: string, unit?: string) => ({
  reportedPositionScans: [
    { newPosition: "A1", newSlot, ...(unit && { handlingUnit: unit }), offline: true },
  ],
});

test("photos go behind everything else: the next scan and the sign-out wait for none, and nobody enters their damage again", async () => {
  const { backend, app, signIn, device } = await inspector(offline);
  await app.connect(false);
  await app.scan(vin(3));
  app.photo = `data:,${"A".repeat(20_000)}`;
  await app.tap("add-damage");
  await app.choose("area-select", "20-Left door");
  await app.choose("type-select", "01-Scratch");
  await app.tap("damage-pictures-add");
  await app.tap("create-damage");
  await app.tap("finish-damage-inspection");
  await app.scan(vin(4));
  await app.tap("finish-damage-inspection");
  const arrive = backend.next(DamageApi.saveDamage).neverArrives().holds();
  await app.connect(true);
  await startScan(app);
  const left = [...device.kept.commands.values()].map(({ request }) => request.operation);
  expect([place(app), left]).toEqual(["A1-1", ["saveDamage", "performOrderByType"]]);
  await app.scan(vin(3));
  expect(app.rows("damage-list")).toHaveLength(1);
  await app.run(logoutAction);
  expect([app.front, app.toasts]).toEqual([
    "logindialog",
    [`bxl.keptCommandsLeft|${vin(3)} (driver)`],
  ]);
  arrive();
  backend.signIn("chief");
  const next = signIn();
  await next.settle();
  expect([device.kept.commands.size, next.toasts]).toEqual([0, []]);
});

test("a scan of whole blocks: where it begins is chosen later, and each vehicle is confirmed at once", async () => {
  const flags: FeatureFlag[] = [...offline, "MULTIPLEBLOCKSELECTIONFORPOSITIONSCAN"];
  const backend = yard({ rights: [...rights], flags });
  const app = drive({ send: backend.send, rights, flags });
  await app.open(MultipleBlockSelectionDialog);
  expect(app.control("next-button").isEnabled).toBe(false);
  await app.choose("block-selection", "B");
  await app.choose("block-selection", "A");
  await app.tap("next-button");
  const order = backend.terminal.orders.at(-1)!.key;
  expect([
    backend.sent(ResourceApi.createPositionScan),
    backend.sent(ResourceApi.getPositionScanInformation),
    backend.sent(HandlingUnitApi.getVinsOnBlocks),
  ]).toEqual([
    [{ positionScanCreateRequest: { start: "A1", end: "B2", direction: "UP" } }],
    [{ order, blocks: ["A", "B"] }],
    [{ blocks: ["A", "B"] }],
  ]);

  await app.choose("select-blocks", "B");
  expect(app.offered("start-position")).toEqual(["B1", "B2"]);
  await app.choose("start-position", "B2");
  await app.choose("select-blocks", "A");
  expect(app.control("start-position-scan").isEnabled).toBe(false); // B2 is no longer offered
  await app.choose("start-position", "A2");
  await app.choose("direction", "zib.DOWN");
  await app.tap("start-position-scan");
  expect([app.title, place(app)]).toEqual(["A2", "A2-4"]);

  await app.scan(vin(1));
  expect([place(app), app.toasts]).toEqual([
    "A2-3",
    [`zib.positionAndDamageConfirmedForHu|${vin(1)}`],
  ]);
  expect(backend.sent(ResourceApi.performOrderByType)).toHaveLength(1);

  await app.tap("change-lane");
  await app.choose("block-select", "A");
  expect(app.offered("lane-select")).toEqual(["A1", "A2"]);
  await app.choose("block-select", "B");
  await app.choose("lane-select", "B1");
  await app.choose("direction", "zib.DOWN");
  await app.type("start-slot", "3");
  await app.tap("save-lane-action");
  expect([place(app), app.subTitle]).toEqual(["B1-3", "zib.positionScanHeaderSubtitle|3|3"]);
});

test("who chooses to work offline does so from the overview, and a code that fits several vehicles lets him choose", async () => {
  const { backend, app } = await inspector(offline);
  await app.tap("finish-lane");
  await app.type("online-switch", true);
  await app.goBack();
  const before = backend.log.length;
  await app.scan("WTARV0000000000");
  const shown = [app.front, app.rows("handling-units").length, app.sounds];
  expect(shown).toEqual(["handling-unit-list-dialog", 4, []]);
  await app.tap("handling-unit", 2);
  await app.tap("finish-damage-inspection");
  expect([place(app), backend.log.length]).toEqual(["A1-2", before]);
  expect(waitingHere()).toBe(2);
  await app.tap("finish-lane");
  await app.type("online-switch", false);
  expect(waitingHere()).toBeUndefined();
  expect(backend.log.slice(before).map(({ operation }) => operation)).toEqual([
    "reportPositionScan",
    "performOrderByType",
  ]);
});

test("offline work ends with its dialog, whatever way leads out, and goes on through a rescan", async () => {
  const { app } = await inspector(offline);
  const isOnline = () => connectionInfoModel().value.connected;
  await app.tap("finish-lane");
  await app.type("online-switch", true);
  await app.tap("rescan-lane");
  await app.tap("start-rescan-lane");
  expect([app.dialogs, isOnline()]).toEqual([["position-scan-with-damage-inspection"], false]);
  await app.open(CreatePositionScanDialog, { withDamage: true });
  expect([isOnline(), globalValues.online.value]).toEqual([true, false]);
});

test("what a user has kept waits for him when the next one may not send it, and counts as his deed", async () => {
  const { backend, app, device } = await inspector(offline);
  await app.connect(false);
  await app.tap("empty");
  const signIn = async (userName: string) => {
    backend.signIn(userName);
    const next = drive({ send: backend.send, flags: offline, device, userName });
    await next.settle();
    return [device.kept.commands.size, next.toasts];
  };
  expect(await signIn("gate")).toEqual([1, ["bxl.keptCommandsLeft|A1-1 (driver)"]]);
  expect(await signIn("chief")).toEqual([0, []]);
  expect(backend.log.at(-1)).toMatchObject({ user: "driver", sentBy: "chief" });
});
