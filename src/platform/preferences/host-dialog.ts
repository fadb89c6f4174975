import { callbackAction, conditionalAction } from "../actions/actions.ts";
import { showToast } from "../actions/feedback.ts";
import { does } from "../actions/step.ts";
import { app } from "../app.ts";
import { closeDialog } from "../dialogs/navigation.ts";
import { confirmation } from "../dialogs/popovers.ts";
import type { DialogValues } from "../models/values.ts";
import { actionBar } from "../views/buttons.ts";
import { select } from "../views/choices.ts";
import { textInput } from "../views/inputs.ts";
import { scanInput } from "../views/scans.ts";
import { type DialogView, dialogView } from "../views/view.ts";
import { addressOf, type Host, keepHost, readHost, removeHost } from "./hosts.ts";

type HostValues = Partial<Host> & { code?: string };

/** A server that the user adds himself, by hand or from its QR code. He sees what a code says before it holds. */
export function HostDialog(
  values: DialogValues<HostValues>,
  { host }: { host?: Host },
): DialogView {
  const fill = ({ name, address, tenant, type, customer }: Partial<Host>) => {
    values.name.value = name;
    values.address.value = address;
    values.tenant.value = tenant;
    values.type.value = type;
    values.customer.value = customer;
  };
  if (host) fill(host);
  const customers = app.definition.customerTranslation().map((set) => set.customer);

  const read = conditionalAction([values.code], (code) => {
    const found = readHost(code ?? "");
    return found
      ? does(() => fill(found))
      : showToast({ message: "bxl.host.unreadable", type: "ERROR" });
  });
  const save = callbackAction(() => {
    const { name, address, tenant, type, customer } = values;
    keepHost(
      {
        name: name.value!,
        address: addressOf(address.value!)!,
        tenant: tenant.value,
        type: type.value,
        customer: customer.value,
      },
      host,
    );
    return closeDialog();
  });

  return dialogView({
    id: "host",
    header: { title: host ? "bxl.editServer" : "bxl.createHost" },
    content: [
      scanInput({ id: "host-code", label: "bxl.scanHostQr", data: values.code, action: read }),
      textInput({ id: "host-name", label: "bxl.hostName", data: values.name, required: true }),
      textInput({
        id: "host-address",
        label: "bxl.hostAddress",
        data: values.address,
        required: true,
        validate: (address) => !!addressOf(address),
      }),
      textInput({ id: "host-tenant", label: "bxl.hostTenant", data: values.tenant }),
      textInput({ id: "host-type", label: "bxl.hostType", data: values.type }),
      select<string>({
        id: "host-customer",
        label: "bxl.hostCustomer",
        items: customers,
        title: String,
        data: values.customer,
        hidden: !customers.length,
      }),
    ],
    footer: actionBar({
      id: "host-actionbar",
      actions: [
        !!host && {
          id: "delete-host",
          label: "bxl.delete",
          destructive: true,
          action: confirmation({
            title: "bxl.host.confirmDelete",
            message: host.name,
            confirmLabel: "bxl.delete",
            cancelLabel: "bxl.cancel",
            destructive: true,
            onSuccess: [does(() => removeHost(host)), closeDialog()],
          }),
        },
        {
          id: "save-host",
          label: "bxl.save",
          primary: true,
          useDialogValidation: true,
          action: save,
        },
      ],
    }),
  });
}
