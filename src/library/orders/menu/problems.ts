// Telling the office what is wrong with an order.
import {
  actionBar,
  type ButtonOptions,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  type Nothing,
  openDialog,
  radioList,
  returnToDialog,
  runRequest,
  textInput,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { tellOutcome } from "../../commands.ts";
import { type CreatingValues, creatingButton } from "../../creating-button.ts";
import { formatDisplayName } from "../../formatters.ts";

/** An empty list of problems shows the entry, but off. */
export const reportProblemEntry = (order: Order): ButtonOptions | Nothing =>
  order.possibleProblems && {
    id: "report-problem-action",
    label: "zib.report-problem-action",
    isEnabled: !!order.possibleProblems.length,
    disabledDescription: "select.noReason",
    action: openDialog({ dialog: ReportProblemDialog, parameter: { order } }),
  };

interface ReportProblemValues extends CreatingValues {
  selectedProblem?: CodeAndName | null;
  remark?: string | null;
}
const reportProblemContent = (
  values: DialogValues<ReportProblemValues>,
  order: Order,
): Control[] => [
  radioList({
    id: "report-problem-list",
    items: order.possibleProblems,
    title: formatDisplayName,
    data: values.selectedProblem,
    required: true,
  }),
  textInput({ id: "report-problem-remark", label: "zib.remark", data: values.remark }),
];
/** Sends the report and goes back to the order. */
const reportProblemAction = (
  values: DialogValues<ReportProblemValues>,
  order: Pick<Order, "key">,
): ButtonOptions =>
  creatingButton(values, {
    id: "report-problem",
    label: "zib.report-problem-action",
    primary: true,
    isEnabled: values.selectedProblem,
    create: conditionalAction([values.selectedProblem, values.remark], (problem, remark) =>
      runRequest({
        request: ResourceApi.reportProblem({
          key: order.key,
          reportProblemRequest: { problem: problem?.code ?? "", remark: remark || undefined },
        }),
        onSuccess: (answer) => [
          tellOutcome(answer, "zib.saved"),
          returnToDialog({ dialogId: "detailorderdialog" }),
        ],
      }),
    ),
  });

function ReportProblemDialog(
  values: DialogValues<ReportProblemValues>,
  { order }: { order: Order },
): DialogView {
  const [only, ...others] = order.possibleProblems ?? [];
  if (only && !others.length) values.selectedProblem.value = only;
  return dialogView({
    id: "report-problem-dialog",
    header: { title: "zib.dialog.report-problem.title" },
    readonly: values.unanswered,
    content: reportProblemContent(values, order),
    footer: actionBar({
      id: "report-problem-actionbar",
      actions: [reportProblemAction(values, order)],
    }),
  });
}
