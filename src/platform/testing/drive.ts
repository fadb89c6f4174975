// Acts as a user does, without a browser, on the same resolved view that is drawn.
import { turn } from "../actions/runs.ts";
import { type Action, does, type Nothing } from "../actions/step.ts";
import { App, app, type DeviceStorage, install, type Sound, type Surroundings } from "../app.ts";
import { patient } from "../clock.ts";
import { setReachable } from "../device/connection.ts";
import { type DeviceServices, type GpsPosition, noServices } from "../device/services.ts";
import { menuButton, refreshButton } from "../dialogs/frame.ts";
import { endTouch, touch } from "../dialogs/gestures.ts";
import {
  enter,
  goBack,
  press,
  setForeground,
  startInput,
  tapOn,
  typeInto,
  update,
} from "../dialogs/input.ts";
import { arriving, type Dialog, openDialog } from "../dialogs/navigation.ts";
import { nameBeside } from "../dialogs/popovers.ts";
import { scan } from "../dialogs/queue.ts";
import { beginSession, type RoleAccessItem, roleAccessItemsModel } from "../dialogs/session.ts";
import type { AppDefinition } from "../dialogs/start-up.ts";
import { begin, closeFrom, frontDialog, topPopover, topSurface } from "../dialogs/surface.ts";
import { textOf } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { readDevice } from "../models/stored-values.ts";
import { MemoryStore } from "../offline/memory-store.ts";
import { useOfflineWork } from "../offline/offline-work.ts";
import { type Catalogue, translate } from "../texts/translate.ts";
import { countsEachTime } from "../views/buttons.ts";
import { openTab, tabsOf } from "../views/containers.ts";
import { tick } from "../views/lists.ts";
import { controlsOf, openMenuAt, openMenuOf, type ResolvedControl } from "../views/resolve.ts";
import { bareDefinition } from "./bare-definition.ts";

/** What outlives a reload. Hand the same one to a second driver: the page was loaded again. */
export interface Device {
  storage: DeviceStorage;
  kept: MemoryStore;
}
export const newDevice = (): Device => ({
  storage: new Map<string, string>(),
  kept: new MemoryStore(),
});

/** Of whatever kind a test knows it to be. */
type Found = ResolvedControl<never>;

export interface DriveOptions {
  send: Surroundings["send"];
  device?: Device;
  /** "driver" when left out. */
  userName?: string;
  /** What the user who is signed in may do. */
  rights?: readonly (string | RoleAccessItem)[];
  flags?: readonly string[];
  connectionType?: string;
  /** Texts to look keys up in; without them a test reads the keys. */
  catalogues?: readonly Catalogue[];
  /** An error that the layer logs ends the test, unless it is about what goes wrong. */
  mayFail?: boolean;
  /** A build's own; else a start and a login dialog without content. */
  definition?: Partial<AppDefinition>;
}

/** Seconds that pass before each tap and scan: a user looks first. */
const readingTime = 1;

/** Each verb ends when everything that can go on without the user, the clock or the backend has gone on. */
export class Driver {
  #now = Date.parse("2027-01-01T08:00:00Z");
  /** By so much the device's clock has been put right since. */
  #putOn = 0;
  /** Requests so far. */
  #asked = 0;
  #timers: { at: number; work: () => void }[] = [];
  #sounds: Sound[] = [];
  /** Where the finger is, along the screen. */
  #spot = 0;
  #hearPosition = new Set<(position: GpsPosition) => void>();
  /** Labels that have come out of the printer, and addresses that were opened beside the app. */
  readonly printed: string[] = [];
  readonly opened: string[] = [];
  hasPrinter = true;
  hasNewRelease = false;
  /** What the camera takes; without it the user gives up. */
  photo?: string;
  readonly device: Device;
  readonly #mayFail: boolean;

