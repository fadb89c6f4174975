// The timers and the scan field of an order's detail.
import {
  type Action,
  callbackAction,
  type DataModel,
  type DialogValues,
  includedIn,
  observeActive,
  playFeedback,
  requestModel,
  type Step,
  setDialogValue,
  type TypedScanOptions,
  timer,
} from "#platform";
import type { ConfirmationCodeGroup, Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { codesOf, groupOf } from "./confirmation-codes.ts";

export interface OrderScanValues {
  /** Ticks while the detail is open. */
  reloadOrderTimer: number;
  /** The groups that have been scanned. */
  typeScanned: ConfirmationCodeGroup[];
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

/**
 * Reads everything again once a minute, by `refresh`. Not in the middle of a scan or a finish: a code just
 * scanned would be lost.
 */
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
  observeActive(
    [values.reloadOrderTimer, values.typeScanned, values.confirmed],
    (seconds, scanned, confirmed) => {
      const isDue = reloadedAt - seconds >= reloadInterval;
      if (!isDue || scanned?.length || confirmed) return;
      reloadedAt = seconds;
      return refresh;
    },
  );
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

export const needsScanning = (order: Order | null | undefined): boolean =>
  codesOf(order?.confirmationCodes).length > 0;
/** Without groups any code of the order confirms it. */
export const hasGroups = (order: Order | null | undefined): boolean =>
  codesOf(order?.confirmationCodes).some(({ group }) => group);

/** Keys as the catalogues have them. */
const groupLabels: Partial<Record<ConfirmationCodeGroup, string>> = {
  MATERIAL: "zib.scangroup.material",
  LOCATION: "zib.scanGroup.location",
  TRAILER: "zib.scanGroup.trailer",
};
export const scanGroupLabel = (group: ConfirmationCodeGroup): string =>
  groupLabels[group] ?? `zib.scanGroup.${group}`;

/** What the scan field asks for: one code of each group. Emptying `typeScanned` starts the scan anew. */
export function getScanTypes(
  order: Order | null | undefined,
  { typeScanned }: Pick<DialogValues<OrderScanValues>, "typeScanned">,
): TypedScanOptions["types"] {
  const groups = new Set(codesOf(order?.confirmationCodes).map(groupOf));
  return [...groups].map((group) => ({
    id: group,
    label: scanGroupLabel(group),
    valid: includedIn(typeScanned, group),
  }));
}

/** Lets the user hear that a code was taken. The field itself reports one that was not. */
export const scanValidationAction = (group: string | undefined) =>
  group && playFeedback({ sound: "SUCCESS" });
