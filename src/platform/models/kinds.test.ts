import { expect, test } from "vitest";
import {
  createWriteableCopy,
  type DialogValues,
  localStorageValue,
  observe,
  reloadDialogValue,
  requestModel,
  setDialogValue,
  setLocalStorageValues,
  timer,
} from "#platform";
import { setForeground } from "../dialogs/input.ts";
import { drive, newDevice } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";

test("a copy is written without touching its source, and follows it", async () => {
  const backend = new ScriptedBackend({ get: [{ key: "A" }] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ things?: Thing[] | null; edited?: Thing[] | null }>;
  await app.open((values: typeof given) => {
    given = values;
    values.things = requestModel(Api.get({}));
    values.edited = createWriteableCopy(values.things);
    return page("one")();
  });
  await app.set(given.edited.member(0), { key: "B" });
  expect([given.things.value, given.edited.value?.[0]]).toEqual([[{ key: "A" }], { key: "B" }]);
  await app.run(reloadDialogValue(given.things));
  expect(given.edited.value).toEqual([{ key: "A" }]);
});

test("stored values keep their type, outlive a reload, and are one for all who ask", async () => {
  const device = newDevice();
  const { send } = new ScriptedBackend({ get: [{ key: "A" }] });
  let app = drive({ send, device });
  const date = new Date("2027-01-01T08:00:00Z");
  await app.run(setLocalStorageValues({ seen: false, since: { date } }));
  expect(localStorageValue("seen", true).value).toBe(false);
  app = drive({ send, device });
  expect(localStorageValue("since").value).toEqual({ date });
  await app.run(setDialogValue(localStorageValue("things", [] as Thing[]), Api.get({})));
  expect(localStorageValue("things").value).toEqual([{ key: "A" }]);
  await app.run(setDialogValue(localStorageValue("seen"), undefined));
  expect([localStorageValue("seen", true).value, device.storage.get("seen")]).toEqual([
    true,
    undefined,
  ]);
});

test("a timer counts whole seconds, ticks at its interval and begins again when reloaded", async () => {
  const seen: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  let given!: DialogValues<{ time: number; slow: number }>;
  await app.open((values: typeof given) => {
    given = values;
    values.time = timer({ start: 10, duration: 4 });
    values.slow = timer({ interval: 10_000 });
    observe([values.time], (now) => note(seen, now));
    observe([values.slow], (now) => note(seen, `slow ${now}`));
    return page("one")();
  });
  await app.pass(3);
  expect(seen.splice(0)).toEqual([9, 8, 7]);
  await app.run(reloadDialogValue(given.time));
  await app.pass(7);
  expect(seen).toEqual([10, 9, 8, 7, 6, "slow -10"]);
});

test("polling rests in the background and runs once on return", async () => {
  const backend = new ScriptedBackend({ get: [] });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}, 10));
    return page("one")();
  });
  await app.pass(10);
  setForeground(false);
  await app.pass(100);
  expect(backend.operations).toHaveLength(2);
  setForeground(true);
  await app.settle();
  await app.pass(9);
  expect(backend.operations).toHaveLength(1);
});
