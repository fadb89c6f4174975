import { type FinishHandler, finishSingleOrder } from "#library/orders/finish/finish-order.ts";
import { unlessNews } from "#library/orders/news.ts";
import {
  type Action,
  closeDialog,
  conditionalAction,
  type DataModel,
  type Dialog,
  openDialog,
  type RoleAccessItem,
  roleAccessItemsModel,
} from "#platform";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";

/** What a page dialog is opened with. */
export interface FinishPageParameters {
  order: Order;
  /** That it belongs to: whoever fills in a page hears of its news first. */
  list?: DataModel<Order[] | undefined>;
  /** What has been gathered so far. Each page adds to a copy: who goes back takes nothing along. */
  finishOrderData: FinishOrderData;
  /** How many page dialogs are open with this one. They close together, before the command is sent. */
  page?: number;
  finalAction: FinishHandler;
}
/** Something that an order wants to know before it ends. */
export interface FinishPage {
  condition: (order: Order, roleAccessItems: readonly RoleAccessItem[]) => boolean;
  dialog: Dialog<FinishPageParameters>;
}

/** Opens the first page that the order asks for; when there is none, `otherwise` follows. */
export const openFinishPage = (
  pages: readonly FinishPage[],
  given: FinishPageParameters,
  otherwise: Action = endFinish(given),
): Action =>
  conditionalAction([roleAccessItemsModel()], (rights) => {
    const next = pages.find(({ condition }) => condition(given.order, rights));
    if (!next) return otherwise;
    const page = given.page === undefined ? undefined : given.page + 1;
    return openDialog({
      dialog: next.dialog,
      transition: "modal",
      parameter: { ...given, page },
    });
  });

/** Closes all pages and sends what they have gathered. */
export const endFinish = ({
  order,
  list,
  finishOrderData,
  page = 0,
  finalAction,
}: FinishPageParameters): Action =>
  unlessNews(
    list,
    [order],
    [
      ...Array.from({ length: page }, () => closeDialog({ closeModalSession: true })),
      finishSingleOrder(order, finishOrderData, finalAction),
    ],
  );
