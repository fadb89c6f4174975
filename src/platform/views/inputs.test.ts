import { describe, expect, test } from "vitest";
import {
  type Control,
  checkField,
  type DialogValues,
  dateTimeInput,
  dialogView,
  numberInput,
  photoCapture,
  stateItem,
  type TakenPhoto,
  type TriState,
  textInput,
} from "#platform";
import { typeInto } from "../dialogs/input.ts";
import { drive } from "../testing/drive.ts";
import { header } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";

async function page<Values>(build: (values: DialogValues<Values>) => (Control | false)[]) {
  const app = drive({ send: new ScriptedBackend({}).send });
  let values!: DialogValues<Values>;
  await app.open((given: typeof values) => {
    values = given;
    return dialogView({ id: "one", header, content: build(values) });
  });
  return { app, values };
}

describe("a number", () => {
  interface Values {
    number?: number | null;
    valid?: boolean;
  }
  test.each<[string, object, string, number | undefined, string, boolean]>([
    ["of any kind", {}, "12", 12, "12", true],
    ["with a comma", {}, "1,5", 1.5, "1,5", true],
    ["on its way", {}, "1.", 1, "1.", true],
    ["from an Arabic keyboard", {}, "١٢٫٥", 12.5, "12.5", true],
    ["below zero", {}, "-3", -3, "-3", true],
    ["0 counts as entered", { required: true }, "0", 0, "0", true],
    ["empty is not 0", { required: true }, "", undefined, "", false],
    ["letters are not taken", {}, "12a", undefined, "", true],
    ["too many places", { decimals: 2 }, "1.234", undefined, "", true],
    ["no places", { decimals: 0 }, "1.", undefined, "", true],
    ["no minus above zero", { min: 0 }, "-", undefined, "", true],
    ["below the minimum", { min: 5 }, "4", 4, "4", false],
    ["above the maximum", { min: 1, max: 120 }, "190", 190, "190", false],
  ])("%s", async (_, options, typed, value, shown, isValid) => {
    const { app, values } = await page<Values>((values) => [
      numberInput({ id: "n", data: values.number, isValid: values.valid, ...options }),
    ]);
    await app.type("n", typed);
    expect([values.number.value, app.textIn("n"), values.valid.value]).toEqual([
      value,
      shown,
      isValid,
    ]);
  });

  test.each([
    [{ min: 5 }, "numeric.minError|5"],
    [{ max: 2 }, "numeric.maxError|2"],
    [{ min: 5, max: 9 }, "numeric.minMaxError|5|9"],
  ])("out of %o says so", async (bounds, complaint) => {
    const { app } = await page(() => [numberInput({ id: "n", ...bounds })]);
    await app.type("n", 3);
    expect(app.control("n").complaint).toBe(complaint);
  });

  test("that an action writes replaces what was typed", async () => {
    const { app, values } = await page<Values>((values) => [
      numberInput({ id: "n", data: values.number }),
    ]);
    await app.type("n", "1,50");
    await app.set(values.number, 2.5);
    expect(app.textIn("n")).toBe("2.5");
    await app.set(values.number, undefined);
    expect(app.textIn("n")).toBe("");
  });

  test("as digits keeps its zeros", async () => {
    const { app, values } = await page<{ wagon?: string }>((values) => [
      numberInput({ id: "n", data: values.wagon, digits: true }),
    ]);
    await app.type("n", "0815");
    await app.type("n", "0815x");
    expect(values.wagon.value).toBe("0815");
  });
});

test("a preset text shows until something is entered, and is not written", async () => {
  const { app, values } = await page<{ plate?: string }>((values) => [
    textInput({ id: "plate", data: values.plate, preset: "HB KN 4821" }),
  ]);
  expect([app.textIn("plate"), values.plate.value]).toEqual(["HB KN 4821", undefined]);
  await app.type("plate", "");
  expect(app.textIn("plate")).toBe("");
});

test("a pattern holds for the whole text", async () => {
  const { app, values } = await page<{ mail?: string; valid?: boolean }>((values) => [
    textInput({ id: "mail", data: values.mail, isValid: values.valid, pattern: /\w+@\w+/ }),
  ]);
  const states = [];
  for (const text of ["a@b", "a@b c", ""]) {
    await app.type("mail", text);
    states.push(values.valid.value);
  }
  expect(states).toEqual([true, false, true]);
});

test("a time is written with its zone", async () => {
  const { app, values } = await page<{ from?: string }>((values) => [
    dateTimeInput({ id: "from", data: values.from }),
  ]);
  await app.type("from", "2027-03-14T14:35");
  expect(new Date(values.from.value!)).toEqual(new Date(2027, 2, 14, 14, 35));
  expect(values.from.value).toMatch(/Z$/);
  await app.type("from", "");
  expect(values.from.value).toBe(undefined);
});

