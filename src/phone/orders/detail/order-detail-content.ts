import { getTagBarRow } from "#library/orders/presentation.ts";
import type { DamagesAndHolds } from "#library/orders/sections/damages-and-holds.ts";
import { documentationDetails } from "#library/orders/sections/documentation.ts";
import { type OperationsValues, operationsProgress } from "#library/orders/sections/operations.ts";
import {
  orderQrCode,
  patientInfoBlock,
  refuelingBlock,
  transportDetailsBlock,
  vehicleSwapBlock,
} from "#library/orders/sections/order-blocks.ts";
import {
  additionalInfoRow,
  hidesBadges,
  orderDetailSections,
  orderFieldsRow,
  remarkField,
  startEndNameRow,
  subOrderBadgeRow,
} from "#library/orders/sections/order-fields.ts";
import { type ProcessActions, processDetails } from "#library/orders/sections/process-details.ts";
import { getTabs, hasRouteMap, type RouteMapValues } from "#library/orders/sections/route-map.ts";
import { handlingUnitInfoCard } from "#library/orders/sections/unit-details.ts";
import {
  type Action,
  bound,
  type Content,
  type Dialog,
  type DialogValues,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  type Nothing,
  openDialog,
  type Readable,
  roleAccessItemsModel,
} from "#platform";
import type { DocumentationType } from "#services/basics.ts";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { DocumentationField, Order } from "#services/orders/orders.ts";
import type { LoadItemAnswer } from "#services/orders/transport-order-api.ts";
import {
  DamageListDialog,
  LoadItemListDialog,
  OrderBarcodeDialog,
  OrderCheckListConfirmDialog,
  OrderCheckListsDialog,
  OrderDocumentationSignatureDialog,
  OrderPhotoDialog,
  VinHoldsDialog,
} from "../../openers.ts";
import { OrderDamageDialog } from "../documents/order-damage-dialog.ts";
import type { DocumentationParameters } from "../documents/order-documentation-dialogs.ts";
import { PhotoGalleryDialog } from "../documents/photo-gallery-dialog.ts";

/** What a dialog has to know about its order. What it does not load is not shown. */
export interface OrderContentValues extends OperationsValues, DamagesAndHolds, RouteMapValues {
  loaditemInformation?: LoadItemAnswer;
}
type Values = DialogValues<OrderContentValues>;

/** Everything about an order, for every dialog that shows one. */
export const orderDetailContent = (
  values: Values,
  shown: Readable<Order | undefined>,
  /** Its unit is what the user looks at, not his own work. */
  vinInformationView = false,
): Content =>
  bound(
    [
      shown,
      roleAccessItemsModel(),
      values.handlingUnitDamages,
      values.getHoldOfHandlingUnitResponse,
      values.loaditemInformation,
      values.orderDamages,
      globalValues.orderCheckLists,
      featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER"),
    ],
    (
      order,
      rights,
      handlingUnitDamages,
      holdsAnswer,
      loaditemInformation,
      orderDamages,
      allCheckLists,
      hidesTransportHeader,
    ) => {
      if (!order?.key) return [];
      const showsTags = !hasAccessRight(rights, "ZIB.ORDER_DETAIL_NO_TAGROW");
      const checkLists = allCheckLists?.[order.key] ?? [];
      const content = [
        showsTags && getTagBarRow(order, !hidesBadges(order) && !vinInformationView),
        operationsProgress(values),
        ...orderDetailSections(
          order,
          vinInformationView || showsTags ? orderFieldsRow : subOrderBadgeRow,
          startEndNameRow,
          additionalInfoRow,
          remarkField,
        ),
        handlingUnitInfoCard(order, rights),
        patientInfoBlock(order),
        transportDetailsBlock(order, hidesTransportHeader),
        refuelingBlock(order),
        vehicleSwapBlock(order),
        ...processDetails(
          order,
          {
            rights,
            handlingUnitDamages,
            holds: holdsAnswer?.holds,
            checkLists,
            orderDamages,
            loaditemInformation,
          },
          processActions(values, order, checkLists),
        ),
        ...documentationDetails(order, (field) => openDocumentation(order, field)),
        orderQrCode(order),
      ];
      return hasRouteMap(order) ? [getTabs(content, values)] : content;
    },
  );

const processActions = (
  { orderDamages, loaditemInformation }: Values,
  order: Order,
  checkLists: readonly CheckList[],
): ProcessActions => {
  const { handlingUnit, key: orderKey, nr: orderNr } = order;
  return {
    damages: openDialog({
      dialog: DamageListDialog,
      parameter: { vin: handlingUnit!, useCase: "ORDERHANDLING", orderKey },
    }),
    holds: handlingUnit && openDialog({ dialog: VinHoldsDialog, parameter: { handlingUnit } }),
    pictures: openDialog({
      dialog: PhotoGalleryDialog,
      transition: "modal",
      parameter: { documents: order.documentationDetails?.documents ?? [], orderNr },
    }),
    checkLists: openOrderCheckLists(checkLists, order),
    orderDamages: openDialog({
      dialog: OrderDamageDialog,
      parameter: { orderKey, orderDamages },
    }),
    loadItems: openDialog({
      dialog: LoadItemListDialog,
      parameter: { orderKey, loaditemInformations: loaditemInformation },
    }),
  };
};

/** One list opens at once. Under its `nr` the order's lists are saved, under its `key` they are kept. */
function openOrderCheckLists(checkLists: readonly CheckList[], { nr: orderKey, key }: Order) {
  const [checkList, ...others] = checkLists;
  return others.length
    ? openDialog({ dialog: OrderCheckListsDialog, parameter: { orderKey, key, checkLists } })
    : checkList &&
        openDialog({
          dialog: OrderCheckListConfirmDialog,
          parameter: { orderKey, key, checkList },
        });
}

const documentationDialogs: Partial<Record<DocumentationType, Dialog<DocumentationParameters>>> = {
  SIGNATUR: OrderDocumentationSignatureDialog,
  PHOTO: OrderPhotoDialog,
  TEXT: OrderBarcodeDialog,
};
function openDocumentation(
  order: Order,
  { documentationType: type }: DocumentationField,
): Action | Nothing {
  const dialog = documentationDialogs[type];
  return (
    dialog &&
    openDialog({
      dialog,
      transition: "modal",
      parameter: { order },
    })
  );
}
