/*
 * Shows what appears around or above a page: dialogs, a popover, a confirmation, an action sheet,
 * a quantity input, toasts and a blocking wait. A table pairs each label with a ready-made action,
 * and content turns the table into plain buttons. The dialog and popover are handed over as
 * functions, so their fields are built when those are called and not at module load.
 */
import {
  actionBar,
  actionSequence,
  actionSheet,
  type ButtonOptions,
  badge,
  button,
  closePopover,
  confirmation,
  dialogView,
  modelOf,
  openDialog,
  openPopover,
  outputField,
  popoverView,
  quantityInput,
  showToast,
  textInput,
} from "#platform";
import { nothing as action, slow } from "../samples.ts";
import { type Page, state } from "../state.ts";

/**
 * Lives outside content because two places share it: the quantity input takes it as data and the
 * field at the bottom of the page as its value. It starts at 12, within the limits of 1 and 40,
 * and is not reset when the page is built again.
 */
const quantity = modelOf<number | undefined>(12);

/**
 * Refers to entries, which is declared further down. That works because the body runs later;
 * calling this function before entries is initialised would throw a ReferenceError.
 */
const orderDialog = () =>
  dialogView({
    id: "order",
    header: {
      title: "4711-0832",
      subTitle: "Order 2 of 5",
      ribbon: { title: "A12-7 → R03-2", description: "Due 14:35", color: "dark-blue" },
      left: button({ id: "previous-order", icon: "previous", action }),
      right: [
        button({ id: "next-order", icon: "next", action }),
        badge({ value: "+2/3", color: "light-green" }),
      ],
      contextMenu: { title: "Order 4711-0832", actions: entries },
    },
    refreshAction: slow,
    content: [
      outputField({ label: "From", value: "Compound A" }),
      textInput({ id: "remark", label: "Remark", required: true }),
    ],
    footer: actionBar({
      actions: [
        { id: "options", label: "Options", action },
        {
          id: "finish",
          label: "Finish order",
          primary: true,
          useDialogValidation: true,
          action: showToast({ message: "Order finished" }),
        },
      ],
    }),
  });
/**
 * Serves both the dialog's context menu and the action sheet. The action sheet reads it at module
 * load, so it must stay above the table of buttons.
 */
const entries: readonly ButtonOptions[] = [
  {
    id: "change-position",
    label: "Change end position",
    action: showToast({ message: "Changed" }),
  },
  {
    id: "wait",
    label: "Wait",
    isEnabled: false,
    disabledDescription: "No waiting reason is set up",
    action,
  },
  { id: "print", label: "Print label", action: slow },
  { id: "cancel-order", label: "Cancel order", destructive: true, action },
];

const popover = () =>
  popoverView({
    id: "reason",
    header: { title: "Cancel the order?", description: "The office reads your reason." },
    content: textInput({ id: "reason-text", label: "Reason", required: true }),
    footer: actionBar({
      actions: [
        {
          id: "send-reason",
          label: "Cancel order",
          primary: true,
          useDialogValidation: true,
          triggerOnDialogSubmit: true,
          action: closePopover(),
        },
      ],
    }),
  });

/**
 * The actions are created once and reused by each build of the page. Labels also become button
 * ids, so they must stay distinct even without their punctuation.
 */
const buttons: readonly [label: string, action: ButtonOptions["action"]][] = [
  ["dialog with everything", openDialog({ dialog: orderDialog })],
  ["modal dialog", openDialog({ dialog: orderDialog, transition: "modal" })],
  [
    "popover",
    openPopover({
      popover,
      onSuccess: showToast({ message: "Confirmed" }),
      onError: showToast({ message: "Dismissed", type: "INFO" }),
    }),
  ],
  [
    "confirmation",
    confirmation({
      title: "Finish the lane?",
      message: "Three slots have not been scanned.",
      confirmLabel: "Finish lane",
      cancelLabel: "Cancel",
      onSuccess: showToast({ message: "Finished" }),
    }),
  ],
  ["actionSheet", actionSheet({ title: "Order 4711-0832", entries })],
  [
    "quantityInput",
    quantityInput({ id: "loaded", label: "Quantity", data: quantity, min: 1, max: 40 }),
  ],
  ["toast: success", showToast({ message: "VKTBEG2G1WM045036 set on A12-7" })],
  ["toast: warning", showToast({ message: "A break is not allowed now", type: "WARNING" })],
  [
    "toast: error, until it is tapped",
    showToast({ message: "VIN is not on file", type: "ERROR", sticky: true }),
  ],
  ["toast: info", showToast({ message: "You are logged out after this order", type: "INFO" })],
  ["busy screen", actionSequence([slow], { blocking: true })],
];

export const framePage: Page = {
  title: "Frame",
  // Runs of characters other than letters, digits and underscores become one hyphen: "toast:
  // error, until it is tapped" gives "toast-error-until-it-is-tapped". Inside the callback, action
  // is the one from the table and hides the imported one.
  content: () => [
    ...buttons.map(([label, action]) => button({ id: label.replace(/\W+/g, "-"), label, action })),
    state("quantity", outputField({ label: "Quantity", value: quantity })),
  ],
};
