import { press } from "../dialogs/input.ts";
import type { IconSource } from "../views/icons.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import { Draw, type Drawing } from "./draw.tsx";
import { classes, colorClass, IconOf } from "./icon.tsx";
import { words } from "./words.tsx";

const Button: Drawing = ({ control }) => {
  const { isEnabled } = control;
  return (
    <button
      type="button"
      class={classes(
        "btn",
        !!control.get("primary") && "main",
        !!control.get("destructive") && "stop",
        colorClass(control.get<string | undefined>("color")),
      )}
      data-id={control.id}
      disabled={!isEnabled}
      aria-busy={control.busy.value}
      onClick={() => press(control)}
    >
      <IconOf icon={control.option<IconSource>("icon")} />
      {words(control.text("label"))}
    </button>
  );
};

/** Of several primary buttons the last is the one that moves the work on. */
export function ActionBar({ control }: { control: ResolvedControl }) {
  const scan = control.inside("scan");
  const actions = control.inside("actions").filter((action) => !action.isHidden);
  return (
    <footer class="bar" data-id={control.id}>
      {[...actions, ...scan].map((inner) => (
        <Draw key={inner.path} control={inner} />
      ))}
    </footer>
  );
}

export const buttonDrawings = { button: Button, actionBar: ActionBar };
