/*
 * Turns the handling unit of an order into controls that describe it. The type of the unit picks a
 * plain description made of tuples, unitDetails makes controls of that, and handlingUnitInfoCard
 * arranges them in a column. A caller that wants another layout can take the parts from
 * unitDetails instead. A missing unit or a type without a description gives undefined all the way
 * through.
 */
import {
  type Control,
  column,
  heading,
  outputField,
  type RoleAccessItem,
  row,
  type TextSource,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { formatContainerCode, formatMakeAndModel } from "../../formatters.ts";

/**
 * The order of the tuple matters: field and the descriptions below rely on id, label, value.
 */
type Field = [id: string, label: string, value: TextSource];
interface Block {
  heading: [id: string, text: string];
  /** The code stands alone: it is compared with the one on the unit. */
  code: Field;
  fields: Field[];
}

/**
 * Holds the differences between the kinds as data only. To support another kind, add a case here;
 * the functions below need no change as long as it fits a Block.
 */
function blockOf(unit: HandlingUnit, rights: readonly RoleAccessItem[]): Block | undefined {
  switch (unit.type) {
    case "VEHICLE":
      return {
        heading: ["vehicle-info-label", "zib.vehicleInfo"],
        code: ["hu-code", "zib.handlingunit-details.hu-code.label", unit.key],
        fields: [
          ["hu-make-model", "zib.makeAndModel", formatMakeAndModel(unit, rights)],
          ["hu-color", "zib.color", unit.color],
        ],
      };
    // Here the key is formatted for reading, whereas vehicles and trailers show theirs as it is.
    case "CONTAINER":
      return {
        heading: ["container-info-label", "zib.containerInfo"],
        code: [
          "container-code",
          "zib.handlingunit-details.container-code.label",
          formatContainerCode(unit.key),
        ],
        fields: [
          ["container-type", "zib.containerType", unit.containerType],
          ["container-size", "zib.containerSize", unit.containerSize],
        ],
      };
    case "TRAILER":
      return {
        heading: ["trailer-info-label", "zib.trailerInfo"],
        code: ["trailer-code", "zib.trailer", unit.key],
        fields: [["trailer-type", "zib.trailerType", unit.trailerType]],
      };
    // Also reached by a unit without a type, which then gets no card at all, not even its code.
    default:
      return undefined;
  }
}
/** What nobody knows of the unit takes no room. */
const field = ([id, label, value]: Field) => outputField({ id, label, value, hidden: !value });
/**
 * Label and value fall back to empty texts because the control is built even without a detail; it
 * is merely hidden then.
 */
const handlingUnitAdditionalDetailField = ({ additionalDetail }: HandlingUnit) =>
  outputField({
    id: "hu-additional-detail",
    label: additionalDetail?.label ?? "",
    value: additionalDetail?.value ?? "",
    hidden: !additionalDetail,
  });

/** What there is to say about the unit that an order moves. Some kinds have nothing more to tell. */
export function unitDetails(
  { handlingUnit: unit }: Order,
  rights: readonly RoleAccessItem[],
): { heading: Block["heading"]; code: Control; fields: Control[]; more: Control } | undefined {
  // A block exists only if there is a unit, so the one check below covers both, and the unit can
  // be read after it.
  const block = unit && blockOf(unit, rights);
  if (!block) return undefined;
  return {
    heading: block.heading,
    code: field(block.code),
    fields: block.fields.map(field),
    more: handlingUnitAdditionalDetailField(unit),
  };
}

export function handlingUnitInfoCard(
  order: Order,
  rights: readonly RoleAccessItem[],
): Control | undefined {
  const details = unitDetails(order, rights);
  if (!details) return undefined;
  const [id, text] = details.heading;
  return column({
    content: [
      heading({ id, text, style: "form-header" }),
      details.code,
      row({ scaleItems: true, content: details.fields }),
      details.more,
    ],
  });
}
