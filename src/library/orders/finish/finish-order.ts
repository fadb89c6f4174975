// How orders are finished: the one command, and what its answer leads to. What differs between the builds and
// their dialogs is a table of routes.

import {
  type Action,
  callbackAction,
  conditionalAction,
  type DataModel,
  type Failure,
  globalValues,
  hasAccessRight,
  type Nothing,
  readBeside,
  reportFailure,
  roleAccessItemsModel,
  runRequest,
  setGlobalValues,
  showToast,
  toRepeat,
} from "#platform";
import type { FinishOrderData, Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { isResourceInSelection } from "../../shell/status-routing.ts";
import { gpsField } from "../../yard/gps.ts";
import { callNextOrder } from "../assignment.ts";
import { whyNotDone } from "../menu/cancel-order.ts";
import { unlessNews } from "../news.ts";
import { codesOf, groupOf, positionCodeGroups } from "../scan/confirmation-codes.ts";
import {
  confirmationOf,
  confirmPositionPopOver,
  type PositionConfirmation,
} from "./confirm-position-popover.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** What was sent last, without the position of the device. */
    lastFinishOrderData?: FinishOrderData[];
  }
}

/** Known to whoever starts a finish, and handed on until the command has been answered. */
export interface FinishHandler {
  answered: (answer: OrderCommandAnswer | null) => Action | Nothing;
  /** Tells the refusal, and leads away from what is over: the `afterRefusedCommand` of the build. */
  refused: (failure: Failure) => Action;
  /** Makes ready for the same once more; the user has been told. */
  unanswered?: Action;
  /** What the user does: given again after a lost answer, the order asks for nothing that it has got already. */
  deed?: string;
}
const finishDeed = ({ key }: Order, way: string) => `finish ${key} ${way}`;

/**
 * For an end that the user has told. Without an answer he reads "Try again" above what finishes the order in its usual `way`: it
 * means this end, and not the planned one, unless a code of that one proves that he stands there.
 */
export const wayElsewhere = ({ confirmationCodes }: Order, way: string): string | undefined =>
  codesOf(confirmationCodes).some((code) => positionCodeGroups.includes(groupOf(code)))
    ? undefined
    : way;

/** `finish` gets what the user had sent in the same `way`, should nobody have answered that. */
export const finishOrRepeat = (
  list: DataModel<Order[] | undefined> | undefined,
  order: Order,
  way: string,
  finish: (same: Action | undefined) => Action,
  ending: readonly Pick<Order, "key">[] = [order],
): Action =>
  callbackAction(() =>
    // Looked for before the office is asked: once that has answered, the same words would mean another deed.
    unlessNews(list, ending, finish(toRepeat(finishDeed(order, way), order))),
  );
/** The same from the list itself, for one order or several. */
export function finishFromList(
  list: DataModel<Order[] | undefined>,
  listed: Order,
  records: FinishOrderData[],
  handler: FinishHandler,
): Action {
  // Without an answer he reads "Try again" above the button that finishes them: it means the place that he has chosen for them,
  // and not the planned one.
  const way = String(records.map(({ key }) => key));
  const isElsewhere = records.some(({ alternativeTarget }) => alternativeTarget);
  const finish = finishOrdersAction(listed, records, { ...handler, deed: finishDeed(listed, way) });
  return finishOrRepeat(list, listed, way, (same) => (!isElsewhere && same) || finish, records);
}

/** `order` gives its key to the command: the only one, or the first of several. */
export function finishOrdersAction(
  order: Order,
  finishOrderData: FinishOrderData[],
  { deed, answered, refused, unanswered }: FinishHandler,
): Action {
  return [
    setGlobalValues({ lastFinishOrderData: finishOrderData }),
    conditionalAction([roleAccessItemsModel()], (rights) => {
      const gps = gpsField(hasAccessRight(rights, "ZIB.YMT.ORDER_DETAIL.GPS"));
      return runRequest({
        request: ResourceApi.finishOrder({
          key: order.key,
          finishOrderRequest: finishOrderData.map((data) => ({ ...data, ...gps })),
        }),
        blocking: true,
        once: order,
        deed,
        onSuccess: answered,
        onError: (failure) =>
          failure.unreachable ? [reportFailure(failure), unanswered] : refused(failure),
      });
    }),
  ];
}
export const finishSingleOrder = (order: Order, data: FinishOrderData, handler: FinishHandler) =>
  finishOrdersAction(order, [data], handler);

