import type { ComponentChildren } from "preact";
import { useEffect, useRef, useState } from "preact/hooks";
import { app } from "../../app.ts";
import { hasCamera, scanWithCamera } from "../../device/camera.ts";
import { typeInto } from "../../dialogs/input.ts";
import { scan } from "../../dialogs/queue.ts";
import { takesNextScan } from "../../dialogs/scan-field.ts";
import { textOf } from "../../models/bound.ts";
import { hidesKeyboard } from "../../preferences/settings.ts";
import type { ResolvedControl } from "../../views/resolve.ts";
import type * as view from "../../views/scans.ts";
import { instructionOf, refusedIn, stepsOf, toBeSent } from "../../views/scans.ts";
import { IconOnly } from "../buttons.tsx";
import type { Drawing } from "../draw.tsx";
import { classes, Sign } from "../icon.tsx";
import { words } from "../words.tsx";
import { typing } from "./typing.ts";

/** Scan follows scan without a tap: the field has the focus again after each, after a popover and on return. */
function useScanFocus(field: ResolvedControl<view.ScanOptions>) {
  const box = useRef<HTMLInputElement>(null);
  const { surface } = field;
  const front = app.stack.value.at(-1);
  const above = app.popovers.value.findLast((one) => one.under === front && !one.isAnywhere);
  const isUsable = surface === (above ?? front) && field.isEnabled && !field.isReadonly;
  const isBusy = field.busy.value;
  const isWanted = !!field.get("focus");
  const keepsFocus = !!field.options.keepFocus;
  useEffect(() => {
    if (isUsable && isWanted) box.current!.focus();
  }, [isUsable, isWanted]);
  useEffect(() => {
    // A code that a button has sent goes to a field that nobody types into.
    const isSent = surface.focus.peek() === field.path && document.activeElement !== box.current;
    const isTyping = surface.focus.peek() !== undefined && !isSent;
    if (!isUsable || isBusy || !keepsFocus || isTyping) return;
    box.current!.focus();
    box.current!.select(); // what is typed next is another code
  }, [surface, field.path, isUsable, isBusy, keepsFocus]);
  const sight = surface.sight.value;
  useEffect(() => {
    if (sight?.path !== field.path) return;
    box.current!.closest(".scan")!.scrollIntoView({ block: "nearest" });
    if (sight.takesFocus) box.current!.focus({ preventScroll: true });
  }, [sight, field.path]);
  return box;
}

const Steps = ({
  steps,
  children,
}: {
  steps: readonly view.ScanStep[];
  children: ComponentChildren;
}) => (
  <span class="steps">
    {steps.map(({ label, isDone, isDue }) => (
      <i key={label} class={classes(isDone && "done")} aria-current={isDue || undefined}>
        {words(label)}
      </i>
    ))}
    {children}
  </span>
);

/** Milliseconds after which somebody who waits looks what he has scanned. */
const patience = 200;
/** A code that is judged at once changes nothing in the band first: each picture holds up the verdict. */
function useLongWait({ isWaiting }: ResolvedControl) {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(setLong, patience, true);
    return () => {
      clearTimeout(timer);
      setLong(false);
    };
  }, [isWaiting]);
  return isWaiting && isLong;
}

function Band({ control }: { control: ResolvedControl<view.ScanOptions> }) {
  const box = useScanFocus(control);
  const isLongWait = useLongWait(control);
  const text = control.isWaiting && !isLongWait ? box.current?.value : control.shownText;
  const isNext = takesNextScan(control);
  const isOff = !control.isEnabled || control.isReadonly;
  const wrong = refusedIn(control) || control.complaint;
  const mark = wrong && <em>{words(wrong)}</em>;
  const steps = stepsOf(control);
  const label = control.text("label");
  const buttons = ["restart", "send"].flatMap((place) => control.inside(place));
  const isOpen = !!toBeSent(control);
  // In the camera's place, or a vehicle's number would not fit beside both.
  const isKept = !isOff && !!text;
  const hint = isNext || isOff ? instructionOf(control) : textOf("scan.tap");
  return (
    <div
      class={classes("scan", isNext && "next", isOpen && "open")}
      data-id={control.id}
      aria-busy={isLongWait || undefined}
      aria-disabled={isOff || undefined}
    >
      <label>
        {steps.length > 1 ? (
          <Steps steps={steps}>{mark}</Steps>
        ) : (
          <span>
            {words(label)} {mark}
          </span>
        )}
        <span class="entry">
          <i aria-hidden="true" style={text ? "visibility: hidden" : undefined}>
            {words(hint)}
          </i>
          <input
            ref={box}
            autocomplete="off"
            autocapitalize="characters"
            spellcheck={false}
            // The keyboard covers half the screen; it comes when the user taps the field to type.
            inputMode="none"
            placeholder={hint}
            disabled={isOff}
            aria-invalid={wrong ? "true" : undefined}
            {...typing(control)}
            value={text}
            onPointerDown={({ currentTarget }) => {
              if (!hidesKeyboard.value) currentTarget.inputMode = "text";
            }}
            onBlur={({ currentTarget }) => {
              currentTarget.inputMode = "none";
              typing(control).onBlur();
            }}
            onKeyDown={(event) => {
              if (event.key !== "Enter") return;
              event.preventDefault();
              scan(event.currentTarget.value, "TYPED");
            }}
          />
        </span>
      </label>
      {buttons
        .filter(({ isHidden }) => !isHidden)
        .map((button) => (
          <IconOnly key={button.path} control={button} />
        ))}
      {isKept && (
        <button
          type="button"
          class="ico"
          aria-label={textOf("scan.clear")}
          onClick={() => {
            typeInto(control, "");
            box.current!.focus();
          }}
        >
          <Sign glyph="close" />
        </button>
      )}
      {hasCamera.value && !isKept && (
        <button
          type="button"
          class="ico"
          aria-label={textOf("bxl.camera.title")}
          disabled={isOff}
          onClick={() => scanWithCamera(control)}
        >
          <Sign glyph="camera" />
        </button>
      )}
    </div>
  );
}
/** A component of its own: it must notice that its dialog is covered, to take the focus on return. */
const ScanField: Drawing<typeof view.scanInput> = ({ control }) => <Band control={control} />;

export const scanDrawings = {
  scanInput: ScanField,
  vinInput: ScanField,
  typedScanInput: ScanField,
  sequenceScanInput: ScanField,
};
