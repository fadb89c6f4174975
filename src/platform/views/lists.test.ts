import { describe, expect, test } from "vitest";
import {
  bound,
  type DialogValues,
  dialogView,
  list,
  listItem,
  modelOf,
  observe,
  reloadDialogValue,
  requestModel,
  setDialogValue,
  sortableList,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { type ListOptions, moveItem, noDataOf, shiftItem, tick, tickOf } from "./lists.ts";

interface Values {
  things?: Thing[] | null;
  ticked?: Thing[];
  search?: string;
}
const things = (...keys: string[]): Thing[] => keys.map((key) => ({ key }));

async function openList(
  answer: () => unknown,
  options: (values: DialogValues<Values>) => Partial<ListOptions<Thing>> = () => ({}),
) {
  const backend = new ScriptedBackend({ get: answer as never });
  const app = drive({ send: backend.send });
  let given!: DialogValues<Values>;
  await app.open((values: typeof given) => {
    given = values;
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "one",
      header,
      content: list({
        id: "things",
        data: values.things,
        listItem: ({ key }, index) => listItem({ id: "row", identifier: index, title: key }),
        ...options(values),
      }),
    });
  });
  const titles = () => app.rows("things").map((row) => row.text("title"));
  const ticked = () => given.ticked.value?.map(({ key }) => key);
  const tap = async (row: number) => {
    tick(app.rows("things")[row]!);
    await app.settle();
  };
  return { app, backend, given, titles, ticked, tap };
}

test("an empty list says what it knows: loading, failed, or nothing there", async () => {
  const { app, backend, given } = await openList(() => []);
  const says = () => noDataOf(app.control("things"))?.title;
  expect(says()).toBe("bxl.noData");
  backend.hold("get");
  await app.run(setDialogValue(given.things, Api.get({ key: "other" })));
  expect(says()).toBe("bxl.loading");
  backend.release("get");
  await app.settle();
  expect(says()).toBe("bxl.noData");
  const failing = await openList(() => new Refusal());
  expect(noDataOf(failing.app.control("things"))?.title).toBe("bxl.notLoaded");
});

test("rows are grouped, sorted and filtered, and keep the number of their entry", async () => {
  const { app, given, titles } = await openList(
    () => things("b2", "a1", "b1", "c1"),
    (values) => ({
      sort: (one, other) => one.key.localeCompare(other.key),
      groupBy: ({ key }) => key[0],
      groupTitle: (key: string) => `Group ${key}`,
      groupOrder: ["b"],
      filter: bound(
        [values.search],
        (search = "") =>
          ({ key }: Thing) =>
            key.includes(search),
      ),
    }),
  );
  expect(titles()).toEqual(["b1", "b2", "a1", "c1"]);
  const headings = app
    .control("things")
    .placedRows()
    .map(({ heading }) => heading);
  expect(headings).toEqual(["Group b", undefined, "Group a", "Group c"]);
  await app.set(given.search, "1");
  expect(app.rows("things").map((row) => row.text("identifier"))).toEqual(["2", "1", "3"]);
});

describe("ticks", () => {
  test("keep their order, survive a search and a new answer, and go with their entry", async () => {
    let answer = things("a", "b", "c");
    const { app, given, ticked, tap } = await openList(
      () => answer,
      ({ ticked, search }) => ({
        selectable: true,
        selectedItems: ticked,
        filter: bound(
          [search],
          (text = "") =>
            ({ key }: Thing) =>
              key.includes(text),
        ),
      }),
    );
    await tap(2);
    await tap(0);
    expect(ticked()).toEqual(["c", "a"]);
    await app.set(given.search, "b");
    expect(ticked()).toEqual(["c", "a"]);
    await app.set(given.search, "");
    answer = things("b", "c");
    await app.run(reloadDialogValue(given.things));
    expect([ticked(), app.rows("things").map((row) => tickOf(row)?.isOn)]).toEqual([
      ["c"],
      [false, true],
    ]);
    await tap(1);
    expect(ticked()).toEqual([]);
  });

  test("of rows that read alike each has its own, and they are as many when all are read anew", async () => {
    const { app, given, tap } = await openList(
      () => [{ n: 1 }, { n: 1 }, { n: 1 }, { key: "a" }, { key: "a" }],
      ({ ticked }) => ({ selectable: true, selectedItems: ticked }),
    );
    const shown = () =>
      app.rows("things").flatMap((row, index) => (tickOf(row)?.isOn ? index : []));
    for (const row of [1, 2, 4]) await tap(row);
    expect(shown()).toEqual([1, 2, 4]);
    await app.run(reloadDialogValue(given.things));
    expect(shown()).toEqual([0, 1, 3]);
    expect(given.things.value).toEqual(expect.arrayContaining(given.ticked.value!));
    await tap(0);
    expect(shown()).toEqual([1, 3]);
  });

  test("of a single choice the new one replaces the old", async () => {
    const { ticked, tap } = await openList(
      () => things("a", "b"),
      ({ ticked }) => ({ selectable: "single", selectedItems: ticked }),
    );
    await tap(0);
    await tap(1);
    expect(ticked()).toEqual(["b"]);
  });

  test("marks set by scans and ticks follow each other and come to rest", async () => {
    const marked = modelOf<string[]>([]);
    const { app, ticked, tap } = await openList(
      () => things("a", "b", "c"),
      (values) => {
        observe([values.ticked], (items) =>
          setDialogValue(
            marked,
            (items ?? []).map(({ key }) => key),
          ),
        );
        return {
          selectable: true,
          selectedItems: values.ticked,
          selectInfo: bound([marked], (keys) => ({
            allowsSelection: true,
            of: ({ key }: Thing) => ({ selected: keys.includes(key), selectable: keys.length < 2 }),
          })),
        };
      },
    );
    await app.set(marked, ["b"]); // by a scan
    expect(ticked()).toEqual(["b"]);
    await tap(0);
    expect([ticked(), marked.value]).toEqual([
      ["b", "a"],
      ["b", "a"],
    ]);
    await tap(2); // as many as allowed
    expect(ticked()).toEqual(["b", "a"]);
    await tap(1);
    expect([ticked(), app.errors]).toEqual([["a"], []]);
  });
});

test("a row is put into another group, by its place or step by step", async () => {
  const { app } = await openList(() => []);
  const [a, b, c] = things("a", "b", "c") as [Thing, Thing, Thing];
  const data = modelOf([
    { id: "1", title: "One", items: [a, b] },
    { id: "2", title: "Two", items: [c] },
  ]);
  await app.open(() =>
    dialogView({
      id: "sorting",
      header,
      content: sortableList({
        id: "sorted",
        data,
        listItem: ({ key }, index) => listItem({ identifier: index + 1, title: key }),
      }),
    }),
  );
  const order = () => data.value.map(({ items }) => items.map(({ key }) => key).join("")).join("|");
  const sorted = () => app.control("sorted");
  moveItem(sorted(), a, { group: "2", index: 1 });
  expect(order()).toBe("b|ca");
  shiftItem(sorted(), a, -1);
  shiftItem(sorted(), a, -1);
  expect(order()).toBe("ba|c");
  shiftItem(sorted(), b, -1);
  expect(order()).toBe("ba|c");
  expect(app.rows("sorted").map((row) => row.text("identifier"))).toEqual(["1", "2", "1"]);
});
