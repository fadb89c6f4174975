import { expect, test } from "vitest";
import { groupBy } from "#platform/group-by.ts";

const sources = import.meta.glob<string>(
  ["./{library,phone,tablet}/**/*.ts", "!./**/*.test.ts", "!./**/testing/**"],
  { query: "?raw", import: "default", eager: true },
);

interface Declaration {
  name: string;
  uses: string[];
}
/** What stands at the top of a file, with the names that it uses. */
function declarationsIn(source: string): Declaration[] {
  const code = source.replace(/\/\*.*?\*\/|\/\/[^\n]*/gs, "");
  const renamed = new Map([...code.matchAll(/(\w+) as (\w+)/g)].map(([, name, as]) => [as, name]));
  return code
    .split(/^(?:export )?(?:async )?(?:const|function) /m)
    .slice(1) // the imports
    .map((declaration) => {
      const [name, ...uses] = declaration.match(/\w+/g)!;
      return { name: name!, uses: uses.map((use) => renamed.get(use) ?? use) };
    });
}
const declaredIn = (folder: string) =>
  Object.entries(sources)
    .filter(([path]) => path.startsWith(`./${folder}/`) && !path.endsWith("/openers.ts"))
    .flatMap(([, source]) => declarationsIn(source));
const dialogsIn = (folder: string) =>
  declaredIn(folder)
    .filter(({ name, uses }) => name.endsWith("Dialog") || uses.includes("dialogView"))
    .map(({ name }) => name);

/** All that is used, one from the other, beginning where the build starts. */
function reachedIn(build: string) {
  const declared = groupBy([...declaredIn("library"), ...declaredIn(build)], ({ name }) => name);
  const reached = new Set([build]);
  for (const name of reached)
    for (const { uses } of declared.get(name) ?? []) for (const use of uses) reached.add(use);
  return reached;
}

test("every dialog is opened, by the menu, another dialog, or the way in", () => {
  const builds = ["phone", "tablet"].map((build) => ({ build, reached: reachedIn(build) }));
  const lost = builds.flatMap(({ build, reached }) => {
    const fetched = sources[`./${build}/openers.ts`]!.match(/\w+Dialog\b/g)!;
    return [...dialogsIn(build), ...fetched]
      .filter((name) => !reached.has(name))
      .map((name) => `${build}: ${name}`);
  });
  const lostToAll = dialogsIn("library").filter((name) =>
    builds.every(({ reached }) => !reached.has(name)),
  );
  expect([...new Set([...lost, ...lostToAll])]).toEqual([]);
});

/** Else nobody can read again what has not come. Who asks by a button of his own has that. */
test("a dialog that asks the backend names in `reads` what it shows", () => {
  const silent = ["library", "phone", "tablet"].flatMap(declaredIn).filter(({ uses }) => {
    const has = (name: string) => uses.includes(name);
    const asks = has("dialogView") && has("requestModel");
    return asks && !has("reads") && !has("reloadDialogValue");
  });
  expect(silent.map(({ name }) => name)).toEqual([]);
});
