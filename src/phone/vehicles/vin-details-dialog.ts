import { additionalDataControls } from "#library/additional-data.ts";
import { formatDateTimeOrDash, formatDisplayName, formatPosition } from "#library/formatters.ts";
import { type HoldsAnswer, holdsOf, openHolds } from "#library/yard/holds.ts";
import { ordersOfUnit } from "#library/yard/unit-information.ts";
import {
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  navigationTile,
  openDialog,
  outputField,
  requestModel,
  roleAccessItemsModel,
  row,
  type Source,
  textLabel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { AdditionalDataAnswer } from "#services/units/unit-requests.ts";
import { DamageListDialog, VinHoldsDialog } from "../openers.ts";
import { statusBadge } from "./vehicle-block.ts";
import { handlingUnitRibbon } from "./vehicle-ribbon.ts";
import { isNewOrder, VinDetailsOrdersDialog } from "./vin-details-orders-dialog.ts";

interface VinDetailsValues {
  selectedHandlingUnit: HandlingUnit;
  orders?: Order[];
  holds?: HoldsAnswer;
  damages?: Damage[];
  additionalDataUpperResponse?: AdditionalDataAnswer;
  additionalDataLowerResponse?: AdditionalDataAnswer;
}

/** What is known of one vehicle, and what is open with it. */
export function VinDetailsDialog(
  values: DialogValues<VinDetailsValues>,
  { handlingUnit: unit }: { handlingUnit: HandlingUnit },
): DialogView {
  const { key } = unit;
  values.selectedHandlingUnit.value = unit;
  values.orders = ordersOfUnit(unit);
  values.holds = requestModel(holdsOf(unit));
  values.damages = requestModel(DamageApi.getDamagesForHandlingUnit({ key }));
  const dataFor = (useCase: "VIN_DETAILS_UPPER" | "VIN_DETAILS_LOWER") =>
    requestModel(HandlingUnitApi.getAdditionalData({ key, useCase }));
  values.additionalDataUpperResponse = dataFor("VIN_DETAILS_UPPER");
  values.additionalDataLowerResponse = dataFor("VIN_DETAILS_LOWER");
  const upper = configuredBlock();
  const lower = configuredBlock();

  return dialogView({
    id: "vin-details-dialog",
    header: { title: "zib.vin-details-dialog.title", ribbon: handlingUnitRibbon(values) },
    reads: [
      values.orders,
      values.holds,
      values.damages,
      values.additionalDataUpperResponse,
      values.additionalDataLowerResponse,
    ],
    content: bound(
      [values.additionalDataUpperResponse, values.additionalDataLowerResponse],
      (upperAnswer, lowerAnswer) => {
        const details = lower(lowerAnswer);
        return [
          ...(upper(upperAnswer) ?? arrivalAndOwner(unit)),
          ...whatIsOpen(values, unit),
          ...(details
            ? [
                textLabel({ id: "details-header", text: "zib.vin-details.details-header.label" }),
                ...details,
              ]
            : destinations(unit)),
        ];
      },
    ),
  });
}

/** Fields that the backend wants in the place of the usual ones. Both blocks may name theirs alike. */
function configuredBlock() {
  const fields = {};
  return (answer: AdditionalDataAnswer | undefined): Control[] | undefined =>
    answer?.additionalData?.length
      ? additionalDataControls(
          fields,
          answer.additionalData,
          true,
          answer.displayOptions?.includes("TWOCOLUMNS"),
        )
      : undefined;
}

const arrivalAndOwner = (unit: HandlingUnit): Control[] => [
  row({
    content: [
      outputField({
        id: "handling-unit-eta",
        label: "zib.vin-details-dialog.eta.label",
        value: formatDateTimeOrDash(unit.estimatedTimeOfArrival),
      }),
      statusBadge("handling-unit-status", unit, "zib.vin-details-dialog.status.label"),
    ],
  }),
  row({
    content: [
      outputField({
        id: "handling-unit-customer",
        label: "zib.vin-details-dialog.customer.label",
        value: formatDisplayName(unit.customer),
      }),
      outputField({
        id: "handling-unit-color",
        label: "zib.vin-details-dialog.color.label",
        value: unit.color,
      }),
    ],
  }),
];

/** Nothing is counted before it is known. */
const count = <Item>(items: Source<readonly Item[] | undefined>, isOpen: (item: Item) => boolean) =>
  bound([items], (all) => all?.filter(isOpen).length);
const hiddenWith = (right: AccessRight) =>
  bound([roleAccessItemsModel()], (rights) => hasAccessRight(rights, right));

const whatIsOpen = (
  { orders, damages, holds }: DialogValues<VinDetailsValues>,
  handlingUnit: HandlingUnit,
): Control[] => [
  textLabel({ id: "process-header", text: "zib.processDetails" }),
  navigationTile({
    id: "orders-details",
    title: "zib.vin-details-dialog.orders-details.title",
    quantity: count(orders, isNewOrder),
    hidden: hiddenWith("ZIB.VIN_INFORMATION.HIDE_ORDERS"),
    action: openDialog({ dialog: VinDetailsOrdersDialog, parameter: { handlingUnit } }),
  }),
  navigationTile({
    id: "Damages-list",
    title: "zib.damages",
    quantity: count(damages, ({ released }) => !released),
    hidden: hiddenWith("ZIB.VIN_INFORMATION.HIDE_DAMAGES"),
    action: openDialog({ dialog: DamageListDialog, parameter: { vin: handlingUnit } }),
  }),
  navigationTile({
    id: "holds-details",
    title: "zib.holds",
    quantity: bound([holds], (answer) => answer && openHolds(answer.holds).length),
    action: openDialog({ dialog: VinHoldsDialog, parameter: { handlingUnit } }),
  }),
];

const destinations = (unit: HandlingUnit): Control[] => [
  textLabel({ id: "destination-header", text: "zib.destination" }),
  outputField({
    id: "handling-unit-current-position",
    label: "zib.vin-details-dialog.current-position.label",
    value: formatPosition(unit),
  }),
  outputField({
    id: "handling-unit-next-location",
    label: "zib.vin-details-dialog.next-location.label",
    value: formatDisplayName(unit.nextDestination),
  }),
  outputField({
    id: "handling-unit-final-destination",
    label: "zib.vin-details-dialog.final-destination.label",
    value: formatDisplayName(unit.finalDestination),
  }),
  outputField({
    id: "handling-unit-dealer",
    label: "zib.vin-details-dialog.dealer.label",
    value: formatDisplayName(unit.dealer),
  }),
];
