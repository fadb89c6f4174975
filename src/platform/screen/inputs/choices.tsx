import type { ComponentChildren } from "preact";
import { useEffect, useRef } from "preact/hooks";
import { groupBy } from "../../group-by.ts";
import { loadOf } from "../../models/readable.ts";
import type { Choice } from "../../views/control.ts";
import {
  type AnyChoiceOptions,
  chosenTexts,
  missingButtons,
  noChoicesText,
  unchosenText,
} from "../../views/offer.ts";
import type { ResolvedControl } from "../../views/resolve.ts";
import { pressable } from "../buttons.tsx";
import { type Drawing, draw, drawAll } from "../draw.tsx";
import { Field, inputStates, Output } from "../field.tsx";
import { IconOf } from "../icon.tsx";
import { words } from "../words.tsx";
import { useGrowing } from "./growing.ts";
import { useRedraw } from "./typing.ts";

// ---- A field that opens a sheet

const Select: Drawing<AnyChoiceOptions> = ({ control }) => {
  const chosen = chosenTexts(control);
  const titles = chosen.map(({ title }) => title).join(", ");
  const below = chosen.length === 1 ? chosen[0]!.description : "";
  const spoken = [titles, below].filter(Boolean).join(" ");
  const shown = (
    <>
      {words(titles)} {below && <small>{words(below)}</small>}
    </>
  );
  const nothing = unchosenText(control);
  // Not while its form is being sent: that keeps its places.
  if (control.get("readonly"))
    return titles || nothing ? (
      <Field control={control} as="div">
        <Output>{titles ? shown : nothing}</Output>
      </Field>
    ) : null;
  return (
    <Field control={control} as="div">
      <button
        {...pressable(control)}
        disabled={!control.isEnabled || control.isReadonly}
        data-id={undefined}
        class="pick"
        aria-haspopup="dialog"
        aria-label={[control.text("label"), spoken || nothing].filter(Boolean).join(": ")}
        aria-invalid={inputStates(control)["aria-invalid"]}
      >
        {titles ? <span>{shown}</span> : <small>{nothing}</small>}
      </button>
    </Field>
  );
};

// ---- Lists in the content

interface ChoiceProps {
  control: ResolvedControl;
  choice: Choice;
  type: "radio" | "checkbox";
  redraw(): void;
  children: ComponentChildren;
  class?: string;
}
/** A native tick. A radio button can be chosen again, since its action may have failed. */
const ChoiceOf = ({ control, choice, type, redraw, children, class: kind }: ChoiceProps) => (
  <label class={kind} data-id={choice.id}>
    <input
      type={type}
      name={control.path}
      checked={choice.isChosen}
      onClick={() => {
        control.kind.choose!(control, choice.item);
        redraw();
      }}
    />
    {children}
  </label>
);

/** A sheet opens at its choice, and without the keyboard that its search would bring up. */
function useChosenFirst(isWanted: boolean) {
  const list = useRef<HTMLFieldSetElement>(null);
  useEffect(() => {
    if (!isWanted) return;
    const inputs = [...list.current!.querySelectorAll("input")];
    const first = inputs.find((input) => input.checked) ?? inputs[0];
    first?.focus({ preventScroll: true });
    if (first?.checked) first.parentElement!.scrollIntoView({ block: "center" });
  }, [isWanted]);
  return list;
}

/** Arrow keys go from choice to choice. By themselves they would choose, and a sheet would close at the first one. */
function goByKeys(event: KeyboardEvent) {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step || !(event.target instanceof HTMLInputElement) || event.target.type !== "radio") return;
  event.preventDefault();
  const all = [...(event.currentTarget as HTMLElement).querySelectorAll<HTMLInputElement>("input")];
  all[all.indexOf(event.target) + step]?.focus();
}

const choiceList =
  (type: ChoiceProps["type"]): Drawing<AnyChoiceOptions> =>
  ({ control }) => {
    const redraw = useRedraw();
    const list = useChosenFirst(!!control.options.autoFocus);
    const choices = control.kind.choices!(control);
    const isLoading = loadOf(control.options.items) === "loading";
    const headings = control.inside("headings");
    const { count, end } = useGrowing(
      control.own<string>("search").value ?? "",
      choices.findIndex(({ isChosen }) => isChosen),
    );
    const groups = [...groupBy(choices.slice(0, count), ({ group }) => group)];
    const hasHead = !!control.text("label") || !!control.complaint;
    return (
      <>
        {hasHead && (
          <Field control={control} as="div">
            {null}
          </Field>
        )}
        {drawAll(control.inside("search"))}
        <fieldset
          ref={list}
          class="list"
          data-id={control.id}
          disabled={!control.isEnabled || control.isReadonly}
          aria-label={control.text("label") || undefined}
          aria-busy={isLoading || undefined}
          onKeyDown={goByKeys}
        >
          {groups.map(([heading, members], index) => [
            heading !== undefined && (
              <h3 key={`heading ${heading}`}>
                {words(heading)} {headings[index] && draw(headings[index])}
              </h3>
            ),
            ...members.map((choice, place) => (
              <ChoiceOf
                key={`${heading} ${place}`}
                {...{ control, choice, type, redraw }}
                class="item"
              >
                <span>
                  <b>{words(choice.title)}</b>
                  {choice.description && <small>{words(choice.description)}</small>}
                </span>
              </ChoiceOf>
            )),
          ])}
          {count < choices.length && <p ref={end} class="empty" />}
          {!choices.length && <p class="empty">{noChoicesText(control)}</p>}
        </fieldset>
      </>
    );
  };

// ---- Buttons side by side

const segments =
  (type: ChoiceProps["type"]): Drawing =>
  ({ control }) => {
    const redraw = useRedraw();
    const { complaint } = control;
    const label = control.text("label");
    const missing = missingButtons(control);
    return (
      <fieldset
        class="segments"
        data-id={control.id}
        disabled={!control.isEnabled || control.isReadonly}
      >
        {(label || complaint) && (
          <legend class="field">
            {words(label)} {complaint && <em>{complaint}</em>}
          </legend>
        )}
        <div>
          {control.kind.choices!(control).map((choice) => (
            <ChoiceOf key={choice.item} {...{ control, choice, type, redraw }}>
              <span>
                <IconOf icon={choice.icon} />
                {words(choice.title)}
              </span>
            </ChoiceOf>
          ))}
        </div>
        {missing && <p class="empty">{missing}</p>}
      </fieldset>
    );
  };

export const choiceDrawings = {
  select: Select,
  radioList: choiceList("radio"),
  multiSelectList: choiceList("checkbox"),
  groupedSelect: choiceList("checkbox"),
  segmentedButtons: segments("radio"),
  toggleButtons: segments("checkbox"),
};
