import { asRelativeTime, compareTimes } from "#library/deliveries/presentation.ts";
import {
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  type IconSource,
  list,
  listItem,
  openDialog,
  requestModel,
  scanInput,
  searchField,
  type Tab,
  tabView,
} from "#platform";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { DeliveryDetailDialog } from "../delivery-detail-dialog.ts";
import {
  deliveryRow,
  deliveryTexts,
  GateTaskStep,
  openScannedDelivery,
  searchIn,
} from "../delivery-rows.ts";
import { DeliveryCreateDialog } from "./delivery-create-dialog.ts";

interface EntryExitValues {
  entryDeliveries?: Delivery[];
  exitDeliveries?: Delivery[];
  /** Both tabs share it. */
  delivery?: string | null;
  searchEntry?: string | null;
  searchExit?: string | null;
}

/** The trucks before the gate, and those that want to leave. */
export function EntryExitDeliveriesDialog(values: DialogValues<EntryExitValues>): DialogView {
  const { entryDeliveries, exitDeliveries, delivery, searchEntry, searchExit } = values;
  values.entryDeliveries = requestModel(DeliveryApi.getDeliveries({ entry: true }));
  values.exitDeliveries = requestModel(DeliveryApi.getDeliveries({ entry: false }));

  const open = (clientState: GateTaskStep) => (deliveryKey: string) =>
    openDialog({ dialog: DeliveryDetailDialog, parameter: { deliveryKey, clientState } });
  const scanField = (id: string, clientState: GateTaskStep) =>
    scanInput({
      id,
      label: "zib.scanBarcodeOfDelivery",
      data: delivery,
      focus: true,
      action: openScannedDelivery(delivery, open(clientState)),
    });

  const entry: Tab = {
    id: "entry-deliveries",
    title: "zib.delivery.entry",
    content: [
      scanField("entry-scan", GateTaskStep.ENTRY),
      searchField({ id: "delivery-entry-search", data: searchEntry }),
      list<Delivery>({
        id: "deliveries-entry-overview",
        data: bound([entryDeliveries], (all) => all?.filter(({ inPlant }) => !inPlant)),
        filter: searchIn(searchEntry, deliveryTexts),
        sort: compareTimes(({ plannedStart }) => plannedStart),
        noDataInfo: { title: "zib.noDeliveries" },
        listItem: (truck, index) =>
          listItem({
            ...deliveryRow(truck),
            timeInfo: asRelativeTime(truck.plannedStart),
            icon: depositIcon(truck, index),
            action: open(GateTaskStep.ENTRY)(truck.key),
          }),
      }),
    ],
  };
  const exit: Tab = {
    id: "exit-deliveries",
    title: "zib.delivery.exit",
    content: [
      scanField("exit-scan", GateTaskStep.EXIT),
      searchField({ id: "delivery-exit-search", data: searchExit }),
      list<Delivery>({
        id: "deliveries-exit-overview",
        data: bound([exitDeliveries], (all) => all?.filter(({ inPlant }) => inPlant)),
        filter: searchIn(searchExit, deliveryTexts),
        sort: compareTimes(({ plannedEnd }) => plannedEnd),
        noDataInfo: { title: "zib.noDeliveries" },
        listItem: (truck) =>
          listItem({
            ...deliveryRow(truck),
            timeInfo: asRelativeTime(truck.plannedEnd),
            action: open(GateTaskStep.EXIT)(truck.key),
          }),
      }),
    ],
  };

  return dialogView({
    id: "entry-exit-deliveries-dialog",
    header: {
      title: "zib.currentDeliveries",
      contextMenu: bound(
        [featureFlagModel(FeatureFlag.CREATEDELIVERYFORENTRYANDEXIT)],
        (createsDeliveries) =>
          createsDeliveries && {
            actions: [
              {
                id: "create-new-delivery",
                label: "zib.entry-exit-deliveries.context-menu.action.create-delivery",
                action: openDialog({ dialog: DeliveryCreateDialog }),
              },
            ],
          },
      ),
    },
    reads: [entryDeliveries, exitDeliveries],
    content: tabView({ id: "entry-exit", tabs: [entry, exit] }),
  });
}

/** Nothing where no deposit is asked for. */
const depositIcon = ({ depositPayed }: Delivery, index: number): IconSource =>
  depositPayed != null && {
    id: `deposit${index}`,
    glyph: "coin",
    color: depositPayed ? "green" : "red",
  };
