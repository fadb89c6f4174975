import {
  bound,
  type Control,
  type DataModel,
  type DialogView,
  dialogView,
  infoChips,
  list,
  openDialog,
  outputField,
  type PositionInfo,
  panel,
  paragraph,
  row,
  stickyTopLayout,
  text,
} from "#platform";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import {
  deliveryRelevantTimeText,
  deliveryStateIcon,
  type LoadingSites,
  placeOnBoard,
} from "./board.ts";
import { DeliveryDetailDialog } from "./delivery-detail-dialog.ts";

interface PositionOverviewParameters {
  deliveries: DataModel<Delivery[] | undefined>;
  loadingSites: LoadingSites;
  positionInfo: PositionInfo;
  slot?: string | number;
}

/** The trucks that share one slot, as they stand now. */
export function PositionOverviewDialog(
  _: object,
  { deliveries, loadingSites, positionInfo, slot }: PositionOverviewParameters,
): DialogView {
  const { group, code } = positionInfo;
  return dialogView({
    id: "position-overview-dialog",
    header: { title: "zib.DeliveryOverviewDetail.title" },
    reads: [deliveries],
    content: stickyTopLayout({
      fixedContentTop: [
        paragraph({
          id: "position-info-title",
          text: "zib.DeliveryOverviewDetail.overbooking",
        }),
        paragraph({
          id: "position-info-sub-title",
          text: text("zib.DeliveryOverviewDetail.positionGroupHeader", group, code, slot),
        }),
      ],
      content: list<Delivery>({
        id: "delivery-list",
        data: bound([deliveries], (all) =>
          all?.filter((delivery) => {
            const place = placeOnBoard(delivery);
            return place.positionCode === code && place.slot === slot;
          }),
        ),
        listItem: (delivery) => deliveryCard(delivery, loadingSites),
      }),
    }),
  });
}

const deliveryCard = (delivery: Delivery, loadingSites: LoadingSites): Control => {
  const { key, licensePlate, nextPosition, carrier, referenceNumber } = delivery;
  return panel({
    id: "delivery-card",
    header: { title: key, color: "dark-turquoise" },
    action: openDialog({
      dialog: DeliveryDetailDialog,
      parameter: { deliveryKey: key, loadingSites },
    }),
    content: row({
      align: "center",
      content: [
        infoChips({
          chips: [
            {
              title: licensePlate,
              subtitle: deliveryRelevantTimeText(delivery),
              icon: deliveryStateIcon(delivery),
            },
          ],
        }),
        field("delivery-transport-id", "zib.DeliveryOverviewDetail.delivery", key),
        field("delivery-next-position", "zib.DeliveryOverviewDetail.nextPosition", nextPosition),
        field("delivery-carrier", "zib.DeliveryOverviewDetail.carrier", carrier),
        field("delivery-reference-number", "zib.DeliveryOverviewDetail.reference", referenceNumber),
      ],
    }),
  });
};
const field = (id: string, label: string, value: string | undefined): Control =>
  outputField({ id, label, value });
