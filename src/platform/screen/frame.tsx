import type { ComponentChildren, RefObject } from "preact";
import { useEffect, useLayoutEffect, useRef } from "preact/hooks";
import { app } from "../app.ts";
import { menuButton, refreshButton, submitForm, wayBack } from "../dialogs/frame.ts";
import { dismissPopover, goBack } from "../dialogs/input.ts";
import { nameBeside } from "../dialogs/popovers.ts";
import type { Surface } from "../dialogs/surface.ts";
import { text, textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import { waitingHere } from "../offline/offline-session.ts";
import { tabFooterOf } from "../views/containers.ts";
import type { Glyph } from "../views/icons.ts";
import {
  emptyPageText,
  menuOf,
  openMenuAt,
  openMenuOf,
  part,
  type ResolvedControl,
  type ViewPart,
} from "../views/resolve.ts";
import { Entries, IconOnly } from "./buttons.tsx";
import { draw, drawAll, useWhileInFront } from "./draw.tsx";
import { markDrawn } from "./drawn.ts";
import { FirstInvalid } from "./first-invalid.tsx";
import { classes, colorClass, Sign } from "./icon.tsx";
import { usePull } from "./pull.ts";
import { Sheet } from "./sheet.tsx";
import { Toasts } from "./toasts.tsx";
import { saysNothing, words } from "./words.tsx";

// ---- Header

interface HeadButtonProps {
  glyph: Glyph;
  label: string;
  class?: string;
  onClick(): void;
}
const HeadButton = ({ glyph, label, class: kind, onClick }: HeadButtonProps) => (
  <button type="button" class={classes("ico", kind)} aria-label={textOf(label)} onClick={onClick}>
    <Sign glyph={glyph} />
  </button>
);

/** In the header an icon stands for its label. */
const headParts = (surface: Surface, name: ViewPart) =>
  part(surface, name).map((control) =>
    control.options.icon && !control.isHidden ? (
      <IconOnly key={control.path} control={control} />
    ) : (
      draw(control)
    ),
  );

function Ribbon({ surface }: { surface: Surface }) {
  const ribbon = read(surface.view.header.ribbon);
  if (!ribbon) return null;
  const [title, description] = [textOf(ribbon.title), textOf(ribbon.description)];
  if (saysNothing(title) && saysNothing(description)) return null;
  const { monospaced = {} } = ribbon;
  return (
    <p class={classes("ribbon", colorClass(read(ribbon.color) || "neutral"))}>
      {title && <b class={classes(monospaced.title && "mono")}>{words(title)}</b>}{" "}
      {description && (
        <span class={classes(monospaced.description && "mono")}>{words(description)}</span>
      )}
    </p>
  );
}

/** What is shown as done may be known to this device alone. In the line of the subtitle it moves nothing. */
function OfflineMark({ waiting }: { waiting: number }) {
  return (
    <b class="tag c-dark-red">
      {textOf("zib.mainmenu.tags.offline")}
      {waiting > 0 && (
        <span role="img" aria-label={textOf(text("bxl.keptCommandsLeft", waiting))}>
          {` +${waiting}`}
        </span>
      )}
    </b>
  );
}

function Header({ surface, isTop }: { surface: Surface; isTop: boolean }) {
  const { title, subTitle } = surface.view.header;
  const below = textOf(subTitle);
  const waiting = waitingHere();
  const back = wayBack(surface);
  const menu = menuButton(surface);
  const refresh = refreshButton(surface);
  const hasTools = part(surface, "right").some((control) => !control.isHidden);
  return (
    <header
      class={classes("head", hasTools && "crowded")}
      aria-busy={refresh?.isWaiting || undefined}
    >
      {back && (
        <HeadButton
          glyph={back === "back" ? "back" : "close"}
          label={back}
          class="leads"
          onClick={goBack}
        />
      )}
      {!back && menu && <IconOnly control={menu} class="leads" />}
      {headParts(surface, "left")}
      <div class="title">
        <h1 tabIndex={-1}>
          {words(textOf(title))}{" "}
          {(below || waiting !== undefined) && (
            <small>
              {words(below)} {waiting !== undefined && <OfflineMark waiting={waiting} />}
            </small>
          )}
        </h1>
        {isTop && <Toasts />}
      </div>
      <div class="tools">
        {headParts(surface, "right")}
        {refresh && <IconOnly control={refresh} class="roomy" />}
        {(menuOf(surface) || refresh) && (
          <HeadButton
            glyph="more"
            label="bxl.more"
            class={menuOf(surface) ? undefined : "narrow"}
            onClick={() => openMenuAt(surface, "menu")}
          />
        )}
      </div>
      <Ribbon surface={surface} />
    </header>
  );
}

// ---- Sheets of a dialog or popover

/** The entries of a context menu. */
function OpenMenu({ surface }: { surface: Surface }) {
  const open = openMenuOf(surface);
  if (!open) return null;
  const refresh = surface.openMenu.value?.path === "menu" ? refreshButton(surface) : undefined;
  const close = () => {
    surface.openMenu.value = undefined;
  };
  const { title, description } = open.menu ?? {};
  return (
    <Sheet label={textOf(title) || textOf("bxl.more")} onDismiss={close}>
      <SheetHead title={textOf(title)} description={textOf(description)} />
      <div class="body">
        <Entries controls={[...open.entries, ...(refresh ? [refresh] : [])]} />
      </div>
    </Sheet>
  );
}

interface SheetHeadProps {
  /** The record that it is about. */
  name?: string;
  title: string;
  description: string;
}
const SheetHead = ({ name, title, description }: SheetHeadProps) =>
  name || title || description ? (
    <header>
      {name && <small>{words(name)}</small>}
      {title && <h2>{words(title)}</h2>}
      {description && <p>{words(description)}</p>}
    </header>
  ) : null;

/** What can be done on a tab stays under the thumb, however long its list is, and messages keep off it. */
const tabFooters = (surface: Surface) =>
  part(surface, "content").flatMap((control) =>
    control.kind.name === "tabView" ? tabFooterOf(control as ResolvedControl<never>) : [],
  );

/** An `actionBar` draws its own footer; whatever else stands there gets one. A row there is that bar itself. */
const Footer = ({ surface }: { surface: Surface }) =>
  useWhileInFront(surface, () => {
    const controls = [...tabFooters(surface), ...part(surface, "footer")]
      .flatMap((control) => (control.kind.name === "row" ? control.inside("content") : control))
      .filter((control) => !control.isHidden);
    const bars = controls.filter(({ kind }) => kind.name === "actionBar");
    const others = controls.filter((control) => !bars.includes(control));
    return (
      <>
        {others.length > 0 && <footer class="bar">{drawAll(others)}</footer>}
        {drawAll(bars)}
      </>
    );
  });

// ---- Dialogs

const NothingYet = ({ surface }: { surface: Surface }) =>
  useWhileInFront(surface, () => {
    const text = emptyPageText(surface);
    return text ? <p class="empty">{text}</p> : null;
  });

function Body({ surface }: { surface: Surface }) {
  const body = useRef<HTMLElement>(null);
  usePull(body, () => refreshButton(surface));
  return useWhileInFront(surface, () => (
    <main class="body" ref={body}>
      {drawAll(part(surface, "content"))}
      <NothingYet surface={surface} />
    </main>
  ));
}

const isTextField = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && !["checkbox", "radio"].includes(target.type);

/** Enter in a text field presses the button that the dialog names for it; a user's name leads on to the password. */
const Form = ({ surface, children, form, ...more }: FormProps) => (
  <form
    ref={form}
    {...more}
    onSubmit={(event) => event.preventDefault()}
    onKeyDown={(event) => {
      if (event.key !== "Enter" || event.defaultPrevented || !isTextField(event.target)) return;
      event.preventDefault(); // or it presses the button that has the focus next
      const secret = event.currentTarget.querySelector<HTMLInputElement>("[type=password]");
      if (secret && !secret.value) secret.focus();
      else submitForm(surface);
    }}
  >
    {children}
    <FirstInvalid surface={surface} />
  </form>
);
interface FormProps {
  surface: Surface;
  form?: RefObject<HTMLFormElement | null>;
  class: string;
  hidden?: boolean;
  "data-dialog"?: string;
  children: ComponentChildren;
}

/** A dialog that opens has the focus, or a voice would go on reading the one before; on return it is where it was. */
function useFocus(form: RefObject<HTMLFormElement | null>, isTop: boolean) {
  const last = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    const element = form.current!;
    const note = ({ target }: FocusEvent) => {
      last.current = target as HTMLElement;
    };
    element.addEventListener("focusin", note);
    return () => element.removeEventListener("focusin", note);
  }, [form]);
  // Once it can be seen: to give the focus, the browser has to lay out the page.
  useEffect(() => {
    if (!isTop || form.current!.contains(document.activeElement)) return;
    const before = last.current?.isConnected ? last.current : undefined;
    (before ?? form.current!.querySelector("h1"))?.focus({ preventScroll: true });
  }, [form, isTop]);
}

