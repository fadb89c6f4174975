import { currentStrand, type Wait, wait } from "../actions/runs.ts";
import { type Action, type Branch, follow, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { guarded } from "../errors.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import { read } from "../models/readable.ts";
import type { DialogValues } from "../models/values.ts";
import { actionBar } from "../views/buttons.ts";
import { hasLeft, spokenName } from "../views/subject.ts";
import { type PopoverView, popoverView } from "../views/view.ts";
import { comingUp, followAnswer, timeToLook } from "./gestures.ts";
import { fetchedOrReported, lazyDialog } from "./navigation.ts";
import { noteMove } from "./news.ts";
import { endPopover, frontDialog, hasRequestOut, Surface, topPopover } from "./surface.ts";
import { holdsForUnsent } from "./unsent.ts";

/** A popover is a function of fresh values and of what its opener hands it. */
export type Popover<Parameter> = (
  values: DialogValues<never>,
  parameters: Parameter,
) => PopoverView;

/** Fetched with its first use, as `lazyDialog` does. */
export const lazyPopover = <Parameter>(
  load: () => Promise<Popover<Parameter>>,
): Popover<Parameter> => lazyDialog(load as never) as never;

type Handed<Parameter> = object extends Parameter
  ? { parameters?: NoInfer<Parameter> }
  : { parameters: NoInfer<Parameter> };

interface HowShown {
  /** `onError` gives back what was reserved for the user: a session does not end without it. */
  givesBack?: boolean;
  /** It is about none of the pages, and says itself what it is about: it comes over whichever is in front. */
  isAnywhere?: boolean;
}
/** Waits until the popover has closed; tells whether it was confirmed. */
export function* shown<Parameter>(
  popover: Popover<Parameter>,
  parameters: Parameter,
  how: HowShown = {},
): Generator<Wait, boolean, unknown> {
  const { givesBack, isAnywhere } = how;
  const { place, run } = currentStrand()!;
  const build = (yield* fetchedOrReported(popover as never)) as typeof popover | undefined;
  if (isAnywhere && !frontDialog()) yield* wait(nextPage(), "user");
  const front = frontDialog();
  // Over another dialog it would seem to be about that one: it waits until its own is in front again.
  const under = isAnywhere || front?.openedBy === run ? front : (place.dialog ?? front);
  // Who has left the dialog that wants to ask is not asked.
  if (!build || !under || (place.dialog?.hasGone && !isAnywhere)) return false;
  let close!: (isConfirmed: boolean) => void;
  const isClosed = new Promise<boolean>((done) => {
    close = done;
  });
  const surface = new Surface(under.session, under, close);
  surface.askedBy = run;
  surface.isAnywhere = isAnywhere;
  if (run.comesLate) app.around.play("ALERT");
  if (isAnywhere || run.control?.kind.submit)
    surface.isUnread = comingUp(run.comesLate ? timeToLook : undefined);
  if (givesBack) surface.givesBack = run;
  guarded(() => surface.build(() => build(surface.values as never, parameters)), undefined);
  if (!surface.view) return false;
  const subject = surface.view.isMenu ? undefined : run.subject;
  if (subject && !hasLeft(subject)) surface.subject = subject;
  noteMove(isAnywhere ? undefined : run);
  // What the user has opened himself stays on top.
  const others = app.popovers.peek();
  app.popovers.value = isAnywhere ? [surface, ...others] : [...others, surface];
  const isConfirmed = yield* wait(isClosed, "user");
  run.followFrom(surface.closedBy);
  followAnswer(run, surface.closedBy);
  // Nobody has answered: its page was taken away, or a step back was meant for that.
  const isOpen = isAnywhere && !isConfirmed && (under.hasGone || surface.isUnread?.());
  return isOpen ? yield* shown(popover, parameters, how) : isConfirmed;
}

/** The first one may still be on its way. */
const nextPage = () =>
  new Promise<void>((come) => {
    const stop = app.stack.subscribe(({ length }) => {
      if (!length) return;
      stop();
      come();
    });
  });

/** A question names the record that it is about, unless its own words do. */
export function nameBeside({ subject, view }: Surface): string {
  const { about, footer, header } = view;
  const asked = about ? { record: read(about.record) } : footer && subject;
  const name = asked ? spokenName(asked) : "";
  const words = textOf(header.title) + textOf(header.description);
  return withoutBlanks(words).includes(withoutBlanks(name)) ? "" : name;
}
/** Some numbers are read in groups. */
const withoutBlanks = (words: string) => words.replace(/\s/g, "");

/** `onSuccess` follows `closePopover`; `onError` every other way out. */
export const openPopover = <Parameter = object>({
  popover,
  parameters,
  onSuccess,
  onError,
  ...how
}: {
  popover: Popover<Parameter>;
  onSuccess?: Branch<[]>;
  onError?: Branch<[]>;
} & HowShown &
  Handed<Parameter>): Step =>
  step(function* () {
    const isConfirmed = yield* shown(popover, (parameters ?? {}) as Parameter, how);
    return yield* follow(isConfirmed ? onSuccess : onError);
  });

/** A run that a popover began closes that one only, never the next. */
const endOne = (isConfirmed: boolean): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    const popover = place.popover ?? topPopover();
    // What stands in its scan field is a part of the answer.
    if (popover && isConfirmed && holdsForUnsent({ only: popover })) return false;
    if (popover && !hasRequestOut(popover, run)) endPopover(popover, isConfirmed);
    return true;
  });
export const closePopover = (): Step => endOne(true);
export const cancelPopover = (): Step => endOne(false);

// ---- Yes or no

export interface Confirmation {
  title?: TextSource;
  message?: TextSource;
  confirmLabel?: TextSource;
  cancelLabel?: TextSource;
  /** Marks the way that can't be taken back. */
  destructive?: boolean;
}
const questionView = ({
  title,
  message,
  confirmLabel = "bxl.yes",
  cancelLabel = "bxl.no",
  destructive,
  onNo,
}: Confirmation & { onNo?: Action }): PopoverView =>
  popoverView({
    id: "confirmation",
    header: { title, description: message },
    resizable: false,
    footer: actionBar({
      id: "confirmation-actionbar",
      actions: [
        { id: "confirmation-no", label: cancelLabel, action: [onNo, cancelPopover()] },
        {
          id: "confirmation-yes",
          label: confirmLabel,
          primary: true,
          destructive,
          action: closePopover(),
        },
      ],
    }),
  });
/** Asks, and tells whether the user agreed. */
export const confirmed = (question: Confirmation) => shown(() => questionView(question), undefined);

interface Answers {
  onSuccess?: Action;
  /** For the button alone: who steps back from the question has not said "no". */
  onNo?: Action;
  onError?: Action;
}
/** A question as an action of its own. */
export const confirmation = ({
  onSuccess,
  onError,
  isAnywhere,
  ...question
}: Confirmation & Answers & { isAnywhere?: boolean }): Step =>
  openPopover({ popover: () => questionView(question), onSuccess, onError, isAnywhere });
