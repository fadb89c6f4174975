import {
  isSigned,
  recipientField,
  type SignatureValues,
  signatureField,
} from "#library/orders/documents/signature.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import {
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  outputField,
} from "#platform";
import { endFinish, type FinishPage, type FinishPageParameters } from "./finish-pages.ts";

export const signaturePage: FinishPage = {
  // An order with documentation gets its signature there.
  condition: ({ documentationDetails, signatureFieldOption }) =>
    !documentationDetails?.documentationsFields?.length && !!signatureFieldOption,
  dialog: OrderSignatureDialog,
};

/** Whoever takes over the unit signs for it. */
export function OrderSignatureDialog(
  values: DialogValues<SignatureValues>,
  given: FinishPageParameters,
): DialogView {
  const isRequired = given.order.signatureFieldOption === "REQUIRED";
  const finish = callbackAction(() =>
    endFinish({
      ...given,
      finishOrderData: {
        ...given.finishOrderData,
        signature: values.signature.value ?? undefined,
        signatureName: values.recipient.value ?? undefined,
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
      signatureField(values, isRequired),
      recipientField(values, {
        id: "order-signature-textfield",
        label: "zib.recipient",
        required: isRequired,
      }),
    ],
    footer: button({
      id: "order-signature-dialog-save",
      label: "zib.continue",
      primary: true,
      isEnabled: !isRequired || isSigned(values),
      action: finish,
    }),
  });
}
