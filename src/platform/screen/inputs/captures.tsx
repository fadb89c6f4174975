import { textOf } from "../../models/bound.ts";
import { type PhotoPlaceOptions, type photoCapture, pictureOf } from "../../views/photos.ts";
import type { checkField } from "../../views/signatures.ts";
import { pressable } from "../buttons.tsx";
import { type Drawing, drawAll, late } from "../draw.tsx";
import { Field } from "../field.tsx";
import { classes, IconOf, Sign } from "../icon.tsx";
import { Photo } from "../picture.tsx";
import { words } from "../words.tsx";

const PhotoPlace: Drawing<PhotoPlaceOptions> = ({ control }) => {
  const { photo, isMandatory, isFurther } = control.options;
  const picture = photo && pictureOf(photo);
  const label = words(control.text("label"));
  if (!picture && control.isReadonly) return null;
  if (picture)
    return (
      <button {...pressable(control)} class="photo taken">
        <Photo picture={picture} alt="" />
        {label && (
          <span class="tag c-green">
            <Sign glyph="check" />
            {label}
          </span>
        )}
      </button>
    );
  return (
    <button {...pressable(control)} class={classes("photo", !isMandatory && "free")}>
      <Sign glyph={isFurther ? "plus" : "camera"} />
      <span>{label}</span>
      {isMandatory && <span class="tag c-orange">{textOf("required")}</span>}
    </button>
  );
};

const PhotoCapture: Drawing<typeof photoCapture> = ({ control }) => (
  <Field control={control} as="div">
    <div class="photos">{drawAll(control.inside("photos"))}</div>
  </Field>
);

const CheckField: Drawing<typeof checkField> = ({ control }) => {
  const isDone = !control.isEmpty;
  const { complaint } = control;
  return (
    <div class="list">
      <button {...pressable(control)} class="item">
        <IconOf icon={isDone ? { glyph: "check", color: "green" } : "sign"} />
        <span>
          <b>{words(control.text("title"))}</b>
          <small class={classes(complaint && "bad")}>
            {complaint || textOf(isDone ? "signature.done" : "signature.missing")}
          </small>
        </span>
      </button>
    </div>
  );
};

export const captureDrawings = {
  photoPlace: PhotoPlace,
  photoCapture: PhotoCapture,
  checkField: CheckField,
  signaturePad: late(async () => (await import("./signature-pad.tsx")).SignaturePad),
};
