import { expect, test } from "vitest";
import { globalValues, setGlobalValues, setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnitActionType } from "#services/units/unit-requests.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { AdvancedReceiveCargoDialog } from "../openers.ts";

async function receiver({
  rights = [],
  flags = ["ADVANCEDRECEIVEUSEVEHICLESTATES"],
  actions = [],
}: {
  rights?: AccessRight[];
  flags?: FeatureFlag[];
  actions?: HandlingUnitActionType[];
} = {}) {
  const held: AccessRight[] = ["ZIB.WKD.ADVANCED_RECEIVE", ...rights];
  const backend = yard({ rights: held, flags });
  const app = drive({ send: backend.send, rights: held, flags });
  const position = { code: "B1", name: "Lane B1", type: "Lane" };
  await app.run([
    setLocalStorageValues({ "login.position": position }),
    setGlobalValues({ huActions: actions }),
  ]);
  await app.open(AdvancedReceiveCargoDialog);
  return {
    backend,
    app,
    received: () => backend.sent(HandlingUnitApi.receiveHandlingUnit),
    unit: (key: string) => backend.terminal.units.find((one) => one.key === key),
    chooseMakeAndModel: async () => {
      await app.choose("make", "Taro");
      await app.choose("model", "Mira");
    },
  };
}
const state = (key: string) => expect.objectContaining({ key });

test("vehicles are received one after the other; position, slot and the states for all stay", async () => {
  const { app, backend, received, chooseMakeAndModel } = await receiver();
  await app.scan(vin(99));
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  await chooseMakeAndModel();
  await app.type("slot", "5");
  await app.tap("vehicle-states");
  await app.tap("global-vehicle-state", 1);
  await app.tap("single-vehicle-state", 2);
  await app.tap("confirm-vehicle-states-selection");
  await app.tap("receive-handling-unit");
  expect(received()).toEqual([
    {
      key: vin(99),
      request: {
        make: "M1",
        model: "MO1",
        position: "B1",
        slot: "5",
        vehicleStates: [state("DIRTY"), state("NOKEY")],
      },
    },
  ]);
  expect(backend.sent(ResourceApi.performOrderByType)).toEqual([
    { request: { orderType: "ADVANCED_RECEIVE", handlingUnitKey: vin(99) } },
  ]);
  expect(app.toasts).toEqual(["zib.advanced-receive.successfully-received.toast"]);
  const shown = ["handling-unit-scanned", "make", "position", "slot"].map((id) => app.textIn(id));
  expect(shown).toEqual(["", "", "Lane B1", "5"]);
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);

  await app.scan(vin(7));
  await app.type("slot", "6");
  await app.tap("receive-handling-unit");
  expect(received()[1]).toMatchObject({
    key: vin(7),
    request: { make: "M1", model: "MO1", slot: "6", vehicleStates: [state("DIRTY")] },
  });
});

const withPhotos: AccessRight[] = [
  "ZIB.YMT.ADVANCED_RECEIVE.DRIVERS_LICENSE",
  "ZIB.YMT.ADVANCED_RECEIVE.EMAIL",
  "ZIB.YMT.ADVANCED_RECEIVE.PHOTOS",
  "ZIB.YMT.ADVANCED_RECEIVE.SIGNATURE",
];

test("a vehicle is received once, though the answer gets lost and its photo is refused", async () => {
  const { app, backend, unit } = await receiver({ rights: withPhotos });
  await app.scan(vin(7));
  app.photo = "data:,licence";
  await app.tap("drivers-license-photos");
  backend.next(HandlingUnitApi.receiveHandlingUnit).losesAnswer();
  await app.tap("receive-handling-unit");
  expect([app.toasts.length, app.control("color").isReadonly]).toEqual([1, true]);
  backend.next(ResourceApi.performOrderByType).losesAnswer();
  await app.tap("receive-handling-unit");
  expect(app.control("color").isReadonly).toBe(true);
  backend.next(HandlingUnitApi.addAttachments).fails({ message: "Too large" });
  await app.tap("receive-handling-unit");
  expect([app.toasts, app.title]).toEqual([
    ["zib.advanced-receive.successfully-received.toast"],
    "photos.sendAgain",
  ]);
  await app.answer(true);
  expect(app.textIn("handling-unit-scanned")).toBe("");
  expect(unit(vin(7))?.attachments).toEqual([{ imageCode: "data:,licence" }]);
  const given = backend.log.filter(({ operation }) => operation === "receiveHandlingUnit");
  expect(new Set(given.map(({ commandId }) => commandId)).size).toBe(1);
  expect(backend.sent(ResourceApi.performOrderByType)).toHaveLength(1);
});

