import { type Signal, signal } from "@preact/signals-core";
import type { Run } from "./actions/runs.ts";
import type { BackendRequest, Outcome } from "./backend/request.ts";
import type { DeviceServices } from "./device/services.ts";
import type { AppDefinition } from "./dialogs/start-up.ts";
import type { Surface } from "./dialogs/surface.ts";
import type { Observer } from "./models/observers.ts";
import type { Source } from "./models/readable.ts";
import type { CommandStore } from "./offline/command-store.ts";
import type { Showable } from "./texts/translate.ts";

export interface Clock {
  /** What time it is, never how long something takes: it is put right, and it runs on while a device sleeps. */
  now(): number;
  /** For lengths of time. It only goes forward, on many devices not while they sleep. */
  steady(): number;
  /** Gives a function that calls it off. */
  after(milliseconds: number, work: () => void): () => void;
}
/** Texts that outlive the page. */
export interface DeviceStorage {
  get(key: string): string | undefined;
  set(key: string, text: string): unknown;
  delete(key: string): unknown;
}
export interface TextLookup {
  translate(text: Showable, ...parameters: readonly Showable[]): string;
  /** The key of the language that is shown: "EN". */
  readonly language?: string;
  readonly direction?: "ltr" | "rtl";
  /** For `Intl`. English when left out. */
  readonly locale?: string;
  /** A language that the line has dropped at the start. */
  fetchMissing?(): Promise<void>;
}
export type Sound = "SUCCESS" | "ERROR" | "ALERT" | "ALARM";
export type Tone = "SUCCESS" | "INFO" | "WARNING" | "ERROR";
export interface Toast {
  readonly message: string;
  readonly type: Tone;
  /** The one of many that was refused. */
  readonly code?: string;
  /** What it tells the outcome of. A later outcome of the same takes its place. */
  readonly about?: string;
  /** Stays with its page, and no longer than this is true; or with the device. */
  readonly sticky?: Source<unknown> | "everywhere";
  /** Others have brought it: it stands until the user does something, and no deed of his makes it good. */
  readonly isNews?: boolean;
  /** The user has tapped it away. */
  readonly onDismiss?: () => void;
  /** Milliseconds. */
  readonly duration?: number;
  readonly since: number;
  readonly owner: ToastOwner;
}
/** What a message speaks of. */
export interface ToastOwner {
  /** It has nothing more to say. `isTold`: something else is just being told. */
  isDone(isTold?: boolean): boolean;
  /** The dialog over which alone it stands. */
  readonly page?: Surface;
}

/** What the layer needs of the world around it. */
export interface Surroundings {
  clock: Clock;
  storage: DeviceStorage;
  texts: TextLookup;
  /** The way to the backend; values stand in the place of models. */
  send(request: BackendRequest<unknown>): Promise<Outcome<unknown>>;
  /** Ends when it is known whether the backend can be reached after all. */
  lookForBackend?(): Promise<unknown>;
  play(sound: Sound): void;
  vibrate(): void;
  device: DeviceServices;
  /** Runs once what has changed can be seen: what the user waits for comes first. */
  afterPicture(work: () => void): void;
  /** Where commands wait that could not be sent. Fails when the device can keep nothing. */
  openCommandStore(): Promise<CommandStore>;
  /** A browser closes its pages itself. */
  closeApp?(): void;
}

const logLength = 500;

/** What exists once while the page is open. */
export class App {
  /** Another one with every sign-in and logout; runs of an older one do nothing more. */
  session: object = {};
  readonly runs = new Set<Run>();
  /** Each does one thing that is due and tells whether it did. */
  afterTurn: readonly (() => boolean)[] = [];
  /** Request models to be sent at the end of the turn. */
  readonly due = new Set<{ send(): void; follows(asked: ReadonlySet<unknown>): boolean }>();
  /** Pages to be read at the end of the turn, beside the user's work, and what he has done that they are to show. */
  readonly outdated = new Map<Surface, Run | undefined>();
  /** Observers that have not had their first value yet. */
  first: Observer[] = [];

  readonly stack: Signal<readonly Surface[]> = signal([]);
  readonly popovers: Signal<readonly Surface[]> = signal([]);
  /** The dialog that has had its `onShow`. */
  shown?: Surface;
  /** Shared by the dialogs of the stack. */
  context: Record<string, unknown> = {};
  /** Above 0 the screen takes no taps, scans or steps back. */
  readonly locks = signal(0);
  readonly toasts: Signal<readonly Toast[]> = signal([]);
  /** Of the runs that the user has begun with a control: a press, a choice, a scan. */
  readonly lastPress: Signal<Run | undefined> = signal(undefined);
  readonly logLines: string[] = [];
  #lastFault = "";

  constructor(
    readonly around: Surroundings,
    readonly definition: AppDefinition,
  ) {}

  get clock() {
    return this.around.clock;
  }
  log(level: "info" | "warn" | "error", line: string) {
    if (level !== "info" && line === this.#lastFault) return; // a row that fails does so with every picture
    if (level !== "info") this.#lastFault = line;
    this.logLines.push(`${new Date(this.clock.now()).toISOString()} ${level} ${line}`);
    if (this.logLines.length > logLength) this.logLines.shift();
    console[level](line);
  }
}

export let app: App;
export function install(fresh: App) {
  app = fresh;
}
