// Another trailer for the same order.
import {
  type Action,
  answeredAsIs,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  hasAccessRight,
  observe,
  paragraph,
  type RoleAccessItem,
  radioList,
  requestModel,
  setDialogValue,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { runCommand } from "../../commands.ts";

export const canChangeTrailer = (rights: readonly RoleAccessItem[], order: Order): boolean =>
  hasAccessRight(rights, "ZIB.TRAILER_CHANGE") && order.handlingUnit?.type === "TRAILER";

export interface ChangeTrailerValues {
  alternativeTrailer?: { trailer?: HandlingUnit[] };
  selectedTrailer?: HandlingUnit | null;
}

/** Another trailer for the order. A tap takes it at once, and `changed` follows. */
export function ChangeTrailer(
  values: DialogValues<ChangeTrailerValues>,
  { id, order: { key, handlingUnit }, changed }: { id: string; order: Order; changed: Action },
): DialogView {
  const { alternativeTrailer, selectedTrailer } = values;
  values.alternativeTrailer = requestModel(TransportOrderApi.getAlternativeTrailer({ key }));
  const choosePresent = () =>
    setDialogValue(
      selectedTrailer,
      alternativeTrailer.value?.trailer?.find((one) => one.key === handlingUnit?.key),
    );
  observe([alternativeTrailer], choosePresent);

  const refused = (message = "zib.changeTrailer.failed") => [
    choosePresent(),
    showToast({ message, type: "ERROR" }),
  ];
  const change = (trailer: HandlingUnit | undefined) =>
    trailer &&
    runCommand({
      request: answeredAsIs(
        TransportOrderApi.setAlternativeTrailer({
          key,
          alternativeTrailerRequest: { handlingUnitKey: trailer.key },
        }),
      ),
      refused: "notSuccess",
      steps: [showToast({ message: "zib.changeTrailer.success" }), changed],
      onRefused: (_, answer) => refused(answer?.message),
      onError: () => refused(),
    });
  return dialogView({
    id,
    header: { title: "zib.changeTrailer.title" },
    reads: [alternativeTrailer],
    content: bound([alternativeTrailer], (answer) =>
      answer?.trailer?.length === 0
        ? emptyState({
            id: "no-trailers-for-swap-empty-state",
            icon: "trailer",
            title: "zib.changeTrailer.empty-state.title",
          })
        : [
            paragraph({ text: "zib.changeTrailer.description" }),
            radioList<HandlingUnit>({
              id: "available-trailer",
              items: answer?.trailer,
              title: (trailer) => trailer.displayCode || trailer.key,
              description: ({ displayCode, key: code }) =>
                displayCode !== code && displayCode && code,
              data: selectedTrailer,
              required: true,
              search: true,
              onSelect: change,
            }),
          ],
    ),
  });
}
