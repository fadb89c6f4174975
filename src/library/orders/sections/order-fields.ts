// What every order tells of itself, field by field. A field that is empty is left out, and so is a row without any.
import {
  badge,
  type Control,
  momentText,
  type Nothing,
  outputField,
  row,
  type TextSource,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { formatDisplayName } from "../../formatters.ts";
import { getSubOrderTypeTag } from "../presentation.ts";

type Section = (order: Order) => Control | null | undefined | false;
/** The sections that apply to the order, in their order. */
export const orderDetailSections = (order: Order, ...sections: readonly Section[]): Control[] =>
  sections.flatMap((section) => section(order) || []);

/** After the given controls type, quantity and due time, as far as the order has them. */
export function addOrderDetailFields(order: Order, ...controls: readonly Control[]): Control[] {
  const fields: [id: string, label: string, value: TextSource][] = [
    ["order-type", "zib.create-order.order-type.label", order.orderType?.name],
    ["quantity", "zib.quantity", (order.quantity ?? 0) > 1 ? order.quantity : undefined],
    ["due-time", "zib.targetTime", order.dueTime && momentText(order.dueTime)],
  ];
  return [
    ...controls,
    ...fields.flatMap(([id, label, value]) => (value ? outputField({ id, label, value }) : [])),
  ];
}

export const hidesBadges = ({ orderDisplayOptions }: Order): boolean =>
  !!orderDisplayOptions?.includes("HIDEBADGES");

const fieldsRow = (...content: readonly (Control | Nothing)[]) =>
  content.some(Boolean) ? row({ scaleItems: true, content }) : undefined;
const fieldOf = (id: string, label: TextSource, value: TextSource) =>
  value !== undefined && value !== "" && outputField({ id, label, value });

export const orderFieldsRow = (order: Order) => fieldsRow(...addOrderDetailFields(order));
export const subOrderBadgeRow = (order: Order) =>
  fieldsRow(
    !hidesBadges(order) && badge({ ...getSubOrderTypeTag(order), label: "zib.subOrder" }),
    ...addOrderDetailFields(order),
  );
export const startEndNameRow = ({ startName, endName }: Order) =>
  fieldsRow(
    fieldOf("startname", "zib.startname", startName),
    fieldOf("endname", "zib.endname", endName),
  );
export const additionalInfoRow = ({ additionalDetail, finalEndPosition }: Order) =>
  fieldsRow(
    additionalDetail &&
      fieldOf("additional-information", additionalDetail.label, additionalDetail.value),
    finalEndPosition &&
      fieldOf("finalendposition", "zib.finalEndPosition", formatDisplayName(finalEndPosition)),
  );
export const remarkField = ({ remark }: Order) => fieldOf("remark", "zib.remark", remark);
