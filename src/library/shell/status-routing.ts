// Where a resource's status leads, for both builds. Each entry point keeps a table of its own: that the
// same status leads to different places is wanted.

import {
  type Action,
  type BackendRequest,
  conditionalAction,
  type Dialog,
  does,
  type Failure,
  globalValues,
  hasAccessRight,
  localStorageValue,
  log,
  logoutAction,
  openDialog,
  reportFailure,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  type Step,
  setLocalStorageValues,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation, ResourceStatus } from "#services/resources/resources.ts";

import { tellNews } from "../commands.ts";
import { shownOf } from "../orders/detail/paging.ts";

type Information = ResourceInformation | null | undefined;

export const statusOf = (information: Information) => information?.resourceStatus;
export const isResourcePaused = (information: Information) => statusOf(information) === "PAUSED";
export const isResourceWaiting = (information: Information) => statusOf(information) === "WAITING";
export const isResourceInSelection = (information: Information) =>
  statusOf(information) === "SELECTION";

/** What an entry point has for each status. One that it does not look at counts as any other. */
export type StatusTable<Target> = { [Status in ResourceStatus]?: Target } & { otherwise: Target };
export const byStatus = <Target>(
  status: ResourceStatus | undefined,
  table: StatusTable<Target>,
): Target => (status && table[status]) ?? table.otherwise;

export type InformedDialog = Dialog<{ resourceInformation?: ResourceInformation }>;
export const openInformed = (dialog: InformedDialog, information: Information) =>
  openDialog({
    dialog,
    transition: "root",
    parameter: { resourceInformation: information ?? undefined },
  });

/** What leads to a dialog is what it shows first: it need not wait for the same answer again. */
const seenNext = <Answer>(request: BackendRequest<Answer>) =>
  requestModel(request, { showsLastAnswer: true });

/** The office wants it to be worked from the list: it opens by itself neither there nor on the way back to work. */
export const belongsInList = ({ orderDisplayOptions }: Order): boolean =>
  !!orderDisplayOptions?.includes("SHOWINLIST");

/** The order that was on screen last, else the first; without any, or when it asks for it, the list. */
export const currentOrderAction = ({
  list,
  openOrder,
}: {
  list: Dialog<object>;
  openOrder: (order: Order, asRoot: boolean) => Action;
}): Action =>
  conditionalAction(
    [
      localStorageValue<string>("currentOrderDetailKey"),
      seenNext(ResourceApi.getAssignedOrders({})),
    ],
    (shownLast, orders) => {
      const shown = shownOf(orders);
      const order = shown.find(({ key }) => key === shownLast) ?? shown[0];
      return !order || belongsInList(order)
        ? openDialog({ dialog: list, transition: "root" })
        : openOrder(order, true);
    },
  );

/** Back to work: a running break or wait comes first, then the current order of those who are given one. */
export const currentWorkAction = ({
  endBreak,
  endWait,
  currentOrder,
  start,
}: {
  endBreak: InformedDialog;
  endWait: InformedDialog;
  currentOrder: Action;
  start: Action;
}): Action =>
  conditionalAction(
    [seenNext(ResourceApi.getResourceInformation({})), roleAccessItemsModel()],
    (information, rights) =>
      byStatus(statusOf(information), {
        PAUSED: openInformed(endBreak, information),
        WAITING: openInformed(endWait, information),
        otherwise: hasAccessRight(rights, "ZIB.ZJ.BEST_ORDER") ? currentOrder : start,
      }),
  );

/** Who works as a resource can't go on when the office has taken it away. The warning is for the log. */
export const signOutWithoutResource = (warning: string): Action =>
  conditionalAction(
    [globalValues.leavesLater, localStorageValue<boolean>("logout.request")],
    (...wanted) => [
      does(() => log.warn(warning)),
      logoutAction,
      wanted.includes(true)
        ? showToast({ message: "zib.noResourceAndLogoutRequest", type: "INFO" })
        : tellNews("zib.resourceWithdrawn"),
    ],
  );

