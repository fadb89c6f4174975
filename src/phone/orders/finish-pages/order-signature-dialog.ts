import { formatOrderRibbon } from "#library/orders/presentation.ts";
import {
  bound,
  button,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
  signaturePad,
  textInput,
} from "#platform";
import { endFinish, type FinishPage, type FinishPageParameters } from "./finish-pages.ts";

interface OrderSignatureValues {
  signature?: string | null;
  recipient?: string | null;
  recipientValidation?: boolean;
}

export const signaturePage: FinishPage = {
  // An order with documentation gets its signature there.
  condition: ({ documentationDetails, signatureFieldOption }) =>
    !documentationDetails?.documentationsFields?.length && !!signatureFieldOption,
  dialog: OrderSignatureDialog,
};

/** Whoever takes over the unit signs for it. */
export function OrderSignatureDialog(
  { signature, recipient, recipientValidation }: DialogValues<OrderSignatureValues>,
  given: FinishPageParameters,
): DialogView {
  const isRequired = given.order.signatureFieldOption === "REQUIRED";
  const finish = callbackAction(() =>
    endFinish({
      ...given,
      finishOrderData: {
        ...given.finishOrderData,
        signature: signature.value ?? undefined,
        signatureName: recipient.value ?? undefined,
      },
    }),
  );
  return dialogView({
    id: "order-signature-dialog",
    header: {
      title: "zib.signature.title",
      ribbon: formatOrderRibbon(given.order),
    },
    content: [
      outputField({
        id: "order-signature-message",
        label: "zib.message",
        value: "zib.signaturehint",
      }),
      column({
        content: signaturePad({
          id: "order-signature-field",
          label: "zib.signature",
          data: signature,
          required: isRequired,
        }),
      }),
      textInput({
        id: "order-signature-textfield",
        label: "zib.recipient",
        data: recipient,
        required: isRequired,
        isValid: recipientValidation,
      }),
    ],
    footer: button({
      id: "order-signature-dialog-save",
      label: "zib.continue",
      primary: true,
      isEnabled: bound(
        [signature, recipientValidation],
        (drawn, isNamed) => !isRequired || (!!drawn && !!isNamed),
      ),
      action: finish,
    }),
  });
}
