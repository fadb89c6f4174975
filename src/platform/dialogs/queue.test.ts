import { expect, test } from "vitest";
import {
  button,
  callbackAction,
  confirmation,
  type DialogValues,
  dialogView,
  numberInput,
  onceAnswered,
  openDialog,
  runRequest,
  type Step,
  scanInput,
  setDialogValue,
  tabView,
  toRepeat,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, header, page } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

interface Deck {
  code?: string | null;
  seal?: string | null;
  slot?: number | null;
  asksAbout?: string;
}
const codesOf = (backend: ScriptedBackend) =>
  backend.sent("command").map((one) => (one as { n: string }).n);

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
        tabView({
          tabs: [
            {
              id: "vehicles",
              title: "vehicles",
              content: scanInput({
                id: "field",
                data: values.code,
                inTurn: true,
                action: callbackAction(() => book(values.code.value ?? "")),
              }),
            },
            {
              id: "seals",
              title: "seals",
              content: scanInput({
                data: values.seal,
                action: callbackAction(() => book(`seal ${values.seal.value}`)),
              }),
            },
          ],
        }),
        button({ id: "empty", inTurn: "each", action: callbackAction(() => book("empty")) }),
        button({ id: "next", inTurn: true, action: callbackAction(() => book("next")) }),
      ],
    });
  });
  return {
    app,
    backend,
    goAway: () => {
      backend.answers["command"] = noLine;
      return app.connect(false);
    },
    comeBack: () => {
      backend.log.length = 0;
      backend.answers["command"] = {};
      return app.connect(true);
    },
    booked: () => codesOf(backend).join(" "),
  };
}

test.each<
  [what: string, inTheHole: (app: Driver) => Promise<unknown>, booked: string, told: string[]]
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
    "that is lost in one hole after the other, each waits for its turn",
    async (app) => {
      await app.scan("B");
      for (const isThere of [true, false, true, false]) {
        await app.connect(isThere);
        await app.pass(3);
      }
    },
    "A B",
    [],
  ],
  [
    "one that is read again, or a step that is tapped again, is still the same",
    async (app) => {
      await app.scan("B");
      await app.scan("A");
      await app.tap("next");
      await app.tap("next");
      await app.scan("C");
    },
    "A B next C",
    [],
  ],
  [
    "one that is read again behind a step is for where that has led",
    async (app) => {
      await app.tap("next");
      await app.scan("A");
    },
    "A next A",
    [],
  ],
  [
    "another tab is opened: it is named, and is no seal",
    (app) => app.openTab("seals"),
    "",
    ["scan.leftOut|A"],
  ],
  [
    "the page is left, also with a text that was begun there: all are named",
    async (app) => {
      await app.scan("B");
      await app.type("field", "C");
      await app.open(page("other"));
    },
    "",
    ["scan.leftOut|A, B"],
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
    "a text is typed, and one scanned instead: both go",
    async (app) => {
      await app.type("field", "C");
      await app.scan("B");
    },
    "A B",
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
  expect(app.sounds).toContain("ALERT");
  await app.answer(true);
  expect(booked()).toBe("A B? B! C");
});

test("what waits for the line on a page holds up no other page, and is nothing that was read there", async () => {
  const { app, goAway, comeBack, booked } = await deck();
  const found: unknown[] = [];
  const damage = ({ code }: DialogValues<Deck>) => {
    const action = callbackAction(() => void found.push(code.value));
    return dialogView({ id: "damage", header, content: scanInput({ data: code, action }) });
  };
  await goAway();
  await app.scan("A");
  await app.run(openDialog({ dialog: damage }));
  await app.scan("A");
  await comeBack();
  expect([found, booked()]).toEqual([["A"], ""]);
  await app.goBack();
  expect(booked()).toBe("A");
  await app.run(openDialog({ dialog: damage }));
  await app.scan("A");
  expect(found).toEqual(["A", "A"]);
});

test.each<[when: string, wait: (app: Driver) => unknown, booked: string]>([
  ["at once, it is still the same", () => {}, "A B"],
  ["later it is meant anew", (app) => app.pass(5), "A B A"],
  ["behind a step, too", (app) => app.tap("next"), "A B next A"],
  ["for another slot that he has chosen, too", (app) => app.type("slot", 7), "A B A"],
])("a vehicle that has gone by itself is read again: %s", async (_, wait, sent) => {
  const { app, goAway, comeBack, booked } = await deck();
  await goAway();
  await app.scan("A");
  await app.scan("B");
  await comeBack();
  await wait(app);
  await app.scan("A");
  expect(booked()).toBe(sent);
});

