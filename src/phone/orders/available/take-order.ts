import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import { type Action, type Failure, readAgain, runRequest } from "#platform";
import { afterAssignRouting, afterRefusedCommand } from "../../routing.ts";

export const afterRefusedAssign = (failure: Failure): Action => [
  afterRefusedCommand("SELECTION", "FREE")(failure),
  failure.unreachable && readAgain,
];
export const assignOrderToSelf = (orderkey: string, how: Assignment): Action =>
  runRequest({
    request: assignSelf(orderkey, how),
    onSuccess: afterAssignRouting,
    onError: afterRefusedAssign,
  });
