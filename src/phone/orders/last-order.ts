import { Logger } from "#library/logger.ts";
import { callOrderAfterFinish, type NextOrderRoutes } from "#library/orders/finish/finish-order.ts";
import {
  type Action,
  conditionalAction,
  hasAccessRight,
  localStorageValue,
  logoutAction,
  roleAccessItemsModel,
  showToast,
} from "#platform";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";

/** Where the phone leads when a finish has left no order. */
export interface LastOrderRoutes {
  /** The answer does not say what the resource does now, or only has words for the user. */
  unknown: Action;
  /** For those who are given no order by themselves. */
  withoutCall: Action;
  nextOrder: NextOrderRoutes;
}

/** `place` names the dialog in the log. */
export const afterLastOrder = (
  { resourceInformation, message }: OrderCommandAnswer,
  place: string,
  { unknown, withoutCall, nextOrder }: LastOrderRoutes,
): Action =>
  conditionalAction(
    [localStorageValue("logout.request", false), roleAccessItemsModel()],
    (wantsLogout, rights) => {
      if (!resourceInformation && wantsLogout) {
        Logger.info(`Trigger logout because of logout request, after order finish (${place})`);
        return [
          showToast({ message: "zib.noResourceAndLogoutRequest", type: "INFO" }),
          logoutAction,
        ];
      }
      if (message) return [showToast({ message, type: "ERROR" }), unknown];
      if (!resourceInformation) return unknown;
      return hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
        ? withoutCall
        : callOrderAfterFinish(nextOrder);
    },
  );
