/*
 * Shows lists and the kinds of row they can hold: plain, grouped, selectable, boxed, sortable and
 * in columns, along with single list items, cards and chips. A list takes its data and a listItem
 * function that turns one record into a view, so the same vehicles can look different from sample
 * to sample. Three vehicles are kept at module level to mark particular rows, which are found
 * again by key.
 */
import {
  actionListItem,
  badge,
  button,
  cardList,
  infoChips,
  list,
  listItem,
  modelOf,
  panel,
  paragraph,
  requestModel,
  row,
  sortableList,
  statusListItem,
  threeColumnListItem,
} from "#platform";
import { nothing, unanswered, type Vehicle, vehicles } from "../samples.ts";
import { type Page, state } from "../state.ts";

/**
 * A local name that allows the shorthand property in rows, menus and buttons, all of which share
 * this one action.
 */
const action = nothing;
/**
 * The assertion states that three vehicles come back, which the compiler would not know from an
 * array type. Asking for fewer would leave third undefined, and reading its key would then throw.
 */
const [first, second, third] = vehicles(3) as [Vehicle, Vehicle, Vehicle];
/**
 * The plain row for the samples whose subject is the list and not the row, namely the first load
 * and the empty list.
 */
const vehicleRow = ({ key, model }: Vehicle) => listItem({ title: key, shortText: model });

