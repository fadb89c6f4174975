import { describe, expect, test } from "vitest";
import {
  bound,
  type Control,
  type DialogValues,
  dialogView,
  groupedSelect,
  multiSelectList,
  openPopover,
  popoverView,
  radioList,
  requestModel,
  runRequest,
  segmentedButtons,
  select,
  selectionList,
  toggleButtons,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, note, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { missingButtons, unchosenText } from "./offer.ts";

interface Place {
  key?: string;
  code?: string;
  name: string;
  level?: number;
}
interface Values {
  place?: Place;
  places?: Place[];
  offered?: Place[];
  valid?: boolean;
}
/** A dialog with one control, and its values. */
async function page(build: (values: DialogValues<Values>) => Control) {
  const app = drive({ send: new ScriptedBackend({}).send });
  let values!: DialogValues<Values>;
  await app.open((given: typeof values) => {
    values = given;
    return dialogView({ id: "one", header, content: bound([values.offered], () => build(values)) });
  });
  return { app, values };
}
const a: Place = { key: "1", code: "A", name: "Gate" };
const twin: Place = { key: "1", code: "A", name: "Gate again" };
const b: Place = { code: "B", name: "Ramp" };
const bare: Place = { name: "Hall", level: 2 };

test.each<[string, Place | undefined, string[]]>([
  ["the very record, though its key stands twice", twin, ["Gate again"]],
  ["an equal key", { key: "1", code: "X", name: "" }, ["Gate"]],
  ["the first name that both carry", { key: "9", code: "B", name: "" }, ["Ramp"]],
  ["a code alone", { code: "B" } as Place, ["Ramp"]],
  ["the content of what has no key", { name: "Hall", level: 2 }, ["Hall"]],
  ["nothing for what is not offered", { key: "7", name: "Gate" }, []],
  ["nothing without a selection", undefined, []],
])("a selection from another answer is found by %s", async (_, place, shown) => {
  const { app, values } = await page((values) =>
    radioList({ id: "list", items: [a, twin, b, bare], title: "name", data: values.place }),
  );
  await app.set(values.place, place);
  expect(app.chosen("list")).toEqual(shown);
  expect(values.place.value).toBe(place);
});

describe("a select", () => {
  test("opens a sheet that searches, follows new items and survives a rebuild", async () => {
    const { app, values } = await page((values) =>
      select({
        id: "place",
        label: "Place",
        items: values.offered,
        title: "name",
        description: "code",
        sort: (one, other) => one.name.localeCompare(other.name),
        search: true,
        data: values.place,
        required: true,
        isValid: values.valid,
      }),
    );
    await app.set(values.offered, [b, a]);
    expect([app.textIn("place"), values.valid.value]).toEqual(["", false]);
    await app.tap("place");
    expect([app.popover, app.title, app.offered("place-items")]).toEqual([
      "place-sheet",
      "Place",
      ["Gate", "Ramp"],
    ]);
    await app.type("place-items-search", "g");
    await app.set(values.offered, [b, a, { name: "Gangway" }]); // a poll
    expect(app.offered("place-items")).toEqual(["Gangway", "Gate"]);
    await app.choose("place-items", "Gate");
    expect([app.popover, app.textIn("place"), values.place.value, values.valid.value]).toEqual([
      undefined,
      "Gate",
      a,
      true,
    ]);
  });

  test("given up changes nothing; cleared it is empty; both only where allowed", async () => {
    const log: unknown[] = [];
    const { app, values } = await page((values) =>
      select({
        id: "place",
        items: [a, b],
        title: "name",
        data: values.place,
        onSelect: (place) => note(log, place?.name),
      }),
    );
    await app.set(values.place, b);
    await app.tap("place");
    await app.goBack();
    expect([values.place.value, log]).toEqual([b, []]);
    await app.tap("place");
    await app.tap("place-clear");
    expect([values.place.value, log]).toEqual([undefined, [undefined]]);
  });

  test("of several takes them together", async () => {
    const { app, values } = await page((values) =>
      select({
        id: "all",
        items: [a, b, bare],
        title: "name",
        data: values.places,
        multiple: true,
      }),
    );
    await app.tap("all");
    for (const name of ["Hall", "Gate", "Ramp", "Hall"]) await app.choose("all-items", name);
    expect(values.places.value).toBe(undefined);
    expect(app.control("all-take").text("label")).toBe("select.take|2");
    await app.tap("all-take");
    expect([values.places.value, app.textIn("all")]).toEqual([[a, b], "Gate, Ramp"]);
  });

  test("takes the one that a scanned code names; any other code is searched for", async () => {
    const { app, values } = await page((values) =>
      select({
        id: "place",
        items: [a, twin, b],
        title: "name",
        description: "code",
        search: true,
        data: values.place,
      }),
    );
    await app.tap("place");
    await app.scan("ram");
    expect([app.sounds, app.offered("place-items")]).toEqual([["ERROR"], ["Ramp"]]);
    await app.scan("A"); // the code of two
    expect([app.popover, app.sounds]).toEqual(["place-sheet", ["ERROR"]]);
    await app.scan("b");
    expect([app.popover, app.sounds, values.place.value]).toEqual([undefined, [], b]);
  });

  test("of several takes one code after the other, and none back", async () => {
    const { app, values } = await page((values) =>
      select({
        id: "all",
        items: [a, b, bare],
        title: "name",
        data: values.places,
        multiple: true,
      }),
    );
    await app.tap("all");
    for (const name of ["Hall", "Ramp", "HALL"]) await app.scan(name);
    await app.tap("all-take");
    expect(values.places.value).toEqual([bare, b]);
  });

  test("in a popover closes its own sheet only", async () => {
    const app = drive({ send: new ScriptedBackend({}).send });
    const question = (values: DialogValues<Values>) =>
      popoverView({
        id: "question",
        header,
        content: select({ id: "place", items: [a, b], title: "name", data: values.place }),
      });
    await app.open(() => dialogView({ id: "one", header }));
    await app.run(openPopover({ popover: question }));
    await app.tap("place");
    expect(app.popover).toBe("place-sheet");
    await app.choose("place-items", "Ramp");
    expect([app.popover, app.textIn("place")]).toEqual(["question", "Ramp"]);
  });

  test("without a list of items shows the selection itself", async () => {
    const { app, values } = await page((values) =>
      select<Place>({
        id: "place",
        items: undefined,
        title: "name",
        data: values.place,
        readonly: true,
      }),
    );
    await app.set(values.place, a);
    await app.tap("place");
    expect([app.textIn("place"), app.popover]).toEqual(["Gate", undefined]);
  });
});

test.each<[string, Place, Place[], string | undefined]>([
  ["was offered and is no longer, is chosen no longer", b, [a], undefined],
  ["comes with another answer, stays", b, [a, { ...b }], "Ramp"],
  ["was never offered, may count unseen", bare, [a], "Hall"],
])("a choice that %s", async (_, choice, then, left) => {
  const { app, values } = await page((values) =>
    select({
      id: "place",
      label: "Place",
      items: values.offered,
      title: "name",
      data: values.place,
      required: true,
      isValid: values.valid,
    }),
  );
  await app.set(values.offered, [a, b]);
  await app.set(values.place, choice);
  await app.set(values.offered, undefined); // it is being read again
  await app.set(values.offered, then);
  expect([values.place.value?.name, values.valid.value]).toEqual([left, left !== undefined]);
});

test("a field without choices says why: they can't be had, or there are none for this user", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down") });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    const content = select<Thing>({
      id: "thing",
      items: values.things,
      title: "key",
      noDataText: "Ask the office",
    });
    return dialogView({ id: "one", header, reads: [values.things], content });
  });
  const says = () => unchosenText(app.control("thing") as never);
  expect(says()).toBe("bxl.notLoaded");
  for (const [answer, text] of [
    [[], "Ask the office"] as const,
    [[{ key: "A" }], "noSelection"] as const,
  ]) {
    backend.answers["get"] = answer;
    await app.refresh();
    expect(says()).toBe(text);
  }
});

