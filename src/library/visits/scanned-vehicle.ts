// Vehicle after vehicle is scanned on board, off board, or into a lane. Perhaps one whose answer got lost stands where the
// next is to go: it is asked about before anything that builds on it, and until that is known nothing further goes out.
import { type Action, onceAnswered, toRepeat, unlessUnsent } from "#platform";
import type { TallyDisplayIcon, TallyScanResult } from "#services/visits/visit-api.ts";

export const isProblemIcon = (icon: TallyDisplayIcon | undefined): boolean =>
  icon === "ERROR" || icon === "WARNING";

/** Who asks for something has booked nothing, whatever icon comes with it. */
export const isBooked = ({ displayAction, displayIcon }: TallyScanResult): boolean =>
  !displayAction && displayIcon !== "ERROR";
export function iconOf({ displayAction, displayIcon }: TallyScanResult) {
  if (!displayAction || isProblemIcon(displayIcon)) return displayIcon;
  return displayIcon ? "WARNING" : "ERROR";
}

/** Within the action of a scan field. The same code again repeats what has got no answer. */
export const vehicleInTurn = (scanned: string | null | undefined, scan: Action): Action =>
  toRepeat(scanned) ?? onceAnswered(scan);

/** For what leads on, or ends the work. */
export const onceAllAreBooked = (next: Action): Action => unlessUnsent(onceAnswered(next));

/** For the command that books a vehicle. */
export const vehicleDeed = (scanned: string | null | undefined) => ({
  deed: scanned,
  isBuiltOn: true,
  refusal: (answer: TallyScanResult) =>
    isBooked(answer) ? undefined : answer.displayMessage || "zib.serverError",
});
