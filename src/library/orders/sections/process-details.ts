// What goes with an order: damages, holds, pictures, documents, check lists and the load. Each is a row that leads on.

import {
  type Action,
  type Control,
  hasAccessRight,
  type ListItemOptions,
  listItem,
  type Nothing,
  type RoleAccessItem,
  text,
  textLabel,
} from "#platform";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { Order, OrderDocument } from "#services/orders/orders.ts";
import type { LoadItem, LoadItemAnswer } from "#services/orders/transport-order-api.ts";
import type { Damage } from "#services/units/damages.ts";
import type { Hold } from "#services/units/handling-units.ts";
import { hasUnitDamages } from "./damages-and-holds.ts";
import { pdfDocuments } from "./documentation.ts";

/** What is known by now. A row whose records are still to come is left out. */
export interface ProcessRecords {
  rights: readonly RoleAccessItem[];
  handlingUnitDamages?: Damage[];
  holds?: Hold[];
  checkLists?: readonly CheckList[];
  orderDamages?: OrderDocument[];
  loaditemInformation?: LoadItemAnswer;
}
/** What follows a tap. A row for which there is nothing is left out, too. */
export type ProcessActions = Partial<
  Record<
    "damages" | "holds" | "pictures" | "checkLists" | "orderDamages" | "loadItems",
    Action | Nothing
  >
>;

const rowThatLeads = (
  action: Action | Nothing,
  applies: unknown,
  options: () => ListItemOptions,
): Control | Nothing => !!applies && !!action && listItem({ ...options(), action });

const countOf = <Item>(items: readonly Item[], test: (item: Item) => unknown) =>
  items.filter(test).length;

/** All that applies to the order, below a label. Documents open by themselves. */
export function processDetails(
  order: Order,
  records: ProcessRecords = { rights: [] },
  open: ProcessActions = {},
): readonly (Control | Nothing)[] {
  const { handlingUnitDamages: damages, holds, checkLists = [], loaditemInformation } = records;
  const holdsRight = (right: string) => hasAccessRight(records.rights, right);
  const pictureCount = picturesOf(order).length;
  const orderDamageCount = records.orderDamages?.length ?? 0;

  const rows = [
    rowThatLeads(
      open.damages,
      holdsRight("ZIB.DAMAGEINSPECTOR") && damages && hasUnitDamages(order),
      () => ({
        id: "process-detail-damages",
        title: "zib.damages",
        subTitle: text(
          "zib.UnreleasedReleasedDamages",
          countOf(damages!, ({ released }) => !released),
          countOf(damages!, ({ released }) => released),
        ),
      }),
    ),
    rowThatLeads(open.holds, holds && holdsRight("ZIB.HOLDINSPECTOR"), () => ({
      id: "process-details-holds",
      title: "zib.holds",
      subTitle: text(
        "zib.detail-order-dialog.process-details.released-unreleased-holds.subtitle",
        countOf(holds!, ({ released }) => !released),
        countOf(holds!, ({ released }) => released),
      ),
    })),
    rowThatLeads(open.pictures, pictureCount, () => ({
      id: "process-detail-pictures",
      title: "zib.photoGalery",
      subTitle: text(
        pictureCount > 1 ? "zib.photoAvailable.plural" : "zib.photoAvailable",
        pictureCount,
      ),
    })),
    ...pdfDocuments(order),
    rowThatLeads(open.checkLists, checkLists.length, () => ({
      id: "process-detail-order-check-lists",
      title: "zib.detail-order.process-detail.order-check-lists.title",
      subTitle: text(
        "zib.OpenClosedChecklists",
        countOf(checkLists, ({ checkListState }) => checkListState === "OPEN"),
        countOf(checkLists, ({ checkListState }) => ["PASSED", "FAILED"].includes(checkListState)),
      ),
    })),
    rowThatLeads(open.orderDamages, order.allowReportDamages, () => ({
      id: "process-detail-order-damages",
      title: text(
        orderDamageCount === 1
          ? "zib.process-detail.order-damages.title"
          : "zib.process-detail.order-damages.plural.title",
        orderDamageCount,
      ),
    })),
    rowThatLeads(
      open.loadItems,
      holdsRight("ZIB.ORDER_LOADITEMS") &&
        order.hasLoaditemInformation &&
        loaditemInformation?.loaditems,
      () => loadItemsRow(loaditemInformation!),
    ),
  ];
  return rows.some(Boolean)
    ? [textLabel({ id: "process-details-label", text: "zib.processDetails" }), ...rows]
    : [];
}

/** Photos of any kind of document. */
const picturesOf = ({ documentationDetails }: Order) =>
  (documentationDetails?.documents ?? [])
    .filter(({ documentationType }) => documentationType !== "PDF")
    .flatMap(({ contents }) => contents ?? []);

/** Every place of the load is confirmed or empty. An order without load items has nothing to check. */
export const areLoadItemsChecked = (
  information: { loaditems?: readonly ScannedLoadItem[] } | null | undefined,
): boolean =>
  !information?.loaditems?.some(
    ({ status, isUnsent }) => isUnsent || (status !== "CHECK_OK" && status !== "EMPTY"),
  );
/** What the user says of a place counts once the backend has checked it. */
export interface ScannedLoadItem extends LoadItem {
  isUnsent?: boolean;
}
const loadItemsRow = (information: LoadItemAnswer): ListItemOptions => ({
  id: "process-detail-loaditems",
  title: "zib.process-detail.loaditems.title",
  subTitle: text(
    "zib.process-detail.loaditems.subtitle",
    countOf(information.loaditems, ({ ident }) => ident),
    areLoadItemsChecked(information)
      ? "zib.loaditemStatus.check_ok"
      : "zib.loaditemStatus.unchecked",
  ),
  highlighted: true,
  highlightColor: areLoadItemsChecked(information) ? "green" : "red",
});
