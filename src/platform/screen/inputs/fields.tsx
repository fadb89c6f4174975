import type { JSX } from "preact";
import { useLayoutEffect, useRef } from "preact/hooks";
import { enter } from "../../dialogs/input.ts";
import { holdsBack } from "../../dialogs/news.ts";
import { textOf } from "../../models/bound.ts";
import type * as view from "../../views/inputs.ts";
import { localTime } from "../../views/inputs.ts";
import type { ResolvedControl } from "../../views/resolve.ts";
import { pressable } from "../buttons.tsx";
import type { Drawing } from "../draw.tsx";
import { Field, inputStates, Output } from "../field.tsx";
import { IconOf } from "../icon.tsx";
import { plain, saysNothing, words } from "../words.tsx";
import { typing, useRedraw } from "./typing.ts";

// ---- Texts

type TextField = ResolvedControl<view.TextInputOptions>;

/** As high as its text: nothing is cut off, and nothing scrolls inside the page. */
function GrowingText({ control, rows = 1 }: { control: TextField; rows?: number }) {
  const box = useRef<HTMLTextAreaElement>(null);
  const props = typing(control);
  if (control.isReadonly) props.value = plain(props.value);
  useLayoutEffect(() => {
    const { style } = box.current!;
    style.blockSize = "auto";
    style.blockSize = `${box.current!.scrollHeight + 4}px`;
  }, [props.value]);
  return (
    <textarea
      ref={box}
      rows={rows}
      placeholder={control.text("placeholder")}
      {...props}
      {...inputStates(control)}
    />
  );
}

const typeAttributes: {
  [Type in view.TextInputOptions["type"] & string]?: JSX.IntrinsicElements["input"];
} = {
  number: { inputMode: "numeric" },
  phone: { inputMode: "tel" },
  username: { autocomplete: "username", autocapitalize: "none", spellcheck: false },
  // Browsers offer to keep any other password, and fill it in for the next user of the device.
  password: { type: "password", autocomplete: "one-time-code" },
};
/** What can never be typed is no box: one look for all that is only shown. */
function Shown({ control }: { control: TextField }) {
  const text = textOf(control.shownText);
  if (saysNothing(text)) return null;
  return (
    <Field control={control} as="div">
      <Output>{words(text)}</Output>
    </Field>
  );
}
const TextInput: Drawing<typeof view.textInput> = ({ control }) => {
  const { type = "text", rows } = control.options;
  if (type === "search") return SearchField({ control });
  if (control.options.readonly === true) return <Shown control={control} />;
  if (rows || control.isReadonly)
    return (
      <Field control={control}>
        <GrowingText control={control} rows={rows} />
      </Field>
    );
  return (
    <Field control={control}>
      <input
        {...typeAttributes[type]}
        placeholder={control.text("placeholder")}
        {...typing(control)}
        {...inputStates(control)}
      />
    </Field>
  );
};
const TextArea: Drawing<typeof view.textArea> = ({ control }) => (
  <Field control={control}>
    <GrowingText control={control} rows={control.options.rows ?? 3} />
  </Field>
);

const SearchField: Drawing<view.SearchFieldOptions & view.TextInputOptions> = ({ control }) => {
  const { autoFocus, clearOnEdit } = control.options;
  const box = useRef<HTMLInputElement>(null);
  useLayoutEffect(() => {
    if (autoFocus) box.current!.focus();
  }, [autoFocus]);
  const hint = control.text("placeholder") || textOf("select.filterItems");
  return (
    <Field control={control} class="finder">
      <div class="search">
        <input
          ref={box}
          type="search"
          data-typed={control.kind.takesNoCodes!(control as never)}
          enterkeyhint="search"
          placeholder={hint}
          aria-label={control.text("label") || hint}
          onClick={({ currentTarget }) => clearOnEdit && currentTarget.select()}
          {...typing(control)}
          {...inputStates(control)}
        />
      </div>
    </Field>
  );
};

