// Units of any kind, as both builds show them. What is said here is the phone's own.

import { containerSearchForShipmentDialog } from "#library/containers/shipment-dialogs.ts";
import { orderRow } from "#library/orders/lists/order-rows.ts";
import { huInformationSearchDialog, type UnitPages } from "#library/yard/unit-dialogs.ts";
import { list, listItem, textLabel } from "#platform";

const pages: UnitPages = {
  section: ({ id, title, content }) =>
    title ? [textLabel({ id, text: title }), ...content] : content,
  unitRow: ({ name, customer, icon, open }) =>
    listItem({ id: "unit", title: name, subTitle: customer, icon, action: open }),
  orderList: (data) =>
    list({
      id: "open-order-list",
      data,
      noDataInfo: { title: "zib.order-list.nodatainfo.title" },
      listItem: (order) => orderRow(order),
    }),
};

export const HuInformationSearchDialog = huInformationSearchDialog(pages);
export const ContainerSearchForShipmentDialog = containerSearchForShipmentDialog(pages);
