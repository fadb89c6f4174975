// Proofs that an order wants: a signature, photos, or a code that was scanned.
import { refusalOf } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import {
  createDocumentation,
  documentationRefusal,
} from "#library/orders/documents/create-documentation.ts";
import {
  isSigned,
  recipientField,
  type SignatureValues,
  signatureField,
} from "#library/orders/documents/signature.ts";
import {
  getSubOrderTypeTag,
  mainDescription,
  secondaryDescription,
} from "#library/orders/presentation.ts";
import {
  type ButtonOptions,
  bound,
  button,
  type Control,
  callbackAction,
  card,
  closeDialog,
  commandSeries,
  type DialogValues,
  type DialogView,
  dialogView,
  momentText,
  outputField,
  photoCapture,
  scanInput,
  showToast,
  type TakenPhoto,
  text,
  textInput,
  textLabel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  type CreateDocumentationForOrderRequest,
  TransportOrderApi,
} from "#services/orders/transport-order-api.ts";

export interface DocumentationParameters {
  order: Order;
}

/** The last one counts. */
export const orderContactName = ({ transportDetails }: Order): string =>
  String(
    transportDetails?.displayFields?.findLast(
      ({ label }) => label.toLowerCase() === "zib.contactname",
    )?.value ?? "",
  );

/**
 * Heads all three dialogs with the order that is being documented. Without a contact name
 * `contact` is an empty string, and `shortText` gets that instead of a label with nothing behind
 * it.
 */
function orderSummaryCard(order: Order): Control {
  const contact = orderContactName(order);
  return card({
    id: "order-summary-for-documentation",
    identifier: order.nr,
    title: mainDescription(order),
    subTitle: secondaryDescription(order),
    timeInfo: momentText(order.dueTime),
    tags: [getSubOrderTypeTag(order)],
    shortText: contact && text("zib.order-documentation.contact.label", contact),
  });
}

/**
 * The options are spread first, so the label and the primary look set here win over those in the
 * options.
 */
const saveButton = (options: ButtonOptions): Control =>
  button({ ...options, label: "zib.save", primary: true });

/**
 * Sends a single document, with no messages of its own for success or refusal. The photo dialog
 * does not use it because it has to send several documents as one series.
 */
const store = (
  { order }: DocumentationParameters,
  documentation: CreateDocumentationForOrderRequest,
) => createDocumentation(order.key, documentation, {});

// ---- Signature

interface FeedbackValues extends SignatureValues, CreatingValues {
  /** What the recipient has to say. */
  additionalField?: string | null;
}

/**
 * Joins only what is filled in: "Ann" and "Fine" give "Ann, Fine", "Ann" alone stays "Ann", and
 * two empty values give an empty string. Dropping null, undefined and empty strings before the
 * join avoids a stray comma.
 */
export const signatureDocumentationMessage = (
  recipient: string | null | undefined,
  feedback: string | null | undefined,
): string => [recipient, feedback].filter(Boolean).join(", ");

/**
 * Stores signature, recipient and feedback together as one document. The values are read inside
 * `callbackAction`, at the tap, so the document carries what was entered last. While an answer is
 * missing the dialog is read-only: a second tap must repeat the same document, as a changed one
 * would be stored in addition.
 */
export function OrderDocumentationSignatureDialog(
  values: DialogValues<FeedbackValues>,
  parameters: DocumentationParameters,
): DialogView {
  const { signature, recipient, additionalField } = values;
  return dialogView({
    id: "order-signature-dialog",
    readonly: values.unanswered,
    header: { title: "zib.order-signature.dialog.title" },
    content: [
      orderSummaryCard(parameters.order),
      textLabel({
        id: "documentation-signatur-label",
        text: "zib.order-signature.signaturfield.label",
      }),
      recipientField(values, {
        id: "order-signature-recipient",
        label: "zib.order-signature.recipient.label",
        required: true,
      }),
      signatureField(values, true),
      textLabel({ id: "documentation-feedback", text: "zib.order-signature.feedback.label" }),
      outputField({
        id: "order-signature-additionalfield-message",
        value: "zib.order-signature.feedback.hint",
      }),
      textInput({
        id: "order-signature-additionalfield",
        label: "zib.order-signature.additionalField.label",
        data: additionalField,
      }),
    ],
    footer: saveButton(
      creatingButton(values, {
        id: "order-signature-dialog-save",
        isEnabled: isSigned(values),
        create: callbackAction(() =>
          store(parameters, {
            documentationType: "SIGNATUR",
            content: signature.value,
            message: signatureDocumentationMessage(recipient.value, additionalField.value),
          }),
        ),
      }),
    ),
  });
}

