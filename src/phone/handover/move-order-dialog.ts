import { displayVin, formatDisplayName } from "#library/formatters.ts";
import {
  type Action,
  actionBar,
  type Control,
  card,
  type DialogValues,
  type DialogView,
  dialogView,
  modelOf,
  numberInput,
  outputField,
  returnToDialog,
  row,
  showToast,
  text,
  textLabel,
} from "#platform";
import type { HandlingUnit, MoveOrder } from "#services/units/handling-units.ts";

export const vehicleSummary = (unit: HandlingUnit): Control =>
  card({
    id: "vehicle-details-summary",
    identifier: displayVin(formatDisplayName(unit)),
    title: formatDisplayName(unit.makeData),
    subTitle: unit.handlingUnitStatus && `HandlingUnitStatus.${unit.handlingUnitStatus}`,
  });

export interface MoveOrderParameters {
  driver: string;
  order: MoveOrder;
  /** Missing where no slips are printed. */
  printSlip?: Action;
}

/** The way back to the scan: the vehicle before is done. */
export const nextVehicle = "CLEAR_SELECTED_VIN";

/** Where the driver takes the vehicle. */
export function MoveOrderDialog(
  _: DialogValues<object>,
  { driver, order, printSlip }: MoveOrderParameters,
): DialogView {
  const field = (id: string, label: string, value: string | undefined) =>
    outputField({ id, label, value });
  return dialogView({
    id: "move-order-dialog",
    header: { title: "zib.move-order.title" },
    content: [
      textLabel({ id: "vehicle-details", text: "zib.move-order.vehicle-details.label" }),
      vehicleSummary(order.handlingUnit),
      textLabel({ id: "order-details", text: "zib.move-order.order-details.label" }),
      field("order-details-driver", "zib.move-order.driver-hint.label", driver),
      row({
        content: [
          field(
            "order-start-position",
            "zib.move-order.start-positon.label",
            order.startPosition?.code,
          ),
          field("order-end-position", "zib.move-order.end-positon.label", order.endPosition?.code),
          numberInput({
            id: "order-end-slot",
            label: "zib.move-order.end-slot.label",
            data: modelOf<number | null | undefined>(order.endSlot),
            readonly: true,
          }),
        ],
      }),
      field("order-remark", "zib.move-order.remark.label", order.remark || "-"),
    ],
    footer: actionBar({
      id: "move-order-action-bar",
      actions: [
        printSlip && {
          id: "reprint-slip",
          label: "zib.move-order.reprint-slip.label",
          action: printSlip,
        },
        {
          id: "continue-button",
          label: "zib.move-order.continue-button.label",
          primary: true,
          action: [
            returnToDialog({ reloadHint: nextVehicle }),
            showToast({ message: text("zib.move-order.continue-success-message.label", driver) }),
          ],
        },
      ],
    }),
  });
}
