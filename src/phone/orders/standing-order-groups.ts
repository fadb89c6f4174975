import { secondaryDescription } from "#library/orders/presentation.ts";
import { standingOrderGroupSelectDialog } from "#library/orders/standing-orders/standing-order-groups.ts";
import { listItem } from "#platform";
import { goToWorkHome } from "../routing.ts";

export const StandingOrderGroupSelectDialog = standingOrderGroupSelectDialog({
  row: (order) => listItem({ title: order.nr, shortText: secondaryDescription(order) }),
  goOn: goToWorkHome,
});
