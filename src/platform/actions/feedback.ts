import { app, type Sound } from "../app.ts";
import { type Told, tell } from "../feedback.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import { currentStrand } from "./runs.ts";
import { does, type Step } from "./step.ts";

export interface ToastOptions extends Omit<Told, "message"> {
  message: TextSource;
}
/** Outlives the dialogs around it. */
export const showToast = ({ message, ...how }: ToastOptions): Step =>
  does(() => tell({ message: textOf(message), ...how }));

export const playFeedback = ({
  sound,
  vibrate,
  userFeedback,
}: {
  sound?: Sound;
  vibrate?: boolean;
  userFeedback?: ToastOptions;
}): Step =>
  does(() => {
    if (sound) app.around.play(sound);
    if (sound === "ERROR") currentStrand()!.run.hasFailed = true;
    if (vibrate) app.around.vibrate();
    if (userFeedback) tell({ ...userFeedback, message: textOf(userFeedback.message) });
  });
