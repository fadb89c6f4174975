// Items that one resource fetches on one round.
import { refusalOf, runCommand } from "#library/commands.ts";
import {
  actionBar,
  badge,
  bound,
  type Control,
  callbackAction,
  card,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  formatTime,
  headerCard,
  heading,
  list,
  listItem,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textInput,
  textLabel,
} from "#platform";
import type { Color } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { PickingItem, PickingItemStatus, PickingTour } from "#services/orders/orders.ts";
import { PickingTourApi } from "#services/orders/picking-tour-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { goToWorkHome } from "../../routing.ts";

const continueBar = (id: string): Control =>
  actionBar({
    id,
    actions: [
      { id: "continue-action", label: "zib.continue", primary: true, action: goToWorkHome },
    ],
  });
const error = (message: string) => showToast({ message, type: "ERROR" });

/** The tour of the resource. A scanned item is added to it. */
export function CurrentPickingTourDialog(
  values: DialogValues<{
    currentPickingTour?: { pickingTour?: PickingTour };
    scanValue?: string | null;
  }>,
): DialogView {
  const { currentPickingTour, scanValue } = values;
  values.currentPickingTour = requestModel(ResourceApi.getPickingTour({}));
  const currentTour = currentPickingTour.member("pickingTour");
  const add = callbackAction(() => {
    const pickingItemKey = scanValue.value;
    if (!pickingItemKey) return error("zib.orderNotFound");
    return runCommand({
      request: ResourceApi.addPickingItemToTour({ request: { pickingItemKey } }),
      refused: { codeAbove: 0 },
      steps: ({ pickingTour }) =>
        does(() => {
          currentTour.value = pickingTour;
        }),
    });
  });
  return dialogView({
    id: "current-picking-tour-dialog",
    header: { title: "zib.current-picking-tour-dialog.header.title" },
    reads: [currentPickingTour],
    content: [
      scanInput({
        id: "picking-item",
        label: "zib.current-picking-tour-dialog.picking-item.scan.label",
        data: scanValue,
        keepFocus: true,
        inTurn: true,
        fillsList: true,
        action: add,
      }),
      textLabel({
        id: "picking-tour-header",
        text: "zib.current-picking-tour-dialog.picking-tour-header.assigned",
      }),
      list<PickingItem>({
        id: "current-picking-tour",
        data: bound(
          [currentPickingTour],
          (answer) => answer && (answer.pickingTour?.pickingItems ?? []),
        ),
        noDataInfo: { title: "zib.current-picking-tour-dialog.empty" },
        listItem: ({ code }) => listItem({ id: `picking-item-${code}`, title: code }),
      }),
    ],
    footer: continueBar("current-picking-tour-dialog-bar"),
  });
}

// ---- Open tours

const isWaiting = ({ status }: PickingItem) => status === "Waiting";
export const pickingTourStatus = ({ pickingItems }: PickingTour): PickingItemStatus =>
  pickingItems?.some(isWaiting) ? "Waiting" : "Ready";
export const pickingTourDueInterval = ({ dueIntervalFrom, dueIntervalTo }: PickingTour): string =>
  dueIntervalFrom && dueIntervalTo
    ? `${formatTime(dueIntervalFrom)} - ${formatTime(dueIntervalTo)}`
    : "";

export function NextPickingTourListDialog(
  values: DialogValues<{ nextTours?: { pickingTours: PickingTour[] } }>,
): DialogView {
  values.nextTours = requestModel(PickingTourApi.getPickingTours({ status: "OPEN" }));
  return dialogView({
    id: "next-picking-tour-list-dialog",
    header: { title: "zib.next-picking-tour-list-dialog.header.title" },
    reads: [values.nextTours],
    content: bound([values.nextTours], (answer) => (answer?.pickingTours ?? []).map(tourCard)),
    footer: continueBar("next-picking-tour-list-dialog-bar"),
  });
}

function tourCard(tour: PickingTour, index: number): Control {
  const id = `tourlist-${index}`;
  const status = pickingTourStatus(tour);
  return headerCard({
    id,
    identifier: tour.code,
    tags: [
      {
        id: "badge",
        value: `zib.pickingItemStatus.${status}`,
        color: status === "Waiting" ? "orange" : "green",
      },
    ],
    timeInfo: pickingTourDueInterval(tour),
    content: tour.pickingItems?.map((item, at) =>
      card({
        id: `${id}-${at}`,
        title: item.code,
        highlightColor: isWaiting(item) ? "orange" : undefined,
      }),
    ),
  });
}

// ---- One item

const statusColors: Partial<Record<PickingItemStatus, Color>> = {
  Waiting: "light-blue",
  Ready: "light-blue",
  assigned: "blue",
  completed: "green",
  Deleted: "orange",
};
const placeText = (position: Position | undefined) => position?.name || position?.code;

export function PickingItemInfoDialog({
  pickingItem,
  scanValue,
}: DialogValues<{ pickingItem?: PickingItem; scanValue?: string | null }>): DialogView {
  const show = callbackAction(() => {
    const key = scanValue.value;
    if (!key) return error("zib.noValidInput");
    return runRequest({
      request: PickingTourApi.getPickingItem({ key }),
      onSuccess: (answer) => {
        const refusal = refusalOf(answer, { codeAbove: 0 });
        return refusal ? error(refusal) : setDialogValue(pickingItem, answer.pickingItem);
      },
    });
  });
  const field = (id: string, label: string, read: (item: PickingItem) => string | undefined) =>
    textInput({
      id,
      label,
      readonly: true,
      preset: bound([pickingItem], (item) => (item && read(item)) || "-"),
    });
  return dialogView({
    id: "picking-item-info-dialog",
    header: { title: "zib.picking-item-info-dialog.header.title" },
    content: [
      scanInput({
        id: "picking-item",
        label: "zib.picking-item-info-dialog.picking-item.scan.label",
        data: scanValue,
        keepFocus: true,
        action: show,
      }),
      heading({
        id: "picking-item-info-header",
        text: "zib.picking-item-info-dialog.picking-item-info-header",
        style: "form-header",
      }),
      field("number", "zib.number", ({ code }) => code),
      badge({
        id: "state",
        label: "zib.state",
        value: bound([pickingItem], (item) => item?.statusDescription || "-"),
        color: bound([pickingItem], (item) => (item && statusColors[item.status]) ?? "white"),
      }),
      field("currentposition", "zib.currentPosition", (item) => placeText(item.currentPosition)),
      field("startposition", "zib.startPosition", (item) => placeText(item.startPosition)),
      field("endposition", "zib.endPosition", (item) => placeText(item.endPosition)),
      field("itemnumber", "zib.itemNumber", ({ content }) => content),
    ],
    footer: continueBar("picking-item-info-dialog"),
  });
}
