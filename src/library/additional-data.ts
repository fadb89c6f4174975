import {
  badge,
  type Control,
  checkbox,
  type DataModel,
  dateTimeInput,
  does,
  type InputOptions,
  modelOf,
  numberInput,
  outputField,
  row,
  type Step,
  select,
  textInput,
} from "#platform";
import type {
  AdditionalDataDefinition,
  AdditionalDataFieldType,
  AdditionalDataValue,
  CodeAndName,
} from "#services/basics.ts";
import { formatDisplayName } from "./formatters.ts";
import { splitIntoRows } from "./lists.ts";

// Fields that the backend describes and names. What is entered lives beside the values of the dialog, not
// among them: a field called "remark" must not overwrite the dialog's own.

/** What a field holds; a choice is the whole record. */
export type FieldValue = string | number | boolean | CodeAndName | CodeAndName[] | null | undefined;
interface Field {
  value: DataModel<FieldValue>;
  isValid: DataModel<boolean | undefined>;
  /** Where the value comes from as long as nobody has changed it. */
  preset?: { text?: string; value: FieldValue };
  definition?: AdditionalDataDefinition;
}
const forms = new WeakMap<object, Map<string, Field>>();

function fieldOf(values: object, key: string): Field {
  const form = forms.get(values) ?? new Map<string, Field>();
  forms.set(values, form);
  const field: Field = form.get(key) ?? {
    value: modelOf<FieldValue>(undefined),
    isValid: modelOf<boolean | undefined>(undefined),
  };
  form.set(key, field);
  return field;
}
/** What is entered under the backend's key, in the form of the dialog with these values. */
export const additionalValue = (values: object, key: string) => fieldOf(values, key).value;
/** Whether it may be sent; unset while no control shows it. */
export const additionalValidity = (values: object, key: string) => fieldOf(values, key).isValid;

const isMultiple = ({ selectionData }: AdditionalDataDefinition) =>
  selectionData?.selectionType === "MULTISELECT";

interface FieldKind {
  /** From the text that the backend sends. */
  read?(text: string, definition: AdditionalDataDefinition): FieldValue;
  control(options: InputOptions<never>, definition: AdditionalDataDefinition): Control;
}
const textField: FieldKind = { control: (options) => textInput(options as never) };
const kinds: Record<AdditionalDataFieldType, FieldKind> = {
  TEXT: textField,
  NUMBER: {
    read: (text) => (text.trim() ? Number(text) : undefined),
    control: (options) => numberInput(options as never),
  },
  DATE: { control: (options) => dateTimeInput(options as never) },
  BOOLEAN: {
    read: (text) => text.toLowerCase() === "true",
    control: (options) => checkbox(options as never),
  },
  SELECT: {
    read: (text, definition) => {
      const codes = isMultiple(definition) ? text.split(",") : [text];
      const chosen = (definition.items ?? []).filter(({ code }) => codes.includes(code));
      return isMultiple(definition) ? chosen : chosen[0];
    },
    control: (options, definition) =>
      select<CodeAndName>({
        ...(options as object),
        items: definition.items,
        title: formatDisplayName,
        multiple: isMultiple(definition),
      } as never),
  },
  BADGE: { control: ({ id, label, data }) => badge({ id, label, value: data as never }) },
};
const kindOf = ({ type }: AdditionalDataDefinition) => kinds[type ?? "TEXT"] ?? textField;

const readText = (text: string | undefined, definition: AdditionalDataDefinition): FieldValue =>
  text === undefined ? undefined : (kindOf(definition).read?.(text, definition) ?? text);

/** Takes over what the backend has stored, unless the user has entered something himself. */
function define(values: object, definition: AdditionalDataDefinition): Field {
  const field = fieldOf(values, definition.key);
  const { value, preset } = field;
  const text =
    definition.value ?? definition.selectionData?.selectedItems?.map(({ code }) => code).join(",");
  field.definition = definition;
  const isUntouched =
    value.value === undefined || fieldText(value.value) === fieldText(preset?.value);
  if (!preset || preset.text !== text) {
    field.preset = { text, value: readText(text, definition) };
    if (isUntouched) value.value = field.preset.value;
  }
  return field;
}
type Definitions = readonly AdditionalDataDefinition[] | null | undefined;

/** Prepares the fields. Definitions that arrive anew keep what was entered under the same key. */
export function initAdditionalDataValues(definitions: Definitions, values: object) {
  for (const definition of definitions ?? []) define(values, definition);
}

/** The control of one field; what can't be changed is not validated. */
export function fieldControl(
  values: object,
  definition: AdditionalDataDefinition,
  { id = definition.key, readOnly = false } = {},
): Control {
  const { value, isValid } = define(values, definition);
  const options = { id, label: definition.name, data: value as never };
  return kindOf(definition).control(
    readOnly
      ? { ...options, readonly: true }
      : { ...options, required: definition.mandatory, isValid },
    definition,
  );
}

/** Two in a row. */
export const detailFieldsLayout = (controls: readonly Control[]): Control[] =>
  splitIntoRows(controls, 2).map((content) => row({ content }));

/** One control for each field, with the field's key as id. */
export function additionalDataControls(
  values: object,
  definitions: Definitions,
  readOnly = false,
  twoColumns = false,
): Control[] {
  const controls = (definitions ?? []).map((one) => fieldControl(values, one, { readOnly }));
  return twoColumns ? detailFieldsLayout(controls) : controls;
}

/** What is stored, as plain lines. */
export const additionalDataOutputControls = (
  entries: readonly { key: string; name?: string; value?: string }[] | null | undefined,
): Control[] =>
  (entries ?? []).map(({ key, name, value }) =>
    outputField({ id: key, label: name ?? key, value }),
  );

/** Fills in the fields of the same keys; the others stay as they are. */
export function setAdditionalDataValues(
  entries: readonly AdditionalDataValue[] | null | undefined,
  values: object,
) {
  for (const { key, value } of entries ?? []) {
    const field = fieldOf(values, key);
    field.value.value = field.definition ? readText(value, field.definition) : value;
  }
}

/** What is stored with a record, in the fields that the backend describes. */
export function storedDataControls(
  values: object,
  definitions: Definitions,
  entries: readonly AdditionalDataValue[] | null | undefined,
  twoColumns = false,
): Control[] {
  initAdditionalDataValues(definitions, values);
  setAdditionalDataValues(entries, values);
  return additionalDataControls(values, definitions, true, twoColumns);
}

export const resetFormAction = (values: object, definitions: Definitions): Step =>
  does(() => {
    for (const { key } of definitions ?? []) additionalValue(values, key).value = undefined;
  });

/** A value as commands take it; nothing for a field without one. */
export function fieldText(value: FieldValue): string | undefined {
  if (Array.isArray(value)) return value.map(({ code }) => code).join(",") || undefined;
  return typeof value === "object" && value ? value.code : String(value ?? "") || undefined;
}
/** What the command takes. What is empty, 0 or not ticked is not sent. */
export const collectFields = (values: object, definitions: Definitions): AdditionalDataValue[] =>
  (definitions ?? []).flatMap(({ key }) => {
    const { value } = additionalValue(values, key);
    const text = value ? fieldText(value) : undefined;
    return text ? [{ key, value: text }] : [];
  });
