import { creatingButton } from "#library/creating-button.ts";
import { asListed } from "#library/one-of-a-list.ts";
import { hasValue } from "#library/search.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  outputField,
  requestModel,
  row,
  text,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi, type StoragePosition } from "#services/master-data/master-data-api.ts";
import { PurchaseOrderApi, type PurchaseOrderItem } from "#services/parts/purchase-order-api.ts";
import { type DamageEntryValues, damageFields, saveWithPhotos } from "./damage-entry.ts";

/** What has still to come. */
export const openPurchaseQuantity = ({
  orderedQuantitySum,
  receivedQuantitySum,
}: PurchaseOrderItem): number => Math.max(0, orderedQuantitySum - receivedQuantitySum);

interface PurchaseItemDetailsValues extends DamageEntryValues {
  storagePositions?: { storagePositions: StoragePosition[] };
  /** What has come now. */
  actualOrderedQuantity?: number | null;
  storagePosition?: StoragePosition | null;
}
type Values = DialogValues<PurchaseItemDetailsValues>;

/** How many parts have come, where do they go, and which of them are damaged? */
export function PurchaseItemDetailsDialog(
  values: Values,
  {
    items,
    purchaseItem,
  }: { items: DataModel<PurchaseOrderItem[] | undefined>; purchaseItem: PurchaseOrderItem },
): DialogView {
  const { actualOrderedQuantity, storagePosition, damagedItemsQuantity } = values;
  const item = asListed(items, purchaseItem);
  values.storagePositions = requestModel(MasterDataApi.getStoragePositions({}));
  const positions = values.storagePositions.member("storagePositions");
  const hasDamages = bound([damagedItemsQuantity], (count) => !!count);
  const missing = bound([actualOrderedQuantity, storagePosition], (quantity, position) => {
    if (!hasValue(quantity)) return "zib.dialog.purchase-item-details.recieveQuantity.label";
    return !position && "zib.dialog.purchase-item-details.selectStoragePosition.label";
  });
  return dialogView({
    id: "purchase-item-details-dialog",
    header: { title: "zib.dialog.purchase-item-details.title", subTitle: purchaseItem.partNr },
    readonly: values.unanswered,
    reads: [items, ...[values.storagePositions, values.recieveDamageReasons].map(whileMissing)],
    content: [
      textLabel({ id: "quantity", text: "zib.quantity" }),
      row({
        content: [
          outputField({
            id: "ordered-quantity",
            label: "zib.dialog.purchase-item-details.orderedQuantity.label",
            value: bound([item], ({ orderedQuantitySum }) => orderedQuantitySum),
          }),
          outputField({
            id: "recieved-quantity",
            label: "zib.dialog.purchase-item-details..recievedQuantity.label",
            value: bound([item], ({ receivedQuantitySum }) => receivedQuantitySum),
          }),
        ],
      }),
      numberInput({
        id: "recieve-quantity",
        label: "zib.dialog.purchase-item-details.recieveQuantity.label",
        data: actualOrderedQuantity,
        min: 0,
        required: true,
      }),
      catalogueSelect<StoragePosition>({
        id: "select-storage-position",
        label: "zib.dialog.purchase-item-details.selectStoragePosition.label",
        items: positions,
        data: storagePosition,
        required: true,
      }),
      ...damageFields(values, {
        dialog: "purchase-item-details",
        storagePositions: positions,
        max: openPurchaseQuantity(purchaseItem),
        isRequired: hasDamages,
        isRemarkRequired: hasDamages,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "save-data",
          label: "zib.dialog.purchase-item-details.saveData.label",
          primary: true,
          isEnabled: bound([missing, item], (name, now) => isOpen(now) && !name),
          disabledDescription: bound([item], (now) =>
            isOpen(now) ? text("form.missing", missing) : text("parts.itemClosed", now.itemStatus),
          ),
          create: callbackAction(() => saveItem(values, purchaseItem)),
        }),
      ],
    }),
  });
}

const isOpen = ({ itemStatus }: PurchaseOrderItem) =>
  itemStatus === "ORDERED" || itemStatus === "REQUESTED";

const saveItem = (values: Values, { nr, partNr }: PurchaseOrderItem) =>
  saveWithPhotos(values, {
    about: partNr,
    key: nr,
    request: PurchaseOrderApi.editPurchaseItem({
      purchaseItemNr: nr,
      editPurchaseItemRequest: {
        actualorderedQuantitySum: values.actualOrderedQuantity.value!,
        storagePosition: values.storagePosition.value!.code,
        damagePosition: values.damagePosition.value?.code,
        damageReason: values.damageReason.value ?? undefined,
        damageCount: values.damagedItemsQuantity.value ?? undefined,
        remark: values.remarks.value ?? undefined,
      },
    }),
    numberIn: ({ purchaseItemDetailNr }) => purchaseItemDetailNr,
    upload: (purchaseItemDetailNr, photo) =>
      PurchaseOrderApi.uploadDamagePhotos({ purchaseItemDetailNr, photo: { photo } }),
    onDone: closeDialog(),
  });
