import { expect, test } from "vitest";
import {
  actionBar,
  bound,
  button,
  column,
  type DialogValues,
  dialogView,
  does,
  heading,
  list,
  listItem,
  observe,
  outputField,
  radioList,
  requestModel,
  scanInput,
  setDialogValue,
  textInput,
} from "#platform";
import { noteOf } from "#platform/views/why-off.ts";
import { topSurface } from "../dialogs/surface.ts";
import { drive } from "../testing/drive.ts";
import { Api, header, note, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { emptyPageText } from "./resolve.ts";

test("a rebuild replaces what the builder made and keeps what the user typed", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ job: Thing; things?: Thing[] | null; typed?: string }>;
  await app.open((values: typeof given) => {
    given = values;
    values.job.value = { key: "J" };
    return dialogView({
      id: "one",
      header,
      content: bound([values.job], (job) => {
        values.things = requestModel(Api.get({ key: job.key }));
        observe([values.things], (found) => note(log, found?.[0]?.key));
        return [
          textInput({ id: "own", data: values.typed }),
          textInput({ id: "none" }),
          outputField({ id: "count", value: bound([values.things], (found) => found?.length) }),
        ];
      }),
    });
  });
  await app.type("none", "kept");
  expect(log.splice(0)).toEqual(["J"]);
  backend.hold("get");
  await app.run(setDialogValue(given.job, { key: "J" }));
  expect([app.control("none").data.value, app.show("count"), log]).toEqual(["kept", "1", []]); // the old answer stays in view
  backend.release("get");
  await app.settle();
  expect([log.splice(0), backend.sent("get")]).toEqual([["J"], [{ key: "J" }, { key: "J" }]]);
  await app.run(setDialogValue(given.job, { key: "K" }));
  expect(log).toEqual(["K"]);
});

test("a rebuild that the builder's own answer sets off does not send again, nor does what it writes", async () => {
  const backend = new ScriptedBackend({ get: () => [{ key: "A" }] });
  const app = drive({ send: backend.send });
  let builds = 0;
  await app.open((values: DialogValues<{ job: Thing; things?: Thing[] | null }>) => {
    values.job.value = { key: "J" };
    return dialogView({
      id: "one",
      header,
      content: bound([values.job, values.things], (_, things) => {
        builds++;
        values.job.value = { key: `J${builds}` };
        values.things = requestModel(Api.get({}));
        return [outputField({ id: "count", value: things?.length })];
      }),
    });
  });
  expect([builds, app.show("count"), backend.sent("get")]).toEqual([2, "1", [{}]]);
});

test("controls report their validity: hidden, preset, emptied", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ role?: Thing; valid?: boolean; hidden?: boolean }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "one",
      header,
      content: [
        column({
          content: [
            radioList({
              id: "role",
              items: [{ key: "A" }],
              title: ({ key }) => key,
              data: values.role,
              required: true,
              isValid: values.valid,
              hidden: values.hidden,
            }),
          ],
        }),
      ],
      footer: actionBar({ actions: [{ id: "go", isEnabled: values.valid }] }),
    });
  });
  const states: unknown[] = [given.valid.value];
  for (const [name, value] of [
    ["role", { key: "B" }],
    ["role", undefined],
    ["hidden", true],
  ] as const) {
    await app.run(
      does(() => {
        given[name].value = value as never;
      }),
    );
    states.push(given.valid.value);
  }
  expect(states).toEqual([false, true, false, true]);
  expect(app.control("go").isEnabled).toBe(true);
});

test("a button names the first thing that it waits for, unless it has a reason of its own", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open((values: DialogValues<{ place?: string; valid?: boolean; isFull?: boolean }>) => {
    const isEnabled = bound([values.valid, values.isFull], (valid, isFull) => valid && !isFull);
    return dialogView({
      id: "one",
      header,
      content: [
        textInput({ id: "remark", label: "Remark" }),
        textInput({ id: "gone", label: "Gone", required: true, hidden: true }),
        textInput({
          id: "place",
          label: "Place",
          data: values.place,
          required: true,
          isValid: values.valid,
        }),
        button({ id: "full", action: setDialogValue(values.isFull, true) }),
      ],
      footer: actionBar({
        actions: [
          { id: "back", isEnabled },
          {
            id: "go",
            primary: true,
            isEnabled,
            disabledDescription: bound([values.isFull], (isFull) => isFull && "Lane is full"),
          },
        ],
      }),
    });
  });
  const notes = () => [noteOf(app.control("back")), noteOf(app.control("go"))];
  expect(notes()).toEqual(["form.missing|Place", "form.missing|Place"]);
  await app.type("place", "A1");
  expect(notes()).toEqual(["", ""]);
  await app.tap("full");
  expect(notes()).toEqual(["", "Lane is full"]);
});

test("a field whose label is a question asks it once more", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open(({ place }: DialogValues<{ place?: string }>) =>
    dialogView({
      id: "one",
      header,
      content: [
        textInput({ id: "place", label: "Where exactly?", data: place }),
        button({ id: "go", isEnabled: place }),
      ],
    }),
  );
  expect(noteOf(app.control("go"))).toBe("Where exactly?");
});

test("where nothing is missing it names an entry that is wrong, an answer that has not come, or a scan", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down") });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ mail?: string; things?: Thing[] | null }>) => {
    values.mail.value = "a@x.de; b@x.de";
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "one",
      header,
      reads: [values.things],
      content: [
        textInput({ id: "mail", label: "Mail:", data: values.mail, pattern: /\S+/ }),
        scanInput({ id: "vin", label: "VIN", instruction: "Scan the VIN" }),
        list({ data: values.things, listItem: () => listItem({}) }),
      ],
      footer: button({ id: "go", primary: true, isEnabled: false }),
    });
  });
  const why = () => noteOf(app.control("go"));
  expect(why()).toBe("Mail: bxl.invalid");
  await app.type("mail", "a@x.de");
  expect(why()).toBe("bxl.notLoaded");
  backend.answers["get"] = [];
  await app.refresh();
  expect(why()).toBe("Scan the VIN");
  await app.scan("V1");
  expect(why()).toBe("");
});

test("a page with nothing but headings says that its answer is missing, until it is there", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down") });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    const found = bound([values.things], (all) =>
      all?.map(({ key }) => outputField({ value: key })),
    );
    const content = [heading({ text: "Things" }), column({ content: found })];
    return dialogView({ id: "one", header, reads: [values.things], content });
  });
  const says = () => emptyPageText(topSurface()!);
  expect(says()).toBe("bxl.notLoaded");
  backend.answers["get"] = [{ key: "A" }];
  await app.refresh();
  expect(says()).toBe("");
});

test("a control that leaves the view no longer keeps the form from being sent", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ kind: string; text?: string; valid?: boolean }>;
  await app.open((values: typeof given) => {
    given = values;
    values.kind.value = "long";
    return dialogView({
      id: "form",
      header,
      content: bound([values.kind], (kind) => [
        kind === "long" &&
          textInput({ id: "text", data: values.text, required: true, isValid: values.valid }),
        button({ id: "send", isEnabled: bound([values.valid], (valid) => valid !== false) }),
      ]),
    });
  });
  expect(app.control("send").isEnabled).toBe(false);
  await app.run(setDialogValue(given.kind, "short"));
  expect(app.control("send").isEnabled).toBe(true);
});
