// What the clock does while an order is on the screen.
import {
  type Action,
  callbackAction,
  type DataModel,
  type DialogValues,
  observeActive,
  requestModel,
  type Step,
  setDialogValue,
  timer,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";

export interface OrderScanValues {
  /** Ticks while the detail is open. */
  reloadOrderTimer: number;
  /** Set while a finish is under way. */
  confirmed?: boolean | null;
  /** True lets the complete button be pressed, despite its name. */
  isCompleteButtonDelayActive: boolean;
  /** Seconds for which the complete button rests after a finish. */
  buttonDelay: { duration: number } | null;
  /** Runs while the complete button is held back. */
  completeButtonTimer?: number;
}

const reloadInterval = 60;

/** Reads everything again once a minute, by `refresh`, but not in the middle of a finish. */
export function initReloadOrderTimerObserves(
  values: DialogValues<OrderScanValues>,
  refresh: Action,
) {
  values.reloadOrderTimer = timer({ interval: 1000 });
  values.isCompleteButtonDelayActive.value = true;
  values.buttonDelay = requestModel(ResourceApi.getOrderCompleteButtonDelay({}), {
    fallbackValue: { duration: 0 },
  });
  let reloadedAt = 0;
  observeActive([values.reloadOrderTimer, values.confirmed], (seconds, confirmed) => {
    const isDue = reloadedAt - seconds >= reloadInterval;
    if (!isDue || confirmed) return;
    reloadedAt = seconds;
    return refresh;
  });
  observeActive(
    [values.completeButtonTimer],
    (left) => left === 0 && setDialogValue(values.isCompleteButtonDelayActive, true),
  );
}

/** Holds the complete button back for as long as the backend wants. Steps after this one go on at once. */
export const delayButton = (values: DialogValues<OrderScanValues>): Step =>
  callbackAction(() => {
    const seconds = values.buttonDelay.value?.duration ?? 0;
    return (
      seconds > 0 && [
        setDialogValue(values.isCompleteButtonDelayActive, false),
        setDialogValue(
          values.completeButtonTimer as DataModel<number | undefined>,
          timer({ start: seconds, duration: seconds, interval: seconds * 1000 }),
        ),
      ]
    );
  });
