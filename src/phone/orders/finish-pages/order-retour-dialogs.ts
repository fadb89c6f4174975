/*
 * Settles whether a way back follows the order and writes the decision into the finish data. The
 * first dialog offers three choices: without a way back the finish ends at once, while assigning
 * or creating one first swaps the choice for an input dialog. Both routes lead to `endFinish`,
 * which closes the open pages and sends what was gathered.
 */
import {
  type Action,
  actionBar,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  iconButton,
  openDialog,
  scanInput,
} from "#platform";
import { endFinish, type FinishPage, type FinishPageParameters } from "./finish-pages.ts";

/** The way back can be an order, too. */
export const retourPage: FinishPage = {
  // Two things must hold: the order offers the option, and the user lacks the right. With the
  // right the page is skipped.
  condition: ({ orderRetourOption }, rights) =>
    !!orderRetourOption && !hasAccessRight(rights, "ORDER.RETOUR_CREATE_OPTION"),
  dialog: OrderRetourSelectDialog,
};

/**
 * The decision is written after the spread, so it replaces an earlier `orderRetour`, while the
 * rest of the gathered data is kept.
 */
const finishWithoutRetour = (given: FinishPageParameters): Action =>
  endFinish({ ...given, finishOrderData: { ...given.finishOrderData, orderRetour: "NOTHING" } });

/** The input takes the place of the choice, so the number of open pages stays. */
const openRetourInput = (given: FinishPageParameters, selfAssign: boolean): Action => [
  closeDialog({ closeModalSession: true }),
  openDialog({
    dialog: OrderRetourInputDialog,
    transition: "modal",
    parameter: { ...given, selfAssign },
  }),
];

/**
 * `given.page` reaches the input dialog unchanged. If this choice is the second open page, it
 * closes, the input becomes the second one, and `endFinish` still closes exactly two.
 */
export function OrderRetourSelectDialog(
  _: DialogValues<object>,
  given: FinishPageParameters,
): DialogView {
  return dialogView({
    id: "order-retour-select-dialog",
    header: { title: "zib.order.retour.select.dialog.title" },
    content: [
      iconButton({
        id: "order-retour-button-no-retour",
        label: "zib.order.retour.select.dialog.button.noRetour.label",
        icon: { id: "trailer-full-icon", glyph: "close" },
        action: finishWithoutRetour(given),
      }),
      iconButton({
        id: "order-retour-button-assign-retour",
        label: "zib.order.retour.select.dialog.button.assignRetour.label",
        icon: { id: "trailer-full-icon", glyph: "trailer" },
        action: openRetourInput(given, true),
      }),
      iconButton({
        id: "order-retour-button-create-retour",
        label: "zib.order.retour.select.dialog.button.createRetour.label",
        icon: { id: "trailer-full-icon", glyph: "plus" },
        action: openRetourInput(given, false),
      }),
    ],
  });
}

/** Which unit goes back: scanned, or left to the backend. */
export function OrderRetourInputDialog(
  { scanValue }: DialogValues<{ scanValue?: string | null }>,
  { selfAssign, ...given }: FinishPageParameters & { selfAssign: boolean },
): DialogView {
  // Selects the texts only; the value that is sent is set apart from it below.
  const way = selfAssign ? "assign" : "create";
  // Serves the scan and the button alike. The button has no condition, so the input may stay
  // empty: null or an empty string becomes undefined, and the finish names no unit. The value is
  // read when the action runs, so it is the latest one.
  const finishWithRetour = callbackAction(() =>
    endFinish({
      ...given,
      finishOrderData: {
        ...given.finishOrderData,
        orderRetour: selfAssign ? "ASSIGN" : "CREATE",
        orderRetourScan: scanValue.value || undefined,
      },
    }),
  );
  return dialogView({
    id: "order-retour-input-dialog",
    header: { title: `zib.order.retour.input.dialog.${way}.title` },
    content: scanInput({
      id: "order-retour-input-scan",
      label: "zib.order.retour.input.dialog.scan.label",
      instruction: "zib.order.retour.input.dialog.scan.instruction",
      data: scanValue,
      keepFocus: true,
      countsAsTyped: true,
      action: finishWithRetour,
    }),
    footer: actionBar({
      id: "order-retour-input-action",
      actions: [
        {
          id: "order-retour-input-action-button",
          label: `zib.order.retour.input.dialog.${way}.button.label`,
          primary: true,
          action: finishWithRetour,
        },
      ],
    }),
  });
}
