// Holds of a unit: how they are read, and how they are released. Who asks for a code, and when, is up to the dialogs.
import {
  type Action,
  callbackAction,
  type DataModel,
  does,
  type Failure,
  runRequest,
  type Step,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, Hold } from "#services/units/handling-units.ts";

type Unit = Pick<HandlingUnit, "key">;
/** As the backend answers them. */
export type HoldsAnswer = { holds: Hold[] };
export type HoldsModel = DataModel<HoldsAnswer | undefined>;

export const holdsOf = (unit: Unit) => HandlingUnitApi.getHoldsForHandlingUnit({ hukey: unit.key });
export const openHolds = (holds: readonly Hold[] | null | undefined): Hold[] =>
  (holds ?? []).filter(({ released }) => !released);

// Some backends don't say whether a hold may be released. Where holds are released it can be tried; the list of all holds
// offers only what surely works.
export const mayBeReleased = ({ isReleaseHoldAllowed }: Hold) => isReleaseHoldAllowed !== false;
export const isReleasable = ({ isReleaseHoldAllowed }: Hold) => !!isReleaseHoldAllowed;

/** Users see at once what is done, though the next hold still waits for its code. */
const markReleased = (holds: HoldsModel, key: string) =>
  does(() => {
    const answer = holds.value;
    if (answer)
      holds.member("holds").value = answer.holds.map((hold) =>
        hold.key === key ? { ...hold, released: true } : hold,
      );
  });

interface ReleaseOptions {
  unit: Unit;
  /** The list on the screen. */
  holds: HoldsModel;
  /** Of a hold that needs none, nothing is sent. */
  confirmationCode?: string | null;
  onReleased?: Action;
  onRefused: (failure: Failure) => Action;
}
export const releaseHold = (
  hold: Hold,
  { unit, holds, confirmationCode, onReleased, onRefused }: ReleaseOptions,
): Step =>
  runRequest({
    request: HandlingUnitApi.releaseHold({
      hukey: unit.key,
      holdkey: hold.key,
      request: confirmationCode ? { confirmationCode } : {},
    }),
    onSuccess: [markReleased(holds, hold.key), onReleased],
    onError: onRefused,
  });

/** One after the other, with one code for all. The first refusal ends it. */
export const releaseWithOneCode = (
  [hold, ...others]: readonly Hold[],
  options: ReleaseOptions,
): Step =>
  callbackAction(
    () =>
      hold &&
      releaseHold(hold, {
        ...options,
        onReleased: others.length ? releaseWithOneCode(others, options) : options.onReleased,
      }),
  );