interface DialogProps {
  surface: Surface;
  isFront: boolean;
  /** Nothing lies above it. */
  isTop: boolean;
}
function Dialog({ surface, isFront, isTop }: DialogProps) {
  const form = useRef<HTMLFormElement>(null);
  const { id, backgroundImage } = surface.view;
  useFocus(form, isTop);
  useLayoutEffect(() => {
    markDrawn(surface);
  }, [surface]);
  return (
    <Form
      form={form}
      surface={surface}
      class={backgroundImage ? "view signin" : "view"}
      data-dialog={id}
      hidden={!isFront}
    >
      {backgroundImage ? (
        <header class="brand">
          <img src={backgroundImage} alt="" />
          <h1 tabIndex={-1}>{textOf(surface.view.header.title)}</h1>
          {isTop && <Toasts />}
        </header>
      ) : (
        <Header surface={surface} isTop={isTop} />
      )}
      <Body surface={surface} />
      <Footer surface={surface} />
      {isFront && <OpenMenu surface={surface} />}
    </Form>
  );
}

function Popover({ surface, isTop }: { surface: Surface; isTop: boolean }) {
  const { title, description } = surface.view.header;
  const dismiss = () => dismissPopover(surface);
  if (surface.view.isMenu) return <SideMenu surface={surface} onDismiss={dismiss} />;
  return (
    <Sheet
      isTop={isTop}
      isBeside={surface.isAnywhere}
      label={textOf(title)}
      data-dialog={surface.view.id || undefined}
      onDismiss={dismiss}
    >
      <Form surface={surface} class="form">
        <SheetHead
          name={nameBeside(surface)}
          title={textOf(title)}
          description={textOf(description)}
        />
        <div class="body">{drawAll(part(surface, "content"))}</div>
        <Footer surface={surface} />
      </Form>
      <OpenMenu surface={surface} />
    </Sheet>
  );
}

