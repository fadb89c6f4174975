// What has happened to a delivery, by the catalogue of the backend.

import {
  actionBar,
  bound,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  openDialog,
  requestModel,
  runRequest,
  select,
  showToast,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { isDeliveryActionAllowed } from "#services/deliveries/allowed-actions.ts";
import type { Delivery, DeliveryEvent } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { formatDisplayName } from "../formatters.ts";

interface DeliveryParameters {
  delivery: Delivery;
}

export function DeliveryEventListDialog(
  values: DialogValues<{ events?: DeliveryEvent[] }>,
  { delivery }: DeliveryParameters,
): DialogView {
  const { events } = values;
  values.events = requestModel(DeliveryApi.getEventsForDelivery({ delivery: delivery.key }));
  return dialogView({
    id: "event-list-dialog",
    header: { title: "zib.event-list-dialog.header" },
    reads: [events],
    content: list<DeliveryEvent>({
      id: "events-list",
      data: events,
      sort: (one, other) => one.nr - other.nr,
      listItem: ({ nr, name }) => listItem({ identifier: nr, title: name }),
      noDataInfo: { title: "zib.event-list-dialog.events-list.nodatainfo" },
    }),
    footer: actionBar({
      id: "event-create-action-bar",
      actions: [
        {
          id: "create-event-dialog-button",
          label: "zib.event-list-dialog.create-event-dialog-button.label",
          primary: true,
          isEnabled: isDeliveryActionAllowed(delivery, "INMYWORKAREA"),
          action: openDialog({ dialog: EventCreateDialog, parameter: { delivery } }),
        },
      ],
    }),
  });
}

interface EventCreateValues extends CreatingValues {
  eventTypes?: CodeAndName[];
  selectedEventTypes?: CodeAndName[] | null;
}

export function EventCreateDialog(
  values: DialogValues<EventCreateValues>,
  { delivery }: DeliveryParameters,
): DialogView {
  const { eventTypes, selectedEventTypes } = values;
  values.eventTypes = requestModel(DeliveryApi.getEventTypes({ delivery: delivery.key }));
  return dialogView({
    id: "event-create-dialog",
    readonly: values.unanswered,
    header: { title: "zib.event-create-dialog.header.title" },
    reads: [whileMissing(eventTypes)],
    content: select<CodeAndName>({
      id: "select-eventtype",
      label: "zib.event-create-dialog.select-eventtype.label",
      items: eventTypes,
      title: formatDisplayName,
      data: selectedEventTypes,
      multiple: true,
      search: true,
      required: true,
    }),
    footer: actionBar({
      id: "event-create-action-bar",
      actions: [
        creatingButton(values, {
          id: "create-event-button",
          label: "zib.save",
          primary: true,
          isEnabled: bound([selectedEventTypes], (chosen) => !!chosen?.length),
          create: runRequest({
            request: DeliveryApi.createEvent({
              zbEventCreateRequest: {
                transportId: delivery.key,
                eventTypes: bound([selectedEventTypes], (chosen) =>
                  (chosen ?? []).map(({ code }) => code),
                ),
              },
            }),
            onSuccess: [
              closeDialog(),
              showToast({ message: "zib.event-create-dialog.create-event-button.save.success" }),
            ],
          }),
        }),
      ],
    }),
  });
}