/** Where an answered finish leads. */
export interface FinishRoutes {
  /** The first of those that were to be finished: what is told is told about this one. */
  order: Order | undefined;
  /** The backend wants to know whether the position is right; nothing is finished yet. */
  confirm: (question: PositionConfirmation, routes: FinishRoutes) => Action | Nothing;
  /** See `FinishHandler`. */
  afterRefusal: FinishHandler["refused"];
  unanswered?: Action;
  /** Follows the toast when nothing was finished, while the page reads what it shows. */
  refused?: Action;
  /** Comes first after an accepted finish. */
  accepted?: Action;
  /** Tells the user that it is done. */
  finished: Action;
  /** Reads the orders again. */
  reload: Action;
  /** For a resource that no longer works on orders, with all that the user is told. */
  leave: (information: ResourceInformation) => Action | Nothing;
  /** No order is left, or nobody knows what the resource does now. */
  withoutOrders: (answer: OrderCommandAnswer) => Action | Nothing;
}

export const finishHandler = (routes: FinishRoutes, way?: string): FinishHandler => ({
  deed: routes.order && way !== undefined ? finishDeed(routes.order, way) : undefined,
  answered: (answer) => afterFinish(answer, routes),
  refused: (failure) => [routes.afterRefusal(failure), routes.refused],
  unanswered: routes.unanswered,
});

function afterFinish(answer: OrderCommandAnswer | null, routes: FinishRoutes): Action {
  const { accepted, finished, reload } = routes;
  // The outcome shows at once; what the dialogs need for the next order follows.
  if (!answer) return [accepted, finished, reload];
  const question = confirmationOf(answer);
  if (question) return [routes.confirm(question, routes)];
  const message = whyNotDone(answer, "zib.finishNotPossible");
  if (message) {
    const isAnyFinished = answer.result?.some(({ code }) => !(code > 0));
    return [
      showToast({ message, type: "ERROR", about: routes.order?.key }),
      isAnyFinished ? reload : [routes.refused, readBeside],
    ];
  }
  const { resourceInformation: information } = answer;
  const leaving = information && routes.leave(information);
  if (leaving) return [accepted, leaving];
  if (information?.assignedOrders?.length) return [accepted, finished, reload];
  return [accepted, routes.withoutOrders(answer)];
}

/** Lets the user say where the unit stands, and sends the same finish again with that. */
export const openConfirmPositionPopover =
  (
    order: Order,
    { hidesSlot, onDismissed }: { hidesSlot?: boolean; onDismissed?: Action } = {},
  ): FinishRoutes["confirm"] =>
  (confirmation, routes) =>
    callbackAction(() => {
      const sent = globalValues.lastFinishOrderData.value![0]!;
      const { alternativeTarget: code, alternativeSlot } = sent;
      return confirmPositionPopOver({
        confirmation,
        position: code ? { code } : order.endPosition,
        slot: alternativeSlot ?? order.endSlot,
        hidesSlot,
        finish: (confirmed, answered) => {
          // A slot belongs to the position that it was told for.
          const isMoved = confirmed.alternativeTarget !== code;
          const data = { ...sent, ...(isMoved && { alternativeSlot: undefined }), ...confirmed };
          return finishSingleOrder(order, data, { answered, refused: routes.afterRefusal });
        },
        onAnswer: (answer) => afterFinish(answer, routes),
        onDismissed,
      });
    });

/** What the next order, or its absence, leads to. */
export interface NextOrderRoutes {
  /** The driver chooses himself. */
  selection: (information: ResourceInformation) => Action;
  none: Action;
  /** There is one, or nobody knows: the orders are to be read again. */
  otherwise: Action;
}
/** The driver has not asked for it: after a lost answer his orders tell what has come. */
export const callOrderAfterFinish = ({ selection, none, otherwise }: NextOrderRoutes): Action =>
  callNextOrder({
    onSuccess: (answer) => {
      const information = answer?.resourceInformation;
      if (information && isResourceInSelection(information)) return selection(information);
      return information && !information.assignedOrders?.length ? none : otherwise;
    },
    onError: (failure) => [!failure.unreachable && reportFailure(failure), otherwise],
  });
