import { useLayoutEffect, useRef } from "preact/hooks";
import { textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import type * as view from "../views/containers.ts";
import { openTab, openTabOf, tabFooterOf, tabsOf } from "../views/containers.ts";
import { part, type ResolvedControl } from "../views/resolve.ts";
import { pressable } from "./buttons.tsx";
import { type Drawing, drawAll } from "./draw.tsx";
import { classes, colorClass, IconOf } from "./icon.tsx";
import { words } from "./words.tsx";

/** The words of the view as classes and, where they are free, as styles. */
function layoutOf({ options }: ResolvedControl<view.ContainerOptions>, kind: string) {
  const { justify, align, noWrap, fullsize, flex, padded, paddedItems, scaleItems } = options;
  const style = {
    ...(justify && { justifyContent: justify }),
    ...(align && { alignItems: align }),
    ...(flex && { flex }),
  };
  return {
    class: classes(
      kind,
      noWrap && "nowrap",
      fullsize && "full",
      padded && "padded",
      paddedItems === false && "close",
      scaleItems && "even",
      (justify || align) && "placed",
    ),
    ...(Object.keys(style).length > 0 && { style }),
    "data-id": options.id,
  };
}
const container =
  (kind: string): Drawing<typeof view.row> =>
  ({ control }) => <div {...layoutOf(control, kind)}>{drawAll(control.inside("content"))}</div>;

const StickyTop: Drawing<typeof view.stickyTopLayout> = ({ control }) => {
  const top = control.inside("top");
  return (
    <>
      {top.length > 0 && (
        <div class="sticky" data-id={control.id}>
          {drawAll(top)}
        </div>
      )}
      {drawAll(control.inside("content"))}
    </>
  );
};

const TitledSection: Drawing<typeof view.titledSection> = ({ control }) => {
  const title = control.text("title");
  return (
    <section class="panel part" data-id={control.id}>
      {title && <h3>{words(title)}</h3>}
      <div class="column">{drawAll(control.inside("content"))}</div>
    </section>
  );
};

const Panel: Drawing<typeof view.panel> = ({ control }) => {
  const { width, flex, action } = control.options;
  const header = control.get("header") || {};
  const { title, color, icon } = header;
  // One that may get a colour and a badge keeps the room for them: a tap moves nothing.
  const plain = "badge" in header && "plain";
  const shown = words(textOf(title));
  const badges = control.inside("badge");
  const hasHeader = shown || icon || badges.length > 0;
  return (
    <section
      class="panel"
      data-id={control.id}
      data-inactive={control.get("inactive") ? "" : undefined}
      style={{ inlineSize: width, flex: flex ?? (width && "none") }}
    >
      {hasHeader && (
        <h3 class={colorClass(read(color)) || plain || undefined}>
          <IconOf icon={icon} />
          {action ? (
            <button {...pressable(control)} class="into">
              {shown}
            </button>
          ) : (
            shown
          )}
          {drawAll(badges)}
        </h3>
      )}
      <div class="column">{drawAll(control.inside("content"))}</div>
      {drawAll(control.inside("footer"))}
    </section>
  );
};

const TabView: Drawing<typeof view.tabView> = ({ control }) => {
  const open = openTabOf(control);
  // The page has a place of its own for that footer.
  const isOnPage = part(control.surface, "content").some(({ path }) => path === control.path);
  const bar = useRef<HTMLDivElement>(null);
  const shown = useRef(open?.place);
  useLayoutEffect(() => {
    // Another tab begins at its top, however far the one before was scrolled.
    if (shown.current !== open?.place) bar.current?.closest(".body")?.scrollTo(0, 0);
    shown.current = open?.place;
  }, [open?.place]);
  if (!open) return null;
  return (
    <>
      <div ref={bar} class="tabs" role="tablist" data-id={control.id}>
        {tabsOf(control).map((tab) => {
          const count = textOf(tab.count);
          return (
            <button
              key={tab.place}
              type="button"
              role="tab"
              data-id={tab.id}
              aria-selected={tab.place === open.place}
              onClick={() => openTab(control, tab)}
            >
              {words(textOf(tab.title))} {count && <i class="count">{count}</i>}
            </button>
          );
        })}
      </div>
      {drawAll(control.inside(open.place))}
      {!isOnPage && drawAll(tabFooterOf(control))}
    </>
  );
};

export const containerDrawings = {
  column: container("column"),
  row: container("row"),
  sideBySideColumns: container("sides"),
  stickyTopLayout: StickyTop,
  titledSection: TitledSection,
  panel: Panel,
  tabView: TabView,
};
