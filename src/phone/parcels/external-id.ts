// The number that the parcel service knows a parcel by. Some parcels are not taken without it.
import { refuseFailedScan } from "#library/commands.ts";
import {
  type Action,
  callbackAction,
  closePopover,
  confirmation,
  type DialogValues,
  openPopover,
  type Popover,
  playFeedback,
  popoverView,
  runRequest,
  type Step,
  scanInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { needsExternalId } from "./parcel.ts";

/** `next` follows once the number is stored, or at once where none is missing. */
export const onceNumbered = (parcel: HandlingUnit, next: Action): Action =>
  needsExternalId(parcel)
    ? [
        playFeedback({ sound: "ALERT" }),
        openPopover({ popover: UpdateExternalIdPopover(parcel), onSuccess: next }),
      ]
    : next;

/**
 * The outer call binds the parcel, and the inner one builds the view from the popover's own
 * values. An empty scan sends nothing. Any other goes to storeNumber, which closes the popover
 * only once the number is taken, so a refused number leaves it open for another scan.
 */
export const UpdateExternalIdPopover =
  (parcel: HandlingUnit): Popover<object> =>
  ({ externalIdScan }: DialogValues<{ externalIdScan?: string | null }>) =>
    popoverView({
      id: "update-externalid-popover",
      about: { record: parcel },
      header: {
        title: "zib.update-externalid.popover.title",
        description: "zib.update-externalid.popover.description",
      },
      content: scanInput({
        id: "externalid-scan",
        label: "zib.update-externalid.popover.externalid-scan.label",
        instruction: "zib.update-externalid.popover.externalid-scan.instruction",
        data: externalIdScan,
        keepFocus: true,
        keepScannedValue: true,
        action: callbackAction(
          () => externalIdScan.value && storeNumber(parcel, externalIdScan.value),
        ),
      }),
    });

/**
 * The doubt can come in the answer of a request that succeeded as well as in a failure, so both
 * branches of storeNumber ask here.
 */
const isDoubted = (message: string | undefined) => message === "KEP_NUMBER_CONFIRMATION_NEEDED";

/** A number that looks wrong to the backend is taken when the user has confirmed it. */
function storeNumber({ key }: HandlingUnit, externalId: string): Step {
  // Runs with false first and with true only from askForNumber. As a confirmed number is never
  // asked about again, a backend that repeats its doubt can't cause an endless round of questions.
  const send = (isConfirmed: boolean): Step => {
    const additionalData = isConfirmed
      ? [{ key: "KEP_NUMBER_CONFIRMED", value: "true" }]
      : undefined;
    return runRequest({
      request: HandlingUnitApi.updateHandlingUnit({
        key,
        request: { handlingUnit: { externalId, additionalData } },
      }),
      onSuccess: (answer) =>
        !isConfirmed && isDoubted(answer?.message) ? askForNumber() : closePopover(),
      onError: (failure) =>
        !isConfirmed && isDoubted(failure.message) ? askForNumber() : refuseFailedScan(failure),
    });
  };
  // The number itself is the title, so the user can compare it with the label. Nothing is sent on
  // cancel: after a "no" to 12-A the popover is still there, and 12-B can be scanned.
  const askForNumber = () =>
    confirmation({
      title: externalId,
      message: "zib.scan-kep-number.message",
      confirmLabel: "zib.scan-kep-number.confirm-apply.label",
      cancelLabel: "zib.scan-kep-number.confirm-not-apply.label",
      onSuccess: send(true),
    });
  return send(false);
}
