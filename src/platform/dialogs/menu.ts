import { perform, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { Bound } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import { button, linkButton } from "../views/buttons.ts";
import { list, listItem } from "../views/lists.ts";
import { type PopoverView, popoverView } from "../views/view.ts";
import { globalValues } from "./global-values.ts";
import { closePopover, openPopover } from "./popovers.ts";
import type { AppMenu, MenuEntry, MenuGroup } from "./start-up.ts";
import { frontDialog, type Surface } from "./surface.ts";

const shownIn = ({ items, hidden }: MenuGroup): MenuEntry[] =>
  read(hidden) ? [] : items.filter((entry): entry is MenuEntry => !!entry && !read(entry.hidden));
const groupsOf = ({ items, additionalItems = [] }: AppMenu) => [...items, ...additionalItems];

/** As the build describes it. */
const described = () => app.definition.appMenu(globalValues);
/** What the present role can open from the menu. It follows rights and system type where it is shown. */
export function menuEntries(): Bound<MenuEntry[]> {
  const groups = groupsOf(described());
  return new Bound(() => groups.flatMap(shownIn));
}

/** Above the dialog in front. An entry closes it, and runs where that dialog stands. */
export const openMenu = (): Step => openPopover({ popover: menuView });

function menuView(): PopoverView {
  const menu = described();
  const { header = {}, footer } = menu;
  const groups = groupsOf(menu).map((group) => new Bound(() => shownIn(group)));
  return popoverView({
    id: "menu",
    isMenu: true,
    header: {
      title: header.title,
      description: header.subtitle,
      left: header.tags,
      right: header.buttons?.map((options) => button(closesMenu(options))),
    },
    content: groups.map((entries) =>
      list({
        data: entries,
        listItem: (entry) => {
          const { label, ...options } = closesMenu(entry);
          return listItem({ ...options, title: label, isCurrent: entry.id === entryThatLedHere() });
        },
        hidden: new Bound(() => !entries.value.length),
      }),
    ),
    footer: footer && linkButton(closesMenu(footer)),
  });
}
const closesMenu = <Entry extends Pick<MenuEntry, "id" | "action">>(entry: Entry): Entry => ({
  ...entry,
  action: step(function* () {
    const before = frontDialog();
    const isDone = yield* perform([closePopover(), entry.action]);
    const after = frontDialog();
    if (after && after !== before) entries.set(after, entry.id);
    return isDone;
  }),
});

/** By the dialog that an entry has opened. */
const entries = new WeakMap<Surface, string | undefined>();
const entryThatLedHere = () => {
  const opened = app.stack.value.findLast((dialog) => entries.has(dialog));
  return opened && entries.get(opened);
};
