// Whom a user may call, and any other number.
import {
  actionBar,
  actionListItem,
  bound,
  type Control,
  callNumber,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  requestModel,
  searchField,
  stickyTopLayout,
  tabView,
  textInput,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { Contact } from "#services/resources/resources.ts";
import { matchesSearch } from "../search.ts";

interface CallContactValues {
  selectedTab?: string;
  search?: string;
  contacts?: Contact[];
  phoneNumber?: string;
  isNumber?: boolean;
}

const isDialable = (number: string | undefined) => /\d/.test(number ?? "");

export function CallContactDialog(values: DialogValues<CallContactValues>): DialogView {
  values.contacts = requestModel(ResourceApi.getContacts({}));
  return dialogView({
    id: "call-contact-dialog",
    header: { title: "zib.call-contact-dialog.title" },
    reads: [values.contacts],
    content: tabView({
      selectedTab: values.selectedTab,
      tabs: [
        {
          id: "contact-list-tab",
          title: "zib.call-contact-dialog.contact-list-tab.label",
          content: contactListContent(values),
        },
        {
          id: "phone-tab",
          title: "zib.call-contact-dialog.tab-phone.label",
          content: textInput({
            id: "phone-number",
            type: "phone",
            label: "zib.call-contact-dialog.phone-number.label",
            data: values.phoneNumber,
            required: true,
            validate: (typed) => isDialable(typed) && !/\p{L}/u.test(typed),
            isValid: values.isNumber,
          }),
        },
      ],
    }),
    footer: bound(
      [values.selectedTab],
      (tab) =>
        tab === "phone-tab" &&
        actionBar({
          id: "action-bar",
          actions: [
            {
              id: "call-phone-number",
              label: "zib.call-contact-dialog.button.label",
              primary: true,
              isEnabled: values.isNumber,
              action: callNumber(values.phoneNumber),
            },
          ],
        }),
    ),
  });
}

const contactListContent = ({ search, contacts }: DialogValues<CallContactValues>): Control =>
  stickyTopLayout({
    fixedContentTop: searchField({ id: "contact-list-search", data: search }),
    content: list<Contact>({
      id: "contact-list",
      data: contacts,
      filter: bound([search], (text) => (contact: Contact) => matchesContactSearch(text, contact)),
      groupBy: ({ contactType }) => contactType,
      groupTitle: contactTypeTitle,
      listItem: ({ contactName, contactDescription, contactPhone }, index) =>
        actionListItem({
          title: contactName,
          description: contactDescription,
          actions: [
            isDialable(contactPhone) && {
              id: `call-${index}`,
              icon: "call",
              label: "zib.call-contact-dialog.button.label",
              action: callNumber(contactPhone),
            },
          ],
        }),
    }),
  });

const matchesContactSearch = (
  text: string | undefined,
  { contactName, contactDescription, contactPhone }: Contact,
) => matchesSearch(text, contactName, contactDescription, contactPhone);

const titles = new Map([
  ["BASEDATA", "zib.call-contact-dialog.contact-list-tab.basedata-contacts"],
  ["RESOURCE", "zib.call-contact-dialog.contact-list-tab.resource-contacts"],
]);
/** The backend may have further kinds, with names of their own. */
const contactTypeTitle = (type: string) => titles.get(type) ?? type;