test("a vehicle that is read again while it goes by itself is still the same", async () => {
  const { app, backend, goAway, comeBack, booked } = await deck();
  await goAway();
  await app.scan("A");
  await app.scan("B");
  backend.hold("command");
  await comeBack();
  await app.scan("A");
  backend.release("command");
  await app.settle();
  expect(booked()).toBe("A B");
});

test("a step that is tapped again while it is at work is one step", async () => {
  const { app, backend, booked } = await deck();
  backend.hold("command");
  for (const button of ["next", "next"]) await app.tap(button);
  backend.release("command");
  await app.settle();
  expect(booked()).toBe("next");
});

test("a tap tries at once, also where it waits already, however late the next try would be", async () => {
  const { app, backend, goAway, booked } = await deck();
  await goAway();
  await app.tap("next");
  await app.connect(true);
  await app.pass(100);
  backend.log.length = 0;
  backend.answers["command"] = {};
  await app.tap("next");
  expect(booked()).toBe("next");
});

test("a hole may last: what has waited for ten minutes goes all the same", async () => {
  const { app, goAway, comeBack, booked } = await deck();
  await goAway();
  await app.scan("A");
  await app.scan("B");
  await app.pass(600);
  await comeBack();
  await app.pass(60);
  expect(booked()).toBe("A B");
});

/** Where each vehicle builds on the one before, and the end on all of them. */
async function ship(command: (request: { n: string }) => unknown, inTurn = true) {
  const backend = new ScriptedBackend({ command, second: {} });
  const app = drive({ send: backend.send });
  await app.open(({ code }: DialogValues<Deck>) => {
    const load = callbackAction(() => {
      const n = code.value ?? "";
      return runRequest({
        request: Api.command({ n }),
        deed: n,
        isBuiltOn: true,
        onSuccess: setDialogValue(code, ""),
      });
    });
    const action = callbackAction(() => toRepeat(code.value) ?? onceAnswered(load));
    return dialogView({
      id: "deck",
      header,
      content: [
        scanInput({ id: "field", data: code, inTurn, action }),
        button({ id: "finish", action: onceAnswered(runRequest({ request: Api.second({}) })) }),
      ],
    });
  });
  return { app, backend };
}

test("one on which the backend breaks each time is named, and those that build on it go", async () => {
  const { app, backend } = await ship(({ n }) => (n === "A" ? new Refusal("lost", true) : {}));
  for (const code of ["A", "B", "C"]) await app.scan(code);
  await app.pass(20);
  const others = codesOf(backend).filter((n) => n !== "A");
  expect([others, app.toasts]).toEqual([["B", "C"], ["scan.leftOut|A"]]);
});

test("one that builds on a vehicle that is refused in the end does not go, and is named", async () => {
  const answers = [new Refusal("lost", true), new Refusal("Not here")];
  const { app, backend } = await ship(() => answers.shift() ?? {}, false);
  for (const code of ["A", "B"]) await app.scan(code);
  expect([codesOf(backend), app.toasts]).toEqual([
    ["A", "A"],
    ["Not here", "scan.leftOut|B"],
  ]);
});

test("a vehicle that the next deed has asked about does not go once more", async () => {
  const answers = [new Refusal("lost", true)];
  const { app, backend } = await ship(() => answers.shift() ?? {});
  await app.scan("A");
  app.tapNow("finish");
  await app.pass(20);
  expect([codesOf(backend), backend.sent("second").length]).toEqual([["A", "A"], 1]);
});

test("refused when it went late, a vehicle that is read again goes again", async () => {
  const answers = [new Refusal("lost", true), new Refusal("Not here"), {}];
  const backend = new ScriptedBackend({ command: () => answers.shift() });
  const app = drive({ send: backend.send });
  await app.open(({ code }: DialogValues<Deck>) => {
    const action = callbackAction(() =>
      runRequest({ request: Api.command({ n: code.value ?? "" }) }),
    );
    return dialogView({
      id: "deck",
      header,
      content: scanInput({ data: code, inTurn: true, action }),
    });
  });
  await app.scan("A");
  await app.pass(1);
  await app.scan("A");
  expect(codesOf(backend)).toEqual(["A", "A", "A"]);
});
