import {
  asRelativeTime,
  byDisplayOrder,
  compareDeliveries,
  minutesLeft,
} from "#library/deliveries/presentation.ts";
import { getColor, getIcon } from "#library/icons.ts";
import {
  type Action,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  type Icon,
  type IconSource,
  list,
  listItem,
  type Nothing,
  openDialog,
  requestModel,
  scanInput,
  searchField,
} from "#platform";
import type { Delivery, DeliveryListEntry } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { DeliveryDetailDialog } from "./delivery-detail-dialog.ts";
import {
  deliveryRow,
  deliveryTexts,
  GateTaskStep,
  openScannedDelivery,
  searchIn,
} from "./delivery-rows.ts";
import { deliveryRelevantTime, getRelevantTime } from "./presentation.ts";

interface CurrentDeliveriesValues {
  deliveries?: Delivery[];
  /** As the backend has laid them out. */
  deliveryList: DeliveryListEntry[];
  deliveryKey?: string | null;
  search?: string | null;
}
type Values = DialogValues<CurrentDeliveriesValues>;

/** The trucks that concern the user: first those of his own working areas. */
export function CurrentDeliveriesDialog(values: Values): DialogView {
  const isLaidOut = featureFlagModel(FeatureFlag.DELIVERYLIST);
  values.deliveries = requestModel(DeliveryApi.getDeliveries({}), {
    dependsOn: [isLaidOut],
    loadDataCondition: (laidOut) => !laidOut,
  });
  values.deliveryList = requestModel(DeliveryApi.getPhoneDeliveryList({}, 300), {
    dependsOn: [isLaidOut],
    loadDataCondition: (laidOut) => laidOut,
    fallbackValue: [],
  });
  const { deliveries, deliveryList, deliveryKey, search } = values;

  return dialogView({
    id: "current-deliveries-dialog",
    header: { title: "zib.currentDeliveries" },
    // Only the one that is shown has something to load.
    reads: [deliveries, deliveryList],
    content: bound([isLaidOut], (laidOut) => [
      scanInput({
        id: "scan-delivery",
        label: "zib.scanBarcodeOfDelivery",
        data: deliveryKey,
        focus: true,
        action: openScannedDelivery(deliveryKey, openDelivery),
      }),
      searchField({ id: "delivery-search", data: search }),
      laidOut ? laidOutList(values) : deliveriesList(values),
    ]),
  });
}

// ---- Opening

const openDelivery = (deliveryKey: string): Action =>
  conditionalAction(
    [
      featureFlagModel(FeatureFlag.DELVIERYCHECKLISTS),
      featureFlagModel(FeatureFlag.DELIVERYRESOURCEACTIONS),
    ],
    (deliveryUseCheckLists, showResourceActions) =>
      openDialog({
        dialog: DeliveryDetailDialog,
        parameter: {
          deliveryKey,
          clientState: GateTaskStep.ACTIONHANDLING,
          deliveryUseCheckLists,
          showResourceActions,
        },
      }),
  );

// ---- The lists

const rowsByArea = {
  id: "deliveries-overview",
  groupBy: ({ atMyWorkingArea }: { atMyWorkingArea?: boolean }) =>
    atMyWorkingArea ? "zib.deliveriesToMyWoringArea" : "zib.deliveriesToOtherPositions",
  groupOrder: ["zib.deliveriesToMyWoringArea"],
  noDataInfo: { title: "zib.noDeliveries" },
};

const deliveriesList = (values: Values): Control =>
  list<Delivery>({
    ...rowsByArea,
    data: values.deliveries,
    filter: searchIn(values.search, deliveryTexts),
    sort: compareDeliveries(getRelevantTime),
    listItem: (delivery, index) =>
      listItem({
        ...deliveryRow(delivery),
        timeInfo: deliveryRelevantTime(delivery),
        icon: urgency(delivery, index),
        action: openDelivery(delivery.key),
      }),
  });

/** That it is late, where the backend wants that to be shown; else how urgent it is. */
const urgency = (delivery: Delivery, index: number): IconSource =>
  bound(
    [featureFlagModel(FeatureFlag.DELIVERYOVERVIEWSHOWACTIONDELAY), minutesLeft(delivery)],
    (showsDelay, left): Icon | Nothing => {
      const { priority } = delivery;
      if (showsDelay)
        return left < 0 && { id: `action-duration${index}`, glyph: "clock", color: "red" };
      return (
        !!priority && {
          id: `prio${index}`,
          glyph: getIcon("Priority", priority),
          color: getColor("Priority", priority),
        }
      );
    },
  );

const laidOutList = (values: Values): Control =>
  list<DeliveryListEntry>({
    ...rowsByArea,
    data: values.deliveryList,
    filter: searchIn(values.search, ({ filters }) => filters),
    sort: byDisplayOrder,
    listItem: ({ key, identifier, timeInfo, title, subTitle, shortText, longText, tags, icon }) =>
      listItem({
        id: "delivery",
        identifier,
        timeInfo: asRelativeTime(timeInfo),
        title,
        subTitle,
        shortText,
        longText,
        tags,
        icon: icon?.enumName &&
          icon.enumValue && {
            id: icon.id,
            glyph: getIcon(icon.enumName, icon.enumValue),
            color: getColor(icon.enumName, icon.enumValue),
          },
        action: openDelivery(key),
      }),
  });
