// The numbers of the goods in a cargo. Some may stand there twice, so that whatever is changed is the tapped entry itself.
import {
  type Action,
  actionBar,
  bound,
  type Control,
  type ControlOptions,
  callbackAction,
  checkbox,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  list,
  listItem,
  openDialog,
  scanInput,
  setDialogValue,
  type Tab,
  textInput,
} from "#platform";
import type { SerialNumber } from "#services/units/general-cargo-api.ts";

type SerialNumbers = DataModel<SerialNumber[] | undefined>;

/** `isEnabled`: whether they may still be changed. */
export const serialNumberTab = (
  numbers: SerialNumbers,
  isEnabled: ControlOptions["isEnabled"],
): Tab => ({
  id: "serial-number",
  title: "zib.serial-number.title",
  content: bound([numbers], (all) =>
    all?.length === 0
      ? emptyState({
          id: "no-serial-numbers-available",
          icon: { id: "clipboard-check-icon", glyph: "checklist" },
          title: "zib.no-serial-numbers-available.title",
          subTitle: "zib.no-serial-numbers-available.subtitle",
        })
      : list<SerialNumber>({
          id: "serial-number-list",
          data: numbers,
          listItem: (serialNumber) =>
            listItem({
              id: "serial-number",
              title: serialNumber.code,
              shortText: serialNumber.description,
              tags: [
                serialNumber.lead && {
                  id: "badge",
                  value: "zib.lead",
                  color: "dark-turquoise",
                },
              ],
              isEnabled,
              action: openDialog({
                dialog: EditSerialNumberDialog,
                transition: "modal",
                parameter: { serialNumber, serialNumberLists: numbers },
              }),
            }),
        }),
  ),
});
export const addSerialNumberBar = (
  numbers: SerialNumbers,
  isEnabled: ControlOptions["isEnabled"],
): Control =>
  actionBar({
    id: "add-serial-number-action-bar",
    actions: [
      {
        id: "add-serial-number",
        label: "zib.add-serial-nummber.label",
        isEnabled,
        action: openDialog({
          dialog: AddSerialNumberDialog,
          parameter: { receiveGeneralCargoDv: numbers },
        }),
      },
    ],
  });

interface Fields {
  code: DataModel<string | null | undefined>;
  description: DataModel<string | null | undefined>;
  lead: DataModel<boolean | null | undefined>;
}
const fieldControls = ({ code, description, lead }: Fields): Control[] => [
  scanInput({
    id: "serial-number-scan",
    instruction: "zib.serial-number-scan-item.instruction",
    label: "zib.serial-number-scan.label",
    data: code,
    keepScannedValue: true,
  }),
  textInput({
    id: "serial-number-description",
    label: "zib.serial-number-description.label",
    data: description,
  }),
  checkbox({ id: "checkbox", label: "zib.lead-number.label", data: lead }),
];
const entered = ({ code, description, lead }: Fields): SerialNumber => ({
  code: code.value ?? "",
  description: description.value ?? "",
  lead: !!lead.value,
});

/** Into the list as it is by then, without the entry that is replaced or deleted. */
const change = (numbers: SerialNumbers, old?: SerialNumber, added?: SerialNumber): Action => [
  setDialogValue(numbers, [
    ...(numbers.value ?? []).filter((one) => one !== old),
    ...(added ? [added] : []),
  ]),
  closeDialog({ closeModalSession: true }),
];

interface AddValues {
  scannedValue?: string | null;
  description?: string | null;
  lead?: boolean | null;
}
export function AddSerialNumberDialog(
  { scannedValue, description, lead }: DialogValues<AddValues>,
  { receiveGeneralCargoDv: numbers }: { receiveGeneralCargoDv: SerialNumbers },
): DialogView {
  const fields = { code: scannedValue, description, lead };
  return dialogView({
    id: "add-serial-number-dialog",
    header: { title: "zib.add-serial-number.dialog.title" },
    content: fieldControls(fields),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "save-buttons",
          label: "zib.save-buttons.label",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() => change(numbers, undefined, entered(fields))),
        },
      ],
    }),
  });
}

interface EditValues {
  newSerialNumberCode?: string | null;
  newSerialNumberDescription?: string | null;
  newSerialNumberLead?: boolean | null;
}
export function EditSerialNumberDialog(
  values: DialogValues<EditValues>,
  {
    serialNumber,
    serialNumberLists: numbers,
  }: { serialNumber: SerialNumber; serialNumberLists: SerialNumbers },
): DialogView {
  const fields = {
    code: values.newSerialNumberCode,
    description: values.newSerialNumberDescription,
    lead: values.newSerialNumberLead,
  };
  fields.code.value = serialNumber.code;
  fields.description.value = serialNumber.description;
  fields.lead.value = serialNumber.lead;
  return dialogView({
    id: "edit-serial-number-dialog",
    header: { title: "zib.edit-serial-number.dialog.title" },
    content: fieldControls(fields),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "delete-serial-number",
          label: "zib.delete-serial-number.label",
          destructive: true,
          action: callbackAction(() => change(numbers, serialNumber)),
        },
        {
          id: "save-serial-number",
          label: "zib.save-serial-number.label",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() => change(numbers, serialNumber, entered(fields))),
        },
      ],
    }),
  });
}
