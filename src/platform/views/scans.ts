import { currentStrand, turn } from "../actions/runs.ts";
import { type Action, type Branch, does, follow, type Nothing, perform } from "../actions/step.ts";
import { giveUp } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import { afterLoss } from "../backend/door.ts";
import { longer } from "../clock.ts";
import {
  enter,
  givenRuns,
  holdScans,
  type ReadCode,
  scanFirst,
  scanInto,
  tellNotSent,
} from "../dialogs/input.ts";
import { scannedSurface } from "../dialogs/surface.ts";
import { tell } from "../feedback.ts";
import { type TextSource, text, textOf } from "../models/bound.ts";
import { type AnyModel, type DataModel, isModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { button } from "./buttons.ts";
import {
  type Behaviour,
  control,
  type InputOptions,
  type ScanInputType,
  type Unsent,
} from "./control.ts";
import { isSameItem } from "./matching.ts";
import { controlsOf, type ResolvedControl } from "./resolve.ts";

export interface ScanOptions extends InputOptions<string | null | undefined> {
  /** What is to be scanned, in the field while it is empty. */
  instruction?: TextSource;
  /** Written before the value: whether it was scanned or typed. */
  scanInputType?: DataModel<ScanInputType | undefined>;
  /** Takes the focus when it is shown; a model takes it whenever it turns true. */
  focus?: Source<unknown>;
  /** Has the focus again after each scan, popover and return. */
  keepFocus?: boolean;
  /** Else the field looks empty after a scan, while the value stays until the next one. */
  keepScannedValue?: boolean;
  /**
   * What the code has led to. It goes as soon as another one is begun by hand, or is scanned where the field keeps it;
   * else it stands elsewhere on the page until the next one is found.
   */
  found?: readonly AnyModel[];
  /** A button of the page sends the text as Enter would, so that nothing has to wait for that. */
  countsAsTyped?: boolean;
  /** Each code is one more of many: what is refused can be read for a while, with its code. */
  fillsList?: boolean;
  /** What the codes stand for comes one after the other: one that got no answer goes again before the next. */
  oneByOne?: boolean;
  /** Stands in the field while it is off or read-only. */
  disabledDescription?: TextSource;
  /** Runs at every scan, also for the same code and for none. Without it the scan only fills the value. */
  action?: Action | Nothing;
}
export interface ScanInputOptions extends ScanOptions {
  /** Where the code goes when that is not always `data`; a text says why #0 goes nowhere. */
  placeFor?: (code: string, by: ScanInputType) => DataModel<string | null | undefined> | string;
}

// ---- What all have in common

/** Of any kind: most take a single code. */
type ScanField = ResolvedControl<
  ScanOptions & Partial<Pick<TypedScanOptions, "types"> & Pick<SequenceScanOptions, "elements">>
>;

/** What stands there to be sent. */
interface Open extends Unsent {
  by: ScanInputType;
  hasNoAnswer?: boolean;
  /** Read since, where one comes after the other. */
  behind?: readonly ReadCode[];
}
const openIn = (field: ScanField) => field.own<Open>("open");
/** The text that a tap can send; nothing where it counts as it stands. */
export function toBeSent(field: ScanField): Open | undefined {
  const open = openIn(field).value;
  const { action, countsAsTyped } = field.options;
  const isThere = !!open?.text.trim() && field.data.value === open.text;
  return isThere && action && !countsAsTyped && field.isEnabled && !field.isReadonly
    ? open
    : undefined;
}

/** A submit begins. In the end the field says what counts: a code that was refused is gone, one without an answer stays. */
function begin(field: ScanField, code: string, by: ScanInputType) {
  const { run } = currentStrand()!;
  run.code = code;
  if (field.options.fillsList) run.codeForList = code;
  const open = openIn(field);
  const { found = [], scanInputType, oneByOne } = field.options;
  open.value = undefined;
  field.own("refused").value = undefined;
  if (field.get("keepScannedValue"))
    for (const model of found) (model as DataModel<unknown>).value = undefined;
  const foundBefore = found.map(({ value }) => value);
  run.onEnd(() => {
    const isTypingNext = !!open.value;
    const isThere = field.data.value === code;
    // Some pages go on with a code that the backend doesn't know.
    const isTaken = isThere && found.some(({ value }, at) => value && value !== foundBefore[at]);
    if (isTypingNext || isTaken || run.lost === "news") return;
    if (run.lost && isThere) {
      field.own("done").value = undefined;
      const isOut = run.lost === "command";
      const behind = oneByOne ? holdScans() : [];
      open.value = { text: code, by, isOut, hasNoAnswer: true, beside: new Set(), behind };
      if (oneByOne) goOnOnceBack(field);
    }
    if (!run.lost) for (const name of ["pause", "entered"]) field.own(name).value = undefined;
    if (run.lost || !run.hasFailed) return;
    field.own("refused").value = code;
    field.own("refusedIn").value = run;
    if (isThere) field.data.value = undefined;
  });
  if (scanInputType) scanInputType.value = by;
}
/** Milliseconds. Behind a longer pause the rest goes past one that the backend breaks on each time. */
const longestAlone = 2000;
/**
 * Whoever works between racks has no connection for some seconds again and again: that is no matter of his. What was read
 * goes where he meant it to go, or he reads that it didn't.
 */
function goOnOnceBack(field: ScanField) {
  const open = openIn(field).value!;
  const { surface } = field;
  const [pause, due] = [field.own<number>("pause"), field.own<() => void>("due")];
  const time = longer(pause.value ?? 0);
  field.own("entered").value ??= enteredBeside(field);
  const isStill = () => openIn(field).value === open && field.data.value === open.text;
  const goOn = (isBack: boolean) => {
    if (!isStill()) return;
    pause.value = isBack ? 0 : time;
    if (isBack || time <= longestAlone || !open.behind!.length) return goAgain(field);
    if (!giveUp(surface.dialog, true)) tellNotSent([open.text]);
    leaveOut(field);
    sendWhereRead(field, open.behind!);
  };
  // Whatever lies above the page would take the codes.
  const goOnHere = (isBack: boolean) => {
    due.value = () => goOn(isBack);
  };
  const callOff = afterLoss(time, (isBack) => turn(() => goOnHere(isBack)));
  surface.scope.own(() => {
    callOff();
    if (isStill()) tellNotSent(namesOf([open, ...open.behind!]));
  });
}
const namesOf = (codes: readonly { text: string }[]) => codes.map(({ text }) => text);
function leaveOut(field: ScanField) {
  openIn(field).value = undefined;
  field.data.value = undefined;
}
/** The slot, the railcar: while nothing is sent, only the user changes what stands there. */
const enteredBeside = ({ surface, path }: ScanField) =>
  [...controlsOf(surface, { rows: false, hiddenToo: true })]
    .filter((one) => one.path !== path && !one.kind.rows && isModel(one.options.data))
    .map(({ data }) => data.value);

/** All that was read since goes behind it, in its order. A command that was given knows its place. */
function goAgain(field: ScanField, next: readonly ReadCode[] = []) {
  const { behind = [], ...open } = openIn(field).value!;
  openIn(field).value = open;
  sendWhereRead(field, [{ ...open, isLate: !open.isOut }, ...behind, ...next]);
}
function sendWhereRead(field: ScanField, codes: readonly ReadCode[]) {
  const entered = field.own<unknown[]>("entered");
  const isThere = enteredBeside(field).every((value, at) => isSameItem(value, entered.value?.[at]));
  if (!isThere) entered.value = undefined;
  // Whoever has heard an error may have read it once more.
  const all = codes.filter(({ text }, at) => codes.findIndex((one) => one.text === text) === at);
  const gone = all.filter(({ isLate }) => isLate && !isThere);
  tellNotSent(namesOf(gone));
  if (gone.some(({ text }) => text === openIn(field).value?.text)) leaveOut(field);
  scanFirst(
    field as never,
    all.filter((one) => !gone.includes(one)),
  );
}
function goOnWhenDue(field: ScanField) {
  const due = field.own<() => void>("due");
  const goOn = due.value;
  if (!goOn || scannedSurface() !== field.surface) return false;
  due.value = undefined;
  goOn();
  return true;
}
/** From now on the field looks empty unless it keeps the code. */
function accept(field: ScanField, code: string) {
  field.data.value = code;
  field.own("done").value = field.get("keepScannedValue") ? undefined : code;
}
/** The code that was refused last, until the next input, so that it can be compared. */
export const refusedIn = (field: ResolvedControl) => field.own<string>("refused").value;
/** A later deed has come through, perhaps for that very code: nobody must take it for refused still. */
function forgetRefused(field: ScanField) {
  const deed = app.lastPress.peek();
  if (!deed?.requested.size || deed.hasFailed || deed.isWorking) return false;
  if (!refusedIn(field) || deed === field.own("refusedIn").value) return false;
  field.own("refused").value = undefined;
  return true;
}
function refuse(message: TextSource): true {
  app.around.play("ERROR");
  tell({ message: textOf(message), type: "ERROR" });
  return true;
}

const sendButton = (field: ScanField) => {
  const open = toBeSent(field);
  return button({
    id: `${field.id}-send`,
    icon: "forward",
    label: "scan.send",
    hidden: !open,
    action: does(() => scanInto(field as never, open!.text, open!.by)),
  });
};

const scanField: Behaviour<ScanOptions> = {
  shows: (field) => {
    const code = (field.data.value as string | null | undefined) ?? "";
    return code === field.own("done").value ? "" : code;
  },
  takeText: (field, typed) => {
    const before = openIn(field).value;
    if (before?.hasNoAnswer) giveUp(field.surface.dialog);
    tellNotSent(namesOf(before?.behind ?? []));
    field.own("done").value = undefined;
    field.own("refused").value = undefined;
    openIn(field).value = { text: typed, by: "TYPED", beside: givenRuns() };
    enter(field, typed);
    for (const model of field.options.found ?? []) enter(field, undefined, model as never);
  },
  unsent: (field) => {
    const open = toBeSent(field);
    // Nobody has heard of those behind it.
    return open?.behind?.length
      ? { ...open, text: namesOf(open.behind).join(", "), isOut: false }
      : open;
  },
  asksFor: (field) =>
    field.isEmpty && (field.text("instruction") || text("form.missing", field.text("label"))),
  inside: (field) => ({ send: sendButton(field) }),
  *submit(field, code, by) {
    const before = openIn(field).value;
    const isThere = before?.hasNoAnswer && field.data.value === before.text;
    if (field.options.oneByOne && isThere && (before.text !== code || before.behind?.length)) {
      goAgain(field, before.text === code ? [] : [{ text: code, by }]);
      return true;
    }
    begin(field, code, by);
    accept(field, code);
    return yield* perform(field.options.action);
  },
  settle: (field) => goOnWhenDue(field) || forgetRefused(field),
};
export const scanInput = control<ScanInputOptions>("scanInput", {
  ...scanField,
  *submit(field, code, by) {
    const place = field.options.placeFor?.(code, by) ?? field.data;
    if (place === field.data) return yield* scanField.submit!(field, code, by);
    // This field keeps and shows what it holds.
    if (typeof place === "string") return refuse(text(place, code));
    place.value = code;
    return yield* perform(field.options.action);
  },
});
/** For vehicles and whatever else is read the same way; it checks nothing by itself. */
export const vinInput = control<ScanOptions>("vinInput", scanField);

/** What the field asks for while it is empty. */
export const instructionOf = (field: ScanField): string => {
  if (!field.isEnabled || field.isReadonly) return field.text("disabledDescription");
  const due = stepsOf(field).find(({ isDue }) => isDue);
  return (
    field.text("instruction") || textOf(due?.label ? text("scan.type", due.label) : "scan.ready")
  );
};

// ---- Several codes through one field

export interface ScanStep {
  label: string;
  isDone: boolean;
  isDue: boolean;
}
/** What is taken and what comes now, for fields that take several codes. */
export function stepsOf(field: ScanField): ScanStep[] {
  const steps = [
    ...typesOf(field).map(({ label, valid }) => ({ label, isDone: !!valid.value })),
    ...elementsOf(field).map(({ label, data }) => ({ label, isDone: !!data.value })),
  ];
  const due = steps.findIndex(({ isDone }) => !isDone);
  return steps.map(({ label, isDone }, index) => ({
    label: textOf(label),
    isDone,
    isDue: index === due,
  }));
}

export interface ScanType {
  id: string;
  label?: TextSource;
  /** Set by the field when a code of this type was accepted; the dialog resets it. */
  valid: DataModel<boolean | undefined>;
}
export interface TypedScanOptions extends ScanOptions {
  types: Source<readonly ScanType[]>;
  /** Takes the types in their order only. */
  validateSequence?: Source<unknown>;
  typeValidation: {
    /** Gives the id of the type, or nothing to refuse the code. Runs exactly once for each scan. */
    validate: (code: string, by: ScanInputType) => string | Nothing;
    /** Follows each validation with its result. */
    validationAction?: Branch<[string | undefined]>;
  };
}
const typesOf = (field: ScanField) => field.get("types") ?? [];

/** Sets the type that a code belongs to. The action runs whenever all are set then: the dialog may have reset one, or none. */
export const typedScanInput = control<TypedScanOptions>("typedScanInput", {
  ...scanField,
  *submit(field, code, by) {
    const types = typesOf(field);
    const { validate, validationAction } = field.options.typeValidation;
    begin(field, code, by);
    const id = validate(code, by);
    const type = types.find((one) => one.id === id);
    const due = types.find(({ valid }) => !valid.value);
    const isInTurn = !field.get("validateSequence") || !due || type === due;

    if (!type) refuse("bxl.actionScan.unknownValue");
    else if (!isInTurn) refuse("bxl.actionScan.wrongSequence");
    else {
      accept(field, code);
      type.valid.value = true;
    }
    const isAccepted = !!type && isInTurn;
    if (!(yield* follow(validationAction, isAccepted ? type.id : undefined))) return false;
    if (!isAccepted || !types.every(({ valid }) => valid.value)) return true;
    return yield* perform(field.options.action);
  },
});

export interface ScanElement {
  id: string;
  label?: TextSource;
  /** Takes the accepted code. */
  data: DataModel<string | undefined>;
  /** Without it every code but an empty one is accepted. */
  validate?: (code: string, by: ScanInputType) => unknown;
}
export interface SequenceScanOptions extends ScanOptions {
  elements: Source<readonly (ScanElement | Nothing)[]>;
}
const elementsOf = (field: ScanField) =>
  (field.get("elements") ?? []).filter((one): one is ScanElement => !!one);
const startAgain = (field: ScanField) => {
  for (const { data } of elementsOf(field)) data.value = undefined;
};

/**
 * Fills one value after the other, then runs its action. The next code begins anew; the last one again repeats what was
 * refused or got no answer.
 */
export const sequenceScanInput = control<SequenceScanOptions>("sequenceScanInput", {
  ...scanField,
  inside: (field) => ({
    ...scanField.inside!(field),
    restart: button({
      id: `${field.id}-restart`,
      icon: "refresh",
      label: "scan.restart",
      hidden: !elementsOf(field).some(({ data }) => data.value),
      action: does(() => startAgain(field)),
    }),
  }),
  *submit(field, code, by) {
    const elements = elementsOf(field);
    const isWhole = elements.every(({ data }) => data.value);
    const open = openIn(field).value;
    const last = open?.hasNoAnswer ? open.text : refusedIn(field);
    if (isWhole && last === code) {
      begin(field, code, by);
      accept(field, code);
      return yield* perform(field.options.action);
    }
    if (isWhole) startAgain(field);
    const due = elements.find(({ data }) => !data.value);
    begin(field, code, by);
    const isAccepted = due?.validate ? due.validate(code, by) : code;
    if (!due || !isAccepted) return refuse("bxl.actionScan.unknownValue");
    accept(field, code);
    due.data.value = code;
    if (elements.some(({ data }) => !data.value)) return true;
    return yield* perform(field.options.action);
  },
});
