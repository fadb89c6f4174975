/*
 * Shows the controls that take input, from text and number fields to signatures, photos and
 * three-way state items, in conditions such as filled, disabled, read-only and invalid. A preset
 * value travels in a model passed as data, or as a plain preset in the message sample; a control
 * without either starts with nothing supplied from here. All models are made during content, so
 * each call brings back the original values.
 */
import {
  button,
  checkbox,
  checkField,
  dateTimeInput,
  modelOf,
  numberInput,
  photoCapture,
  pinInput,
  searchField,
  signaturePad,
  stateItem,
  type TriState,
  textArea,
  textInput,
  toggleSwitch,
} from "#platform";
import { carPhoto, signature } from "../pictures.ts";
import { type Page, state } from "../state.ts";

/**
 * Gives each field a separate model, so typing in one does not alter another that starts with the
 * same text. The explicit type argument lets the model hold undefined as well as a string.
 */
const text = (value: string) => modelOf<string | undefined>(value);

/**
 * Signatures and times go through the same text helper as ordinary remarks, since their models
 * hold strings too. The three state items are spread, because state takes its views as separate
 * arguments.
 */
export const inputPage: Page = {
  title: "Inputs",
  // The invalid values are chosen to fail. "B" has one character where the seal pattern asks for
  // four, the long company word contains no x for its pattern /x/, and 190 lies above the maximum
  // of 120. The Send button has an empty action list, so a press has only the validation to show.
  // In photoCapture, instructionKey must equal the id of an instruction: "left" marks the left
  // side as taken, the mandatory right side is still open and the odometer is optional. The
  // long-word sample turns this round, with the optional photo taken and the mandatory one open.
  content: () => [
    state("textInput: normal", textInput({ id: "text", label: "Remark" })),
    state("filled", textInput({ label: "Remark", data: text("Key on the dashboard") })),
    state("invalid", textInput({ label: "Seal", data: text("B"), pattern: /.{4,}/ })),
    state(
      "missing, after a press that needs it",
      textInput({ id: "missing", label: "Recipient", required: true }),
      button({ id: "send", label: "Send", useDialogValidation: true, action: [] }),
    ),
    state(
      "disabled",
      textInput({ label: "Remark", data: text("Key on the dashboard"), isEnabled: false }),
    ),
    state(
      "read-only, and longer than its line",
      textInput({
        label: "Message",
        preset: "Please sign for 12 vehicles at Ramp 4, and hand the keys to the office at gate 2.",
        readonly: true,
      }),
    ),
    state(
      "textArea",
      textArea({
        label: "Comment",
        data: text("Scratch on the left door, photo taken at gate 2.\nDriver knows.\n\nCall back."),
      }),
    ),
    state(
      "numberInput",
      numberInput({
        id: "number",
        label: "Duration in minutes",
        data: modelOf<number | undefined>(30),
      }),
      numberInput({
        label: "Duration in minutes",
        min: 1,
        max: 120,
        data: modelOf<number | undefined>(190),
      }),
    ),
    state(
      "with an instruction",
      numberInput({
        label: "Number",
        instruction: "Euro pallets",
        data: modelOf<number | undefined>(12),
      }),
    ),
    state("checkbox", checkbox({ id: "tick", label: "Only my lanes" })),
    state(
      "on, and disabled",
      checkbox({ label: "Only my lanes", data: modelOf<boolean | undefined>(true) }),
      checkbox({ label: "Only my lanes", isEnabled: false }),
    ),
    state(
      "toggleSwitch",
      toggleSwitch({ label: "Work offline" }),
      toggleSwitch({ label: "Work offline", data: modelOf<boolean | undefined>(true) }),
      toggleSwitch({ label: "Work offline", isEnabled: false }),
    ),
    state(
      "dateTimeInput",
      dateTimeInput({ label: "Arrival", data: text("2025-03-14T14:35:00Z") }),
      dateTimeInput({ label: "Arrival", data: text("2025-03-14T14:35:00Z"), readonly: true }),
    ),
    state("searchField", searchField({ id: "search" }), searchField({ data: text("A12") })),
    state("pinInput", pinInput({ label: "PIN", data: text("4821") })),
    state(
      "signaturePad",
      signaturePad({ id: "pad", label: "Signature of the driver" }),
      signaturePad({ label: "Signature of the driver", data: text(signature) }),
    ),
    state(
      "checkField",
      checkField({ id: "card", title: "Signature of the driver" }),
      checkField({ title: "Signature of the driver", data: text(signature) }),
    ),
    state(
      "photoCapture: one taken, one mandatory, one optional",
      photoCapture({
        id: "photos",
        label: "Photos",
        instructions: [
          { id: "left", name: "Left side", mandatory: true },
          { id: "right", name: "Right side", mandatory: true },
          { id: "odometer", name: "Odometer" },
        ],
        sequenceData: modelOf([{ data: carPhoto, instructionKey: "left" }]),
        allowsOptional: true,
      }),
    ),
    state(
      "read-only",
      photoCapture({ readonly: true, optionalData: modelOf([{ data: carPhoto }]) }),
    ),
    state(
      "stateItem",
      ...(["YES", "NO", "UNKNOWN"] as const).map((value) =>
        stateItem({
          title: "Tyres",
          subTitle: "Pressure and tread",
          data: modelOf<TriState | undefined>(value),
        }),
      ),
    ),
    state(
      "long words",
      textInput({
        label: "Fahrzeugidentifizierungsnummernprüfung",
        data: text("Donaudampfschifffahrtsgesellschaft"),
        pattern: /x/,
      }),
      checkbox({ label: "Bereitstellungsbenachrichtigung an Zugmaschinenführer senden" }),
      toggleSwitch({ label: "Geschwindigkeitsbegrenzungsüberwachung einschalten" }),
      checkField({ title: "Unterschrift des Gefahrgutbeauftragten" }),
      photoCapture({
        instructions: [
          { id: "long", name: "Gefahrgutkennzeichnungstafel", mandatory: true },
          { id: "longer", name: "Anhängerkupplungsverriegelung" },
        ],
        sequenceData: modelOf([{ data: carPhoto, instructionKey: "longer" }]),
      }),
      stateItem({ title: "Bremsflüssigkeitsbehälterverschluss", subTitle: "Füllstandsanzeige" }),
    ),
  ],
};
