import { displayNameOf } from "#library/formatters.ts";
import { compareStrings } from "#library/search.ts";
import {
  actionBar,
  actionListItem,
  type BackendRequest,
  cancelPopover,
  closePopover,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  formatDateTime,
  type Glyph,
  list,
  openPopover,
  popoverView,
  type RowAction,
  reloadDialogValue,
  requestModel,
  runRequest,
} from "#platform";
import type { DateTime } from "#services/basics.ts";
import type { ResourceAction } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

/** When cranes and forklifts worked on a delivery. */
export function ResourceActionOverviewDialog(
  values: DialogValues<{ resourceActions?: ResourceAction[] }>,
  { delivery }: { delivery: string },
): DialogView {
  const { resourceActions } = values;
  values.resourceActions = requestModel(DeliveryApi.getResourceActions({ delivery }));
  return dialogView({
    id: "resourceaction-overview-dialog",
    header: { title: "zib.resourceaction-overview.title" },
    reads: [resourceActions],
    content: list<ResourceAction>({
      id: "zib.resourceaction-overview.list",
      data: resourceActions,
      sort: (one, other) => compareStrings(one.key, other.key),
      groupBy: ({ position }) => displayNameOf(position),
      listItem: (action) =>
        actionListItem({
          id: "resource-action",
          title: action.loadingResourceName,
          description: [action.actualStart, action.actualEnd].map(formatDateTime).join(" - "),
          actions: [
            recordingButton("stop", action, resourceActions),
            recordingButton("start", action, resourceActions),
          ],
        }),
    }),
  });
}

interface Recording {
  glyph: Glyph;
  isPossible: (action: ResourceAction) => boolean;
  /** The time that it would overwrite. */
  recorded: (action: ResourceAction) => DateTime | undefined;
  request: (action: { key: string }) => BackendRequest<void>;
}
const recordings = {
  start: {
    glyph: "play",
    isPossible: ({ actualStart, actualEnd }) => !actualStart || !!actualEnd,
    recorded: ({ actualStart }) => actualStart,
    request: DeliveryApi.resourceActionStart,
  },
  stop: {
    glyph: "stop",
    isPossible: ({ actualStart }) => !!actualStart,
    recorded: ({ actualEnd }) => actualEnd,
    request: DeliveryApi.resourceActionStop,
  },
} satisfies Record<string, Recording>;
type Step = keyof typeof recordings;

function recordingButton(
  step: Step,
  action: ResourceAction,
  resourceActions: DataModel<ResourceAction[] | undefined>,
): RowAction {
  const { glyph, isPossible, recorded, request }: Recording = recordings[step];
  const { key } = action;
  const isEnabled = isPossible(action);
  const record = runRequest({ request: request({ key }) });
  return {
    id: `resource-action-${step}-action`,
    label: `resource-action.${step}`,
    icon: { id: `${step}-icon`, glyph, color: isEnabled ? "turquoise" : "grey" },
    isEnabled,
    // A colleague may have recorded a time since the list was read: no time goes without a question.
    action: reloadDialogValue(resourceActions, {
      onSuccess: (all) => {
        const now = all?.find((one) => one.key === key);
        if (!now || !isPossible(now)) return;
        return recorded(now)
          ? openPopover({ popover: () => overwritingQuestion(step), onSuccess: record })
          : record;
      },
    }),
  };
}

const overwritingQuestion = (step: Step) =>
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
