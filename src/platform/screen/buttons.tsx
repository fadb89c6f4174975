import { tapOn } from "../dialogs/input.ts";
import { textOf } from "../models/bound.ts";
import * as view from "../views/buttons.ts";
import type { entryList } from "../views/entries.ts";
import type { IconSource } from "../views/icons.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import { noteOf } from "../views/why-off.ts";
import { type Drawing, drawAll } from "./draw.tsx";
import { classes, colorClass, IconOf, iconIn } from "./icon.tsx";
import { words } from "./words.tsx";

/** What every element has that runs an action when it is tapped. */
export const pressable = (control: ResolvedControl) => ({
  type: "button" as const,
  "data-id": control.id,
  disabled: !control.isEnabled,
  "aria-busy": control.isWaiting || undefined,
  "data-in-turn": view.countsEachTime(control) || undefined,
  onClick: () => tapOn(control),
});

/** An icon alone still has a name for those who can't see it, and a number in its corner belongs to that. */
const spokenName = (control: ResolvedControl) =>
  [
    control.text("label") || control.id?.replaceAll("-", " "),
    textOf(iconIn(control.options.icon as IconSource)?.count),
  ]
    .filter(Boolean)
    .join(" ");
export const IconOnly = ({
  control,
  class: more,
}: {
  control: ResolvedControl;
  class?: string;
}) => {
  const { icon, destructive } = control.options as view.ButtonOptions;
  return (
    <button
      {...pressable(control)}
      class={classes("ico", destructive && "stop", more)}
      aria-label={spokenName(control)}
    >
      <IconOf icon={icon} />
    </button>
  );
};

const Button: Drawing<typeof view.button> = ({ control }) => {
  const { icon, iconOnly, primary, destructive, style } = control.options;
  const label = control.text("label");
  if (icon && (iconOnly || !label)) return <IconOnly control={control} />;
  const note = noteOf(control);
  return (
    <button
      {...pressable(control)}
      class={classes(
        "btn",
        primary && "main",
        destructive && "stop",
        (style === "clear" || style === "light") && "bare",
        colorClass(control.get("color")),
      )}
    >
      <IconOf icon={icon} />
      {words(label)}
      {note && <small>{words(note)}</small>}
    </button>
  );
};

const IconButton: Drawing<typeof view.iconButton> = ({ control }) => {
  const note = noteOf(control);
  return (
    <button {...pressable(control)} class="tile">
      <IconOf icon={control.options.icon} />
      <span>
        {words(control.text("label"))}
        {note && <small>{words(note)}</small>}
      </span>
    </button>
  );
};

/** Below a page stands what leads on, and there every button is as large as a thumb. */
const isInBar = ({ path, surface }: ResolvedControl) =>
  path.startsWith("footer/") && !surface.view.isMenu;
const LinkButton: Drawing<typeof view.linkButton> = ({ control }) => {
  if (isInBar(control)) return <Button control={control} />;
  const note = noteOf(control);
  return (
    <button {...pressable(control)} class="link">
      {words(control.text("label"))} {note && <small>{words(note)}</small>}
    </button>
  );
};

const NavigationTile: Drawing<typeof view.navigationTile> = ({ control }) => {
  const state = control.get("state");
  const below = control.text("description");
  const quantity = control.text("quantity");
  const isMandatory = state === "UNREAD_MANDATORY";
  return (
    <button
      {...pressable(control)}
      class={classes("item", (state === "UNREAD" || isMandatory) && "new")}
    >
      <span>
        <b>{words(control.text("title"))}</b>
        {below && <small>{words(below)}</small>}
      </span>
      {quantity && <i class={classes("count", isMandatory && "c-orange")}>{quantity}</i>}
    </button>
  );
};

const ActionBar: Drawing<typeof view.actionBar> = ({ control }) => {
  const scan = control.inside("scan");
  const actions = control.inside("actions").filter((action) => !action.isHidden);
  if (!actions.length && scan.every((field) => field.isHidden)) return null;
  const before = control.options.scanPosition ?? actions.length;
  return (
    <footer class="bar" data-id={control.id}>
      {drawAll([...actions.slice(0, before), ...scan, ...actions.slice(before)])}
    </footer>
  );
};

/** Actions as rows of a sheet. */
export const Entries = ({ controls }: { controls: readonly ResolvedControl[] }) => (
  <div class="list">
    {controls.map((entry) => {
      if (entry.isHidden) return null;
      const { icon, destructive } = entry.options as view.ButtonOptions;
      const note = noteOf(entry);
      return (
        <button
          {...pressable(entry)}
          key={entry.path}
          class={classes("item", destructive && "stop")}
        >
          <IconOf icon={icon} />
          <span>
            <b>{words(entry.text("label"))}</b>
            {note && <small>{words(note)}</small>}
          </span>
        </button>
      );
    })}
  </div>
);
const EntryList: Drawing<typeof entryList> = ({ control }) => (
  <Entries controls={control.inside("actions")} />
);

export const buttonDrawings = {
  button: Button,
  iconButton: IconButton,
  linkButton: LinkButton,
  navigationTile: NavigationTile,
  actionBar: ActionBar,
  entryList: EntryList,
};
