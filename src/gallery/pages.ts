import { dialogView } from "#platform";
import { turn } from "../platform/actions/runs.ts";
import { openDialog } from "../platform/dialogs/navigation.ts";
import { begin } from "../platform/dialogs/surface.ts";
import { buttonPage } from "./pages/buttons.ts";
import { inputPage } from "./pages/inputs.ts";
import type { Page } from "./state.ts";

/** By the name in the address: gallery.html#buttons. */
const pages: Record<string, Page> = {
  buttons: buttonPage,
  inputs: inputPage,
};

const pageDialog =
  (name: string, { title, content }: Page) =>
  () =>
    dialogView({ id: `gallery-${name}`, header: { title }, content: content() });

export function openPage(name: string) {
  const found = Object.hasOwn(pages, name) ? name : "buttons";
  const dialog = pageDialog(found, pages[found]!);
  turn(() => begin("view", {}, openDialog({ dialog, transition: "root" })));
}
