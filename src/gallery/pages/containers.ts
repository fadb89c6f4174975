/*
 * Shows the layout containers, filled with small controls from the same platform so that the
 * arrangement is what stands out. Containers take other views as content, and nest: a titled
 * section holds a row, which holds output fields. Two small helpers build the repeated fillings.
 */
import {
  button,
  column,
  list,
  listItem,
  outputField,
  paragraph,
  row,
  searchField,
  sideBySideColumns,
  splitLayout,
  stickyTopLayout,
  tabView,
  textInput,
  titledSection,
} from "#platform";
import { nothing as action, type Vehicle, vehicles } from "../samples.ts";
import { type Page, state } from "../state.ts";

/**
 * Takes the whole vehicle but shows two of its properties; passed to list by reference, which
 * calls it for the rows.
 */
const vehicleRow = ({ key, model }: Vehicle) => listItem({ title: key, shortText: model });
const field = (label: string, value: string) => outputField({ label, value });

export const containerPage: Page = {
  title: "Containers",
  // The two rows differ in their options: the first leaves wrapping at its default, the second
  // sets noWrap and scaleItems with one button fewer. In the tab sample the count of 4 is written
  // apart from vehicles(4), so the two numbers have to be changed together.
  content: () => [
    state(
      "row shares the width and wraps when it must",
      row({
        content: ["Deck", "Section", "Slot"].map((label) => button({ label, action })),
      }),
      row({
        noWrap: true,
        scaleItems: true,
        content: ["Deck", "Section"].map((label) => button({ label, action })),
      }),
    ),
    state(
      "sideBySideColumns",
      sideBySideColumns({
        content: [
          column({ content: [field("Train", "DGS 48213"), field("Departure", "17:20")] }),
          column({ content: [field("Wagon", "3780 4361 208-5"), field("Deck", "Upper")] }),
        ],
      }),
    ),
    state(
      "titledSection",
      titledSection({
        title: "Transport details",
        content: row({ content: [field("Train", "DGS 48213"), field("Departure", "17:20")] }),
      }),
    ),
    state(
      "stickyTopLayout: the top stays",
      stickyTopLayout({
        fixedContentTop: searchField({ placeholder: "Filter" }),
        content: paragraph({ text: "The content scrolls below." }),
      }),
    ),
    state(
      "splitLayout",
      splitLayout({
        fixedContentTop: field("Weather", "Rain"),
        content: paragraph({ text: "The content scrolls below." }),
      }),
    ),
    state(
      "tabView",
      tabView({
        id: "tabs",
        tabs: [
          { id: "details", title: "Details", content: textInput({ id: "note", label: "Remark" }) },
          {
            id: "vehicles",
            title: "Vehicles",
            count: 4,
            content: list({ data: vehicles(4), listItem: vehicleRow }),
          },
          { id: "damages", title: "Damages", count: 0, content: paragraph({ text: "None" }) },
          { id: "damages", title: "Attachments", content: paragraph({ text: "None yet" }) },
        ],
      }),
    ),
  ],
};
