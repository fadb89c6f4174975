import { expect, test } from "vitest";
import {
  button,
  callbackAction,
  confirmation,
  type DialogValues,
  dialogView,
  numberInput,
  runRequest,
  type Step,
  scanInput,
  setDialogValue,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, header } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

interface Deck {
  code?: string | null;
  slot?: number | null;
  asksAbout?: string;
}
/** Each vehicle is booked where the field says; the backend may ask about one before. */
async function deck() {
  const noLine = new Refusal("lost", true);
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Deck>) => {
    values.slot.value = 1;
    const book = (n: string): Step =>
      runRequest({
        request: Api.command({ n }),
        onSuccess: [
          setDialogValue(values.code, ""),
          n === "B?" &&
            confirmation({ message: "driver", onSuccess: callbackAction(() => book("B!")) }),
        ],
      });
    return dialogView({
      id: "deck",
      header,
      content: [
        numberInput({ id: "slot", data: values.slot }),
        scanInput({
          id: "field",
          data: values.code,
          inTurn: true,
          action: callbackAction(() => book(values.code.value ?? "")),
        }),
        button({ id: "empty", inTurn: "each", action: callbackAction(() => book("empty")) }),
        button({ id: "next", inTurn: true, action: callbackAction(() => book("next")) }),
      ],
    });
  });
  const booked = () => new Set(backend.sent("command").map((one) => (one as { n: string }).n));
  return {
    app,
    goAway: () => {
      backend.answers["command"] = noLine;
      return app.connect(false);
    },
    comeBack: () => {
      backend.log.length = 0;
      backend.answers["command"] = {};
      return app.connect(true);
    },
    booked: () => [...booked()].join(" "),
  };
}

test.each<
  [what: string, inTheHole: (app: Driver) => Promise<void>, booked: string, told: string[]]
>([
  [
    "vehicles and taps go in their order",
    async (app) => {
      await app.scan("B");
      await app.tap("empty");
      await app.scan("C");
    },
    "A B empty C",
    [],
  ],
  [
    "one that is read again, or a step that is tapped again, is still the same",
    async (app) => {
      await app.scan("A");
      await app.tap("next");
      await app.tap("next");
      await app.scan("B");
    },
    "A next B",
    [],
  ],
  [
    "another slot is chosen: what was read for the one before is named",
    async (app) => {
      await app.scan("B");
      await app.type("slot", 7);
      await app.scan("C");
    },
    "A C",
    ["scan.leftOut|B"],
  ],
  [
    "a text is typed and not sent: they wait for it, and he reads that",
    async (app) => {
      await app.scan("B");
      await app.type("field", "C");
    },
    "",
    ["scan.notSent|A, B"],
  ],
  [
    "a text is typed and sent: it goes behind them",
    async (app) => {
      await app.scan("B");
      await app.typeCode("field", "C");
    },
    "A B C",
    [],
  ],
  [
    "the first one is taken out of the field: the others go",
    async (app) => {
      await app.scan("B");
      await app.type("field", "");
    },
    "B",
    ["scan.leftOut|A"],
  ],
  [
    "the backend asks about one: the next waits for the answer",
    async (app) => {
      await app.scan("B?");
      await app.scan("C");
    },
    "A B?",
    [],
  ],
])("behind a vehicle without an answer %s", async (_, inTheHole, sent, told) => {
  const { app, goAway, comeBack, booked } = await deck();
  await goAway();
  await app.scan("A");
  expect(app.toasts).toEqual(["scan.waits|1"]);
  await inTheHole(app);
  await comeBack();
  await app.pass(10);
  expect([booked(), app.toasts]).toEqual([sent, told]);
  if (!app.popover) return;
  await app.answer(true);
  expect(booked()).toBe("A B? B! C");
});
