// What happens to a vehicle is written down: which event, which vehicle, and what is to be told about it.
import {
  additionalDataControls,
  additionalValidity,
  collectFields,
} from "#library/additional-data.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  outputField,
  requestModel,
  returnToDialog,
  runRequest,
  scanInput,
  showToast,
  text,
} from "#platform";
import type { AdditionalDataDefinition, CodeAndName } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface EventParameters {
  eventType: CodeAndName;
}

export function ApplyEventMenuDialog(): DialogView {
  const eventTypes = requestModel(HandlingUnitApi.getHandlingUnitsEventTypes({}));
  return dialogView({
    id: "menu-dialog",
    header: { title: "zib.applyEvent.title" },
    reads: [eventTypes],
    content: bound([eventTypes], (types) =>
      types?.map((eventType) =>
        button({
          id: eventType.code,
          label: eventType.name,
          action: openDialog({
            dialog: ApplyEventScanDialog,
            transition: "forward",
            parameter: { eventType },
          }),
        }),
      ),
    ),
  });
}

/** Vehicle after vehicle, for the same event. */
function ApplyEventScanDialog(
  { applyEventSearchScan }: DialogValues<{ applyEventSearchScan?: string | null }>,
  { eventType }: EventParameters,
): DialogView {
  const search = callbackAction(() => {
    const key = applyEventSearchScan.value ?? "";
    return runRequest({
      request: HandlingUnitApi.getHandlingUnitToApplyEventInformation({
        key,
        event: eventType.code,
      }),
      onSuccess: (answer) =>
        answer?.handlingunit?.key
          ? openDialog({
              dialog: ApplyEventDetailDialog,
              transition: "forward",
              parameter: {
                eventType,
                displayInformation: answer.displayInformation ?? [],
                handlingUnit: answer.handlingunit,
              },
            })
          : showToast({ message: "zib.eventTypes.toast.notfound", type: "ERROR" }),
    });
  });
  return dialogView({
    id: "eventTypes-dialog",
    header: { title: eventType.name },
    content: scanInput({
      id: "scan",
      label: "zib.eventTypes.dialog.event_applier.search",
      instruction: "bxl.contentScan.defaultDescription",
      data: applyEventSearchScan,
      keepFocus: true,
      action: search,
    }),
  });
}

interface DetailParameters extends EventParameters {
  /** What is to be told about the event. */
  displayInformation: readonly AdditionalDataDefinition[];
  handlingUnit: HandlingUnit;
}
function ApplyEventDetailDialog(
  values: DialogValues<CreatingValues>,
  { eventType: { code: event, name }, displayInformation, handlingUnit: unit }: DetailParameters,
): DialogView {
  const mandatory = displayInformation.filter((field) => field.mandatory);
  const label = (field: string) => `zib.applyEventDetail.dialog.${field}.label`;
  return dialogView({
    id: "applyEventDetail-dialog",
    header: {
      title: name,
      ribbon: { title: unit.key, description: formatDisplayName(unit.model) },
    },
    readonly: values.unanswered,
    content: [
      outputField({
        id: "applyEventDetail-dialog.color",
        label: label("color"),
        value: formatDisplayName(unit.color),
      }),
      outputField({
        id: "applyEventDetail_dialog.model",
        label: label("model"),
        value: formatDisplayName(unit.model),
      }),
      outputField({
        id: "applyEventDetail_dialog.destination",
        label: label("destination"),
        value: formatDisplayName(unit.nextDestination),
      }),
      outputField({
        id: "applyEventDetail_dialog.handlingUnitStatus",
        label: label("handlingUnitStatus"),
        value: unit.handlingUnitStatus ? `HandlingUnitStatus.${unit.handlingUnitStatus}` : "...",
      }),
      outputField({
        id: "applyEventDetail_dialog.vin",
        label: label("vin"),
        value: formatDisplayName(unit.key),
      }),
      ...additionalDataControls(values, displayInformation),
    ],
    footer: actionBar({
      actions: [
        creatingButton(values, {
          id: "confirm",
          label: text("zib.applyEvent.confirmEvent", name),
          primary: true,
          isEnabled: bound(
            mandatory.map(({ key }) => additionalValidity(values, key)),
            (...areValid) => !areValid.includes(false),
          ),
          create: callbackAction(() =>
            runRequest({
              request: HandlingUnitApi.applyEventToHandlingUnit({
                key: unit.key,
                event,
                values: collectFields(values, displayInformation),
              }),
              onSuccess: [
                returnToDialog({ dialogId: "eventTypes-dialog" }),
                showToast({ message: "zib.applyEventDetail.dialog.toast.success" }),
              ],
            }),
          ),
        }),
      ],
    }),
  });
}
