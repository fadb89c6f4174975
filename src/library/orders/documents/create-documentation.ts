import { type Action, closeDialog, showToast, type TextSource } from "#platform";
import {
  type CreateDocumentationForOrderRequest,
  TransportOrderApi,
} from "#services/orders/transport-order-api.ts";
import { type CommandOptions, type RefusalRule, runCommand } from "../../commands.ts";

/** The same for every kind of document. */
export const documentationRefusal: RefusalRule = { codeAbove: 200 };

/** Stores a document with the order. Then the dialog that has asked for it closes. */
export const createDocumentation = (
  key: string,
  documentation: CreateDocumentationForOrderRequest,
  {
    created = "zib.order-documentation.created.toast",
    ...failures
  }: { created?: TextSource } & Pick<CommandOptions<unknown>, "onRefused" | "onError">,
): Action =>
  runCommand({
    request: TransportOrderApi.createDocumentationForOrder({ key, documentation }),
    refused: documentationRefusal,
    steps: [closeDialog(), showToast({ message: created })],
    ...failures,
  });