test("a point of a check list goes from unknown over yes and no back", async () => {
  const { app, values } = await page<{ tyres?: TriState; isClosed?: boolean }>((values) => [
    stateItem({ id: "tyres", title: "Tyres", data: values.tyres, readonly: values.isClosed }),
  ]);
  const states = [];
  for (let tap = 0; tap < 4; tap++) {
    await app.tap("tyres");
    states.push(values.tyres.value);
  }
  expect(states).toEqual(["YES", "NO", "UNKNOWN", "YES"]);
  await app.set(values.isClosed, true);
  await app.tap("tyres");
  expect(values.tyres.value).toBe("YES");
});

test("a finger that bounces on a point of a check list does not make a no of a yes", async () => {
  const { app, values } = await page<{ tyres?: TriState }>((values) => [
    stateItem({ id: "tyres", title: "Tyres", data: values.tyres }),
  ]);
  await app.tap("tyres");
  await app.tapAgain("tyres");
  expect(values.tyres.value).toBe("YES");
  await app.pass(0.3);
  await app.tapAgain("tyres");
  expect(values.tyres.value).toBe("NO");
});

test("what is read-only or off takes no text", async () => {
  const { app } = await page(() => [
    textInput({ id: "read", readonly: true }),
    textInput({ id: "off", isEnabled: false }),
  ]);
  for (const id of ["read", "off"]) typeInto(app.control(id), "x");
  expect([app.textIn("read"), app.textIn("off")]).toEqual(["", ""]);
});

test("a signature is taken with its confirmation only", async () => {
  const { app, values } = await page<{ signature?: string }>((values) => [
    checkField({ id: "driver", title: "Driver", data: values.signature }),
  ]);
  await app.tap("driver");
  expect(app.control("driver-take").isEnabled).toBe(false);
  await app.type("driver-pad", "data:first");
  await app.goBack();
  expect(values.signature.value).toBe(undefined);
  await app.tap("driver");
  await app.type("driver-pad", "data:second");
  await app.tap("driver-take");
  expect(values.signature.value).toBe("data:second");
});

describe("photos", () => {
  interface Values {
    sequence?: TakenPhoto[];
    further?: TakenPhoto[];
    valid?: boolean;
    isClosed?: boolean;
  }
  const capture = (values: DialogValues<Values>) => [
    photoCapture({
      id: "photos",
      instructions: [
        { id: "left", name: "Left side", mandatory: true },
        { id: "right", name: "Right side" },
      ],
      sequenceData: values.sequence,
      allowsOptional: true,
      optionalData: values.further,
      isValid: values.valid,
      readonly: values.isClosed,
    }),
  ];
  const shoot = async (app: ReturnType<typeof drive>, id: string, photo?: string) => {
    app.photo = photo;
    await app.tap(id);
  };

  test("follow their instructions in any order; further ones are kept apart", async () => {
    const { app, values } = await page(capture);
    await shoot(app, "right", "data:right");
    expect(values.valid.value).toBe(false);
    await shoot(app, "left"); // given up
    expect(values.valid.value).toBe(false);
    await shoot(app, "left", "data:left");
    await shoot(app, "photos-add", "data:more");
    expect([values.valid.value, values.sequence.value, values.further.value]).toEqual([
      true,
      [
        { data: "data:left", changed: true, instructionKey: "left" },
        { data: "data:right", changed: true, instructionKey: "right" },
      ],
      [{ data: "data:more", changed: true }],
    ]);
  });

  test("from the backend keep their members when they are taken anew, and can be deleted", async () => {
    const { app, values } = await page(capture);
    const loaded = { imageCode: "old", changed: false, nr: 7 };
    await app.set(values.sequence, [{ imageCode: "L", instructionKey: "left" }]);
    await app.set(values.further, [loaded, { data: "data:b" }]);
    await app.tap("photos-further");
    app.photo = "data:new";
    await app.tap("photos-further-retake");
    await app.tap("left");
    await app.tap("left-delete");
    await app.answer(true);
    expect([app.popover, values.valid.value, values.sequence.value]).toEqual([
      undefined,
      false,
      [],
    ]);
    expect(values.further.value).toEqual([
      { data: "data:new", changed: true, nr: 7 },
      { data: "data:b" },
    ]);
  });

  test("are only shown when read-only", async () => {
    const { app, values } = await page(capture);
    await app.set(values.further, [{ data: "data:b" }]);
    await app.set(values.isClosed, true);
    app.photo = "data:new";
    await app.tap("left");
    await app.tap("photos-further");
    expect([app.popover, app.controls("photos-further-delete")]).toEqual([
      "photos-further-photo",
      [],
    ]);
    await app.goBack();
    expect([values.sequence.value, app.controls("photos-add")]).toEqual([undefined, []]);
  });
});
