import {
  actionBar,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  playFeedback,
  runRequest,
  scanInput,
  text,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { refuseFailedScan, tellOutcome } from "../commands.ts";

/** Whatever order is scanned goes before the others. */
export function PrioritizeOrderDialog({
  orderScan,
}: DialogValues<{ orderScan?: string | null }>): DialogView {
  return dialogView({
    id: "prioritize-order-dialog",
    header: { title: "zib.prioritize-order.dialog.title" },
    content: emptyState({
      id: "prioritize-order-empty-state",
      icon: "priority",
      subTitle: "zib.prioritize-order.dialog.hint",
    }),
    footer: actionBar({
      id: "action-bar",
      scan: scanInput({
        id: "prioritize-order-scan",
        label: "zib.content-orderselect.dialog.scan.label",
        instruction: "zib.content-orderselect.dialog.scan.instruction",
        data: orderScan,
        keepFocus: true,
        action: conditionalAction([orderScan], (code) =>
          code
            ? runRequest({
                request: ResourceApi.prioritizeOrder({ key: code }),
                onSuccess: (answer) => [
                  playFeedback({ sound: answer?.responsetype === "WARNING" ? "ALERT" : "SUCCESS" }),
                  tellOutcome(answer, text("zib.prioritize-order.success", code)),
                ],
                onError: refuseFailedScan,
              })
            : undefined,
        ),
      }),
    }),
  });
}
