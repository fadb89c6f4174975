import { deliveryStep } from "#library/deliveries/steps.ts";
import { displayNameOf } from "#library/formatters.ts";
import { reloadOnReturn } from "#library/reload-on-return.ts";
import { compareStrings } from "#library/search.ts";
import {
  type Action,
  actionBar,
  actionListItem,
  type BackendRequest,
  type ButtonOptions,
  cancelPopover,
  closePopover,
  type DialogValues,
  type DialogView,
  dialogView,
  formatDateTime,
  type Glyph,
  list,
  openPopover,
  popoverView,
  reloadDialogValue,
  requestModel,
} from "#platform";
import type { ResourceAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

/** When cranes and forklifts worked on a delivery. */
export function ResourceActionOverviewDialog(
  values: DialogValues<{ resourceActions?: ResourceAction[] }>,
  { delivery }: { delivery: string },
): DialogView {
  const { resourceActions } = values;
  values.resourceActions = requestModel(DeliveryApi.getResourceActions({ delivery }));
  const reload = reloadDialogValue(resourceActions);
  return dialogView({
    id: "resourceaction-overview-dialog",
    header: { title: "zib.resourceaction-overview.title" },
    onShow: reloadOnReturn(resourceActions),
    refreshAction: reload,
    content: list<ResourceAction>({
      id: "zib.resourceaction-overview.list",
      data: resourceActions,
      sort: (one, other) => compareStrings(one.key, other.key),
      groupBy: ({ position }) => displayNameOf(position),
      listItem: (recording) =>
        actionListItem({
          id: "resource-action",
          title: recording.loadingResourceName,
          description: [recording.actualStart, recording.actualEnd].map(formatDateTime).join(" - "),
          actions: [stopButton(recording, reload), startButton(recording, reload)],
        }),
    }),
  });
}

const startButton = (
  { key, actualStart, actualEnd }: ResourceAction,
  reload: Action,
): ButtonOptions =>
  recordingButton({
    step: "start",
    glyph: "play",
    isEnabled: !actualStart || !!actualEnd,
    overwrites: !!actualStart,
    request: DeliveryApi.resourceActionStart({ key }),
    reload,
  });

const stopButton = (
  { key, actualStart, actualEnd }: ResourceAction,
  reload: Action,
): ButtonOptions =>
  recordingButton({
    step: "stop",
    glyph: "stop",
    isEnabled: !!actualStart,
    overwrites: !!actualEnd,
    request: DeliveryApi.resourceActionStop({ key }),
    reload,
  });

interface Recording {
  step: "start" | "stop";
  glyph: Glyph;
  isEnabled: boolean;
  /** A time that stands already goes only after a question. */
  overwrites: boolean;
  request: BackendRequest<void>;
  reload: Action;
}
function recordingButton({
  step,
  glyph,
  isEnabled,
  overwrites,
  request,
  reload,
}: Recording): ButtonOptions {
  const record = deliveryStep({ request, reload, onSuccess: reload });
  return {
    id: `resource-action-${step}-action`,
    label: `resource-action.${step}`,
    icon: { id: `${step}-icon`, glyph, color: isEnabled ? "turquoise" : "grey" },
    isEnabled,
    action: overwrites
      ? openPopover({ popover: () => overwritingQuestion(step), onSuccess: record })
      : record,
  };
}

const overwritingQuestion = (step: Recording["step"]) =>
  popoverView({
    id: `resourceaction-${step}-popover`,
    header: { title: `zib.resourceaction-overview.popover.${step}.title` },
    resizable: false,
    footer: actionBar({
      id: "resourceaction-popover-actions",
      actions: [
        {
          id: "resourceaction-popover-deny",
          label: "zib.resourceaction-overview.popover.deny",
          action: cancelPopover(),
        },
        {
          id: "resourceaction-popover-confirm",
          label: "zib.resourceaction-overview.popover.confirm",
          primary: true,
          action: closePopover(),
        },
      ],
    }),
  });