/**
 * What a dialog does when the office has changed something about the resource. While the status is one that
 * the dialog keeps it refreshes; `leave` leads away from it.
 */
export const followResource =
  (leave: (information: ResourceInformation) => Action) =>
  (kept: readonly ResourceStatus[], refresh?: Action): Action =>
    conditionalAction(
      [
        localStorageValue<boolean>("needsResource"),
        ResourceApi.getResourceInformation({}),
        roleAccessItemsModel(),
      ],
      (needsResource, information, rights) => {
        const holds = (right: string) =>
          hasAccessRight(rights, `ZIB.UPDATE_RESOURCE_INFORMATION.${right}`);
        if (holds("NO_UPDATE")) return;
        if (!information) {
          if (!needsResource || holds("NO_LOGOUT")) return;
          return signOutWithoutResource(
            "Trigger logout because of missing resourceInformation after push/entity update",
          );
        }
        const status = statusOf(information);
        if (status && kept.includes(status)) return !holds("NO_REFRESH") && refresh;
        if (holds("NO_CHANGE_USECASE")) return;
        return moveOn(information, leave);
      },
    );
const moveOn = <Found extends Information>(
  information: Found,
  leave: (information: Found) => Action,
): Action => [
  setLocalStorageValues({ ispaused: isResourcePaused(information) }),
  leave(information),
];

/**
 * The error branch for commands of a page that belongs to a status of the resource: the end of a break or a wait, a
 * selection, an order. An earlier try may have been accepted, and the read after it lost. Then the backend refuses
 * every further one, and the status tells that there is nothing left to do here.
 */
export const afterRefusal =
  (leave: (information: Information) => Action) =>
  (...kept: readonly ResourceStatus[]) =>
  (failure: Failure): Action => {
    const report = reportFailure(failure);
    // Without an answer only the status tells whether it was carried out.
    const { unreachable: isUnanswered } = failure;
    return [
      !isUnanswered && report,
      conditionalAction(
        [ResourceApi.getResourceInformation({}), localStorageValue<boolean>("needsResource")],
        (information, isNeeded) => {
          const status = statusOf(information);
          // Who works without a resource has no status that could have changed.
          const belongsHere = information ? status && kept.includes(status) : isNeeded === false;
          return belongsHere ? isUnanswered && report : moveOn(information, leave);
        },
      ),
    ];
  };

/**
 * Begins a break or a wait. While one runs the backend refuses that; perhaps it is the user's own, whose answer got lost. So
 * whatever runs opens, and only without one he is told why nothing has begun.
 */
export const restBeginner =
  (leave: (information: Information) => Action) =>
  <Answer>(
    request: BackendRequest<Answer>,
    next: (answer: Answer) => Action,
    hasBegun: (answer: Answer) => boolean = () => true,
  ): Step => {
    const openRunning = (otherwise: Action = [], known?: Information): Action => {
      const leadOn = (now: Information) =>
        isResourcePaused(now) || isResourceWaiting(now) ? moveOn(now, leave) : otherwise;
      if (known) return leadOn(known);
      const ask = ResourceApi.getResourceInformation({});
      return runRequest({ request: ask, onSuccess: leadOn, onError: otherwise });
    };
    return runRequest({
      request,
      refusal: (answer: Answer) => (hasBegun(answer) ? undefined : "refused"),
      onSuccess: (answer) => {
        const { resourceInformation } = (answer ?? {}) as { resourceInformation?: Information };
        return hasBegun(answer) ? next(answer) : openRunning(next(answer), resourceInformation);
      },
      onError: (failure) => {
        const report = reportFailure(failure);
        return failure.unreachable ? report : openRunning(report);
      },
      onLook: openRunning(),
    });
  };
export type BeginRest = ReturnType<typeof restBeginner>;
