import { app } from "../app.ts";
import { goBack } from "../dialogs/input.ts";
import { endPopover, type Surface } from "../dialogs/surface.ts";
import { textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import { part } from "../views/resolve.ts";
import { DrawAll } from "./draw.tsx";
import { classes, colorClass, Sign } from "./icon.tsx";
import { Sheet } from "./sheet.tsx";
import { Toasts } from "./toasts.tsx";
import { words } from "./words.tsx";

function Header({ surface }: { surface: Surface }) {
  const { title, subTitle } = surface.view.header;
  const ribbon = read(surface.view.header.ribbon) || undefined;
  const below = textOf(subTitle);
  return (
    <header class="head">
      {app.stack.value.length > 1 && (
        <button type="button" class="ico" aria-label={textOf("back")} onClick={goBack}>
          <Sign glyph="back" />
        </button>
      )}
      <DrawAll controls={part(surface, "left")} />
      <h1>
        {words(textOf(title))} {below && <small>{words(below)}</small>}
      </h1>
      <DrawAll controls={part(surface, "right")} />
      {ribbon && (
        <p class={classes("ribbon", colorClass(read(ribbon.color)))}>
          <b>{words(textOf(ribbon.title))}</b> <span>{words(textOf(ribbon.description))}</span>
        </p>
      )}
    </header>
  );
}

function Dialog({ surface }: { surface: Surface }) {
  return (
    <div class="view" data-dialog={surface.view.id}>
      <Header surface={surface} />
      <main class="body">
        <DrawAll controls={part(surface, "content")} />
      </main>
      <DrawAll controls={part(surface, "footer")} />
    </div>
  );
}

function Popover({ surface, isTop }: { surface: Surface; isTop: boolean }) {
  const { title, description } = surface.view.header;
  const below = textOf(description);
  return (
    <Sheet isTop={isTop} data-dialog={surface.view.id} onDismiss={() => endPopover(surface, false)}>
      <header>
        <h2>{words(textOf(title))}</h2>
        {below && <p>{words(below)}</p>}
      </header>
      <div class="body">
        <DrawAll controls={part(surface, "content")} />
      </div>
      <DrawAll controls={part(surface, "footer")} />
    </Sheet>
  );
}

const ids = new WeakMap<Surface, number>();
let lastId = 0;
function keyOf(surface: Surface) {
  const found = ids.get(surface) ?? ++lastId;
  ids.set(surface, found);
  return found;
}

export function Screen() {
  const front = app.stack.value.at(-1);
  const popovers = app.popovers.value.filter(({ under }) => under === front);
  return (
    <>
      {front && <Dialog key={keyOf(front)} surface={front} />}
      {popovers.map((popover) => (
        <Popover key={keyOf(popover)} surface={popover} isTop={popover === popovers.at(-1)} />
      ))}
      {!popovers.length && <Toasts />}
    </>
  );
}
