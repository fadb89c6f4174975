import {
  type Action,
  type ButtonOptions,
  bound,
  creates,
  type DataModel,
  type DialogValues,
} from "#platform";

export interface CreatingValues {
  /** The button that is creating something; or has, or has not: its answer got lost. */
  unanswered?: string;
}
interface CreatingOptions extends Omit<ButtonOptions, "action" | "description"> {
  id: string;
  create: Action;
}

/**
 * Creates something, and only once. From the press on the same can be sent again, and nothing else: whatever is different
 * would come beside it. So all pages of the form take `readonly: values.unanswered`, until an answer has come.
 */
export const creatingButton = (
  { unanswered }: DialogValues<CreatingValues>,
  { id, isEnabled = true, create, ...button }: CreatingOptions,
): ButtonOptions => ({
  ...button,
  id,
  isEnabled: bound([unanswered, isEnabled], (sent, isReady) => (sent ? sent === id : isReady)),
  description: bound([unanswered], (sent) => sent === id && "form.unanswered"),
  action: creates(formOf({ unanswered }, id), create),
});

/** For a form whose last page has a button of its own. */
export const formOf = ({ unanswered }: DialogValues<CreatingValues>, id: string) => ({
  lock: unanswered as DataModel<string | undefined>,
  id,
});
