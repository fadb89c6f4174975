/*
 * Lays out scan fields side by side in their different states: next in turn, keeping a value,
 * waiting, disabled, typed and in sequence. Two small helpers create the models that put a field
 * into its state from the start. The content function calls them anew each time, so a rebuilt page
 * begins with the same values and shares no model with an earlier one.
 */
import { modelOf, scanInput, sequenceScanInput, typedScanInput } from "#platform";
import { type Page, state } from "../state.ts";

/**
 * Without an argument the model holds false, not undefined, even though its type allows both.
 */
const flag = (value = false) => modelOf<boolean | undefined>(value);
const code = (value?: string) => modelOf<string | undefined>(value);

export const scanPage: Page = {
  title: "Scan fields",
  // In the typed field, one capital letter followed by digits alone, such as "A12", counts as
  // "place"; whatever else is scanned, even "AB12", counts as "unit". In the sequence, rack and
  // part already have codes and box is the first empty one, which makes it the third of four.
  content: () => [
    state(
      "scanInput, vinInput: the one that takes the next scan",
      scanInput({ id: "next", label: "Next vehicle", keepFocus: true }),
    ),
    state(
      "keeps the value",
      scanInput({
        id: "kept",
        label: "Trailer",
        keepScannedValue: true,
        data: code("WTMSA0062VR263610"),
      }),
    ),
    state("waits: another field is next", scanInput({ id: "waits", label: "Driver" })),
    state(
      "disabled, with its reason",
      scanInput({ label: "Driver", isEnabled: false, disabledDescription: "No slot is left" }),
    ),
    state(
      "typedScanInput",
      typedScanInput({
        id: "typed",
        types: [
          { id: "place", label: "Position", valid: flag(true) },
          { id: "unit", label: "Vehicle", valid: flag() },
        ],
        typeValidation: { validate: (scanned) => (/^[A-Z]\d+$/.test(scanned) ? "place" : "unit") },
      }),
    ),
    state(
      "sequenceScanInput: third of four",
      sequenceScanInput({
        id: "sequence",
        elements: [
          { id: "rack", label: "Rack", data: code("R1") },
          { id: "part", label: "Part", data: code("4711") },
          { id: "box", label: "Box", data: code() },
          { id: "slot", label: "Slot", data: code() },
        ],
      }),
    ),
    state(
      "long words",
      scanInput({
        label: "Fahrzeugidentifizierungsnummer des Anhängers",
        isEnabled: false,
        disabledDescription: "Fahrzeugbereitstellungsfläche belegt",
      }),
    ),
  ],
};
