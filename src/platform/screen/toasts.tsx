import { useEffect } from "preact/hooks";
import { app, type Toast, type Tone } from "../app.ts";
import { dismissToast } from "../feedback.ts";
import type { Glyph } from "../views/icons.ts";
import { Sign } from "./icon.tsx";
import { words } from "./words.tsx";

const looks: Record<Tone, { color: string; sign: Glyph }> = {
  SUCCESS: { color: "c-success", sign: "ok" },
  INFO: { color: "c-primary", sign: "info" },
  WARNING: { color: "c-warning", sign: "warning" },
  ERROR: { color: "c-error", sign: "error" },
};
/** Long enough to be read while walking. */
const durations: Record<Tone, number> = { SUCCESS: 3000, INFO: 5000, WARNING: 6000, ERROR: 8000 };

function OneToast({ toast }: { toast: Toast }) {
  const { message, type, sticky, duration = durations[type] } = toast;
  const { color, sign } = looks[type];
  useEffect(
    () => (sticky ? undefined : app.clock.after(duration, () => dismissToast(toast))),
    [toast, sticky, duration],
  );
  return (
    <div role={type === "ERROR" ? "alert" : undefined}>
      <button
        type="button"
        class={`info toast ${color}`}
        onMouseDown={(event) => event.preventDefault()} // the focus stays where the next scan goes
        onClick={() => dismissToast(toast)}
      >
        <Sign glyph={sign} />
        <span>
          <b>{words(message)}</b>
        </span>
      </button>
    </div>
  );
}

/**
 * Below the head: they cover neither the scan nor the bar. Of many the last ones are in sight. A voice reads what comes
 * into a frame that was there before, so that it stays when it is empty.
 */
export function Toasts() {
  return (
    <div class="toasts" aria-live="polite">
      {app.toasts.value.toReversed().map((toast) => (
        <OneToast key={`${toast.since} ${toast.message}`} toast={toast} />
      ))}
    </div>
  );
}
