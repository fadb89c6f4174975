import { actionBar, type DialogValues, type DialogView, dialogView } from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  type ReportProblemValues,
  reportProblemAction,
  reportProblemContent,
} from "./order-menu.ts";

/** Tells the office what is wrong with the order. */
export function ReportProblemDialog(
  values: DialogValues<ReportProblemValues>,
  { order }: { order: Order },
): DialogView {
  const [only, ...others] = order.possibleProblems ?? [];
  if (only && !others.length) values.selectedProblem.value = only;
  return dialogView({
    id: "report-problem-dialog",
    header: { title: "zib.dialog.report-problem.title" },
    content: reportProblemContent(values, order),
    footer: actionBar({
      id: "report-problem-actionbar",
      actions: [reportProblemAction(values, order)],
    }),
  });
}
