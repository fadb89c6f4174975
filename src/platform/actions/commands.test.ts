import { expect, test } from "vitest";
import {
  bound,
  cacheDataSources,
  circumstance,
  commandSeries,
  conditionalAction,
  type DialogValues,
  noAction,
  runRequest,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, note, page } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

test("a series goes on with the command that failed, and begins anew when all are accepted", async () => {
  const log: unknown[] = [];
  let isDown = true;
  const backend = new ScriptedBackend({
    command: ({ n }: { n: string }) => (n === "b" && isDown ? new Refusal("down") : {}),
  });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ codes: string[] }>) => {
    values.codes.value = ["a", "a", "b", "c"];
    const requests = bound([values.codes], (codes) => codes.map((n) => Api.command({ n })));
    return page("one", { go: commandSeries(requests, { onSuccess: note(log, "done") }) })();
  });
  const sent = () => backend.log.splice(0).map(({ record }) => (record as { n: string }).n);

  await app.tap("go");
  expect([sent(), app.toasts, log]).toEqual([["a", "a", "b"], ["down"], []]);
  isDown = false;
  await app.tap("go");
  expect([sent(), log]).toEqual([["b", "c"], ["done"]]);
  await app.tap("go");
  expect(sent()).toEqual(["a", "a", "b", "c"]);
});

test("a command can be built from the answers before it, also when those came at an earlier press", async () => {
  let isDown = true;
  const backend = new ScriptedBackend({
    get: { number: 7 },
    command: ({ n }: { n: string }) => (n === "7 b" && isDown ? new Refusal("down") : {}),
  });
  const app = drive({ send: backend.send });
  const attach = (photo: string) => (saved: { number: number }) =>
    Api.command({ n: `${saved.number} ${photo}` });
  const series = commandSeries([Api.get({ key: "A" }), attach("a"), attach("b")]);
  await app.open(page("one", { go: series }));
  await app.tap("go");
  isDown = false;
  await app.tap("go");
  expect(backend.log.map(({ record }) => record)).toEqual([
    { key: "A" },
    { n: "7 a" },
    { n: "7 b" },
    { n: "7 b" },
  ]);
});

test("equal requests take a kept answer until it is too old; a failure is not kept", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("down") });
  const app = drive({ send: backend.send });
  await app.run(cacheDataSources([{ request: Api.get({ key: "A" }), refreshAfter: 60_000 }]));
  const ask = (key: string) => app.run(conditionalAction([Api.get({ key })], () => noAction));
  await ask("A");
  backend.answers["get"] = [];
  for (const key of ["A", "A", "B", "B"]) await ask(key);
  await app.pass(60);
  await ask("A");
  expect(backend.sent("get")).toEqual(["A", "A", "B", "B", "A"].map((key) => ({ key })));
});

test("a command whose answer got lost goes out under its first id when the user gives it again, but not once the work has moved on", async () => {
  const lost = new Refusal("lost", true);
  const backend = new ScriptedBackend({ command: lost, second: {} });
  const app = drive({ send: backend.send });
  const call = () => app.run(runRequest({ request: Api.command({}) }));
  await call();
  backend.answers["command"] = {};
  await call();
  backend.answers["command"] = lost;
  await call();
  backend.answers["command"] = {};
  await app.run(runRequest({ request: Api.second({}) }));
  await call();
  const ids = backend.log.map(({ commandId }) => commandId);
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 0, 2, 3, 4]);
});

test("a press that is repeated after a lost answer repeats all that it had sent; time and place make no other command of it", async () => {
  let isLost = true;
  const backend = new ScriptedBackend({
    command: {},
    second: () => (isLost ? new Refusal("lost", true) : {}),
  });
  const app = drive({ send: backend.send });
  const press = (minute: number) =>
    app.run(
      runRequest({
        request: Api.command({ n: 1 }),
        onSuccess: runRequest({ request: Api.second({ n: circumstance(minute) }) }),
      }),
    );
  await press(1);
  await press(2);
  isLost = false;
  await press(3);
  await press(4);
  const ids = backend.log.map(({ commandId }) => commandId);
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 1, 0, 1, 0, 1, 6, 7]);
  expect(backend.sent("second").at(-1)).toEqual({ n: 4 });
});

test("equal commands of one press stay as many when it is repeated", async () => {
  const answers = [{}, new Refusal("lost", true), {}, {}];
  const backend = new ScriptedBackend({ command: () => answers.shift() });
  const app = drive({ send: backend.send });
  const one = runRequest({ request: Api.command({ n: 1 }) });
  for (const _ of ["lost", "again"]) await app.run([one, one]);
  const ids = backend.log.map(({ commandId }) => commandId);
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 1, 0, 1]);
});

test("a press that goes on behind a lost answer repeats that command alone, under its first id", async () => {
  let isLost = true;
  const backend = new ScriptedBackend({
    command: ({ n }: { n: string }) => (n === "b" && isLost ? new Refusal("lost", true) : {}),
  });
  const app = drive({ send: backend.send });
  const press = (...codes: string[]) =>
    app.run(codes.map((n) => runRequest({ request: Api.command({ n }), onError: () => noAction })));
  await press("a", "b", "c");
  isLost = false;
  await press("b");
  await press("a", "b");
  const ids = backend.log.map(({ commandId }) => commandId);
  expect(ids.map((id) => ids.indexOf(id))).toEqual([0, 1, 2, 1, 4, 5]);
});