test("buttons side by side that could not be read say so", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down") });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    const buttons = bound([values.things], (all) =>
      (all ?? []).map(({ key }) => ({ value: key, title: key })),
    );
    const content = segmentedButtons<string>({ id: "thing", buttons });
    return dialogView({ id: "one", header, reads: [values.things], content });
  });
  const says = () => missingButtons(app.control("thing") as never);
  expect(says()).toBe("bxl.notLoaded");
  backend.answers["get"] = [{ key: "A" }];
  await app.refresh();
  expect(says()).toBe("");
});

test("choosing the same again runs the action again, but not while it is at work", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open(() =>
    dialogView({
      id: "one",
      header,
      content: selectionList({
        id: "list",
        items: [a, b],
        title: "name",
        onSelect: (place) => runRequest({ request: Api.command({ n: place?.code }) }),
      }),
    }),
  );
  backend.hold("command");
  await app.choose("list", "Gate");
  await app.choose("list", "Ramp");
  backend.release("command");
  await app.settle();
  await app.choose("list", "Gate");
  expect(backend.sent("command")).toEqual([{ n: "A" }, { n: "A" }]);
});

test("several are held in the order of choosing; an equal record from elsewhere is taken back", async () => {
  const { app, values } = await page((values) =>
    multiSelectList({ id: "list", items: [a, b, bare], title: "name", data: values.places }),
  );
  await app.set(values.places, [{ code: "B", name: "stored" }]);
  await app.choose("list", "Gate");
  expect(app.chosen("list")).toEqual(["Gate", "Ramp"]);
  await app.choose("list", "Ramp");
  expect(values.places.value).toEqual([a]);
});

test("all of a heading are chosen at once, and taken back at once", async () => {
  const things: Thing[] = [{ key: "A1" }, { key: "A2" }, { key: "B1" }];
  const app = drive({ send: new ScriptedBackend({}).send });
  let chosen!: DialogValues<{ things?: Thing[] }>;
  await app.open((values: typeof chosen) => {
    chosen = values;
    return dialogView({
      id: "one",
      header,
      content: groupedSelect({
        id: "list",
        items: things,
        title: "key",
        group: ({ key }) => key[0],
        data: values.things,
      }),
    });
  });
  await app.choose("list", "A2");
  await app.tap("list-all", 0);
  expect(app.chosen("list")).toEqual(["A1", "A2"]);
  await app.tap("list-all", 1);
  await app.tap("list-all", 0);
  expect(app.chosen("list")).toEqual(["B1"]);
});

test("buttons side by side: an empty text is a choice, nothing is none", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ option?: string; services?: string[]; valid?: boolean }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "one",
      header,
      content: [
        segmentedButtons({
          id: "option",
          data: values.option,
          buttons: [
            { value: "", title: "none" },
            { value: "UP", title: "up" },
          ],
          required: true,
          isValid: values.valid,
        }),
        toggleButtons({
          id: "services",
          data: values.services,
          buttons: ["wash", "charge", "protect"].map((value) => ({ value, title: value })),
        }),
      ],
    });
  });
  expect([app.chosen("option"), given.valid.value]).toEqual([[], false]);
  await app.choose("option", "none");
  expect([app.chosen("option"), given.valid.value]).toEqual([["none"], true]);
  for (const name of ["protect", "wash", "charge", "protect"]) await app.choose("services", name);
  expect(given.services.value).toEqual(["wash", "charge"]);
});
