// How an order is finished: by its codes, or by a button. One whose end is to be told has a button of its own, in
// `end-position/exact-end.ts`.
import { type ButtonOptions, type Dialog, type Nothing, openDialog } from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { isEndFoundLater } from "../end-position/end-position.ts";
import { subOrderTypeText } from "../presentation.ts";
import { needsScanning } from "../scan/scan-types.ts";

/** A code can't prove the right place while nobody knows which one it is. */
export const isFinishedByScan = (order: Order): boolean =>
  needsScanning(order) && !isEndFoundLater(order);

/** It unloads at one position after the other, until the driver ends the tour. */
const isTour = ({ collective, subOrderType }: Order) => !!collective && subOrderType === "UNLOAD";

/** Finishes the order. On a tour a second button leads to its next position. */
export const completeButtons = (
  order: Order,
  complete: ButtonOptions,
  collectiveOrderNextDialog: Dialog<{ order: Order }>,
): (ButtonOptions | Nothing)[] => [
  {
    label: isTour(order)
      ? "zib.collective-order.finishTour.button"
      : `${subOrderTypeText(order)}.button`,
    primary: !isTour(order),
    hidden: order.routeInformations?.options?.includes("FINISHORDERDISABLED"),
    ...complete,
  },
  isTour(order) && {
    id: "collective-order-next",
    label: "zib.collective-order.nextPosition.button",
    primary: true,
    action: openDialog({
      dialog: collectiveOrderNextDialog,
      transition: "modal",
      parameter: { order },
    }),
  },
];
