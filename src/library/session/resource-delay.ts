import {
  type Action,
  conditionalAction,
  type Dialog,
  type Nothing,
  openDialog,
  setGlobalValues,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";

/** The resource stands still: its user takes a break, or says what he waits for. */
export const afterResourceDelay = (
  delay: string | undefined,
  {
    startBreak,
    StartWaitingDialog,
  }: { startBreak: Action | false; StartWaitingDialog: Dialog<{ currentWorkOrder?: string }> },
): Action | Nothing =>
  delay === "BEGIN" && [
    // First, or a failed load would hide every later delay.
    setGlobalValues({ resourceDelay: undefined }),
    conditionalAction(
      [ResourceApi.getAssignedOrders({})],
      (orders) =>
        startBreak ||
        openDialog({
          dialog: StartWaitingDialog,
          parameter: { currentWorkOrder: orders?.[0]?.nr },
        }),
    ),
  ];
