import {
  type Action,
  closeDialog,
  type DataModel,
  reloadDialogValue,
  showToast,
  type TextSource,
} from "#platform";
import {
  type CreateDocumentationForOrderRequest,
  TransportOrderApi,
} from "#services/orders/transport-order-api.ts";
import { type CommandOptions, type RefusalRule, runCommand } from "../../commands.ts";

/** The same for every kind of document. */
export const documentationRefusal: RefusalRule = { codeAbove: 200 };

/**
 * Stores a document with the order. Then the dialog that has asked for it closes, and `shownIn` is read again,
 * where the document shows.
 */
export const createDocumentation = <Shown>(
  key: string,
  documentation: CreateDocumentationForOrderRequest,
  {
    shownIn,
    created = "zib.order-documentation.created.toast",
    ...failures
  }: {
    shownIn: DataModel<Shown>;
    created?: TextSource;
  } & Pick<CommandOptions<unknown>, "onRefused" | "onError">,
): Action =>
  runCommand({
    request: TransportOrderApi.createDocumentationForOrder({ key, documentation }),
    refused: documentationRefusal,
    steps: [closeDialog(), reloadDialogValue(shownIn), showToast({ message: created })],
    ...failures,
  });
