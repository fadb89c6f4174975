import {
  type Action,
  button,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  type Source,
  signaturePad,
} from "#platform";

/** Whoever has captured the damage signs for it. Nothing is saved before. */
export function AddDamageSignatureDialog(
  _: DialogValues<object>,
  {
    signature,
    isSent,
    save,
  }: {
    signature: DataModel<string | null | undefined>;
    /** It may have arrived, and can only be sent again as it was. */
    isSent: Source<unknown>;
    save: Action;
  },
): DialogView {
  return dialogView({
    id: "add-damage-signature-dialog",
    header: {
      title: "zib.dialog.addDamageSignature.title",
      right: button({
        id: "set-damage-signature",
        label: "zib.finish",
        primary: true,
        isEnabled: signature,
        action: save,
      }),
    },
    readonly: isSent,
    content: [
      heading({ id: "damage-signature", text: "zib.signature", style: "form-header" }),
      signaturePad({ id: "signature-sheet", label: "zib.signature", data: signature }),
    ],
  });
}
