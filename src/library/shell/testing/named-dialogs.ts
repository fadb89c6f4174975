import { type Dialog, dialogView } from "#platform";

/** A dialog that only says its name and what it was given, so that a test sees where a routing leads. */
const named =
  (name: string): Dialog<object> =>
  (_, parameter) =>
    dialogView({ id: name, header: { title: JSON.stringify(parameter) } });

/** In the place of all dialogs of a table: see `routing.test.ts`. */
export const namedDialogs = (openers: object) =>
  Object.fromEntries(Object.keys(openers).map((name) => [name, named(name)]));
