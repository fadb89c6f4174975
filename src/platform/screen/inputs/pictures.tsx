import { type Signal, useSignal } from "@preact/signals";
import { useEffect } from "preact/hooks";
import { tapOn } from "../../dialogs/input.ts";
import {
  addMark,
  type ImageMark,
  type imageAreaSelect,
  type imageMarkerInput,
  type OutlineOptions,
} from "../../views/pictures.ts";
import { type Drawing, drawAll } from "../draw.tsx";
import { Field } from "../field.tsx";
import { useAddress } from "../picture.tsx";

interface Size {
  width: number;
  height: number;
}
/** What lies on a picture is placed by its own pixels, which are known once it has come. */
function useSize(address: string): Signal<Size | undefined> {
  const size = useSignal<Size | undefined>(undefined);
  useEffect(() => {
    const image = new Image();
    image.onload = () => {
      size.value = { width: image.naturalWidth, height: image.naturalHeight };
    };
    image.src = address;
    return () => {
      image.onload = null;
    };
  }, [address, size]);
  return size;
}
/** What the styles need to show it whole. */
const proportions = ({ width, height }: Size) => ({ "--ratio": width / height });

// ---- Areas

const Outline: Drawing<OutlineOptions> = ({ control }) => {
  const { polyline, isChosen } = control.options;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a shape on a picture can't be a <button>
    <polygon
      role="button"
      data-id={control.id}
      tabindex={control.isEnabled ? 0 : -1}
      aria-label={control.text("label")}
      aria-pressed={isChosen}
      points={polyline.map((point) => point.join()).join(" ")}
      onClick={() => tapOn(control)}
      onKeyDown={({ key }) => {
        if (key === "Enter" || key === " ") tapOn(control);
      }}
    />
  );
};
const ImageAreaSelect: Drawing<typeof imageAreaSelect> = ({ control }) => {
  const address = useAddress(control.get("image")) ?? "";
  const size = useSize(address).value;
  return (
    <Field control={control} as="div">
      {size && (
        <svg
          class="image areas"
          style={proportions(size)}
          viewBox={`0 0 ${size.width} ${size.height}`}
        >
          <title>{control.text("label")}</title>
          <image href={address} {...size} />
          {drawAll(control.inside("outlines"))}
        </svg>
      )}
    </Field>
  );
};

// ---- Marks

const triangle = (x: number, y: number, radius: number) =>
  [
    [x, y - radius],
    [x + radius, y + radius * 0.8],
    [x - radius, y + radius * 0.8],
  ]
    .map((point) => point.join())
    .join(" ");

/** As large on the screen as it was asked for, whatever the picture's size. */
function Mark({ mark, size, radius }: { mark: ImageMark; size: Size; radius: number }) {
  const [x, y] = [mark.x * size.width, mark.y * size.height];
  return mark.type === "TRIANGLE" ? (
    <polygon class="marked" points={triangle(x, y, radius)} />
  ) : (
    <circle class="marked" cx={x} cy={y} r={radius} />
  );
}
const ImageMarkerInput: Drawing<typeof imageMarkerInput> = ({ control }) => {
  const { size: markSize = 24 } = control.options;
  const address = useAddress(control.get("image")) ?? "";
  const size = useSize(address).value;
  const shownWidth = useSignal(0);
  const marks = (control.data.value as ImageMark[] | null | undefined) ?? [];
  const radius = size && shownWidth.value ? (markSize / 2) * (size.width / shownWidth.value) : 0;
  return (
    <Field control={control} as="div">
      {size && (
        // biome-ignore lint/a11y/useKeyWithClickEvents: a place on a picture is pointed at
        <svg
          ref={(element) => {
            if (element) shownWidth.value = element.clientWidth;
          }}
          class="image areas"
          style={proportions(size)}
          viewBox={`0 0 ${size.width} ${size.height}`}
          onClick={({ clientX, clientY, currentTarget }) => {
            const { left, top, width, height } = currentTarget.getBoundingClientRect();
            addMark(control, (clientX - left) / width, (clientY - top) / height);
          }}
        >
          <title>{control.text("label")}</title>
          <image href={address} {...size} />
          {marks.map((mark, index) => (
            <Mark key={`${index} ${mark.x} ${mark.y}`} {...{ mark, size, radius }} />
          ))}
        </svg>
      )}
    </Field>
  );
};

export const pictureDrawings = {
  imageOutline: Outline,
  imageAreaSelect: ImageAreaSelect,
  imageMarkerInput: ImageMarkerInput,
};
