import { useEffect, useRef, useState } from "preact/hooks";
import type { Color } from "#services/basics.ts";
import { app, type Toast, type Tone } from "../app.ts";
import { dismissToast } from "../feedback.ts";
import type { Glyph } from "../views/icons.ts";
import { classes, Sign } from "./icon.tsx";
import { words } from "./words.tsx";

const looks: Record<Tone, { color: `c-${Color}`; sign: Glyph }> = {
  SUCCESS: { color: "c-success", sign: "ok" },
  INFO: { color: "c-primary", sign: "info" },
  WARNING: { color: "c-warning", sign: "warning" },
  ERROR: { color: "c-error", sign: "error" },
};

/** More than two lines beside the way back. */
const isLong = (message: string) => message.length > 36;

function OneToast({ toast }: { toast: Toast }) {
  const { message, type, code = "" } = toast;
  const beginsWithIt = message.toLowerCase().startsWith(code.toLowerCase());
  const { color, sign } = looks[type];
  const text = useRef<HTMLElement>(null);
  const [isWhole, setWhole] = useState(false);
  /** What is cut short is read first. */
  const tap = () => {
    const { scrollHeight, clientHeight } = text.current!;
    const isCut = scrollHeight > clientHeight + 1 || !!text.current!.querySelector(".vin");
    if (!isWhole && isCut) setWhole(true);
    else dismissToast(toast);
  };
  return (
    <div class={code && "one-of-many"} role={type === "ERROR" ? "alert" : undefined}>
      <button
        type="button"
        class={classes("info toast", color, isLong(message) && "long")}
        onMouseDown={(event) => event.preventDefault()} // the focus stays where the next scan goes
        aria-expanded={isWhole}
        onClick={tap}
      >
        <Sign glyph={sign} />
        <span>
          <b ref={text}>
            {!beginsWithIt && [words(code), ": "]}
            {words(message)}
          </b>
        </span>
      </button>
    </div>
  );
}

const shownHere = () =>
  app.toasts.value.filter(({ owner: { page } }) => !page || page === app.stack.value.at(-1));

/** Of many the last ones are in sight. A voice reads what comes into a frame that was there before, so that it stands first. */
export function Toasts() {
  const [isThere, setThere] = useState(false);
  useEffect(() => setThere(true), []);
  return (
    <div class="toasts" aria-live="polite">
      {isThere &&
        shownHere()
          .toReversed()
          .map((toast) => (
            <OneToast key={`${toast.since} ${toast.code} ${toast.message}`} toast={toast} />
          ))}
    </div>
  );
}
