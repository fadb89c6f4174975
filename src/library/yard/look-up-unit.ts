import { type Action, type Nothing, requestModel, runRequest, type Step } from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

/** A unit that the user has before him. A page that names it in `reads` shows what has become of it since. */
export const followUnit = (unit: HandlingUnit) =>
  requestModel(HandlingUnitApi.getHandlingUnit({ key: unit.key }), {
    fallbackValue: unit,
    isKnown: true,
  });

/** Finds the unit of a whole code. An answer without one means that nobody knows it. */
export const lookUpUnit = ({
  code,
  onFound,
  onUnknown,
}: {
  code: string;
  onFound: (unit: HandlingUnit) => Action | Nothing;
  onUnknown: Action;
}): Step =>
  runRequest({
    request: HandlingUnitApi.getHandlingUnit({ key: code }),
    onSuccess: (unit) => (unit?.key ? onFound(unit) : onUnknown),
  });
