import { type Action, confirmation, type Step } from "#platform";

/**
 * A train is entered on the device, and sent whole. Whoever comes back to one that was not saved sees over what he has entered
 * that it differs from the office's, and may begin `anew`.
 */
export const askToGoOn = (anew: Action): Step =>
  confirmation({
    message: "zib.train-draft.question",
    confirmLabel: "zib.continue",
    cancelLabel: "zib.train-draft.discard",
    onNo: anew,
  });
