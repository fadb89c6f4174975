// Taking a break. The dialogs of both builds are made of these.
import {
  type Action,
  type Branch,
  type ButtonOptions,
  bound,
  type Control,
  type Dialog,
  type DialogValues,
  emptyState,
  type Failure,
  featureFlagModel,
  getMinutesSinceStart,
  type Header,
  hasAccessRight,
  hiddenUnlessRight,
  modelOf,
  numberInput,
  observe,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  setDialogValue,
  text,
  textInput,
  textLabel,
  timer,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import {
  ResourceApi,
  type StartBreakAnswer,
  StartBreakResult,
} from "#services/resources/resource-api.ts";
import type { BreakReason, ResourceInformation } from "#services/resources/resources.ts";
import { allPositions, positionSelect } from "../selects.ts";
import type { BeginRest } from "../shell/status-routing.ts";
import { sendMessageContextMenu } from "../tools/messages.ts";

// ---- Before the break

export interface StartBreakValues {
  /** Empty until they have arrived. */
  breakReasons?: BreakReason[];
  selectedBreakReason?: BreakReason;
  breakRemark?: string;
  /** Minutes. */
  breakDuration?: number;
}

export function prepareStartBreak(values: DialogValues<StartBreakValues>) {
  values.breakReasons = requestModel(ResourceApi.getBreakReasons({}));
}

export const breakRemarkInput = (values: DialogValues<StartBreakValues>): Control =>
  textInput({
    id: "startbreak-remark",
    label: "zib.startBreak.remark",
    data: values.breakRemark,
    hidden: hiddenUnlessRight("ZIB.BREAK.SHOW_REMARK"),
  });

/** Some yards let the user say how long he will be away. */
export const breakDurationInput = (values: DialogValues<StartBreakValues>): Control =>
  numberInput({
    id: "startbreak-duration",
    label: "zib.startBreak.duration",
    data: values.breakDuration,
    min: 0,
    hidden: bound(
      [featureFlagModel("USEDURATIONINBREAKUSECASE"), roleAccessItemsModel()],
      (isOn, rights) => !isOn || hasAccessRight(rights, "ZIB.START-BREAK.SHOW_NO_DURATION"),
    ),
  });

export const plannedMinutes = ({ duration }: BreakReason) => (duration ? `${duration} Min.` : "");
export const missingBreakReasons = (): Control =>
  emptyState({
    id: "missing-reasons-empty-state",
    icon: { id: "missing-reasons-empty-state-icon", glyph: "break" },
    title: "zib.startbreak.missing-reasons.error.title",
  });

/** Registers the break. `next` follows the backend's decision. */
export const startBreakButton = (
  values: DialogValues<StartBreakValues>,
  beginRest: BeginRest,
  next: (answer: StartBreakAnswer | null) => Action,
): ButtonOptions => ({
  id: "start-break-button",
  label: "zib.registerBreak",
  primary: true,
  isEnabled: values.selectedBreakReason,
  disabledDescription: bound(
    [values.breakReasons],
    (reasons) => reasons?.length === 0 && "zib.startbreak.button.disabled.noreasons.description",
  ),
  action: beginRest(
    ResourceApi.startBreak({
      startBreakRequest: {
        breakReason: values.selectedBreakReason.member("code"),
        duration: bound([values.breakDuration], (minutes) => minutes && Math.trunc(minutes)),
        remark: bound([values.breakRemark], (typed) => typed || undefined),
      },
    }),
    next,
    (answer) => !!answer?.startBreakResult && answer.startBreakResult in StartBreakResult,
  ),
});

// ---- While it lasts

export interface EndBreakValues {
  /** The reason, and since when. */
  currentBreakReason?: BreakReason | null;
  /** Ticks so that the minutes go on. */
  refreshTimer: number;
  positions?: Position[];
  selectedPosition?: Position;
  currentRemark?: string;
}

export function prepareEndBreak(
  values: DialogValues<EndBreakValues>,
  resourceInformation: ResourceInformation | undefined,
) {
  values.currentBreakReason = requestModel(ResourceApi.getCurrentBreakReason({}));
  values.positions = allPositions();
  values.refreshTimer = timer({ interval: 10_000 });
  values.selectedPosition = modelOf(resourceInformation?.lastPosition);
  // Unless the user was quicker than the answer. An emptied field is a remark, too.
  observe(
    [values.currentBreakReason],
    (reason) =>
      values.currentRemark.value === undefined &&
      setDialogValue(values.currentRemark, reason?.remark ?? ""),
  );
}

/** For `reads`. */
export const endBreakReads = ({ currentBreakReason, positions }: DialogValues<EndBreakValues>) => [
  currentBreakReason,
  whileMissing(positions),
];

/** Text key below the name of the break. Empty until it has begun. */
export function breakRibbonKey(reason: BreakReason | null | undefined, hidesDuration: boolean) {
  if (!reason?.started) return "";
  const isPlanned = !hidesDuration && (reason.duration ?? 0) > 0;
  return `zib.endBreak.ribbon.description.${isPlanned ? "withDuration" : "noDuration"}`;
}
export const endBreakHeader = (
  { currentBreakReason, refreshTimer }: DialogValues<EndBreakValues>,
  sendMessageDialog: Dialog<object>,
): Header => ({
  title: "zib.dialog.endBreak.title",
  contextMenu: sendMessageContextMenu(sendMessageDialog),
  ribbon: {
    color: "turquoise",
    title: bound([currentBreakReason], (reason) => reason?.name || "zib.break"),
    description: bound(
      [currentBreakReason, roleAccessItemsModel(), refreshTimer],
      (reason, rights, onPage) =>
        text(
          breakRibbonKey(reason, hasAccessRight(rights, "ZIB.END-BREAK.SHOW_NO_DURATION")),
          // On a device whose clock is slow the break would begin later.
          Math.max(getMinutesSinceStart(reason?.started), Math.trunc(-(onPage ?? 0) / 60)),
          reason?.duration,
        ),
    ),
  },
});

/** Where the user is when he goes on. */
export const endBreakPosition = (values: DialogValues<EndBreakValues>): Control[] => [
  textLabel({ id: "endbreak-hint", text: "zib.endBreakHint" }),
  positionSelect({
    id: "endbreak-position",
    label: "zib.position",
    items: values.positions,
    data: values.selectedPosition,
    required: true,
  }),
];

/** Of the running break; everything else about it stays. */
export const saveBreakRemark = ({ currentRemark }: DialogValues<EndBreakValues>): Action =>
  runRequest({
    request: ResourceApi.startBreak({ startBreakRequest: { remark: currentRemark } }),
  });

export const endBreakButton = (
  values: DialogValues<EndBreakValues>,
  { next, onRefused }: { next: Action; onRefused: Branch<[Failure]> },
): ButtonOptions => ({
  id: "end-break-button",
  label: "zib.endBreak",
  primary: true,
  action: runRequest({
    request: ResourceApi.endBreakAtPosition({
      endBreakRequest: { position: values.selectedPosition.member("code") },
    }),
    onSuccess: next,
    onError: onRefused,
  }),
});
