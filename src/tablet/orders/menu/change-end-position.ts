// Ending an order elsewhere than planned: at another end, or somewhere on the way.

import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import {
  type EndPositionType,
  mayEndElsewhere,
} from "#library/orders/end-position/end-position.ts";
import { ChangeEndPosition, positionsForOtherEnd } from "#library/orders/end-position/other-end.ts";
import { needsScanning } from "#library/orders/scan/scan-types.ts";
import { parseScannedPosition } from "#library/scanned-codes.ts";
import { compareStrings } from "#library/search.ts";
import {
  type Action,
  bound,
  button,
  callbackAction,
  closeDialog,
  closePopover,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  list,
  matchesSearch,
  openDialog,
  openPopover,
  type PopoverView,
  popoverView,
  scanInput,
  stickyTopLayout,
  text,
  textArea,
  threeColumnListItem,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";
import { finishAt } from "../finish-order.ts";

interface Parameters {
  order: Order;
  /** The user has to stand at the place. */
  forceScan: boolean;
  /** Gets the chosen end. */
  finish: (end: Partial<FinishOrderData>) => Action;
}

export const openChangeEndPosition = (
  values: DialogValues<OrderDetailValues>,
  order: Order,
): Action =>
  conditionalAction(
    [
      featureFlagModel("CHANGEENDPOSITIONTABLETOLDSTYLE"),
      featureFlagModel("FORCEPOSITIONSCANATCHANGEENDPOSITION"),
      featureFlagModel("FORCEPOSITIONSELECTIONATCHANGEENDPOSITION"),
    ],
    (isList, forceScan, forceSelection) => {
      const finish = (end: Partial<FinishOrderData>) => finishAt(values, order, end);
      return isList
        ? openPopover({
            popover: ChangeEndPositionListPopover,
            parameters: { order, forceScan, finish },
          })
        : openPopover({
            popover: ChangeEndPosition,
            parameters: {
              id: "change-endposition-popover",
              order,
              forceScan: forceScan && needsScanning(order),
              forceSelection,
              finish: (end) => [closePopover(), finish(end)],
            },
          });
    },
  );

/** One list that a scan filters, then the question whether the order ends there. */
function ChangeEndPositionListPopover(
  { listFilter }: DialogValues<{ listFilter?: string | null }>,
  { order, forceScan, finish }: Parameters,
): PopoverView {
  const { positions } = positionsForOtherEnd(order);
  const filteredPositions = bound([positions, listFilter], (all, words) => {
    const offered = forceScan ? all?.filter(({ code }) => code !== order.endPosition?.code) : all;
    return offered && filterByNameOrCode(words, offered);
  });
  const choose = (position: Position): Action => [
    closePopover(),
    openDialog({
      dialog: ConfirmEndPositionModal,
      transition: "modal",
      parameter: { order, position, finish },
    }),
  ];
  return popoverView({
    id: "change-endposition-popover",
    header: { title: "zib.changeEndPosition.title" },
    content: stickyTopLayout({
      fixedContentTop: scanInput({
        id: "scan-list-filter",
        data: listFilter,
        focus: true,
        keepScannedValue: true,
        // A row is chosen by what is typed.
        countsAsTyped: true,
        action: callbackAction(() => {
          const found = filteredPositions.value ?? [];
          // Its code may begin those of others.
          const { position = found[1] ? undefined : found[0] } = parseScannedPosition(
            listFilter.value,
            found,
          );
          return position && choose(position);
        }),
      }),
      content: list({
        id: "available-positions",
        data: filteredPositions,
        sort: (one, other) => compareStrings(displayNameOf(one), displayNameOf(other)),
        listItem: (position) =>
          threeColumnListItem({
            titleLeft: { text: formatDisplayName(position) },
            action: choose(position),
          }),
      }),
    }),
  });
}

const filterByNameOrCode = (words: string | null | undefined, positions: readonly Position[]) =>
  positions.filter(({ name, code }) => matchesSearch(words, name, code));

/** Is the order done there, or does somebody go on from there? */
function ConfirmEndPositionModal(
  _: DialogValues<object>,
  { order, position, finish }: Pick<Parameters, "order" | "finish"> & { position: Position },
): DialogView {
  const finishThere = (endPositionType: EndPositionType): Action => [
    closeDialog({ closeModalSession: true }),
    finish({ alternativeTarget: position.code, lastStep: endPositionType === "FINAL" }),
  ];
  return dialogView({
    id: "confirm-endposition-modal",
    header: { title: "" },
    content: textArea({
      id: "confirm-endposition-description-detail",
      label: "zib.changeEndpositionMode",
      readonly: true,
      rows: 4,
      preset: text("zib.changeEndpositionMode.Description", formatDisplayName(position)),
    }),
    footer: [
      mayEndElsewhere(order, "INTERIM") &&
        button({
          id: "confirm-interimposition-continue",
          label: "zib.setinterimposition",
          action: finishThere("INTERIM"),
        }),
      mayEndElsewhere(order, "FINAL") &&
        button({
          id: "confirm-endposition-continue",
          label: "zib.setendposition",
          primary: true,
          action: finishThere("FINAL"),
        }),
    ],
  });
}
