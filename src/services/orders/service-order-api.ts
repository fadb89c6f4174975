/*
 * Declares the calls that create, complete and cancel a service order. Creating one answers with a
 * list of assignment keys, which may be empty as far as the type goes, while the other two name
 * their order in `serviceOrder` and return nothing.
 */
import { operation, service } from "#platform/backend/request.ts";
import type { CodeAndName } from "../basics.ts";

export interface AssignmentKey {
  assignmentKey: string;
}

export const ServiceOrderApi = service("ServiceOrderApi", {
  /** The first key is the order that was made. */
  createServiceOrder: operation<
    {
      useCase?: "ADHOC_SERVICE_ORDER_HANDLING";
      serviceOrderCreateRequest: { service: CodeAndName; handlingUnit?: string };
    },
    { assignmentKeys: AssignmentKey[] }
  >(),
  completeServiceOrder: operation<
    { serviceOrderCompleteRequest: { serviceOrder: string } },
    void
  >(),
  cancelServiceOrder: operation<{ serviceOrderCancelRequest: { serviceOrder: string } }, void>(),
});
