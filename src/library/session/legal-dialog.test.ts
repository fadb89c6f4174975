import { expect, test } from "vitest";
import { packages } from "../../../package-lock.json";
import { components } from "./legal-dialog.ts";

test("every package that is built in is named with its licence", () => {
  const builtIn = Object.entries(packages)
    .filter(([path, one]) => path && !("dev" in one) && !path.includes("@types/"))
    .map(([path]) => path.replace("node_modules/", ""));
  const named = components.filter(({ license }) => license.length > 100).map(({ name }) => name);
  expect(builtIn.filter((name) => !named.includes(name))).toEqual([]);
});
