/*
 * Puts a row of select boxes above an iframe that shows the gallery. The boxes write into one
 * shared record of choices, from which the frame's size and address are then set anew.
 */
import { pages } from "./pages.ts";

const switches = {
  page: Object.keys(pages),
  size: ["360x740", "412x915", "1280x800"],
  theme: ["light", "dark", "sun"],
  dir: ["ltr", "rtl"],
};
type Name = keyof typeof switches;

/** The gallery in a frame of the chosen size. */
export function showSwitches(root: HTMLElement) {
  const frame = document.createElement("iframe");
  frame.title = "Gallery";
  frame.style.border = "1px solid";
  // Starts with the first value of each list, which is also what a new select box shows, so both
  // agree before anyone chooses.
  const chosen = Object.fromEntries(
    Object.entries(switches).map(([name, [first]]) => [name, first]),
  ) as Record<Name, string>;
  const show = () => {
    const { page, size, theme, dir } = chosen;
    [frame.width, frame.height] = size.split("x") as [string, string];
    // A change of page alone alters just the part after "#", which does not reload the framed
    // document; a new theme or direction does.
    frame.src = `${location.pathname}?theme=${theme}&dir=${dir}#${page}`;
  };
  const choices = Object.entries(switches).map(([name, values]) => {
    const select = document.createElement("select");
    select.ariaLabel = name;
    select.style.margin = "8px";
    select.append(...values.map((value) => new Option(value)));
    select.onchange = () => {
      chosen[name as Name] = select.value;
      show();
    };
    return select;
  });
  root.append(...choices, document.createElement("br"), frame);
  show();
}
