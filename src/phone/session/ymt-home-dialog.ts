import { callNextOrder } from "#library/orders/assignment.ts";
import { entry, opens } from "#library/shell/menu.ts";
import {
  button,
  conditionalAction,
  type Dialog,
  type DialogView,
  dialogView,
  showToast,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import * as dialogs from "../openers.ts";
import { afterRefusedCall } from "../routing.ts";

/** What is done most, as large buttons. */
export function YmtHomeDialog(): DialogView {
  const buttons = [
    entry("stnextorder", "zib.nextOrder", "order", "ZIB.ZJ.BEST_ORDER", nextOrder),
    entry(
      "createworkorder",
      "zib.createOrder",
      "plus",
      "ZIB.CREATE_ORDER",
      dialogs.CreateWorkOrderDialog,
    ),
    entry(
      "createpositionscan",
      "zib.positionScan",
      "lane",
      "ZIB.YMT.POSITIONSCAN",
      opens(dialogs.CreatePositionScanDialog, { withDamage: false }),
    ),
    entry(
      "tally-in-out",
      "zib.tally",
      "checklist",
      "ZIB.YMT.TALLY",
      opens(dialogs.TallyConfigurationDialog, { isYzf: false }),
    ),
    entry(
      "damage-inspector",
      "zib.damageCapture",
      "damage",
      "ZIB.YMT.DAMAGEINSPECTOR",
      dialogs.DamageScanVinDialog,
    ),
    entry(
      "stock-check",
      "zib.stockCheck",
      "check",
      "ZIB.YMT.STOCKCHECK",
      opens(dialogs.StockCheckScanVinDialog, {
        enableBatteryCheck: false,
        dialogTitle: "zib.dialog.stockCheck.title",
      }),
    ),
    entry(
      "load-cargo",
      "zib.loadCargo",
      "truck",
      "ZIB.LOADCARGO",
      dialogs.LoadCargoScanMasterDialog,
    ),
    entry(
      "applyEvent",
      "zib.main-menu.applyEvent.label",
      "flag",
      "ZIB.YMT.VIN_EVENT_APPLIER",
      dialogs.ApplyEventMenuDialog,
    ),
  ];
  return dialogView({
    id: "ymthome-dialog",
    header: { title: "zib.dialog.ymtHome.title" },
    content: buttons.map((options) => options && button(options)),
  });
}

/** Whatever the call has assigned, the list shows all that there is to do now. */
const nextOrder = callNextOrder({
  onSuccess: () =>
    conditionalAction([ResourceApi.getAssignedOrders({})], (orders) =>
      orders?.[0]
        ? opens(dialogs.AssignedOrdersDialog as Dialog<object>, { workOrderKey: orders[0].key })
        : showToast({ message: "zib.noOrders", type: "WARNING" }),
    ),
  onError: afterRefusedCall,
});
