// A command for an order whose answer got lost. It may have been carried out: the office then has the next order ready,
// which would come under the very button that the user presses again.
import {
  type Action,
  type BackendRequest,
  callbackAction,
  conditionalAction,
  type DialogValues,
  does,
  type Failure,
  type Nothing,
  reportFailure,
  requestModel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";

export interface UnansweredValues {
  /** Until it has been repeated, the orders stay as they were. */
  unanswered?: {
    order: Pick<Order, "key">;
    /** Which way the order was finished. */
    way?: string;
    /** The same once more, with all that was gathered for it. */
    again?: Action;
  };
}
type Values = DialogValues<UnansweredValues>;

/** The orders that a dialog works on. What was known of them shows at once. */
export const ordersModel = (values: Values, request: BackendRequest<Order[]>) =>
  requestModel(request, {
    showsLastAnswer: true,
    dependsOn: [values.unanswered],
    loadDataCondition: (unanswered) => !unanswered,
  });

export const unlessUnanswered = ({ unanswered }: Values, action: Action): Action =>
  conditionalAction([unanswered], (sent) => !sent && action);

/** What follows a command for an order. */
export interface OrderCommandBranches<Answer> {
  answered: (answer: Answer) => Action | Nothing;
  /** Tells the refusal, and leads away from what is over: the `afterRefusedCommand` of the build. */
  refused: (failure: Failure) => Action;
  /** Makes ready for the same once more; the user has been told. */
  unanswered?: Action;
}
/** For `runRequest`. Notes whether the user has to repeat what was `sent`. */
export const notingAnswer = <Answer>(
  { unanswered: noted }: Values,
  sent: NonNullable<UnansweredValues["unanswered"]>,
  { answered, refused, unanswered }: OrderCommandBranches<Answer>,
) => {
  const note = (open?: typeof sent) =>
    does(() => {
      noted.value = open;
    });
  return {
    onSuccess: (answer: Answer): Action => [note(), answered(answer)],
    onError: (failure: Failure): Action =>
      failure.unreachable
        ? [note(sent), reportFailure(failure), unanswered]
        : [note(), refused(failure)],
  };
};

/** Whoever asks for the orders himself gets them in any case. */
export const readAnyway = (
  values: DialogValues<UnansweredValues & { assignedOrders?: Order[] }>,
  read: Action,
): Action =>
  callbackAction(() => {
    const { unanswered, assignedOrders } = values;
    const sent = unanswered.value;
    if (!sent) return read;
    return [
      does(() => {
        unanswered.value = undefined;
      }),
      read,
      does(() => {
        if (assignedOrders.load === "failed") unanswered.value = sent;
      }),
    ];
  });
