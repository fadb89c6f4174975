// Taking an order, and what has become of that.
import {
  type Action,
  conditionalAction,
  ifAsked,
  type RunRequestOptions,
  runRequest,
  type Step,
  showToast,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { AssignAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";

/** How the user has come to the order. */
export interface Assignment {
  /** Empty for an order that was tapped. */
  scanValue?: string;
  /** False where the code was typed, or is not that of the order. */
  orderScanned?: boolean;
  /** Of the list that the order was chosen from. */
  context?: string;
  /** What the order wants to know before it is taken. */
  orderDataFields?: AdditionalDataValue[];
}

/** With an empty key the backend finds the order by what was scanned. */
export const assignSelf = (orderkey: string, how: Assignment = {}) =>
  ResourceApi.assignSelf({
    assignSelfRequest: { orderkey, orderScanned: !!how.scanValue, ...how },
  });

/** For `onLook`: an order that is the resource's by now was taken, whatever became of the answer. */
export const onceAssigned = (key: string, goOn: (answer: AssignAnswer) => Action): Action =>
  conditionalAction(
    [ResourceApi.getResourceInformation({})],
    (resourceInformation) =>
      resourceInformation?.assignedOrders?.some((one) => one.key === key) &&
      goOn({ assignResult: "ASSIGNED", resourceInformation }),
  );

/** Asks the office for the next order. */
export const callNextOrder = (
  branches: Omit<RunRequestOptions<AssignAnswer | null>, "request">,
): Step => runRequest({ request: ResourceApi.callOrder({}), isByItself: true, ...branches });

export const isRefused = (answer: AssignAnswer | null | undefined): boolean =>
  (answer?.assignResult ?? "FAILED") === "FAILED";

/** Without a verdict the order is not the user's. `assigned` takes the place of the words for one that is. */
export function assignmentToast(answer: AssignAnswer | null | undefined, assigned?: string): Step {
  const { assignResult, assignResultDisplay: words } = answer ?? {};
  if (isRefused(answer))
    return showToast({ message: words || "zib.orderNotAssigned", type: "ERROR" });
  const usual = assignResult === "LOADED" ? "zib.orderLoaded" : "zib.orderAssigned";
  return showToast({ message: assigned || words || usual });
}
/** After a call that has brought no order: why there is none, if the office has said so. */
export const tellNoOrder = (answer: AssignAnswer | null | undefined): Step =>
  ifAsked(answer?.assignResult && assignmentToast(answer));
