/*
 * Lists whom one can write to and stores the messages that are sent. The text and the receiver are
 * checked first, so a refused message is not kept.
 */
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { findByCode, type Handlers, refuse } from "../desk.ts";

export const messages = {
  ResourceApi: {
    getMessageReceivers: (_, { terminal }) => terminal.messageReceivers,
    getDefaultMessage: (_, { terminal }) => ({ defaultMessages: terminal.catalogues.messages }),
    sendMessage({ sendMessageRequest: { receiver, message } }, { terminal, session }) {
      if (!message) refuse("A message needs a text");
      const { code } = findByCode(terminal.messageReceivers, receiver, "Receiver");
      // The sender is taken from the session, not from the request, so nobody can write in
      // another's name.
      terminal.messages.push({ from: session.person.userName, to: code, text: message });
    },
    getContacts: (_, { terminal }) => terminal.contacts,
  } satisfies Handlers<typeof ResourceApi>,
};
