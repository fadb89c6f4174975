/*
 * Asks for the reason, remark and duration of a break and turns the backend's answer into the next
 * step. `prepareStartBreak` sets up the `values` that the inputs fill and the start button sends.
 * The button hands the answer to `startBreakResultAction`, which decides whether the popover
 * closes.
 */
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
import {
  type Action,
  actionBar,
  bound,
  closePopover,
  type DialogValues,
  type PopoverView,
  popoverView,
  select,
  showToast,
  titledSection,
} from "#platform";
import type { StartBreakAnswer } from "#services/resources/resource-api.ts";
import type { BreakReason } from "#services/resources/resources.ts";
import { beginRest, pushEndBreakActions } from "../routing.ts";

export function startBreakPopover(values: DialogValues<StartBreakValues>): PopoverView {
  prepareStartBreak(values);
  // An empty list of reasons is told apart from one that hasn't loaded. While `reasons` is
  // undefined the comparison with 0 fails and the select is shown; with `[]` the notice about
  // missing reasons takes its place.
  return popoverView({
    id: "start-break-dialog",
    header: { title: "zib.dialog.startBreak.title" },
    content: titledSection({
      id: "start-break-fields",
      content: bound([values.breakReasons], (reasons) => [
        reasons?.length === 0
          ? missingBreakReasons()
          : select<BreakReason>({
              id: "selectbreakreason",
              label: "zib.breakReason",
              sheetTitle: "zib.breakreason",
              items: values.breakReasons,
              title: displayNameOf,
              description: plannedMinutes,
              data: values.selectedBreakReason,
              required: true,
              search: true,
            }),
        breakRemarkInput(values),
        breakDurationInput(values),
      ]),
    }),
    footer: actionBar({
      id: "register-break-actions",
      actions: [startBreakButton(values, beginRest, startBreakResultAction)],
    }),
  });
}

/** The backend decides: a break now, after the last order, or none. Refused, the popover stays for another try. */
export function startBreakResultAction(answer: StartBreakAnswer | null): Action {
  // A `null` answer has no result and takes the default branch, as "denied" does, so a break
  // begins on an explicit "now" and on nothing else.
  switch (answer?.startBreakResult) {
    case "now":
      // Closing the popover is handed over as part of the sequence, so it goes together with the
      // move to the end-break dialog. The answer's resource information goes along for that dialog
      // to use.
      return pushEndBreakActions([closePopover()], answer.resourceInformation);
    case "later":
      return [closePopover(), showToast({ message: "zib.breakLater" })];
    default:
      return showToast({ message: "zib.breakNotAllowed", type: "WARNING" });
  }
}