const PinInput: Drawing<typeof view.pinInput> = ({ control }) => (
  <Field control={control}>
    <input
      class="pin"
      type="password"
      inputMode="numeric"
      autocomplete="off"
      {...typing(control)}
      {...inputStates(control)}
    />
  </Field>
);

// ---- Numbers and times

/** Several fields may share a label: this tells them apart, also when they are filled. */
function Instruction({ control }: { control: view.NumberField }) {
  const instruction = control.text("instruction");
  return instruction ? (
    <>
      {" "}
      <b>{words(instruction)}</b>
    </>
  ) : null;
}

const NumberInput: Drawing<view.AnyNumberOptions> = ({ control }) => (
  <Field control={control}>
    <Instruction control={control} />
    <input
      data-typed={control.kind.takesNoCodes!(control)}
      inputMode={control.options.digits || control.options.decimals === 0 ? "numeric" : "decimal"}
      autocomplete="off"
      {...typing(control)}
      {...inputStates(control)}
    />
  </Field>
);

const DateTimeInput: Drawing<typeof view.dateTimeInput> = ({ control }) => {
  if (control.isReadonly)
    return (
      <Field control={control}>
        <Output>{control.shownText}</Output>
      </Field>
    );
  const { onInput, ...props } = typing(control);
  return (
    <Field control={control}>
      <input
        type="datetime-local"
        max="9999-12-31T23:59"
        {...props}
        onInput={({ currentTarget }) => control.kind.takeText!(control, currentTarget.value)}
        value={localTime(control.data.value as string | undefined)}
        {...inputStates(control)}
      />
    </Field>
  );
};

// ---- Yes or no

const tick =
  (role?: "switch"): Drawing =>
  ({ control }) => {
    const redraw = useRedraw();
    const { complaint } = control;
    return (
      <label class="tick" data-id={control.id}>
        <input
          type="checkbox"
          role={role}
          checked={!!control.data.value}
          disabled={!control.isEnabled || control.isReadonly}
          aria-invalid={complaint ? "true" : undefined}
          onChange={({ currentTarget }) => {
            if (!holdsBack(control)) enter(control, currentTarget.checked);
            redraw();
          }}
        />
        <span>
          {words(control.text("label"))} {complaint && <small class="bad">{complaint}</small>}
        </span>
      </label>
    );
  };

/** Each says in a word what it means: a sign alone leaves open which way is "yes", and that there is something to tap. */
const states = {
  YES: { icon: { glyph: "check", color: "green" }, pressed: "true", word: "bxl.yes" },
  NO: { icon: { glyph: "close", color: "red" }, pressed: "false", word: "bxl.no" },
  UNKNOWN: {
    icon: { glyph: "unknown", color: "light-grey" },
    pressed: "mixed",
    word: "stateItem.unanswered",
  },
} as const;

const StateItem: Drawing<typeof view.stateItem> = ({ control }) => {
  const { title, subTitle } = control.options;
  const state = states[(control.data.value as view.TriState | undefined) ?? "UNKNOWN"];
  const isAnswered = state !== states.UNKNOWN;
  const below = textOf(subTitle);
  return (
    <div class="list">
      <button {...pressable(control)} class="item" aria-pressed={state.pressed}>
        <IconOf icon={state.icon} />
        <span>
          <b>{words(textOf(title))}</b>
          {below && <small>{words(below)}</small>}
          {(isAnswered || !control.isReadonly) && <small>{textOf(state.word)}</small>}
        </span>
      </button>
    </div>
  );
};

export const fieldDrawings = {
  textInput: TextInput,
  textArea: TextArea,
  searchField: SearchField,
  pinInput: PinInput,
  numberInput: NumberInput,
  dateTimeInput: DateTimeInput,
  checkbox: tick(),
  toggleSwitch: tick("switch"),
  stateItem: StateItem,
};
