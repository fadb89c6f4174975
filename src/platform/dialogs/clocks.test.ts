// Devices lie in vehicles for days, sleep in pockets, and have their clocks put right.
import { afterEach, expect, test } from "vitest";
import {
  type DialogValues,
  dialogView,
  formatDate,
  formatDateTime,
  isToday,
  outputField,
  requestModel,
  runRequest,
  setDialogValue,
  timer,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { localTime } from "../views/inputs.ts";

const hour = 3600;
const zone = process.env["TZ"];
afterEach(() => {
  if (zone === undefined) delete process.env["TZ"];
  else process.env["TZ"] = zone;
});

test("a clock that is put back swallows neither taps nor codes", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open(page("one", { go: runRequest({ request: Api.command({}) }) }));
  await app.tap("go");
  app.putClock(-hour);
  await app.tap("go");
  expect(backend.operations).toEqual(["command", "command"]);
});

test("who takes his device after hours sees what holds now, and no countdown runs past its end", async () => {
  let state = "before";
  const backend = new ScriptedBackend({ get: () => [{ key: state }] });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null; left?: number }>) => {
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "one",
      header: { title: "" },
      reads: [values.things],
      onShow: () => setDialogValue(values.left, timer({ start: 3, duration: 3, interval: 3000 })),
      content: [
        outputField({ id: "state", value: values.things.member(0).member("key") }),
        outputField({ id: "left", value: values.left }),
      ],
    });
  });
  state = "now";
  await app.sleep(8 * hour);
  await app.pass(30);
  expect([app.show("state"), app.show("left")]).toEqual(["now", "0"]);
});

test.each([
  ["America/New_York", "2027-03-01"],
  ["Pacific/Auckland", "2027-03-01"],
  ["America/Santiago", "2027-09-05"], // whose first hour there is none
])("a plain day is the same day in %s", (place, day) => {
  process.env["TZ"] = place;
  drive({ send: new ScriptedBackend().send });
  const [year, month, date] = day.split("-");
  expect(localTime(day).slice(0, 10)).toBe(day);
  expect(formatDate(day)).toBe(`${date}/${month}/${year}`);
  expect(formatDateTime(day)).toContain(`${date}/${month}/${year}`);
});

test.each([
  ["in spring", "2027-03-28T00:30:00Z", "2027-03-28T01:30", "2027-03-28T03:30"],
  ["in autumn", "2027-10-31T00:30:00Z", "2027-10-31T02:30", "2027-10-31T02:30"],
  ["at the year's end", "2026-12-31T22:30:00Z", "2026-12-31T23:30", "2027-01-01T00:30"],
])("a night shift %s reads the time of its place, hour by hour", (_, began, first, later) => {
  process.env["TZ"] = "Europe/Berlin";
  const next = new Date(Date.parse(began) + hour * 1000).toISOString();
  expect([localTime(began), localTime(next)]).toEqual([first, later]);
});

test("what is due today is so until midnight, by the clock as it has been put right", async () => {
  process.env["TZ"] = "Europe/Berlin";
  const app = drive({ send: new ScriptedBackend().send });
  expect(isToday("2027-01-01T22:30:00Z")).toBe(true);
  app.putClock(16 * hour);
  expect(isToday("2027-01-01T22:30:00Z")).toBe(false);
});
