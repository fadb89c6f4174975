import {
  type Action,
  type ButtonOptions,
  bound,
  type DialogValues,
  type Failure,
  reportFailure,
  setDialogValue,
} from "#platform";

export interface CreatingValues {
  /** The button that has created something, or has not: its answer got lost. */
  unanswered?: string;
}
interface CreatingOptions extends Omit<ButtonOptions, "action" | "description"> {
  id: string;
  create: (onError: (failure: Failure) => Action) => Action;
}

/**
 * Creates something, and only once. When the answer gets lost, the same can be sent again, and nothing else: whatever is
 * different would come beside it. So the form takes `readonly: values.unanswered`.
 */
export const creatingButton = (
  { unanswered }: DialogValues<CreatingValues>,
  { id, isEnabled = true, create, ...button }: CreatingOptions,
): ButtonOptions => ({
  ...button,
  id,
  isEnabled: bound([unanswered, isEnabled], (sent, isReady) => (sent ? sent === id : isReady)),
  description: bound([unanswered], (sent) => sent === id && "form.unanswered"),
  action: create((failure) => [
    setDialogValue(unanswered, failure.unreachable ? id : undefined),
    reportFailure(failure),
  ]),
});
