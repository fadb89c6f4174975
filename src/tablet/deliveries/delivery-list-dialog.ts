import {
  asRelativeTime,
  byDisplayOrder,
  compareDeliveries,
  deliveryStateColor,
  dueTimeOf,
  loadingSiteName,
} from "#library/deliveries/presentation.ts";
import {
  type Action,
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  list,
  openDialog,
  requestModel,
  threeColumnListItem,
  whileMissing,
} from "#platform";
import type {
  Delivery,
  LoadingSite,
  TabletDeliveryListRow,
} from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { deliveryRelevantTimeText, logoutHeaderButton, switchToOverview, titles } from "./board.ts";
import { DeliveryDetailDialog } from "./delivery-detail-dialog.ts";

interface DeliveryListValues {
  loadingSites?: LoadingSite[];
  deliveries?: Delivery[];
  /** As the backend has laid them out. */
  deliveryList: TabletDeliveryListRow[];
}
type Values = DialogValues<DeliveryListValues>;

/** The deliveries of the loading sites, one below the other. */
export function DeliveryListDialog(values: Values): DialogView {
  const isLaidOut = featureFlagModel(FeatureFlag.DELIVERYLIST);
  values.loadingSites = requestModel(DeliveryApi.getLoadingSites({}));
  values.deliveries = requestModel(
    DeliveryApi.getDeliveries(
      { restrictedPosition: true, showUncompletedLoadingActionsOnly: false },
      300,
    ),
    { dependsOn: [isLaidOut], loadDataCondition: (laidOut) => !laidOut },
  );
  values.deliveryList = requestModel(
    DeliveryApi.getTabletDeliveryList({ restrictedPosition: true }, 300),
    { dependsOn: [isLaidOut], loadDataCondition: (laidOut) => laidOut, fallbackValue: [] },
  );
  const { deliveries, deliveryList } = values;
  return dialogView({
    id: "delivery-list",
    disableMenu: true,
    header: {
      title: titles.list,
      left: bound([globalValues.reloadInfo], (reloadInfo) => switchToOverview({ reloadInfo })),
      right: logoutHeaderButton(),
    },
    reads: [deliveries, deliveryList, whileMissing(values.loadingSites)],
    content: bound([isLaidOut], (laidOut) =>
      laidOut ? laidOutList(values) : deliveriesList(values),
    ),
  });
}

const openDelivery = ({ loadingSites }: Values, { key }: { key: string }): Action =>
  openDialog({ dialog: DeliveryDetailDialog, parameter: { deliveryKey: key, loadingSites } });

const deliveriesList = (values: Values): Control =>
  list<Delivery>({
    id: "deliveries",
    data: values.deliveries,
    sort: compareDeliveries(dueTimeOf),
    listItem: (delivery) =>
      threeColumnListItem({
        id: "delivery",
        titleLeft: { text: delivery.licensePlate },
        titleCenter: {
          id: `state-${delivery.deliveryState}`,
          value: `DeliveryState.${delivery.deliveryState}`,
          color: deliveryStateColor(delivery),
        },
        titleRight: { text: deliveryRelevantTimeText(delivery), monospace: true },
        subtitleLeft: { text: delivery.carrier },
        subtitleCenter: {
          text: bound([values.loadingSites], (sites) => whereabouts(delivery, sites)),
        },
        subtitleRight: { text: delivery.supplier },
        action: openDelivery(values, delivery),
      }),
  });

/** Where the truck stands; of one that was called, from where to where it goes. */
function whereabouts(
  { deliveryState, currentPosition = "", nextPosition = "" }: Delivery,
  sites: LoadingSite[] | undefined,
): string {
  switch (deliveryState) {
    case "CALLED":
      return `${currentPosition} → ${nextPosition}`;
    case "ATPOSITION":
    case "ACTIONINPROGRESS":
    case "ACTIONFINISHED":
      return loadingSiteName(currentPosition, sites);
    default:
      return "";
  }
}

const laidOutList = (values: Values): Control =>
  list<TabletDeliveryListRow>({
    id: "deliveries",
    data: values.deliveryList,
    sort: byDisplayOrder,
    listItem: (row) =>
      threeColumnListItem({
        id: "delivery",
        titleLeft: { text: row.titleLeft },
        titleCenter: row.titleCenter,
        titleRight: { text: asRelativeTime(row.titleRight), monospace: true },
        subtitleLeft: { text: row.subtitleLeft },
        subtitleCenter: { text: row.subtitleCenter },
        subtitleRight: { text: row.subtitleRight },
        action: openDelivery(values, row),
      }),
  });
