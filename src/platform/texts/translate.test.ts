import { expect, test } from "vitest";
import { type Catalogue, type Showable, translate } from "./translate.ts";

const customer: Catalogue = { "zib.remark": "Exhibitor", "zib.code": "" };
const own: Catalogue = {
  "zib.UP": "UP",
  "zib.up": "Up",
  "zib.remark": "Remark",
  "zib.code": "Code",
  "zib.worked": "#1 of #0 min",
  "zib.slots": "Slots: Planned #0, Current #0",
  "zib.material": "#0 x #1 \\n #2",
  "zib.vin.failed": "Validation failed: #0",
  "zib.vin.SHORT": "The VIN is too short",
  "zib.height": "Height not allowed: #0",
  "zib.leave": "Quitter #0 ?",
  "zib.rest": "#0. Send the rest.",
  "zib.place": "الموقع: #0",
  cancel: "Cancel",
};
const shared: Catalogue = { "zib.remark": "Note", "zib.lane": "Lane" };

test.each<[text: Showable, parameters: Showable[], shown: string]>([
  // Where a key is found: the first catalogue wins, letter for letter; an empty text is one, too.
  ["zib.remark", [], "Exhibitor"],
  ["zib.code", [], ""],
  ["zib.lane", [], "Lane"],
  ["zib.UP", [], "UP"],
  ["zib.up", [], "Up"],
  // What is no key stays as it is, marks included.
  ["zib.Up", [], "zib.Up"],
  ["constructor", [], "constructor"],
  ["Gate #1 is closed", ["x"], "Gate #1 is closed"],
  [0, [], "0"],
  [undefined, [], ""],
  [false, [], ""],
  // Parameters, in any order, more than once, or missing.
  ["zib.worked", [30, 0], "0 of 30 min"],
  ["zib.slots", [12], "Slots: Planned 12, Current 12"],
  ["zib.worked", [30], " of 30 min"],
  ["zib.material", ["#1", "$&", "C:\\new"], "#1 x $& \n C:\\new"],
  ["zib.leave", ["Tarvio"], "Quitter Tarvio\u00a0?"],
  // A sentence has one end.
  ["zib.rest", ["Recorded"], "Recorded. Send the rest."],
  ["zib.rest", ["Pojazd przyjęty."], "Pojazd przyjęty. Send the rest."],
  // A name keeps its own direction.
  ["zib.place", ["2 North hall"], "الموقع: \u20682 North hall\u2069"],
  ["zib.vin.failed", ["..."], "Validation failed: –"],
  // A parameter that is a key shows its text; a remark that reads like one does not.
  ["zib.vin.failed", ["zib.vin.SHORT"], "Validation failed: The VIN is too short"],
  ["zib.vin.failed", ["cancel"], "Validation failed: cancel"],
  // Key and detail in one string.
  ["::zib.height::4.2", [], "Height not allowed: 4.2"],
  ["::zib.unknown::4.2", [], "::zib.unknown::4.2"],
])("%j with %j shows %j", (text, parameters, shown) => {
  expect(translate(text, [customer, own, shared], parameters)).toBe(shown);
});