export const listPage: Page = {
  title: "Lists",
  // The first sample hands list a request model in place of an array, to show the time before data
  // arrives. The empty one still passes a row function, although there is no record to call it
  // with; its texts come from noDataInfo.
  content: () => [
    state(
      "list: first load",
      list({ data: requestModel<Vehicle[], []>(unanswered), listItem: vehicleRow }),
    ),
    state(
      "empty",
      list({
        data: [],
        listItem: vehicleRow,
        noDataInfo: {
          title: "No orders",
          subTitle: "New ones appear here by themselves.",
          icon: "order",
        },
      }),
    ),
    state(
      "grouped",
      list({
        data: vehicles(4),
        // Mixes record values with fixed text: a lane of "A12-7" would give the title "A12-7 →
        // R03-2", while the identifier and the tag are the same on each row.
        listItem: ({ key, model, due, lane }) =>
          listItem({
            identifier: "4711-0832",
            title: `${lane} → R03-2`,
            subTitle: key,
            shortText: model,
            timeInfo: due,
            tags: [{ value: "High priority", color: "orange" }],
            action,
          }),
        // The returned value is a key, not a caption; groupTitle and groupOrder both work with
        // that key.
        groupBy: ({ group }) => group,
        // Any key other than "LOAD" reads "Unload", so a third kind of group would need a case
        // here to get its own title.
        groupTitle: (key) => (key === "LOAD" ? "Load" : "Unload"),
        groupOrder: ["LOAD"],
      }),
    ),
    state(
      "selectable",
      list({
        data: vehicles(3),
        selectable: true,
        selectedItems: modelOf<Vehicle[] | undefined>([first]),
        // Compares keys instead of objects, because data and third come from separate calls to
        // vehicles. The row with the third key is disabled while the first vehicle is preselected,
        // so selected, free and disabled rows stand side by side.
        listItem: (vehicle) =>
          listItem({
            title: vehicle.key,
            shortText: vehicle.model,
            isEnabled: vehicle.key !== third.key,
          }),
      }),
    ),
    state(
      "boxes, with buttons",
      list({
        data: vehicles(3),
        boxes: true,
        // Only the box with the first key gets the green head and the check badge. For the others
        // color is undefined and badge is false, the result of the && expression, so the header
        // has to accept both as "none".
        listItem: ({ key, model }) =>
          panel({
            header: {
              title: model,
              color: key === first.key ? "green" : undefined,
              badge: key === first.key && badge({ color: "green", value: "", icon: "check" }),
            },
            width: "236px",
            content: paragraph({ text: key }),
            footer: row({
              content: [
                button({ id: "check", icon: "check", action }),
                button({ id: "problem", icon: "warning", action }),
              ],
            }),
          }),
      }),
    ),
    state(
      "one choice, and a tap of its own",
      list({
        data: vehicles(2),
        selectable: "single",
        // The row brings an action although the list is selectable, so choosing a row and tapping
        // it have to remain two different things.
        listItem: ({ key, model }) => listItem({ title: key, shortText: model, action }),
      }),
    ),
    state(
      "listItem: icon, unread, highlighted",
      listItem({
        title: "Customs hold",
        shortText: "Since 12 March",
        icon: { glyph: "hold", color: "red" },
        readState: "UNREAD",
        highlightColor: "red",
        action,
      }),
      listItem({
        title: "Quality hold",
        shortText: "Released",
        icon: { glyph: "check", color: "green" },
        highlightColor: "green",
        action,
      }),
    ),
    state(
      "a tap and a context menu, apart",
      listItem({
        id: "with-menu",
        title: second.key,
        shortText: second.model,
        contextMenu: {
          title: "Vehicle",
          actions: [
            { id: "change-position", label: "Change end position", action },
            {
              label: "Wait",
              isEnabled: false,
              disabledDescription: "No waiting reason is set up",
              action,
            },
            { label: "Cancel order", destructive: true, action },
          ],
        },
        action,
      }),
    ),
    state("without action", listItem({ title: "Unloading at Ramp 4", subTitle: "8 x vehicle" })),
    state(
      "actionListItem",
      actionListItem({
        title: "Set tyre pressure",
        shortText: "Workshop 2",
        timeInfo: "10 min",
        actions: [
          { id: "start", label: "Start", icon: "play", action },
          { id: "complete", label: "Complete", icon: "check", isEnabled: false, action },
        ],
      }),
    ),
    state(
      "threeColumnListItem",
      list({
        data: vehicles(2),
        // The index doubles as a switch: 0 is falsy and gives "Action in progress", 1 gives
        // "Called". The same number goes to highlighted, so the two rows also differ there.
        listItem: ({ due }, index) =>
          threeColumnListItem({
            titleLeft: { text: "HB KN 4821" },
            subtitleLeft: { text: "Nordkai Transport" },
            titleCenter: { value: index ? "Called" : "Action in progress", color: "green" },
            subtitleCenter: { text: "Ramp 4" },
            titleRight: { text: due },
            subtitleRight: { text: "4711-0832", monospace: true },
            titleIcon: "priority",
            subtitleIcon: "clock",
            highlighted: index,
            highlightColor: "orange",
            action,
          }),
      }),
    ),
    state(
      "statusListItem",
      statusListItem({
        title: "Delivery inspection",
        description: "Passed",
        statusIcon: { glyph: "check", color: "green" },
        action,
      }),
      statusListItem({
        title: "Battery check",
        description: "Open",
        statusIcon: { glyph: "clock", color: "light-grey" },
        action,
      }),
    ),
    state(
      "sortableList",
      sortableList({
        id: "wagons",
        data: modelOf([
          { id: "1", title: "Wagon 1", items: vehicles(2) },
          { id: "2", title: "Wagon 2", items: [third] },
          { id: "3", title: "Wagon 3", items: [] },
        ]),
        // The index counts from zero and the label from one, so index 0 reads "Slot 1". The slot
        // comes from the index passed in, not from the vehicle. The groups hold two vehicles, one
        // and none, which includes an empty wagon as a place to drop into.
        listItem: ({ key }, index) => listItem({ identifier: `Slot ${index + 1}`, title: key }),
      }),
    ),
    state(
      "cardList",
      cardList({
        cards: [
          {
            title: "Deliveries called",
            subtitle: "Ramp 4",
            additionalInfo: "Oldest since 25 minutes",
            icon: { glyph: "truck", color: "orange" },
          },
        ],
      }),
    ),
    state(
      "infoChips",
      infoChips({
        chips: [
          { title: "HB KN 4821", subtitle: "in 12 Min", icon: { glyph: "truck", color: "green" } },
        ],
      }),
    ),
  ],
};
