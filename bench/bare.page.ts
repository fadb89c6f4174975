/*
 * Builds a search field and a list of 500 rows straight from DOM calls, then notes when they are
 * painted, when the last row stands and how long a key takes to show its effect. Each row is made
 * once, up front; a key in the field only chooses which of those same elements stand in the list.
 */
import { vehicles } from "../src/gallery/samples.ts";
import "#platform/screen/styles/index.css";
import { noteKeys, noteLastOf, notePainted } from "./painted.ts";

function element<Name extends keyof HTMLElementTagNameMap>(
  name: Name,
  className = "",
  ...inside: (Node | string)[]
) {
  const made = document.createElement(name);
  if (className) made.className = className;
  made.append(...inside);
  return made;
}

const rows = vehicles(500).map(({ key, lane, model, due }) => ({
  key,
  row: element(
    "button",
    "item",
    element(
      "span",
      "",
      element("small", "", element("code", "", "4711-0832")),
      element("b", "", element("code", "", `${lane} → R03-2`)),
      element(
        "span",
        "",
        element("code", "vin", key.slice(0, 11), element("wbr"), element("b", "", key.slice(11))),
      ),
      element("small", "", model),
      element("span", "tag c-orange", "High priority"),
    ),
    element("time", "", due),
  ),
}));
const search = element("input");
search.type = "search";
const list = element("div", "list", ...rows.map(({ row }) => row));
// Matches `key` alone, case and all. An empty field brings back every row, since any string
// includes the empty one.
search.addEventListener("input", () => {
  list.replaceChildren(
    ...rows.filter(({ key }) => key.includes(search.value)).map(({ row }) => row),
  );
});
document
  .getElementById("app")!
  .append(
    element(
      "div",
      "view",
      element("header", "head", element("h1", "", "My orders")),
      element("main", "body", element("div", "field search", search), list),
    ),
  );
notePainted();
// Has to agree with the number of rows made above: as long as fewer stand in the list,
// `noteLastOf` asks again at the next frame, without end.
noteLastOf(500);
noteKeys();
