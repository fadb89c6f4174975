import { displayNameOf } from "#library/formatters.ts";
import {
  breakDurationInput,
  breakRemarkInput,
  missingBreakReasons,
  plannedMinutes,
  prepareStartBreak,
  type StartBreakValues,
  startBreakButton,
} from "#library/session/breaks.ts";
import { openInformed } from "#library/shell/status-routing.ts";
import {
  type Action,
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  radioList,
  roleAccessItemsModel,
  showToast,
  textLabel,
} from "#platform";
import type { StartBreakAnswer } from "#services/resources/resource-api.ts";
import type { BreakReason } from "#services/resources/resources.ts";
import { EndBreakDialog } from "../openers.ts";
import { beginRest, goToWorkHome } from "../routing.ts";

export function StartBreakDialog(values: DialogValues<StartBreakValues>): DialogView {
  prepareStartBreak(values);
  return dialogView({
    id: "start-break-dialog",
    header: { title: "zib.dialog.startBreak.title" },
    reads: [values.breakReasons],
    content: bound(
      [values.breakReasons, roleAccessItemsModel(), featureFlagModel("USEDURATIONINBREAKUSECASE")],
      (reasons, rights, usesDuration) => {
        const showsDuration = !hasAccessRight(rights, "ZIB.START-BREAK.SHOW_NO_DURATION");
        const showsRemark = hasAccessRight(rights, "ZIB.BREAK.SHOW_REMARK");
        return [
          textLabel({
            id: "startbreak-additional-information-header",
            text: "zib.startbreak-additional-information-header",
            hidden: !usesDuration || !(showsDuration || showsRemark),
          }),
          breakRemarkInput(values),
          breakDurationInput(values),
          textLabel({ id: "startbreak-reason-header", text: "zib.startbreak-reason-header" }),
          reasons?.length === 0
            ? missingBreakReasons()
            : radioList<BreakReason>({
                id: "selectbreakreason",
                items: values.breakReasons,
                title: displayNameOf,
                description: showsDuration ? plannedMinutes : undefined,
                data: values.selectedBreakReason,
                required: true,
                search: true,
              }),
        ];
      },
    ),
    footer: actionBar({ actions: [startBreakButton(values, beginRest, startBreakResultRouting)] }),
  });
}

/** The backend decides: a break now, after the last order, or none. */
export function startBreakResultRouting(answer: StartBreakAnswer | null): Action {
  switch (answer?.startBreakResult) {
    case "now":
      return openInformed(EndBreakDialog, answer.resourceInformation);
    case "later":
      return [goToWorkHome, showToast({ message: "zib.breakLater" })];
    default:
      return showToast({ message: "zib.breakNotAllowed", type: "WARNING" });
  }
}
