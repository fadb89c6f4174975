import { expect, test } from "vitest";
import {
  bound,
  button,
  type DialogValues,
  dialogView,
  modelOf,
  openDialog,
  setDialogValue,
} from "#platform";
import { type DriveOptions, drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import type { Photo } from "#services/basics.ts";
import type { Damage } from "#services/units/damages.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { additionalValue } from "../additional-data.ts";
import {
  type AdditionalFields,
  type DamageFormParameters,
  type DamageFormValues,
  damageEntrySelect,
  initDamageDialogValues,
  missingInDamage,
  submitDamageAction,
} from "./damage-form.ts";
import { damagePhotoRequirements, missingPhoto } from "./damage-photos.ts";

const [door, roof] = [
  { key: "2", name: "Door" },
  { key: "3", name: "Roof", filterSchemas: ["CAR"] },
];
const [dent, scratch] = [
  { key: "10", name: "Dent" },
  { key: "11", name: "Scratch" },
];
const car: HandlingUnit = { key: "W1", filterSchemas: ["CAR"] };

async function openForm(
  more: Partial<DamageFormParameters> = {},
  options: Partial<DriveOptions> = {},
) {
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
    saveDamage: { damageKey: "7" },
  });
  const app = drive({ send: backend.send, ...options });
  const parameters: DamageFormParameters = { vin: car, ...more };
  let values!: DialogValues<DamageFormValues>;
  await app.open(page("list"));
  await app.run(
    openDialog({
      dialog: (given: DialogValues<DamageFormValues>) => {
        values = given;
        initDamageDialogValues(values, parameters);
        const missing = missingInDamage(values, parameters);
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
            isEnabled: bound([missing], (name) => !name),
            disabledDescription: missing,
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
  const damage = { key: "", released: false, area: door, type: dent, photos: [] };
  expect(backend.sent("saveDamage")).toEqual([
    { key: "W1", damage: { ...damage, useCase: "ORDERHANDLING", orderKey: "501" } },
  ]);
});

test.each([
  ["stay as they are while nobody knows them", undefined, undefined],
  [
    "are sent whole",
    [{ imageCode: "free" }, { imageCode: "old", instructionKey: "front" }],
    [{ imageCode: "old", instructionKey: "front" }, { imageCode: "free" }],
  ],
  ["can be removed to the last", [], []],
])("an edited damage keeps its key and its parts; its photos %s", async (_, photos, sent) => {
  const damage: Damage = { key: "7", released: false, area: door, type: dent, remark: "deep" };
  const { app, backend, values } = await openForm({ damage, photos });
  expect(values.aiag.value).toBe("0210");
  await app.tap("save");
  expect(backend.sent("saveDamage")).toEqual([
    { key: "W1", damage: { ...damage, ...(sent && { photos: sent }) } },
  ]);
});

test("a code without a severity leaves the chosen one alone", async () => {
  const { app, values } = await openForm();
  await app.set(values.selectedSeverity, { key: "3", name: "Large" });
  await app.set(values.aiag, "0210");
  expect([app.chosen("area"), values.selectedSeverity.value?.key]).toEqual([["2-Door"], "3"]);
});

test("stored photos that come late can be changed from then on, and stay as they are before", async () => {
  const photos = modelOf<Photo[] | undefined>(undefined);
  const { app, backend, values } = await openForm({
    damage: { key: "7", released: false, area: door, type: dent },
    photos,
  });
  const sent = () =>
    backend.sent("saveDamage").map((one) => (one as { damage: Damage }).damage.photos);
  backend.answers["saveDamage"] = new Refusal("Later");
  await app.tap("save");
  await app.set(photos, [{ imageCode: "old" }]);
  await app.set(values.optionalPhotos, [{ data: "old" }, { data: "new" }]);
  await app.set(photos, [{ imageCode: "old" }]);
  await app.tap("save");
  expect(sent()).toEqual([undefined, [{ imageCode: "old" }, { imageCode: "new" }]]);
});

test("an entry that was taken back does not return with the next choice", async () => {
  const { app, values } = await openForm();
  await app.set(values.aiag, "0210");
  await app.set(values.selectedType, undefined);
  expect(values.aiag.value).toBe("02");
  await app.choose("area", "3-Roof");
  expect([app.chosen("type"), values.aiag.value]).toEqual([[], "03"]);
});

test("what is missing is named, one thing after the other", async () => {
  const additionalFieldsResponse = modelOf<AdditionalFields | undefined>({
    additionalData: [{ key: "remark", name: "Claim", mandatory: true }],
  });
  const { app, backend, values } = await openForm(
    { additionalFieldsResponse },
    { flags: ["PHOTOINSTRUCTIONS"] },
  );
  const missing = () => app.show("save", "disabledDescription");
  expect(missing()).toBe("zib.damageArea");
  await app.choose("area", "2-Door");
  expect(missing()).toBe("zib.damageType");
  await app.choose("type", "10-Dent");
  expect(missing()).toBe("Claim");
  await app.set(additionalValue(values, "remark"), "C-7");
  expect(missing()).toBe("Front");
  await app.set(values.instructionPhotos, [{ data: "new", instructionKey: "front" }]);
  await app.tap("save");
  expect(backend.sent("saveDamage")).toMatchObject([
    {
      damage: {
        photos: [{ imageCode: "new", instructionKey: "front" }],
        additionalData: [{ key: "remark", value: "C-7" }],
      },
    },
  ]);
});

test("only the first damage of a unit needs every photo", () => {
  const instructions = [{ key: "front", name: "Front", mandatory: true }];
  const missing = (isFirst: boolean) =>
    missingPhoto(damagePhotoRequirements(instructions, isFirst), [])?.id;
  expect([missing(true), missing(false)]).toEqual(["front", undefined]);
});