test("a label that can't be printed holds nobody up, and the vehicle is not received again for it", async () => {
  const { app, backend, received } = await receiver({ flags: ["LABELPRINTINGADVANCEDRECEIVE"] });
  await app.scan(vin(7));
  backend
    .next(HandlingUnitApi.getPrintingValuesByHandlingUnitForAdvancedReceive)
    .fails({ message: "No values" });
  await app.tap("receive-handling-unit");
  expect(app.toasts).toEqual([
    "zib.advanced-receive.successfully-received.toast",
    "bxl.printing.failed",
  ]);
  expect([received().length, app.textIn("handling-unit-scanned")]).toEqual([1, ""]);

  await app.scan(vin(8));
  await app.tap("receive-handling-unit");
  expect(app.printed).toEqual([expect.stringContaining(vin(8))]);
});

test("what was entered for one vehicle does not go with another; what was there before both does", async () => {
  const { app, received } = await receiver({ rights: withPhotos });
  await app.run(
    setGlobalValues({
      // Named as a field of the form.
      huAdditionalInformation: [{ key: "signature", name: "Seal", type: "TEXT", mandatory: true }],
    }),
  );
  await app.type("emails", "a@yard.example;b@yard.example");
  await app.scan(vin(7));
  expect(app.textIn("emails")).toBe("a@yard.example;b@yard.example");
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  await app.type("signature", "S-1");
  await app.scan(vin(7));
  expect([app.textIn("signature"), app.control("receive-handling-unit").isEnabled]).toEqual([
    "S-1",
    true,
  ]);

  await app.scan(vin(8));
  await app.type("signature", "S-2");
  await app.type("emails", "a@yard.example; b@yard.example");
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  await app.type("emails", "");
  await app.tap("receive-handling-unit");
  expect(received()).toHaveLength(1);
  expect(received()[0]).toMatchObject({
    key: vin(8),
    request: { additionalData: [{ key: "signature", value: "S-2" }] },
  });
  for (const name of ["emails", "signature"])
    expect(received()[0]!.request).not.toHaveProperty(name);
});

test("after a code that is no VIN the vehicle before is not received in its place", async () => {
  const { app } = await receiver();
  await app.run(setGlobalValues({ vinValidators: [{ type: "MINLENGTH", value: "17" }] }));
  await app.scan(vin(7));
  await app.type("color", "green");
  await app.scan("A1");
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  await app.scan(vin(7));
  expect([app.textIn("color"), app.control("receive-handling-unit").isEnabled]).toEqual([
    "green",
    true,
  ]);
});

test("the sizes are those of the vehicle, or of the model that the user chooses in its place", async () => {
  const { app, backend, received } = await receiver({
    flags: ["RECEIVESHOWVEHICLEDIMENSIONS", "RECEIVEHIDEDEFAULTINPUTS"],
  });
  backend.change(({ catalogues, units }) => {
    catalogues.models[1] = {
      ...catalogues.models[1]!,
      dimensions: { length: 5, width: 2, height: 2.2, weight: 1900 },
    } as never;
    const unit = units.find(({ key }) => key === vin(7))!;
    const dimensions = { length: 4, width: 1.8, height: 1.5, weight: 1200 };
    unit.modelData = { ...unit.modelData!, dimensions };
  });
  await app.open(AdvancedReceiveCargoDialog);
  await app.scan(vin(7));
  expect(app.textIn("weight")).toBe("1200");
  await app.choose("model", "Cargo");
  expect(app.textIn("weight")).toBe("1900");
  await app.choose("model", "Nova");
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  await app.choose("model", "Mira");
  await app.tap("receive-handling-unit");
  expect(received()[0]).toMatchObject({
    request: { position: "B1", dimensions: { length: 4, weight: 1200 } },
  });
  expect(app.controls("color")).toEqual([]);
});

