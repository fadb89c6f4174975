import { type ComponentChildren, Fragment } from "preact";
import type { Nothing } from "../actions/step.ts";
import { holdsBack } from "../dialogs/news.ts";
import { textOf } from "../models/bound.ts";
import type { Icon, IconSource } from "../views/icons.ts";
import {
  type ActionListItemOptions,
  type actionListItem,
  type Cell,
  type ListItemOptions,
  type statusListItem,
  type Tick,
  type threeColumnListItem,
  tick,
  tickOf,
} from "../views/lists.ts";
import { openMenuAt, type ResolvedControl } from "../views/resolve.ts";
import { IconOnly, pressable } from "./buttons.tsx";
import { TagOf, tagsIn } from "./display.tsx";
import type { Drawing, Drawings } from "./draw.tsx";
import { classes, colorClass, IconOf, Sign } from "./icon.tsx";
import { useRedraw } from "./inputs/typing.ts";
import { Grip, isSortable, sortingClass } from "./sortable.tsx";
import { words } from "./words.tsx";

/** No kind has them all. */
type Row = ResolvedControl<ActionListItemOptions>;

// ---- The frame of a row: tick, tap and further actions, each apart from the others

/** Beside a tap of its own a tick needs room for a glove; else the whole row takes it. */
function TickBox({ row, found }: { row: Row; found: Tick }) {
  const redraw = useRedraw();
  const Room = row.options.action ? "label" : Fragment;
  return (
    <Room>
      <input
        type={found.kind === "single" ? "radio" : "checkbox"}
        checked={found.isOn}
        disabled={!found.isEnabled}
        aria-label={row.text("title")}
        onChange={() => {
          if (!holdsBack(row)) tick(row);
          redraw();
        }}
      />
    </Room>
  );
}
const MoreButton = ({ control }: { control: ResolvedControl }) => (
  <button
    type="button"
    class="ico"
    aria-label={textOf("bxl.more")}
    onClick={(event) => {
      event.preventDefault(); // in a row that can be ticked
      if (!holdsBack(control)) openMenuAt(control.surface, control.path);
    }}
  >
    <Sign glyph="more" />
  </button>
);

function rowClass(control: Row) {
  const state = control.get("readState");
  const color = control.get("highlightColor");
  const isMarked =
    control.options.highlighted === undefined ? !!color : !!control.get("highlighted");
  return classes(
    "item",
    isMarked && `mark ${colorClass(color || "blue")}`,
    (state === "UNREAD" || state === "UNREAD_MANDATORY") && "new",
    sortingClass(control),
  );
}

const further = ["actions", "rightAction", "leftSwipeAction", "contextMenu"] as const;
/** Most rows have no further actions, and then nobody looks for them. */
function furtherOf(control: Row) {
  if (!further.some((option) => control.options[option])) return { actions: [], hasMenu: false };
  const visible = (place: string) => control.inside(place).filter((one) => !one.isHidden);
  return { actions: visible("actions"), hasMenu: visible("menu").length > 0 };
}

interface RowProps {
  control: Row;
  /** Before the texts. */
  lead?: ComponentChildren;
  /** The texts, which take the tap. */
  texts: ComponentChildren;
  textClass?: string;
  /** After the texts. */
  end?: ComponentChildren;
}
/** Called, not mounted: hundreds of rows are drawn at once, and each component costs. */
export function drawRow({ control, lead, texts, textClass, end }: RowProps) {
  const found = tickOf(control);
  const hasAction = !!control.options.action;
  const { actions, hasMenu } = furtherOf(control);
  const name = rowClass(control);
  if (hasAction && !found && !actions.length && !hasMenu && !isSortable(control))
    return (
      <button {...pressable(control)} class={name} aria-current={control.options.isCurrent}>
        {lead}
        <span class={textClass}>{texts}</span>
        {end}
      </button>
    );
  const Frame = found && !hasAction ? "label" : "div";
  return (
    <Frame class={name} data-id={control.id}>
      {found && <TickBox row={control} found={found} />}
      {lead}
      {hasAction ? (
        <button {...pressable(control)} data-id={undefined} class={classes("into", textClass)}>
          {texts}
        </button>
      ) : (
        <span class={textClass}>{texts}</span>
      )}
      {end}
      {actions.map((one) => (
        <IconOnly key={one.path} control={one} />
      ))}
      {hasMenu && <MoreButton control={control} />}
      {isSortable(control) && <Grip row={control} />}
    </Frame>
  );
}

// ---- One text below the other

/** The time comes first, to stand beside the first line alone: the others have all of the row. */
export function textsOf(control: Row) {
  const line = (name: keyof ActionListItemOptions) => words(control.text(name));
  const [identifier, title, subTitle] = [line("identifier"), line("title"), line("subTitle")];
  const [short, long] = [line("shortText") || line("description"), line("longText")];
  const time = control.text("timeInfo");
  const tags = tagsIn(control.get("tags"));
  return [
    !!time && <time>{words(time)}</time>,
    !!identifier && <small>{identifier}</small>,
    !!title && <b>{title}</b>,
    !!subTitle && <span>{subTitle}</span>,
    !!short && <small>{short}</small>,
    !!long && <small>{long}</small>,
    ...tags.map(TagOf),
  ];
}
export function countOf(control: Row) {
  const quantity = control.text("quantity");
  return !!quantity && <i class="count">{quantity}</i>;
}
const iconsOf = (icon: ListItemOptions["icon"]) =>
  Array.isArray(icon) ? (
    <span class="icons">{icon.map((one: Icon) => IconOf({ icon: one }))}</span>
  ) : (
    IconOf({ icon: icon as IconSource })
  );

const ListItem: Drawing<typeof actionListItem> = ({ control }) =>
  drawRow({
    control,
    lead: iconsOf(control.options.icon),
    texts: textsOf(control),
    end: countOf(control),
  });
const StatusListItem: Drawing<typeof statusListItem> = ({ control }) =>
  drawRow({
    control,
    lead: IconOf({ icon: control.options.statusIcon }),
    texts: textsOf(control),
  });

// ---- Two lines of three cells

function drawCell(cell: Cell | Nothing, isTitle: boolean) {
  if (cell && "value" in cell && textOf(cell.value)) return TagOf(cell);
  const Text = isTitle ? "b" : "span";
  const text = cell && "text" in cell ? cell : undefined;
  return (
    <Text data-id={text?.id} class={text?.monospace ? "mono" : undefined}>
      {words(textOf(text?.text))}
    </Text>
  );
}
const lines = [
  ["titleLeft", "titleCenter", "titleRight"],
  ["subtitleLeft", "subtitleCenter", "subtitleRight"],
] as const;

const ThreeColumnListItem: Drawing<typeof threeColumnListItem> = ({ control }) => {
  const { titleIcon, subtitleIcon } = control.options;
  return drawRow({
    control,
    textClass: "three",
    texts: lines.flatMap((names, line) => [
      ...names.map((name) => drawCell(control.get(name), line === 0)),
      <i key={`icon ${line}`}>{IconOf({ icon: line ? subtitleIcon : titleIcon })}</i>,
    ]),
  });
};

export const rowDrawings: Drawings = {
  listItem: ListItem,
  actionListItem: ListItem,
  statusListItem: StatusListItem,
  threeColumnListItem: ThreeColumnListItem,
};
