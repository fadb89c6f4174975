/*
 * Lets the user sign on a canvas and keeps that canvas in step with the control's value. A
 * finished stroke goes out through `enter` as a PNG data URL; a value that differs from what the
 * canvas shows comes in through `control.data.value` and is drawn by `show`. `drawn` joins both
 * directions, since it holds the value the canvas stands for. The pen is made once, on mount, so
 * its listeners reach the current control through `latest`.
 */
import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import Pen from "signature_pad";
import { enter } from "../../dialogs/input.ts";
import { textOf } from "../../models/bound.ts";
import type { signaturePad } from "../../views/signatures.ts";
import type { Drawing } from "../draw.tsx";
import { Field, inputStates } from "../field.tsx";
import { pictureAddress } from "../picture.tsx";

const ink = "#0b1419";

/** On white, so that it can be read in whatever stands around it. */
function pictureOf(canvas: HTMLCanvasElement): string {
  const paper = document.createElement("canvas");
  paper.width = canvas.width;
  paper.height = canvas.height;
  const brush = paper.getContext("2d")!;
  brush.fillStyle = "#ffffff";
  brush.fillRect(0, 0, paper.width, paper.height);
  // The pad's own canvas is transparent between the strokes, so the white has to be filled in
  // before it is copied.
  brush.drawImage(canvas, 0, 0);
  return paper.toDataURL("image/png");
}

export const SignaturePad: Drawing<typeof signaturePad> = ({ control }) => {
  const { height, hasClearButton = true } = control.options;
  const canvas = useRef<HTMLCanvasElement>(null);
  const pen = useRef<Pen | undefined>(undefined);
  const latest = useRef(control);
  latest.current = control;
  /** What the canvas shows: the pen's own strokes are not drawn again. */
  const drawn = useRef<string | null | undefined>(undefined);
  const signature = control.data.value as string | null | undefined;
  const isOff = !control.isEnabled || control.isReadonly;

  useLayoutEffect(() => {
    const element = canvas.current!;
    const own = new Pen(element, { penColor: ink, minWidth: 1, maxWidth: 3 });
    pen.current = own;
    own.addEventListener("endStroke", () => {
      drawn.current = pictureOf(element);
      enter(latest.current, drawn.current);
    });
    // A turned device gives the pad another width; its picture moves along.
    const size = new ResizeObserver(() => {
      const scale = window.devicePixelRatio || 1;
      const { clientWidth, clientHeight } = element;
      // A hidden pad has no width and keeps its bitmap. Otherwise 300 CSS pixels at a ratio of 2
      // make a bitmap 600 wide; setting that width wipes the strokes and the scale, so both are
      // restored below.
      if (!clientWidth || element.width === Math.round(clientWidth * scale)) return;
      element.width = Math.round(clientWidth * scale);
      element.height = Math.round(clientHeight * scale);
      element.getContext("2d")!.scale(scale, scale);
      own.clear();
      show(latest.current.data.value as string | undefined);
    });
    size.observe(element);
    return () => {
      size.disconnect();
      own.off();
    };
  }, []);
  function show(picture: string | null | undefined) {
    drawn.current = picture;
    pen.current!.clear();
    if (!picture) return;
    void pen.current!.fromDataURL(pictureAddress(picture)).then(() => {
      // Decoding takes a while: a pad that was cleared meanwhile stays empty.
      if (drawn.current !== picture) show(drawn.current);
    });
  }
  // Runs after every render, without a dependency list: if `enter` did not change the value, the
  // next render finds it different from `drawn` and puts the old picture back. It stands below the
  // effect that fills `pen`, which `show` needs.
  useLayoutEffect(() => {
    if (signature !== drawn.current) show(signature);
  });
  useEffect(() => {
    if (isOff) pen.current!.off();
    else pen.current!.on();
  }, [isOff]);

  return (
    <Field control={control} as="div">
      <div class="pad">
        <canvas
          ref={canvas}
          style={height ? `block-size: ${height}px` : undefined}
          aria-label={control.text("label") || undefined}
          aria-invalid={inputStates(control)["aria-invalid"]}
        />
        {signature && hasClearButton && !isOff && (
          <button type="button" class="btn" onClick={() => enter(control, undefined)}>
            {textOf("signature.clear")}
          </button>
        )}
      </div>
    </Field>
  );
};
