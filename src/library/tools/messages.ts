// Short messages to the office.
import {
  type Action,
  actionBar,
  bound,
  type Control,
  closeDialog,
  type Dialog,
  type DialogValues,
  dialogView,
  hasAccessRight,
  observe,
  openDialog,
  radioList,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  select,
  setDialogValue,
  showToast,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { formatDisplayName } from "../formatters.ts";

interface SendMessageValues extends CreatingValues {
  message?: string;
  messageReceivers?: CodeAndName[];
  selectedMessageReceiver?: CodeAndName;
  defaultMessageResponse?: { defaultMessages: string[] };
  selectedMessage?: string;
}

export interface SendMessageParameters {
  /** Written from a break or a wait: the user returns to it. */
  isAside?: boolean;
}
/** `followUp` leads the user back to his work once the message has been sent. */
export const sendMessageDialog =
  (followUp: Action): Dialog<SendMessageParameters> =>
  (values: DialogValues<SendMessageValues>, { isAside }) => {
    values.messageReceivers = requestModel(ResourceApi.getMessageReceivers({}));
    values.defaultMessageResponse = requestModel(ResourceApi.getDefaultMessage({}));
    observe([values.messageReceivers], (receivers) => {
      const [only, ...others] = receivers ?? [];
      return !others.length && setDialogValue(values.selectedMessageReceiver, only);
    });

    return dialogView({
      id: "send-message-dialog",
      header: { title: "zib.sendMessage.dialog.title" },
      reads: [whileMissing(values.messageReceivers), whileMissing(values.defaultMessageResponse)],
      readonly: values.unanswered,
      content: sendMessageContent(values),
      footer: actionBar({
        id: "send-message-actionbar",
        actions: [
          creatingButton(values, {
            id: "send-message-action",
            label: "zib.sendMessage.dialog.sendMessage.button",
            primary: true,
            isEnabled: values.message,
            useDialogValidation: true,
            create: sendMessageAction(values, isAside ? closeDialog() : followUp),
          }),
        ],
      }),
    });
  };

const messageReceiverControl = (values: DialogValues<SendMessageValues>): Control =>
  select<CodeAndName>({
    id: "message-receiver",
    label: "zib.sendMessage.dialog.receiver.label",
    items: values.messageReceivers,
    title: formatDisplayName,
    data: values.selectedMessageReceiver,
    required: true,
  });

function sendMessageContent(values: DialogValues<SendMessageValues>): Control[] {
  const messages = values.defaultMessageResponse.member("defaultMessages");
  const hasNone = bound([messages], (all) => !all?.length);
  return [
    messageReceiverControl(values),
    textInput({
      id: "message",
      label: "zib.sendMessage.dialog.freeMessage.label",
      data: values.message,
      required: true,
    }),
    textLabel({
      id: "default-message-select-header",
      text: "zib.sendMessage.dialog.selectmessage.header",
      hidden: hasNone,
    }),
    radioList<string>({
      id: "send-message-dialog-selectmessage",
      items: messages,
      title: (message) => message,
      data: values.selectedMessage,
      // Also when it is chosen again, after its text was changed.
      onSelect: (message) => setDialogValue(values.message, message),
      hidden: hasNone,
    }),
  ];
}

const sendMessageAction = (
  { message, selectedMessageReceiver }: DialogValues<SendMessageValues>,
  followUp: Action,
): Action =>
  runRequest({
    request: ResourceApi.sendMessage({
      sendMessageRequest: {
        receiver: selectedMessageReceiver.member("code"),
        message,
      },
    }),
    onSuccess: [followUp, showToast({ message: "zib.messageHasBeenSent" })],
  });

/** For the header of dialogs that have no menu to write from. Without the right there is none. */
export const sendMessageContextMenu = (dialog: Dialog<SendMessageParameters>) =>
  bound(
    [roleAccessItemsModel()],
    (rights) =>
      hasAccessRight(rights, "ZIB.SEND_MESSAGE") && {
        actions: [
          {
            id: "send-message",
            label: "zib.sendMessage.dialog.sendmessage.button",
            action: openDialog({ dialog, parameter: { isAside: true } }),
          },
        ],
      },
  );
