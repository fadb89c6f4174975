// Orders that a resource may take itself, as far as the dialogs of both builds show them alike.
import {
  type Action,
  actionSheet,
  afterWork,
  bound,
  button,
  conditionalAction,
  type Dialog,
  type DialogValues,
  globalValues,
  openDialog,
  requestModel,
  type TextSource,
  text,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import type { AvailableOrders, Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { displayNameOf } from "../../formatters.ts";
import type { ReloadIntervals } from "../../session/session-values.ts";
import { fieldsAtFinish } from "../order-data/order-data-fields.ts";
import { findOrderByScannedCode } from "../scan/confirmation-codes.ts";

export interface AvailableOrdersParameters {
  reloadInfo?: ReloadIntervals;
  /** Only the orders of this filter. */
  filterMode?: CodeAndName;
  /** The user has work, and looks for more. */
  isFurther?: boolean;
}
export interface AvailableOrdersValues {
  availableOrders?: AvailableOrders;
  freeSelectionFiltersResponse: { filterModes: CodeAndName[] };
  resourceInformation?: ResourceInformation | null;
}
type Values = DialogValues<AvailableOrdersValues>;

/** Reads the orders every `interval` seconds, and how they can be filtered. */
export function prepareAvailableOrders(
  values: Values,
  { filterMode }: AvailableOrdersParameters,
  interval?: number,
) {
  values.availableOrders = requestModel(
    filterMode
      ? ResourceApi.getFreeSelectionOrders({ filterMode: filterMode.code }, interval)
      : ResourceApi.getAvailableOrders({}, interval),
  );
  values.freeSelectionFiltersResponse = requestModel(ResourceApi.getFreeSelectionFilters({}), {
    fallbackValue: { filterModes: [] },
  });
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}, 60));
}

export const availableOrdersReads = (values: Values) => [
  values.availableOrders,
  values.resourceInformation,
  whileMissing(values.freeSelectionFiltersResponse),
];

/** How many there are; where there is a maximum, how much of it is used. */
export const availableOrderCountText = (
  answer: AvailableOrders | undefined,
  information: ResourceInformation | null | undefined,
): string =>
  answer?.maxOrders
    ? `${information?.assignedOrders?.length ?? 0}/${answer.maxOrders}`
    : `${answer?.orders?.length ?? 0}`;

export const availableOrdersHeader = (
  { availableOrders, resourceInformation, freeSelectionFiltersResponse }: Values,
  dialog: Dialog<AvailableOrdersParameters>,
  { filterMode, isFurther }: AvailableOrdersParameters,
) => ({
  title: text(
    "zib.availableOrderSelect",
    bound([availableOrders, resourceInformation], availableOrderCountText),
  ) as TextSource,
  subTitle: displayNameOf(filterMode),
  right: bound([freeSelectionFiltersResponse], ({ filterModes = [] }) =>
    filterModes.length
      ? button({
          id: "filter-modes",
          icon: "settings",
          label: "zib.hu-information-result.filters.header",
          action: actionSheet({
            title: "zib.hu-information-result.filters.header",
            entries: [undefined, ...filterModes].map((mode) => ({
              id: `filter-mode-${mode?.code ?? "all"}`,
              label: mode ? displayNameOf(mode) : "zib.all",
              action: openFiltered(dialog, { filterMode: mode, isFurther }),
            })),
          }),
        })
      : undefined,
  ),
});
/** Not before an order that is being taken has led to where it leads. */
const openFiltered = (
  dialog: Dialog<AvailableOrdersParameters>,
  parameters: AvailableOrdersParameters,
): Action =>
  afterWork(
    conditionalAction([globalValues.reloadInfo], (reloadInfo) =>
      openDialog({ dialog, transition: "root", parameter: { reloadInfo, ...parameters } }),
    ),
  );

/** Without a code of its own an order is known by its number or its unit. */
export function findAvailableOrderByScan(
  code: string,
  orders: readonly Order[] | undefined,
): Order | undefined {
  const isSame = (name: string | undefined) => name?.toUpperCase() === code.toUpperCase();
  return (
    findOrderByScannedCode(code, orders) ??
    orders?.find(({ key, nr, handlingUnit }) => [key, nr, handlingUnit?.key].some(isSame))
  );
}

/** Who scans a unit loads it: what the order wants to know then is asked before. */
export const asksBeforeLoading = (order: Order): boolean =>
  ["LOAD", "LOADUNLOAD", undefined].includes(order.subOrderType) &&
  !!fieldsAtFinish(order, "LOAD").length;
