/*
 * Shows the controls for choosing one or several items, from dropdowns and radio lists to toggles.
 * Sample data is built once when the module loads and shared by every opening, while the models
 * that hold a choice are made inside content, so each call starts from the same preselection.
 * Items reach a control as plain objects, together with the property names or functions that say
 * what to display.
 */
import {
  groupedSelect,
  modelOf,
  multiSelectList,
  radioList,
  segmentedButtons,
  select,
  toggleButtons,
} from "#platform";
import { type Page, state } from "../state.ts";

interface Place {
  code: string;
  name: string;
}
/**
 * Twelve places, four lanes for each of three compounds, in compound order: A7, A11, A12, A14,
 * then B7 and so on. The order matters to chosen, which picks by index.
 */
const lanes: Place[] = ["A", "B", "C"].flatMap((compound) =>
  [7, 11, 12, 14].map((lane) => ({
    code: `${compound}${lane}`,
    name: `Compound ${compound}, lane ${lane}`,
  })),
);
/**
 * A list long enough to strain a dropdown. Codes run from L0 to L499 and are unique, while
 * compounds repeat through 0 to 6: index 499 gives "Compound 2, lane 499".
 */
const hundreds = Array.from({ length: 500 }, (_, index) => ({
  code: `L${index}`,
  name: `Compound ${index % 7}, lane ${index}`,
}));
/**
 * Shared options for the end position samples. Properties after the spread override it, which is
 * how the long list replaces items; as const keeps "code" and "name" as literal types instead of
 * plain strings.
 */
const end = { items: lanes, title: "code", description: "name" } as const;
const reasons = [
  { code: "LUNCH", name: "Lunch break", time: "30 Min." },
  { code: "FUEL", name: "Refuelling", time: "15 Min." },
  { code: "SHOP", name: "Workshop", time: "" },
];
const ramps = [
  { code: "R1", name: "Ramp 1", compound: "Compound A" },
  { code: "R2", name: "Ramp 2", compound: "Compound A" },
  { code: "R4", name: "Ramp 4", compound: "Compound B" },
];
const directions = [
  { value: "UP", title: "Up", icon: "up" },
  { value: "DOWN", title: "Down", icon: "down" },
] as const;
/**
 * Value and title are the same word, so the preselected "Wash" and "Protect" must match these
 * spellings exactly.
 */
const services = ["Wash", "Charge", "Protect"].map((title) => ({ value: title, title }));
/**
 * A function, so that each sample gets a model of its own and a choice in one does not show in
 * another. Index 2 is A12, taken from lanes itself and not a copy.
 */
const chosen = () => modelOf<Place | undefined>(lanes[2]);

export const choicePage: Page = {
  title: "Choices",
  content: () => [
    state("select: nothing chosen", select({ ...end, id: "select", label: "End position" })),
    state("chosen", select({ ...end, id: "chosen", label: "End position", data: chosen() })),
    state("disabled", select({ ...end, label: "End position", isEnabled: false })),
    state("read-only", select({ ...end, label: "End position", data: chosen(), readonly: true })),
    state(
      "hundreds to choose from",
      select({ ...end, id: "hundreds", label: "End position", items: hundreds }),
    ),
    state(
      "several",
      select({
        id: "several",
        label: "Fuel types",
        items: ["Electric", "Hybrid", "Diesel"],
        title: (name) => name,
        data: modelOf<string[] | undefined>(["Electric", "Hybrid"]),
        multiple: true,
      }),
    ),
    state(
      "radioList, selectionList",
      radioList({
        id: "radios",
        label: "Why?",
        items: reasons,
        title: "name",
        description: "time",
        data: modelOf<(typeof reasons)[number] | undefined>(reasons[0]),
      }),
    ),
    state(
      "multiSelectList with a search",
      multiSelectList({ id: "many", items: reasons, title: "name", search: true }),
    ),
    state("nothing to choose from", radioList({ items: [], title: "name" })),
    state(
      "groupedSelect",
      groupedSelect({
        id: "grouped",
        items: ramps,
        title: "name",
        // Ramps with the same returned text belong together: R1 and R2 under Compound A, R4 under
        // Compound B. The preselection takes indexes 0 and 2, one ramp from each group.
        group: ({ compound }) => compound,
        data: modelOf<typeof ramps | undefined>([ramps[0]!, ramps[2]!]),
      }),
    ),
    state(
      "segmentedButtons",
      segmentedButtons({
        id: "direction",
        label: "Counting direction",
        buttons: directions,
        data: modelOf<string | undefined>("UP"),
      }),
      segmentedButtons({
        label: "Counting direction",
        buttons: directions,
        data: modelOf<string | undefined>("UP"),
        isEnabled: false,
      }),
    ),
    state(
      "toggleButtons",
      toggleButtons({
        id: "services",
        label: "Additional services",
        buttons: services,
        data: modelOf<string[] | undefined>(["Wash", "Protect"]),
      }),
    ),
    state(
      "long words",
      select({
        label: "Voraussichtliche Endposition des Fahrzeugs",
        items: [{ code: "Fahrzeugbereitstellungsfläche", name: "Hafenumschlagsgesellschaft" }],
        title: "code",
        description: "name",
        data: modelOf<Place | undefined>({ code: "Fahrzeugbereitstellungsfläche", name: "" }),
      }),
      segmentedButtons({
        label: "Beladungsreihenfolge",
        buttons: ["Aufsteigend sortiert", "Absteigend sortiert", "Streckenabhängig"].map(
          (title) => ({
            value: title,
            title,
          }),
        ),
        data: modelOf<string | undefined>("Streckenabhängig"),
      }),
    ),
  ],
};
