import { expect, test } from "vitest";
import {
  button,
  type DialogValues,
  dialogView,
  modelOf,
  openDialog,
  requestModel,
  setDialogValue,
} from "#platform";
import { DamageApi } from "#platform/backend/services/damage-api.ts";
import type { Damage } from "#platform/backend/services/records/damages.ts";
import type { HandlingUnit } from "#platform/backend/services/records/handling-units.ts";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import {
  type DamageFormParameters,
  type DamageFormValues,
  damageEntrySelect,
  initDamageDialogValues,
  isDamageComplete,
  submitDamageAction,
} from "./damage-form.ts";
import { damagePhotoControl, damagePhotoRequirements } from "./damage-photos.ts";

const [door, roof] = [
  { key: "2", name: "Door" },
  { key: "3", name: "Roof", filterSchemas: ["CAR"] },
];
const [dent, scratch] = [
  { key: "10", name: "Dent" },
  { key: "11", name: "Scratch" },
];
const car: HandlingUnit = { key: "W1", filterSchemas: ["CAR"] };

async function openForm(more: Partial<DamageFormParameters> = {}) {
  const backend = new ScriptedBackend({
    getAllDamageAreas: [door, roof],
    getAllDamageTypes: [dent, scratch],
    getAllDamageSeverities: [],
    getAllDamageClassifications: [],
    getAllDamageCodeMappings: [
      { catalogue: "area", length: 2 },
      { catalogue: "type", length: 2 },
    ],
    getPhotoInstructions: [{ key: "front", name: "Front", mandatory: true }],
    getAllDamagePhotos: [{ imageCode: "old", instructionKey: "front" }, { imageCode: "free" }],
    saveDamage: { damageKey: "7" },
  });
  const app = drive({ send: backend.send });
  const parameters: DamageFormParameters = { vin: car, ...more };
  let values!: DialogValues<DamageFormValues>;
  await app.open(page("list"));
  await app.run(
    openDialog({
      dialog: (given: DialogValues<DamageFormValues>) => {
        values = given;
        initDamageDialogValues(values, parameters);
        return dialogView({
          id: "form",
          header: { title: "" },
          content: [
            damageEntrySelect({
              id: "area",
              vin: parameters.vin,
              items: values.areas,
              data: values.selectedArea,
            }),
            damageEntrySelect({
              id: "type",
              vin: parameters.vin,
              items: values.types,
              data: values.selectedType,
            }),
          ],
          footer: button({
            id: "save",
            isEnabled: isDamageComplete(values, parameters.vin),
            action: submitDamageAction(values, parameters),
          }),
        });
      },
    }),
  );
  return { app, backend, values };
}

test("a typed code selects, and a selection writes its part of the code", async () => {
  const { app, values } = await openForm();
  await app.set(values.aiag, "0210");
  expect([app.chosen("area"), app.chosen("type")]).toEqual([["2-Door"], ["10-Dent"]]);
  await app.choose("type", "11-Scratch");
  expect(values.aiag.value).toBe("0211");
  await app.set(values.aiag, "0310");
  expect([app.chosen("area"), app.chosen("type"), values.aiag.value]).toEqual([
    ["3-Roof"],
    ["10-Dent"],
    "0310",
  ]);
  await app.set(values.aiag, "0399");
  expect([values.selectedType.value, values.aiag.value]).toEqual([undefined, "0399"]);
});

test("entries that another unit does not know are no longer chosen or offered", async () => {
  const vin = modelOf<HandlingUnit | null | undefined>(car);
  const { app } = await openForm({ vin });
  await app.choose("area", "3-Roof");
  await app.choose("type", "10-Dent");
  expect(app.control("save").isEnabled).toBe(true);
  await app.run(setDialogValue(vin, { key: "T1", filterSchemas: ["TRAILER"] }));
  expect([app.offered("area"), app.control("save").isEnabled]).toEqual([["2-Door"], false]);
});

test("a new damage is sent with what was entered, and leads back to the list", async () => {
  const { app, backend } = await openForm({ useCase: "ORDERHANDLING", orderKey: "501" });
  await app.choose("area", "2-Door");
  await app.choose("type", "10-Dent");
  await app.tap("save");
  expect(app.front).toBe("list");
  const damage = { key: "", released: false, area: door, type: dent, additionalData: [] };
  expect(backend.sent("saveDamage")).toEqual([
    { key: "W1", damage: { ...damage, useCase: "ORDERHANDLING", orderKey: "501" } },
  ]);
});

test("an edited damage keeps its key, its parts and its photos", async () => {
  const damage: Damage = { key: "7", released: false, area: door, type: dent, remark: "deep" };
  const { app, backend, values } = await openForm({
    damage,
    photos: requestModel(DamageApi.getAllDamagePhotos({ key: "7" })),
  });
  expect(values.aiag.value).toBe("0210");
  await app.tap("save");
  const photos = [{ imageCode: "old", instructionKey: "front" }, { imageCode: "free" }];
  expect(backend.sent("saveDamage")).toEqual([
    { key: "W1", damage: { ...damage, photos, additionalData: [] } },
  ]);
});

test("only the first damage of a unit needs every photo", async () => {
  const instructions = [{ key: "front", name: "Front", mandatory: true }];
  const app = drive({ send: new ScriptedBackend().send });
  for (const isFirst of [true, false]) {
    await app.open((values: DialogValues<DamageFormValues>) => {
      const content = damagePhotoControl(values, damagePhotoRequirements(instructions, isFirst));
      return dialogView({ id: "photos", header: { title: "" }, content });
    });
    expect(app.control("damage-pictures").isValid).toBe(!isFirst);
  }
});
