// Units of any kind, as both builds show them. What is said here is the tablet's own.

import { containerSearchForShipmentDialog } from "#library/containers/shipment-dialogs.ts";
import { threeColumnOrderRow } from "#library/orders/lists/order-rows.ts";
import { huInformationSearchDialog, type UnitPages } from "#library/yard/unit-dialogs.ts";
import { list, threeColumnListItem, titledSection } from "#platform";

const pages: UnitPages = {
  section: (options) => [titledSection(options)],
  unitRow: ({ name, customer, icon, open }) =>
    threeColumnListItem({
      id: "unit",
      titleLeft: { text: name },
      subtitleLeft: { text: customer },
      titleIcon: icon,
      action: open,
    }),
  orderList: (data) =>
    list({
      id: "list",
      data,
      noDataInfo: { title: "zib.order-list.nodatainfo.title" },
      listItem: (order) => threeColumnOrderRow(order, { highlightColor: "dark-turquoise" }),
    }),
};

export const HuInformationSearchDialog = huInformationSearchDialog(pages);
export const ContainerSearchForShipmentDialog = containerSearchForShipmentDialog(pages);
