import type { card, cardList } from "../views/display.ts";
import { pressable } from "./buttons.tsx";
import { type Drawing, drawAll } from "./draw.tsx";
import { classes, colorClass, IconOf } from "./icon.tsx";
import { countOf, textsOf } from "./rows.tsx";

const Card: Drawing<typeof card> = ({ control }) => {
  const { icon, action } = control.options;
  const color = control.get("highlightColor");
  const footer = control.inside("footer");
  const content = control.inside("content");
  const name = classes("item", color && `mark ${colorClass(color)}`, content.length > 0 && "whole");
  const inner = (
    <>
      <IconOf icon={icon} />
      <span>{textsOf(control)}</span>
      {countOf(control)}
    </>
  );
  if (action && !footer.length && !content.length)
    return (
      <button {...pressable(control)} class="card">
        <span class={name}>{inner}</span>
      </button>
    );
  return (
    <div class="card" data-id={control.id}>
      {action ? (
        <button {...pressable(control)} data-id={undefined} class={name}>
          {inner}
        </button>
      ) : (
        <div class={name}>{inner}</div>
      )}
      {content.length > 0 && <div class="column">{drawAll(content)}</div>}
      {drawAll(footer)}
    </div>
  );
};

const CardList: Drawing<typeof cardList> = ({ control }) => (
  <div class="column" data-id={control.id}>
    {drawAll(control.inside("cards"))}
  </div>
);

export const cardDrawings = {
  card: Card,
  headerCard: Card,
  titleBlock: Card,
  cardList: CardList,
};
