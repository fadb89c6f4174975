// Blocks that only some orders have something for.
import {
  type Control,
  captionText,
  column,
  formatDate,
  heading,
  outputField,
  paragraph,
  qrCodeView,
  row,
  textArea,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { splitIntoRows } from "../../lists.ts";
import { hidesBadges } from "./order-fields.ts";

/** What the backend wants to be read about the transport, in so many columns. */
export function transportDetailRows({ transportDetails }: Order, columns: number): Control[] {
  // Label and value of a field share a number that starts at 1, so the first pair ends in "label1"
  // and "value1". The number is the position in the list, not an identity: it moves when the
  // backend sends the fields in another order.
  const fields = (transportDetails?.displayFields ?? []).map(({ label, value }, index) =>
    column({
      paddedItems: false,
      content: [
        captionText({ id: `transportdetail-field-label${index + 1}`, text: label }),
        paragraph({ id: `transportdetail-field-value${index + 1}`, text: value }),
      ],
    }),
  );
  return splitIntoRows(fields, columns).map((content) => row({ scaleItems: true, content }));
}
/**
 * The heading goes when the caller asks for it or when the order carries HIDEBADGES; the rows
 * below it are the same either way.
 */
export function transportDetailsBlock(order: Order, hidesHeader?: boolean): Control | undefined {
  const isTwoColumned = order.transportDetails?.displayOptions?.includes("TWOCOLUMNS");
  const rows = transportDetailRows(order, isTwoColumned ? 2 : 1);
  // Without rows the whole block is dropped, so that no heading stands above nothing.
  if (!rows.length) return undefined;
  return column({
    content: [
      !hidesHeader &&
        !hidesBadges(order) &&
        heading({
          id: "transportdetail-info-label",
          text: "zib.transportdetails",
          style: "form-header",
        }),
      ...rows,
    ],
  });
}

/**
 * An order without a patient yields the missing value itself, so callers must cope with getting no
 * control. A birth date that formats to nothing is shown as "...", while the other fields are
 * passed on as they are.
 */
export const patientInfoBlock = ({ patient }: Order) =>
  patient &&
  column({
    content: [
      heading({ id: "patient-info-label", text: "zib.patientInfo", style: "form-header" }),
      outputField({ id: "patient-name", label: "zib.patient.name", value: patient.name }),
      row({
        scaleItems: true,
        content: [
          outputField({
            id: "patient-dateofbirth",
            label: "zib.patient.dateOfBirth",
            value: formatDate(patient.dateOfBirth) || "...",
          }),
          outputField({
            id: "patient-visitnumber",
            label: "zib.patient.visitNumber",
            value: patient.visitNumber,
          }),
        ],
      }),
      row({
        scaleItems: true,
        content: [
          outputField({ id: "patient-ward", label: "zib.patient.ward", value: patient.ward }),
          outputField({ id: "patient-room", label: "zib.patient.room", value: patient.room }),
        ],
      }),
    ],
  });

/** "Full", or how much. */
export const wantedFuel = ({ full, quantity }: NonNullable<Order["refuelingInstruction"]>) =>
  full ? "zib.order.refuel-input-dialog.full" : quantity;
/**
 * In the quantity field "full" wins: with full set and a quantity of 40, the text for full is
 * shown and the 40 is not. If no fuel type is suggested, a text says that it is unknown, so the
 * field is never blank for want of a suggestion.
 */
export const refuelingBlock = ({ refuelingInstruction: instruction }: Order) =>
  instruction &&
  column({
    content: [
      outputField({
        id: "fuel-quantity",
        label: "zib.order.refuel-input-dialog.desired-quantity",
        value: wantedFuel(instruction),
      }),
      outputField({
        id: "fuel-type",
        label: "zib.order.refuel-input-dialog.fuel-type",
        value: instruction.suggestedFuelType?.name ?? "zib.detail-order.unknown-fuel-type",
      }),
    ],
  });

export function vehicleSwapBlock({ vehicleSwapOrder }: Order): Control | undefined {
  if (!vehicleSwapOrder) return undefined;
  // A swap order may come without its unit. The empty object then leaves all five values
  // undefined, and the text area is shown empty instead of the destructuring throwing.
  const { code, make, model, color, additionalDetail } = vehicleSwapOrder.handlingUnit ?? {};
  // Values that are missing or empty are dropped before joining, so they leave no blank lines: a
  // code "A1" and a model "X" alone give two lines. The five rows have room for all five values,
  // one on each line.
  return column({
    content: textArea({
      id: "vehicle-swap-details",
      label: "zib.detail-order-dialog.vehicle-swap-detail-label",
      readonly: true,
      rows: 5,
      preset: [code, make, model, color, additionalDetail].filter(Boolean).join("\n"),
    }),
  });
}

/**
 * The text is shown only if withLabel is truthy; when the flag is absent, the code stands without
 * it.
 */
export const orderQrCode = ({ qrCode }: Order) =>
  qrCode &&
  qrCodeView({
    id: "order-qrcode",
    value: qrCode.data,
    hideText: !qrCode.withLabel,
    width: "SMALL",
  });
