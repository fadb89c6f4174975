// How free orders become the resource's own, and where that leads.
import {
  type Assignment,
  assignmentToast,
  assignSelf,
  isRefused,
  onceAssigned,
} from "#library/orders/assignment.ts";
import { isResourceInSelection } from "#library/shell/status-routing.ts";
import {
  type Action,
  callbackAction,
  type Nothing,
  openDialog,
  reportFailure,
  runRequest,
  showToast,
  text,
} from "#platform";
import type { AssignAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { OrderDetailDialog } from "../../openers.ts";
import {
  afterRefusedCommand,
  openAssignedOrdersDialog,
  refreshOnResourceInformationUpdate,
} from "../../routing.ts";

/** An order that the user has chosen, by a scan or by a tap. */
export interface MarkedOrder {
  key: string;
  scanInfo?: { code: string };
}

/** `chooseOn` is for a resource that may take further orders. */
const afterAssignRouting = (
  information: ResourceInformation | undefined,
  chooseOn: Action,
): Action => (isResourceInSelection(information) ? chooseOn : openTaken(information));
function openTaken(information: ResourceInformation | undefined): Action {
  const [first, ...others] = information?.assignedOrders ?? [];
  return first && !others.length
    ? openDialog({
        dialog: OrderDetailDialog,
        transition: "root",
        parameter: { orderKey: first.key },
      })
    : openAssignedOrdersDialog(true);
}

export const assignOrderToSelf = (key: string, how: Assignment, chooseOn: Action): Action => {
  const goOn = (answer: AssignAnswer | null): Action => [
    assignmentToast(answer),
    afterAssignRouting(answer?.resourceInformation, chooseOn),
  ];
  return runRequest({
    request: assignSelf(key, how),
    onSuccess: goOn,
    onError: afterRefusedCommand("SELECTION"),
    onLook: onceAssigned(key, goOn),
  });
};

/**
 * One after the other, in the order of marking. A refused one does not hold up the others. After a lost answer the
 * marks stand: the same press again takes the rest, and nothing twice.
 */
export const assignMarkedOrders = (
  marked: readonly MarkedOrder[],
  context: string | undefined,
  chooseOn: Action,
): Action => {
  const takeNext = (index: number, answers: readonly AssignAnswer[]): Action => {
    const order = marked[index];
    if (!order) return afterMarkedOrders(answers, chooseOn);
    const goOn = (answer: AssignAnswer | null) => takeNext(index + 1, [...answers, answer ?? {}]);
    return runRequest({
      request: assignSelf(order.key, { scanValue: order.scanInfo?.code ?? "", context }),
      isInSeries: marked.length > 1,
      onSuccess: goOn,
      onError: (failure) => {
        if (!failure.unreachable) return goOn({ assignResultDisplay: failure.message });
        // What became of a single one its resource tells.
        return marked.length > 1
          ? reportFailure(failure)
          : afterRefusedCommand("SELECTION")(failure);
      },
    });
  };
  return callbackAction(() => takeNext(0, []));
};

function afterMarkedOrders(answers: readonly AssignAnswer[], chooseOn: Action): Action {
  const refused = answers.filter(isRefused);
  const told = refused.length ? refused : answers;
  const words = new Set(told.map(({ assignResultDisplay }) => assignResultDisplay).filter(Boolean));
  const last = answers.findLast((answer) => answer.resourceInformation);
  return [
    assignSelectionToast(answers.length - refused.length, refused.length),
    !!words.size &&
      showToast({
        message: [...words].join("\n"),
        type: refused.length ? "ERROR" : "SUCCESS",
      }),
    last
      ? afterAssignRouting(last.resourceInformation, chooseOn)
      : refreshOnResourceInformationUpdate(["SELECTION"], chooseOn),
  ];
}
function assignSelectionToast(assigned: number, failed: number): Action | Nothing {
  if (!assigned) return showToast({ message: "zib.selectedOrdersFailed", type: "ERROR" });
  if (failed)
    return showToast({
      message: text("zib.subsetSelectedOrdersSuccess", assigned, assigned + failed),
      type: "WARNING",
    });
  const key = "zib.numberSelectedOrdersSuccess";
  return showToast({ message: text(assigned === 1 ? key : `${key}.plural`, assigned) });
}

/** "Cancel selection" means the same to the backend as "finish loading". */
export const finishSelectionAction: Action = runRequest({
  request: ResourceApi.finishLoading({ finishLoadingRequest: { reason: "FULL" } }),
  onSuccess: (answer) => openTaken(answer?.resourceInformation),
  onError: afterRefusedCommand("SELECTION"),
});
