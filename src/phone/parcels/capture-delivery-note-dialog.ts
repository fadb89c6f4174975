import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  requestModel,
  runRequest,
  type Step,
  scanInput,
  select,
  setDialogValue,
  showToast,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { DeliveryMode, ResourceApi } from "#services/resources/resource-api.ts";

interface DeliveryNoteValues extends CreatingValues {
  carriers?: Organization[];
  /** The number on the note. */
  billId?: string | null;
  /** Of parcels. */
  quantity?: number | null;
  selectedDeliveryMode?: DeliveryMode | null;
  selectedCarrier?: Organization | null;
  quantityValidation?: boolean;
  deliveryModeValidation?: boolean;
  carrierValidation?: boolean;
}
type Values = DialogValues<DeliveryNoteValues>;

/** One note after the other. */
export function CaptureDeliveryNoteDialog(values: Values): DialogView {
  const { billId, quantityValidation, deliveryModeValidation, carrierValidation } = values;
  values.carriers = requestModel(DeliveryApi.getCarriers({}));
  values.selectedDeliveryMode.value = DeliveryMode.NORMAL;
  return dialogView({
    id: "capture-delivery-note-dialog",
    header: { title: "zib.capture-delivery-note.dialog.title" },
    readonly: values.unanswered,
    reads: [whileMissing(values.carriers)],
    content: [
      scanInput({
        id: "capture-delivery-note-input-scan",
        label: "zib.capture-delivery-note.dialog.scan.label",
        instruction: "zib.capture-delivery-note.scan.instruction",
        data: billId,
        keepScannedValue: true,
      }),
      numberInput({
        id: "capture-delivery-note-quantity-input",
        label: "zib.capture-delivery-note.dialog.quantity.label",
        data: values.quantity,
        min: 1,
        decimals: 0,
        required: true,
        isValid: quantityValidation,
      }),
      select<DeliveryMode>({
        id: "delivery-mode-select",
        label: "zib.capture-delivery-note.dialog.delivery-mode.label",
        items: Object.values(DeliveryMode),
        title: (mode) => `zib.deliveryMode.enum.${mode}`,
        data: values.selectedDeliveryMode,
        required: true,
        isValid: deliveryModeValidation,
      }),
      catalogueSelect<Organization>({
        id: "carrier-select",
        label: "zib.capture-delivery-note.dialog.carrier.label",
        items: values.carriers,
        title: ({ name, code }) => name || code,
        data: values.selectedCarrier,
        required: true,
        isValid: carrierValidation,
      }),
    ],
    footer: actionBar({
      id: "capture-delivery-note-actionbar",
      actions: [
        creatingButton(values, {
          id: "capture-delivery-note",
          label: "zib.capture-delivery-note.dialog.button.capture",
          primary: true,
          isEnabled: bound(
            [billId, quantityValidation, deliveryModeValidation, carrierValidation],
            (...isFilled) => isFilled.every(Boolean),
          ),
          create: captureNote(values),
        }),
      ],
    }),
  });
}

const captureNote = ({ billId, quantity, selectedDeliveryMode, selectedCarrier }: Values): Step =>
  callbackAction(() =>
    runRequest({
      request: ResourceApi.captureDeliveryNote({
        request: {
          key: billId.value!,
          quantity: quantity.value!,
          deliveryMode: selectedDeliveryMode.value!,
          carrier: selectedCarrier.value!,
        },
      }),
      onSuccess: [
        showToast({ message: "zib.capture-delivery-note.dialog.message.capture.success" }),
        setDialogValue(billId, undefined),
        setDialogValue(quantity, undefined),
        setDialogValue(selectedDeliveryMode, DeliveryMode.NORMAL),
        setDialogValue(selectedCarrier, undefined),
      ],
    }),
  );
