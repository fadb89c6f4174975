import { currentStrand, turn } from "../actions/runs.ts";
import { type Action, type Branch, does, follow, type Nothing, perform } from "../actions/step.ts";
import { app } from "../app.ts";
import { enter } from "../dialogs/input.ts";
import { givenRuns, namesOn, noteTyping, scanInto, takeBack } from "../dialogs/queue.ts";
import { tell } from "../feedback.ts";
import { type TextSource, text, textOf } from "../models/bound.ts";
import type { AnyModel, DataModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { button } from "./buttons.ts";
import {
  type Behaviour,
  control,
  type InputOptions,
  type ScanInputType,
  type Unsent,
} from "./control.ts";
import type { ResolvedControl } from "./resolve.ts";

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
  /**
   * What the codes stand for comes one after the other: one that got no answer goes again by itself, before the next. With
   * "each" they name a kind: behind another one, the same belongs to the next piece. With "slots" each takes the next one:
   * the same again, out of doubt, doesn't.
   */
  inTurn?: boolean | "each" | "slots";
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
  const { found = [], scanInputType } = field.options;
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
      open.value = { text: code, by, isOut, hasNoAnswer: true, beside: new Set() };
    }
    if (run.lost || !run.hasFailed) return;
    if (!run.isHeldUp) {
      field.own("refused").value = code;
      field.own("refusedIn").value = run;
    }
    if (isThere) field.data.value = undefined;
  });
  if (scanInputType) scanInputType.value = by;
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
  takeText: (field, typed) =>
    turn(() => {
      const before = openIn(field).value;
      if (before?.hasNoAnswer) takeBack(field.surface, before.text, !typed);
      noteTyping();
      field.own("done").value = undefined;
      field.own("refused").value = undefined;
      openIn(field).value = { text: typed, by: "TYPED", beside: givenRuns() };
      enter(field, typed);
      for (const model of field.options.found ?? []) enter(field, undefined, model as never);
    }),
  unsent: (field) => {
    const open = toBeSent(field);
    if (!open?.hasNoAnswer) return open;
    // Nobody has heard of those behind it.
    const behind = namesOn(field.surface).filter((name) => name !== open.text);
    return behind.length ? { ...open, text: behind.join(", "), isOut: false } : open;
  },
  asksFor: (field) =>
    field.isEmpty && (field.text("instruction") || text("form.missing", field.text("label"))),
  inside: (field) => ({ send: sendButton(field) }),
  *submit(field, code, by) {
    begin(field, code, by);
    accept(field, code);
    return yield* perform(field.options.action);
  },
  settle: forgetRefused,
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
