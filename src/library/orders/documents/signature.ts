// Whoever takes over the unit signs for it.
import {
  bound,
  type Control,
  column,
  type DialogValues,
  type Readable,
  signaturePad,
  type TextInputOptions,
  textInput,
} from "#platform";

export interface SignatureValues {
  signature?: string | null;
  /** Who has signed. */
  recipient?: string | null;
  recipientValidation?: boolean;
}
type Values = DialogValues<SignatureValues>;

export const signatureField = ({ signature }: Values, required: boolean): Control =>
  column({
    content: signaturePad({
      id: "order-signature-field",
      label: "zib.signature",
      data: signature,
      required,
    }),
  });
export const recipientField = (
  { recipient, recipientValidation }: Values,
  options: Pick<TextInputOptions, "id" | "label" | "required">,
): Control => textInput({ ...options, data: recipient, isValid: recipientValidation });

/** For the button below the fields. */
export const isSigned = ({ signature, recipientValidation }: Values): Readable<boolean> =>
  bound([signature, recipientValidation], (drawn, isNamed) => !!drawn && !!isNamed);
