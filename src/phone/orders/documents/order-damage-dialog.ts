/*
 * Records damages for one order: a code is scanned, a photo can be taken for it, and both are
 * stored as one document. A scan moves the code from the input's value to `currentScan`, which
 * reveals the capture fields and enables the save button; the save then reads `currentScan` and
 * the photos. The damages in `orderDamages` are listed read-only below, and a change of that model
 * builds the content again.
 */
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { createDocumentation } from "#library/orders/documents/create-documentation.ts";
import {
  type Action,
  bound,
  button,
  type Control,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  modelOf,
  outputField,
  photoCapture,
  scanInput,
  setDialogValue,
  showToast,
  type TakenPhoto,
  textLabel,
} from "#platform";
import type { OrderDocument } from "#services/orders/orders.ts";

interface OrderDamageValues extends CreatingValues {
  /**
   * What the input holds. It becomes the current damage only through the input's action.
   */
  scannedValue?: string | null;
  /**
   * The code whose damage is being captured. When it is empty, the capture fields are hidden and
   * saving is disabled.
   */
  currentScan?: string | null;
  instructionPhotos?: TakenPhoto[];
  optionalPhotos?: TakenPhoto[];
  picturesValid?: boolean;
}
type Values = DialogValues<OrderDamageValues>;

/** Damages of what the order carries: a scanned code and a photo each. */
export function OrderDamageDialog(
  values: Values,
  {
    orderKey,
    orderDamages,
  }: { orderKey: string; orderDamages: DataModel<OrderDocument[] | undefined> },
): DialogView {
  // Starts the dialog without a current damage, so there is nothing to save until a code has been
  // taken.
  values.currentScan.value = "";
  return dialogView({
    id: "order-damage-dialog",
    readonly: values.unanswered,
    header: { title: "zib.order-damage.dialog.title" },
    reads: [orderDamages],
    content: bound([orderDamages], (damages) => orderDamageScanContent(values, damages ?? [])),
    footer: button(
      creatingButton(values, {
        id: "order-damage-dialog-save",
        label: "zib.save",
        primary: true,
        isEnabled: values.currentScan,
        create: saveDamage(values, orderKey),
      }),
    ),
  });
}

/**
 * The code serves as key and as message, and the message is what the list of stored damages
 * displays. A photo is not required: D-1 without one is stored with its code and undefined
 * content.
 */
const saveDamage = ({ currentScan, instructionPhotos }: Values, orderKey: string): Action =>
  conditionalAction([currentScan, instructionPhotos], (code, photos) =>
    createDocumentation(
      orderKey,
      {
        key: code ?? "",
        message: code ?? "",
        documentationType: "DAMAGE",
        content: photos?.[0]?.data,
      },
      {
        created: "zib.order-damage.dialog.message.creationSuccessful",
        onRefused: showToast({
          message: "zib.order-damage.dialog.message.creationFailed",
          type: "ERROR",
        }),
      },
    ),
  );

/** The scan, the damage that is being captured, and those that are stored. */
export function orderDamageScanContent(
  values: Values,
  damages: readonly OrderDocument[],
): Control[] {
  // An empty scan changes nothing, and neither does the current code scanned again: with D-1
  // current, a second D-1 keeps its photos, while D-2 replaces the code and clears both photo
  // lists.
  const { currentScan, scannedValue, instructionPhotos, optionalPhotos } = values;
  /** Photos belong to the code that they were taken for. */
  const take = conditionalAction(
    [scannedValue, currentScan],
    (code, before) =>
      code &&
      code !== before && [
        setDialogValue(currentScan, code),
        setDialogValue(instructionPhotos, undefined),
        setDialogValue(optionalPhotos, undefined),
      ],
  );
  // Null, undefined and the empty string all count as no code.
  const isEmpty = bound([currentScan], (code) => !code);
  return [
    scanInput({
      id: "order-damage-scan-input",
      label: "zib.order-damage.dialog.scan.label",
      instruction: "zib.order-damage.dialog.scan.instruction",
      data: scannedValue,
      focus: true,
      keepFocus: true,
      action: take,
    }),
    textLabel({
      id: "order-damage-scan-header",
      text: "zib.order-damage.dialog.capturedDamages.header",
    }),
    outputField({ id: "order-damage-output-current", value: currentScan, hidden: isEmpty }),
    photoCapture({
      id: "order-damage-pictures-current",
      instructions: [{ id: "foto", name: "zib.order-damage.dialog.photo-instruction" }],
      sequenceData: instructionPhotos,
      optionalData: optionalPhotos,
      isValid: values.picturesValid,
      readonly: isEmpty,
      hidden: isEmpty,
    }),
    ...damages.flatMap(({ message, content }, index) => [
      outputField({ id: `order-damage-output-${index}`, value: message }),
      photoCapture({
        id: `order-damage-pictures-${index}`,
        readonly: true,
        hidden: !content,
        optionalData: modelOf([{ data: content }]),
      }),
    ]),
  ];
}