// ---- Photos

interface PhotoValues extends CreatingValues {
  /**
   * Goes to the capture field as its sequence. The save command and the state of its button depend
   * on the optional photos alone.
   */
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];
  picturesValid?: boolean;
}

/**
 * Stores each photo as a document of its own. At least one is needed before saving, since a series
 * without commands would have nothing to store.
 */
export function OrderPhotoDialog(
  values: DialogValues<PhotoValues>,
  { order }: DocumentationParameters,
): DialogView {
  const { instructionPhotos, optionalPhotos, picturesValid } = values;
  // The commands are built at the tap, one for each photo and in the order of the list. Closing
  // and toast wait for the whole series: when the second of three photos is refused, the dialog
  // stays open and shows the reason.
  const savePhotos = callbackAction(() =>
    commandSeries(
      (optionalPhotos.value ?? []).map(({ data }) =>
        TransportOrderApi.createDocumentationForOrder({
          key: order.key,
          documentation: { documentationType: "PHOTO", content: data, message: "" },
        }),
      ),
      {
        // These commands do not go through `createDocumentation`, so the series must be told here
        // which answers are refusals. An answer can arrive and still be one, such as code 500 with
        // a message.
        refusal: (answer) => refusalOf(answer, documentationRefusal),
        onSuccess: [closeDialog(), showToast({ message: "zib.order-documentation.created.toast" })],
      },
    ),
  );
  return dialogView({
    id: "order-photo-dialog",
    readonly: values.unanswered,
    header: { title: "zib.order-photo.dialog.title" },
    content: [
      orderSummaryCard(order),
      photoCapture({
        id: "order-pictures",
        sequenceData: instructionPhotos,
        allowsOptional: true,
        optionalData: optionalPhotos,
        isValid: picturesValid,
      }),
    ],
    footer: saveButton(
      creatingButton(values, {
        id: "order-photo-dialog-save",
        isEnabled: bound([optionalPhotos], (photos) => !!photos?.length),
        disabledDescription: "photo.add",
        create: savePhotos,
      }),
    ),
  });
}

// ---- Barcode

export function OrderBarcodeDialog(
  { scannedValue }: DialogValues<{ scannedValue?: string | null }>,
  parameters: DocumentationParameters,
): DialogView {
  // The last code that came in by scan, shared by both save actions below. It lets the button
  // recognise that it is repeating a scan and not storing a typed code.
  let scanned: string | undefined;
  // The scan input and the button both end here. A scan of 4711 is sent with `content` null; if
  // the button then saves the unchanged 4711, it sends null again. A code that differs from the
  // last scan, say 4712 typed afterwards, goes out from the button with an empty string.
  const save = (isScan: boolean) =>
    callbackAction(() => {
      // An empty input sends nothing and leaves the dialog open.
      const message = scannedValue.value;
      if (!message) return;
      if (isScan) scanned = message;
      // A scan that got no answer is repeated by the button as it was, or it would count as another one.
      const content = message === scanned ? null : "";
      return store(parameters, { documentationType: "TEXT", content, message });
    });
  return dialogView({
    id: "order-barcode-dialog",
    header: { title: "zib.order-barcode.dialog.title" },
    content: [
      orderSummaryCard(parameters.order),
      scanInput({
        id: "order-barcode",
        label: "zib.scanConfirm",
        data: scannedValue,
        keepFocus: true,
        keepScannedValue: true,
        countsAsTyped: true,
        action: save(true),
      }),
    ],
    footer: saveButton({
      id: "order-barcode-dialog-save",
      isEnabled: scannedValue,
      action: save(false),
    }),
  });
}
