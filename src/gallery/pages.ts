/*
 * Maps page names to pages and turns a name into an opened root dialog. The same lookup serves two
 * callers: openPage, for a name from the address, and the menu, whose items carry the opening as
 * their action. A page supplies its title and a content function, which runs only when the dialog
 * is built.
 */
import { type AppMenu, dialogView, type Glyph, openDialog } from "#platform";
import { turn } from "#platform/actions/runs.ts";
import { begin } from "#platform/dialogs/surface.ts";
import { buttonPage } from "./pages/buttons.ts";
import { choicePage } from "./pages/choices.ts";
import { containerPage } from "./pages/containers.ts";
import { displayPage } from "./pages/display.ts";
import { framePage } from "./pages/frame.ts";
import { inputPage } from "./pages/inputs.ts";
import { listPage } from "./pages/lists.ts";
import { longWordPage } from "./pages/long-words.ts";
import { markedPicturePage } from "./pages/marked-pictures.ts";
import { scanPage } from "./pages/scans.ts";
import type { Page } from "./state.ts";

/** By the name in the address: gallery.html#buttons. */
export const pages: Record<string, Page> = {
  frame: framePage,
  buttons: buttonPage,
  inputs: inputPage,
  choices: choicePage,
  scans: scanPage,
  lists: listPage,
  display: displayPage,
  pictures: markedPicturePage,
  containers: containerPage,
  words: longWordPage,
};

const opening = (name: string) => {
  const { title, content } = pages[name]!;
  const dialog = () => dialogView({ id: `gallery-${name}`, header: { title }, content: content() });
  return openDialog({ dialog, transition: "root" });
};
export function openPage(name: string) {
  // Own keys only, so an unknown name, an empty one or an inherited one such as "toString" ends at
  // frame. The opening relies on this, since it reads pages[name] without a check.
  const found = Object.hasOwn(pages, name) ? name : "frame";
  turn(() => begin("view", {}, opening(found)));
}

/**
 * Keys are page names; a page without an entry, such as buttons, gets "board" in the menu.
 */
const icons: Record<string, Glyph> = { scans: "scan", lists: "list", pictures: "photo" };
export const galleryMenu = (): AppMenu => ({
  header: {
    title: "Tarvio",
    subtitle: "T-214\nDriver",
    buttons: [{ id: "logout", label: "zib.logOut", icon: "logout", action: [] }],
  },
  items: [
    {
      items: Object.entries(pages).map(([name, { title }]) => ({
        id: name,
        label: title,
        icon: icons[name] ?? "board",
        action: opening(name),
      })),
    },
  ],
});
