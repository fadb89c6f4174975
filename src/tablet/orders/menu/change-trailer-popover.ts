import {
  answeredAsIs,
  bound,
  closePopover,
  type DialogValues,
  emptyState,
  observe,
  type Popover,
  popoverView,
  radioList,
  reloadDialogValue,
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";

interface ChangeTrailerValues {
  alternativeTrailer?: { trailer: HandlingUnit[] };
  selectedTrailer?: HandlingUnit | null;
}

/** Another trailer for the order. A tap takes it at once. */
export const ChangeTrailerPopover =
  (
    { key, handlingUnit }: Order,
    { assignedOrders }: Pick<DialogValues<OrderDetailValues>, "assignedOrders">,
  ): Popover<object> =>
  (values: DialogValues<ChangeTrailerValues>) => {
    const { alternativeTrailer, selectedTrailer } = values;
    values.alternativeTrailer = requestModel(TransportOrderApi.getAlternativeTrailer({ key }));
    const choosePresent = () =>
      setDialogValue(
        selectedTrailer,
        alternativeTrailer.value?.trailer.find((one) => one.key === handlingUnit?.key),
      );
    observe([alternativeTrailer], choosePresent);

    const refused = (message = "zib.changeTrailer.failed") => [
      choosePresent(),
      showToast({ message, type: "ERROR" }),
    ];
    const change = (trailer: HandlingUnit | undefined) =>
      trailer &&
      runRequest({
        request: answeredAsIs(
          TransportOrderApi.setAlternativeTrailer({
            key,
            alternativeTrailerRequest: { handlingUnitKey: trailer.key },
          }),
        ),
        onSuccess: (answer) =>
          answer?.responsetype === "SUCCESS"
            ? [
                showToast({ message: "zib.changeTrailer.success" }),
                reloadDialogValue(assignedOrders),
                closePopover(),
              ]
            : refused(answer?.message),
        onError: () => refused(),
      });
    return popoverView({
      id: "change-trailer-popover",
      header: { title: "zib.changeTrailer.title", description: "zib.changeTrailer.description" },
      content: bound([alternativeTrailer], (answer) =>
        answer?.trailer.length === 0
          ? emptyState({
              id: "no-trailers-for-swap-empty-state",
              icon: "trailer",
              title: "zib.changeTrailer.empty-state.title",
            })
          : radioList<HandlingUnit>({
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
      ),
    });
  };
