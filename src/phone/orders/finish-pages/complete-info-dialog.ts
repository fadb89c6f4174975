/*
 * Asks for an order's additional fields as one page of its finish. Inputs and their validity are
 * kept by field position; on continuing they are paired with the field codes, added to a copy of
 * the finish data and handed to the next page that applies, or to the end of the finish when none
 * does.
 */
import {
  bound,
  button,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  textInput,
} from "#platform";
import { type FinishPage, type FinishPageParameters, openFinishPage } from "./finish-pages.ts";
import { orderDataFieldsPage } from "./order-data-field-dialog.ts";
import { signaturePage } from "./order-signature-dialog.ts";

interface CompleteInfoValues {
  /** By the place of the field in the order. */
  additionalInputs: Record<number, string | null | undefined>;
  /**
   * Only false blocks the button; undefined, for a field not judged yet, does not.
   */
  additionalValidations: Record<number, boolean | undefined>;
}

export const additionalFieldsPage: FinishPage = {
  condition: ({ additionalFields }) => !!additionalFields?.length,
  dialog: CompleteInfoDialog,
};

/** Asks for what the customer wants to know about this order. */
export function CompleteInfoDialog(
  { additionalInputs, additionalValidations }: DialogValues<CompleteInfoValues>,
  given: FinishPageParameters,
): DialogView {
  const fields = given.order.additionalFields ?? [];
  // The keys are mere positions, so both records start empty: a leftover entry would land in
  // whichever field now has that position.
  additionalInputs.value = {};
  additionalValidations.value = {};
  const goOn = callbackAction(() => {
    // Untouched fields are sent as well: with codes A and B and only B filled with "7", the result
    // holds A with "" and B with "7".
    const entered = fields.map(({ code }, index) => ({
      code,
      value: additionalInputs.value[index] ?? "",
    }));
    return openFinishPage([orderDataFieldsPage, signaturePage], {
      ...given,
      finishOrderData: { ...given.finishOrderData, additionalFields: entered },
    });
  });
  return dialogView({
    id: "completeInfo",
    header: { title: "zib.completeInfo.title" },
    content: [
      heading({ id: "infoheader", text: "zib.completeInfo", style: "form-header" }),
      column({
        content: fields.map(({ code, label, mandatory }, index) =>
          textInput({
            id: code,
            label,
            data: additionalInputs.member(index),
            required: mandatory,
            isValid: additionalValidations.member(index),
          }),
        ),
      }),
    ],
    footer: button({
      id: "complete",
      label: "zib.continue",
      primary: true,
      isEnabled: bound([additionalValidations], (valid) =>
        Object.values(valid).every((isValid) => isValid !== false),
      ),
      action: goOn,
    }),
  });
}
