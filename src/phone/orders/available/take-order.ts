import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import { type Action, runRequest } from "#platform";
import { afterAssignRouting, afterRefusedCommand } from "../../routing.ts";

/** `chooseOn` is for a dialog where the user may take further orders. */
export const assignOrderToSelf = (orderkey: string, how: Assignment, chooseOn?: Action): Action =>
  runRequest({
    request: assignSelf(orderkey, how),
    onSuccess: (answer) => afterAssignRouting(answer, chooseOn),
    onError: (failure) => [afterRefusedCommand("SELECTION", "FREE")(failure), chooseOn],
  });