test.each<[HandlingUnitActionType[], FeatureFlag[], string | undefined, string | undefined]>([
  [[], [], undefined, undefined],
  [["HOLD"], [], undefined, undefined],
  [["DAMAGE"], ["RECEIVESHOWDAMAGELIST"], "add-damage", "add-damage-dialog"],
  [["DAMAGE"], [], "enter-damage", "damage-list-dialog"],
  [["DAMAGE", "HOLD"], [], "further-data-input", "advanced-receive-further-data"],
])("with %j and %j there is more to tell at %s", async (actions, flags, more, dialog) => {
  const { app, received } = await receiver({ actions, flags });
  await app.scan(vin(7));
  const [bar] = app.controls("action-bar");
  expect(bar!.inside("actions").map(({ id }) => id)).toEqual(
    more ? [more, "receive-handling-unit"] : ["receive-handling-unit"],
  );
  if (!more) return;
  await app.tap(more);
  expect([app.front, received().length]).toEqual([dialog, more === "add-damage" ? 0 : 1]);
  if (more === "add-damage") return;
  if (more === "further-data-input") await app.tap("open-damage-input-button");
  await app.tap("finish-receive-button");
  expect([app.dialogs, app.textIn("handling-unit-scanned")]).toEqual([
    ["advanced-receive-cargo-dialog"],
    "",
  ]);
  expect(received()).toHaveLength(1);
});

test("states are saved only when they are known, and clearing them takes them back for all", async () => {
  const { app, backend } = await receiver();
  await app.scan(vin(7));
  await app.tap("vehicle-states");
  await app.tap("global-vehicle-state");
  await app.tap("confirm-vehicle-states-selection");
  expect(globalValues.globalReceivingVehicleStates.value).toEqual([state("CLEAN")]);
  backend.next(MasterDataApi.getAllVehicleStates).fails({ message: "Down" });
  await app.tap("vehicle-states");
  expect(app.control("confirm-vehicle-states-selection").isEnabled).toBe(false);
  await app.goBack();
  expect(app.show("vehicle-states", "description")).toBe("Clean");

  await app.tap("vehicle-states");
  app.openContextMenu();
  await app.chooseEntry("clear-selected-vehicle-states");
  await app.tap("confirm-vehicle-states-selection");
  expect(app.show("vehicle-states", "description")).toBe("-");
  expect(globalValues.globalReceivingVehicleStates.value).toEqual([]);
});

test("damages are those of the vehicle on the screen, never of the one before", async () => {
  const { app, backend } = await receiver({ flags: ["RECEIVESHOWDAMAGELIST"] });
  await app.scan(vin(1));
  expect(app.rows("damage-list")).toHaveLength(2);
  backend.next(DamageApi.getDamagesForHandlingUnit).waits(5);
  await app.scan(vin(2));
  expect(app.rows("damage-list")).toEqual([]);
  await app.pass(5);
  await app.scan(vin(1));
  await app.tap("receive-handling-unit");
  expect(app.rows("damage-list")).toEqual([]);
});

test("the next vehicle can be scanned while the one before is still being received", async () => {
  const { app, backend, received } = await receiver();
  await app.scan(vin(7));
  backend.next(HandlingUnitApi.receiveHandlingUnit).waits(5);
  await app.tap("receive-handling-unit");
  expect(app.isLocked).toBe(true);
  app.scanNow(vin(8));
  await app.settle();
  expect(app.textIn("handling-unit-scanned")).toBe(vin(7));
  await app.pass(5);
  expect([app.textIn("handling-unit-scanned"), app.textIn("model")]).toEqual([vin(8), "Cargo"]);
  await app.tapAgain("receive-handling-unit");
  expect(received().map(({ key }) => key)).toEqual([vin(7)]);
});
