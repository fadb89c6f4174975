import { secondaryDescription } from "#library/orders/presentation.ts";
import { standingOrderGroupSelectDialog } from "#library/orders/standing-orders/standing-order-groups.ts";
import { threeColumnListItem } from "#platform";
import { startWithBestOrder } from "../routing.ts";

export const StandingOrderGroupSelectDialog = standingOrderGroupSelectDialog({
  row: (order) =>
    threeColumnListItem({
      titleLeft: { text: order.nr },
      titleCenter: { text: secondaryDescription(order) },
    }),
  goOn: startWithBestOrder(),
});