  constructor({
    send,
    device = newDevice(),
    userName = "driver",
    rights = [],
    flags = [],
    connectionType = "YMT",
    catalogues = [],
    definition = {},
    mayFail = false,
  }: DriveOptions) {
    if (app) turn(() => closeFrom(0)); // the driver before would go on listening to what exists once
    this.device = device;
    this.#mayFail = mayFail;
    const around: Surroundings = {
      clock: patient({
        now: () => this.#now + this.#putOn,
        steady: () => this.#now,
        after: (delay, work) => this.#after(delay, work),
      }),
      storage: device.storage,
      texts: { translate: (text, ...parameters) => translateOr(text, catalogues, parameters) },
      send: (request) => {
        this.#asked++;
        return send(request);
      },
      play: (sound) => this.#sounds.push(sound),
      vibrate: () => {},
      afterPicture: (work) => queueMicrotask(work),
      device: this.#services(),
      openCommandStore: async () => device.kept,
    };
    install(new App(around, { ...bareDefinition, ...definition }));
    startInput();
    useOfflineWork();
    readDevice();
    setReachable(true);
    const signedIn = { userName, connectionType, featureFlags: flags };
    turn(() => begin("view", {}, beginSession(signedIn)));
    roleAccessItemsModel().value = rights.map(
      (right): RoleAccessItem =>
        typeof right === "string" ? { key: right, accessLevel: "FULL" } : right,
    );
  }
  #services(): DeviceServices {
    return {
      ...noServices,
      hasNewRelease: async () => this.hasNewRelease,
      watchPosition: (hear) => {
        this.#hearPosition.add(hear);
        return () => this.#hearPosition.delete(hear);
      },
      print: async (label) =>
        this.hasPrinter ? this.printed.push(label) : noServices.print(label),
      open: (address) => this.opened.push(address),
      takePhoto: async () => this.photo,
    };
  }
  #after(delay: number, work: () => void) {
    const timer = { at: this.#now + delay, work };
    this.#timers.push(timer);
    return () => {
      this.#timers = this.#timers.filter((one) => one !== timer);
    };
  }

  async run(action: Action | Nothing) {
    turn(() => begin("user", frontDialog()?.place() ?? {}, action));
    await this.settle();
  }
  /** As the only dialog of a new stack. */
  open<Parameter = object>(dialog: Dialog<Parameter>, parameter?: Parameter) {
    return this.run(openDialog({ dialog, transition: "root", parameter } as never));
  }

  // ---- What the user sees

  get front() {
    return frontDialog()?.view.id;
  }
  /** Ids from the root to the front. */
  get dialogs() {
    return app.stack.value.map(({ view }) => view.id);
  }
  get popover() {
    return topPopover()?.view.id;
  }
  get title() {
    return textOf(topSurface()!.view.header.title);
  }
  get subTitle() {
    return textOf(topSurface()!.view.header.subTitle);
  }
  /** The record that the question on top names beside its own words. */
  get askedAbout() {
    return nameBeside(topSurface()!);
  }
  /** The strip below the title. */
  get ribbon() {
    const ribbon = read(topSurface()!.view.header.ribbon) || undefined;
    return ribbon && { title: textOf(ribbon.title), description: textOf(ribbon.description) };
  }
  get hasMenu() {
    return !!menuButton(frontDialog()!);
  }
  get isLocked() {
    return app.locks.value > 0;
  }
  /** Taken out by reading. */
  get toasts() {
    const shown = app.toasts.value.map(({ message }) => message);
    app.toasts.value = [];
    return shown;
  }
  get sounds() {
    return this.#sounds.splice(0);
  }
  /** Errors that the layer has logged. */
  get errors() {
    return app.logLines.filter((line) => line.includes(" error "));
  }
  controls(id: string): Found[] {
    return [...controlsOf(topSurface()!)].filter((control) => control.id === id) as Found[];
  }
  /** Ids repeat: `row` counts those with the same one. */
  control(id: string, row = 0): Found {
    const found = this.controls(id)[row];
    if (!found) {
      const there = new Set([...controlsOf(topSurface()!)].flatMap((one) => one.id ?? []));
      throw new Error(`No control ${id} in ${topSurface()?.view.id}: ${[...there].join(", ")}`);
    }
    return found;
  }
  rows(listId: string): Found[] {
    return this.control(listId).rows() as Found[];
  }
  /** The text that an option of the control shows. */
  show(id: string, option = "value", row = 0): string {
    return this.control(id, row).text(option as never);
  }

  /** What stands in a field. */
  textIn(id: string, row = 0): string {
    return this.control(id, row).shownText;
  }
  /** The titles of what a choice offers, or of what is chosen there. */
  offered(id: string): string[] {
    return this.#choices(id).map(({ title }) => title);
  }
  chosen(id: string): string[] {
    return this.#choices(id).flatMap(({ isChosen, title }) => (isChosen ? [title] : []));
  }
  #choices(id: string) {
    const control = this.control(id);
    return control.kind.choices?.(control) ?? [];
  }

  // ---- What the user does

  /** Having read what is there. Each control has a spot of its own. */
  async tap(id: string, row = 0) {
    await this.pass(readingTime);
    const control = this.control(id, row);
    if (this.isLocked) throw new Error("The screen is locked");
    if (!control.isEnabled) throw new Error(`${id} is off`);
    this.#spot += 100;
    this.#press(control);
    await this.settle();
  }
  /** The side menu. */
  async tapMenu() {
    press(menuButton(frontDialog()!)!);
    await this.settle();
  }
  /** The header's own menu or that of a row, which stays open until an entry is chosen. */
  openContextMenu(id?: string, row = 0) {
    openMenuAt(topSurface()!, id ? this.control(id, row).path : "menu");
  }
  get contextMenu() {
    const open = openMenuOf(topSurface()!);
    return open && { title: textOf(open.menu?.title), entries: open.entries.map(({ id }) => id) };
  }
  async chooseEntry(id: string) {
    const surface = topSurface()!;
    const entry = openMenuOf(surface)?.entries.find((one) => one.id === id);
    if (!entry) throw new Error(`No entry ${id} in the menu of ${surface.view.id}`);
    tapOn(entry);
    await this.settle();
  }
  /** Of a row in a list that can be chosen from. */
  async tick(id: string, row = 0) {
    await this.pass(readingTime);
    tick(this.control(id, row));
    await this.settle();
  }
  /** At once and at the spot of the last tap, whatever stands there by now. */
  async tapAgain(id: string, row = 0) {
    this.#press(this.control(id, row));
    await this.settle();
  }
  /** A finger that was on its way before anybody could look. Elsewhere than the last tap. */
  async tapUnseen(id: string, row = 0) {
    this.#spot += 100;
    await this.tapAgain(id, row);
  }
  #press(control: ResolvedControl) {
    const words = [control.id, control.text("label" as never), control.text("title" as never)];
    const isInTurn = countsEachTime(control);
    const target = { control: control.busy, words: words.join(" "), isInTurn };
    if (touch({ x: this.#spot, y: 0 }, target)) tapOn(control);
    endTouch();
  }
  /** Does not wait, so that the next one comes too early. */
  tapNow(id: string, row = 0) {
    press(this.control(id, row));
  }
  /** A text as it stands in the field after the last keystroke, or a value. */
  async type(id: string, value: unknown, row = 0) {
    if (typeof value === "string") typeInto(this.control(id, row), value);
    else enter(this.control(id, row), value);
    await this.settle();
  }
  /** Into a scan field, and sends it with Enter. */
  async typeCode(id: string, code: string) {
    await this.pass(readingTime);
    const field = this.control(id);
    field.surface.focus.value = field.path;
    typeInto(field, code);
    scan(code, "TYPED");
    await this.settle();
  }
  async choose(id: string, title: string) {
    const control = this.control(id);
    const choice = this.#choices(id).find((one) => one.title === title);
    if (!choice) throw new Error(`${id} does not offer ${title}`);
    control.kind.choose!(control, choice.item);
    await this.settle();
  }
  /** Of the first tab view that has it. */
  async openTab(id: string) {
    const controls = [...controlsOf(topSurface()!)] as Found[];
    const views = controls.filter(({ kind }) => kind.name === "tabView");
    const view = views.find((one) => tabsOf(one).some((tab) => tab.id === id));
    if (!view) throw new Error(`No tab ${id} in ${topSurface()?.view.id}`);
    openTab(view, tabsOf(view).find((tab) => tab.id === id)!);
    await this.settle();
  }
  async scan(code: string) {
    await this.pass(readingTime);
    scan(code);
    await this.settle();
  }
  /** Comes at once, and does not wait. */
  scanNow(code: string) {
    scan(code);
  }
  /** Pulls the page down. */
  async refresh() {
    press(refreshButton(frontDialog()!)!);
    await this.settle();
  }
  async goBack() {
    goBack();
    await this.settle();
  }
  /** To the question that is open. */
  answer(yes: boolean) {
    return this.tap(yes ? "confirmation-yes" : "confirmation-no");
  }
  async push(entity: string, id?: string) {
    update(entity, id);
    await this.settle();
  }
  async connect(connected: boolean) {
    setReachable(connected);
    await this.settle();
  }
  /** Nobody hears of it unless a dialog asks the device where it is. */
  async moveTo(latitude: number, longitude: number, accuracy?: number) {
    for (const hear of this.#hearPosition) hear({ coords: { latitude, longitude, accuracy } });
    await this.settle();
  }
  /** Whether the device is asked for its position now. */
  get isLocated() {
    return this.#hearPosition.size > 0;
  }
  async pass(seconds: number) {
    const until = this.#now + seconds * 1000;
    for (;;) {
      const next = this.#timers.filter(({ at }) => at <= until).sort((a, b) => a.at - b.at)[0];
      if (!next) break;
      this.#timers = this.#timers.filter((one) => one !== next);
      this.#now = next.at;
      turn(next.work);
      await this.settle();
    }
    this.#now = until;
  }
  /** The device's clock is put right; a device that wakes finds it so, too. */
  putClock(seconds: number) {
    this.#putOn += seconds * 1000;
  }
  /** The screen goes dark, nothing runs, and hours later somebody takes the device again. */
  async sleep(seconds: number) {
    setForeground(false);
    this.putClock(seconds);
    setForeground(true);
    await this.settle();
  }
  /** Writes to a value as an action would. */
  async set<T>(model: DataModel<T>, value: T) {
    const write = does(() => {
      model.value = value;
    });
    await this.run(write);
  }
  async settle() {
    let asked: number;
    do {
      asked = this.#asked;
      await Promise.allSettled(arriving);
      await new Promise((done) => setImmediate(done));
      draw();
    } while (arriving.size || this.#asked > asked);
    const [error] = this.errors;
    if (error && !this.#mayFail) throw new Error(error);
  }
}

/** Reads what the screen would show: a value that nobody shows is not loaded. */
function draw() {
  for (const surface of [frontDialog(), topPopover()])
    for (const control of surface ? controlsOf(surface) : []) {
      for (const option of Object.values(control.options)) read(option);
      if (control.kind.rows) control.surface.rows.set(control.path, control.placedRows());
    }
}

/** Keys that no catalogue holds show with their parameters, so that a test can read both. */
const translateOr: (...args: Parameters<typeof translate>) => string = (
  text,
  catalogues,
  given,
) => {
  const shown = translate(text, catalogues, given);
  const isRaw = given?.length && shown === text;
  return isRaw ? [text, ...given.map((one) => one ?? "")].join("|") : shown;
};

export const drive = (options: DriveOptions) => new Driver(options);
