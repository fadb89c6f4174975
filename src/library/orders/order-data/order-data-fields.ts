// Fields that an order asks for before it ends. They are entered, kept and checked like additional data.
import { bound, type Control, type Readable } from "#platform";
import type { AdditionalDataDefinition, AdditionalDataValue } from "#services/basics.ts";
import type { OrderDataField } from "#services/orders/check-lists.ts";
import type { Order, SubOrderType } from "#services/orders/orders.ts";
import {
  additionalValidity,
  additionalValue,
  fieldControl,
  fieldText,
  initAdditionalDataValues,
} from "../../additional-data.ts";

type Fields = readonly OrderDataField[] | null | undefined;

/** Those for this half of the order, and those for both. */
const filterOrderDataFields = (
  fields: Fields,
  subOrderType: SubOrderType | undefined,
): OrderDataField[] =>
  (fields ?? []).filter((field) => !field.subOrderType || field.subOrderType === subOrderType);

const isInstruction = ({ type }: OrderDataField) => type === "INSTRUCTION";
const toDefinition = ({ label, type, ...field }: OrderDataField): AdditionalDataDefinition => ({
  ...field,
  name: label,
  type: type === "INSTRUCTION" ? "TEXT" : type,
});

/** One control for each field. Instructions are only read. */
export const orderDataFieldControls = (fields: Fields, values: object): Control[] =>
  (fields ?? []).map((field) =>
    fieldControl(values, toDefinition(field), {
      id: `order-data-field-${field.key}`,
      readOnly: isInstruction(field),
    }),
  );

/** For the button below the fields. */
export const areOrderDataFieldsValid = (fields: Fields, values: object): Readable<boolean> =>
  bound(
    (fields ?? []).map(({ key }) => additionalValidity(values, key)),
    (...validities) => validities.every((isValid) => isValid !== false),
  );

/** What the user has entered. 0 and "no" are answers, too. */
export const getReturnedOrderDataFields = (fields: Fields, values: object): AdditionalDataValue[] =>
  (fields ?? []).flatMap((field) => {
    const value = fieldText(additionalValue(values, field.key).value);
    return value === undefined || isInstruction(field) ? [] : [{ key: field.key, value }];
  });

/** The fields with what was entered, for records that carry them: no page may have shown what is stored there by now. */
export function withEnteredValues<Given extends Fields>(fields: Given, values: object) {
  initAdditionalDataValues(fields?.map(toDefinition), values);
  const entered = new Map(
    getReturnedOrderDataFields(fields, values).map(({ key, value }) => [key, value]),
  );
  return fields?.map((field) =>
    isInstruction(field) ? field : { ...field, value: entered.get(field.key) },
  );
}

export const isAskedAtFinish = ({ enterBeforeFinish }: OrderDataField) => !enterBeforeFinish;
/** What the end of this half wants to know. */
export const fieldsAtFinish = ({ orderDataFields, subOrderType }: Order, half = subOrderType) =>
  filterOrderDataFields(orderDataFields, half).filter(isAskedAtFinish);
/** What is entered before, from the order's menu. */
export const fieldsBeforeFinish = ({ orderDataFields, subOrderType }: Order) =>
  filterOrderDataFields(orderDataFields, subOrderType).filter((one) => !isAskedAtFinish(one));
