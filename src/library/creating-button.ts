import {
  type Action,
  type ButtonOptions,
  bound,
  creates,
  type DataModel,
  type DialogValues,
  type Form,
  type FormLock,
  type TextSource,
  text,
} from "#platform";

export interface CreatingValues {
  /** The button that is creating something; or has, or has not: its answer got lost. */
  unanswered?: FormLock;
  /** A part of it was accepted, and the rest was not: the button sends that alone. */
  isHalfDone?: boolean;
}
interface CreatingOptions extends Omit<ButtonOptions, "action" | "description"> {
  id: string;
  create: Action;
  /** What is recorded when only the rest is still to be sent. */
  recorded?: TextSource;
}

/**
 * Creates something, and only once. From the press on the same can be sent again, and nothing else: whatever is different
 * would come beside it. So all pages of the form take `readonly: values.unanswered`, until an answer has come.
 */
export const creatingButton = (
  values: DialogValues<CreatingValues>,
  { id, isEnabled = true, create, recorded = "form.partlyDone", ...button }: CreatingOptions,
): ButtonOptions => ({
  ...button,
  id,
  isEnabled: bound([values.unanswered, isEnabled], (sent, isReady) =>
    sent ? sent.id === id : isReady,
  ),
  description: bound([values.unanswered, values.isHalfDone], (sent, isHalfDone) => {
    if (sent) return sent.isLost && sent.id === id && "form.unanswered";
    return isHalfDone && text("form.halfDone", recorded);
  }),
  action: creates(formOf(values, id), create),
});

/** For a form whose last page has a button of its own. */
export const formOf = (
  { unanswered, isHalfDone }: DialogValues<CreatingValues>,
  id: string,
): Form => ({
  lock: unanswered as DataModel<FormLock | undefined>,
  id,
  isHalfDone: isHalfDone as DataModel<boolean | undefined>,
});
