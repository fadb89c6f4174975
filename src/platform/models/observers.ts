import { conditionalAction } from "../actions/actions.ts";
import { currentStrand, Run, start } from "../actions/runs.ts";
import type { Action, Nothing, Step } from "../actions/step.ts";
import { app } from "../app.ts";
import type { Place, Surface } from "../dialogs/surface.ts";
import type { CurrentOf } from "./bound.ts";
import type { AnyModel, Model } from "./model.ts";
import { isTimer } from "./model.ts";
import { currentScope } from "./scope.ts";

const deepest = 100;
let depth = 0;

export class Observer {
  /** Changed while another dialog was in front. */
  #hasMissed = false;
  #isBusy = false;
  #hasRun = false;
  #handled: unknown;
  #stamp: number;

  constructor(
    readonly trigger: Model<unknown>,
    readonly reaction: Step,
    readonly surface: Surface | undefined,
    readonly onlyInFront: boolean,
    readonly atStart: boolean,
  ) {
    this.#handled = trigger.peek();
    this.#stamp = trigger.stamp;
  }

  changed() {
    if (this.surface?.hasGone) return; // another observer of the same write has closed it
    if (this.onlyInFront && this.surface && !this.surface.isInFront) this.#hasMissed = true;
    else this.run();
  }
  /** Once on return, when there is something that it has not reacted to. */
  makeUp() {
    if (this.#hasMissed && this.trigger.hasAnswer && this.#isBehind) this.run();
    this.#hasMissed = false;
  }
  get #isBehind() {
    return this.trigger.peek() !== this.#handled || this.trigger.stamp !== this.#stamp;
  }
  /** What was known before the dialog stood, unless another reaction has set it off with that already. */
  handOutFirst() {
    const { trigger, surface } = this;
    const isWanted = (this.atStart || trigger.isFed) && (!this.#hasRun || this.#isBehind);
    if (isWanted && trigger.hasAnswer && !surface?.hasGone) this.changed();
  }

  run() {
    if (this.#isBusy && isTimer(this.trigger)) return; // or one slow reaction becomes many
    if (depth >= deepest) {
      app.log("error", "Observers set each other off without end");
      return;
    }
    this.#isBusy = true;
    this.#hasRun = true;
    this.#hasMissed = false;
    this.#handled = this.trigger.peek();
    this.#stamp = this.trigger.stamp;
    const place: Place = this.surface?.place() ?? {};
    depth++;
    try {
      void start(this.reaction.steps(), currentStrand()?.run ?? new Run("update"), place).then(
        () => {
          this.#isBusy = false;
        },
      );
    } finally {
      depth--;
    }
  }
}

type Inputs = readonly [AnyModel, ...unknown[]];
type Reaction<Entries extends readonly unknown[]> = (
  ...values: CurrentOf<Entries>
) => Action | Nothing;

function register(
  dependsOn: readonly unknown[],
  reaction: Reaction<never>,
  surface: Surface | undefined,
  { onlyInFront = false, atStart = false } = {},
) {
  const trigger = dependsOn[0] as Model<unknown>;
  const step = conditionalAction(dependsOn, reaction as never);
  const observer = new Observer(trigger, step, surface, onlyInFront, atStart);
  const stop = trigger.listen({
    hear: (change) => {
      if (change !== "quiet") observer.changed();
    },
    reacts: () => true,
  });
  const release = trigger.keep();
  surface?.observers.add(observer);
  app.first.push(observer);
  return () => {
    stop();
    release();
    surface?.observers.delete(observer);
  };
}

/**
 * Runs when the first model changes; the others are read then. It belongs to the dialog, popover or builder
 * that is being set up. `atStart` runs it once for the value that is there then.
 */
export function observe<const Entries extends Inputs>(
  dependsOn: Entries,
  reaction: Reaction<Entries>,
  { atStart }: { atStart?: boolean } = {},
) {
  const scope = currentScope()!;
  scope.own(register(dependsOn, reaction as never, scope.surface, { atStart }));
}
/** The same in front. What comes while another dialog covers this one is made up once on return. */
export function observeActive<const Entries extends Inputs>(
  dependsOn: Entries,
  reaction: Reaction<Entries>,
  { atStart }: { atStart?: boolean } = {},
) {
  const scope = currentScope()!;
  scope.own(register(dependsOn, reaction as never, scope.surface, { onlyInFront: true, atStart }));
}

const forSession = new Map<string, () => void>();
/** Until logout, whatever dialog is in front. The same name replaces the one before. */
export function observeForSession<const Entries extends Inputs>(
  name: string,
  dependsOn: Entries,
  reaction: Reaction<Entries>,
) {
  forSession.get(name)?.();
  forSession.set(name, register(dependsOn, reaction as never, undefined));
}
export function endSessionObservers() {
  for (const stop of forSession.values()) stop();
  forSession.clear();
}