function SideMenu({ surface, onDismiss }: { surface: Surface; onDismiss(): void }) {
  const { title, description } = surface.view.header;
  return (
    <Sheet class="menu" label={textOf(title)} data-dialog={surface.view.id} onDismiss={onDismiss}>
      <header>
        <div>
          <h2>{textOf(title)}</h2>
          <p>{textOf(description)}</p>
          {drawAll(part(surface, "left"))}
        </div>
        {headParts(surface, "right")}
      </header>
      {drawAll(part(surface, "content"))}
      {drawAll(part(surface, "footer"))}
    </Sheet>
  );
}

// ---- All of it

const ids = new WeakMap<Surface, number>();
let lastId = 0;
function keyOf(surface: Surface) {
  const found = ids.get(surface) ?? ++lastId;
  ids.set(surface, found);
  return found;
}

/** What has the focus loses it before its dialog goes: afterwards the browser would lay out the half-built page for it. */
function useFreeFocus(front: Surface | undefined) {
  const last = useRef(front);
  if (last.current !== front) (document.activeElement as HTMLElement | null)?.blur();
  last.current = front;
}

/** What was chosen from a menu has left the screen, and no button of its own tells that its answer is on the way. */
const isOutOfSight = ({ path, surface }: ResolvedControl) =>
  surface.hasGone || /(^|\/)menu\//.test(path);

function RunningLine() {
  void [app.lastPress.value, app.popovers.value]; // another run has begun, or asks the user
  const isLocked = app.locks.value > 0;
  const isAtWork = [...app.runs].some(
    ({ control, isWorking }) => isWorking && control?.busy.value && isOutOfSight(control),
  );
  if (!isLocked && !isAtWork) return null;
  return <div class={classes("running", isLocked && "locked")} aria-busy="true" />;
}

export function Screen() {
  const stack = app.stack.value;
  const front = stack.at(-1);
  useFreeFocus(front);
  const popovers = app.popovers.value.filter(({ under }) => under === front);
  return (
    <>
      {stack.map((surface) => (
        <Dialog
          key={keyOf(surface)}
          surface={surface}
          isFront={surface === front}
          isTop={surface === front && !popovers.length}
        />
      ))}
      {popovers.map((popover) => (
        <Popover key={keyOf(popover)} surface={popover} isTop={popover === popovers.at(-1)} />
      ))}
      <RunningLine />
    </>
  );
}
