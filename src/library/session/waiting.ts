// Waiting for a gate, a vehicle, a release.
import {
  type Action,
  actionBar,
  type Branch,
  bound,
  type Control,
  type Dialog,
  type DialogValues,
  dialogView,
  emptyState,
  type Failure,
  log,
  observe,
  observeActive,
  radioList,
  reloadDialogValue,
  requestModel,
  runRequest,
  type Source,
  setDialogValue,
  textInput,
  textLabel,
  titleBlock,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation, WaitingReason } from "#services/resources/resources.ts";
import { formatDisplayName } from "../formatters.ts";
import { allPositions, positionSelect } from "../selects.ts";
import type { BeginRest } from "../shell/status-routing.ts";
import { sendMessageContextMenu } from "../tools/messages.ts";

// ---- Before the wait

interface StartWaitingValues {
  positions?: Position[];
  waitingReasons?: WaitingReason[];
  selectedWaitingReason?: WaitingReason;
  selectedWaitingPosition?: Position;
  remark?: string;
  resourceInformation?: ResourceInformation | null;
}

function prepareStartWaiting(values: DialogValues<StartWaitingValues>) {
  values.positions = allPositions();
  values.waitingReasons = requestModel(ResourceApi.getWaitingReasons({}));
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  observe(
    [values.resourceInformation],
    (information) =>
      !values.selectedWaitingPosition.value &&
      setDialogValue(values.selectedWaitingPosition, information?.lastPosition),
  );
}

const startWaitingControls = (values: DialogValues<StartWaitingValues>): Control[] => [
  titleBlock({
    id: "start-wait-header",
    title: "zib.start-wait.header",
    subTitle: "zib.start-wait.header.value",
  }),
  positionSelect({
    id: "waiting-position",
    label: "zib.waiting-position",
    items: values.positions,
    data: values.selectedWaitingPosition,
    required: true,
  }),
  textInput({ id: "waiting-remark", label: "zib.remark", data: values.remark, required: true }),
  textLabel({ id: "waiting-reason-header", text: "zib.start-wait.reason.header" }),
  radioList<WaitingReason>({
    id: "waiting-reason",
    items: values.waitingReasons,
    title: "name",
    data: values.selectedWaitingReason,
    required: true,
  }),
];

/** Registers the wait, on the order with this number if there is one. `next` follows once it runs. */
const startWaitingBar = (
  { selectedWaitingReason, selectedWaitingPosition, remark }: DialogValues<StartWaitingValues>,
  currentWorkOrder: Source<string | undefined>,
  next: Action,
  beginRest: BeginRest,
): Control =>
  actionBar({
    id: "waiting-actions",
    actions: [
      {
        id: "start-wait-action",
        label: "zib.start-wait.action",
        primary: true,
        isEnabled: bound(
          [selectedWaitingReason, selectedWaitingPosition, remark],
          (reason, position, text) => reason && position && text,
        ),
        action: beginRest(
          ResourceApi.startWaiting({
            startWaitingRequest: {
              waitingReason: selectedWaitingReason.member("code"),
              position: selectedWaitingPosition.member("code"),
              currentWorkOrder,
              remark,
            },
          }),
          () => next,
        ),
      },
    ],
  });

export interface StartWaitingParameters {
  /** The number of the order that the resource is working on. */
  currentWorkOrder?: Source<string | undefined>;
}
export const startWaitingDialog =
  (openEndWaitDialog: Action, beginRest: BeginRest): Dialog<StartWaitingParameters> =>
  (values: DialogValues<StartWaitingValues>, { currentWorkOrder }) => {
    prepareStartWaiting(values);
    return dialogView({
      id: "start-waiting-dialog",
      header: { title: "zib.dialog.start-wait.title" },
      reads: [
        whileMissing(values.waitingReasons),
        whileMissing(values.positions),
        values.resourceInformation,
      ],
      content: startWaitingControls(values),
      footer: startWaitingBar(values, currentWorkOrder, openEndWaitDialog, beginRest),
    });
  };

// ---- While it lasts

interface EndWaitValues {
  currentResourceInformation?: ResourceInformation | null;
  currentWaitingReason?: WaitingReason | null;
}
export interface EndWaitOptions {
  /** Leads a resource that waits no more to what it does now. */
  openDialogForResourceStatus: (information: ResourceInformation | null | undefined) => Action;
  /** Follows a wait that the user has ended. */
  goOn: Action;
  onRefused: Branch<[Failure]>;
  sendMessageDialog: Dialog<object>;
}

/** The root while a resource waits. */
export const endWaitDialog =
  ({ openDialogForResourceStatus, sendMessageDialog, ...ending }: EndWaitOptions): Dialog<object> =>
  (values: DialogValues<EndWaitValues>) => {
    const { currentResourceInformation: information, currentWaitingReason: reason } = values;
    values.currentResourceInformation = requestModel(ResourceApi.getResourceInformation({}));
    values.currentWaitingReason = requestModel(ResourceApi.getCurrentWaitingReason({}));
    observeActive([information], (current) =>
      current?.resourceStatus === "WAITING"
        ? reloadDialogValue(reason)
        : openDialogForResourceStatus(current),
    );
    const refresh = reloadDialogValue(information);

    return dialogView({
      id: "end-wait-dialog",
      disableMenu: true,
      reads: [information, whileMissing(reason)],
      onEntityUpdate(entity, id) {
        log.info(`EntityUpdate: ${entity}:${id ?? ""}`);
        return entity === "RESOURCEINFORMATION" && refresh;
      },
      header: {
        title: bound([reason], (current) => current?.alternativeTitle || "zib.waiting.title"),
        contextMenu: sendMessageContextMenu(sendMessageDialog),
        ribbon: {
          color: "dark-turquoise",
          title: reason.member("name"),
          description: bound([information], (current) => formatDisplayName(current?.lastPosition)),
        },
      },
      content: emptyState({
        id: "waiting-empty-state",
        icon: { id: "waiting-icon", glyph: "clock" },
        subTitle: bound([reason], waitingHint),
      }),
      footer: bound([reason], (current) =>
        current?.allowEnding ? endWaitBar(values, ending) : refreshBar(refresh),
      ),
    });
  };

/** Says nothing before it is known who ends the wait. */
const waitingHint = (reason: WaitingReason | null | undefined) =>
  reason !== undefined &&
  (reason?.allowEnding ? "zib.waiting.hint.allowEnding" : "zib.waiting.hint.noAllowEnding");

function endWaitBar(
  values: DialogValues<EndWaitValues>,
  { goOn, onRefused }: Pick<EndWaitOptions, "goOn" | "onRefused">,
): Control {
  const position = values.currentResourceInformation.member("lastPosition");
  return actionBar({
    id: "end-wait-actionbar",
    actions: [
      {
        id: "end-wait-button",
        label: "zib.endWait",
        primary: true,
        isEnabled: position,
        action: runRequest({
          request: ResourceApi.endWaiting({
            endWaitingRequest: { position: position.member("code") },
          }),
          onSuccess: goOn,
          onError: onRefused,
        }),
      },
    ],
  });
}

/** For a wait that only the office can end. */
const refreshBar = (refresh: Action) =>
  actionBar({
    id: "waiting-actions",
    actions: [
      {
        id: "refresh-waiting-button",
        label: "zib.waiting.refresh",
        primary: true,
        action: refresh,
      },
    ],
  });
