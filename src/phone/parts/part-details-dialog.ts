import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  openDialog,
  outputField,
  requestModel,
  row,
  runRequest,
  scanInput,
  setDialogValue,
  text,
  textLabel,
  whileMissing,
} from "#platform";
import { MasterDataApi, type StoragePosition } from "#services/master-data/master-data-api.ts";
import { PurchaseOrderApi, type StoragePart } from "#services/parts/purchase-order-api.ts";
import { PartsReportDamageDialog } from "./parts-report-damage-dialog.ts";

interface PartDetailsValues extends CreatingValues {
  partResponse: { part: StoragePart };
  storagePositions?: { storagePositions: StoragePosition[] };
  /** How many are moved, from where to where. */
  partQuantity?: number | null;
  currentStoragePosition?: StoragePosition | null;
  newStoragePosition?: string | null;
}
type Values = DialogValues<PartDetailsValues>;

/** Where a part lies; some of it can be moved to another position. */
export function PartDetailsDialog(
  values: Values,
  { partNr, part: found }: { partNr: string; part: StoragePart },
): DialogView {
  const { partResponse, currentStoragePosition, newStoragePosition, unanswered } = values;
  values.partResponse = requestModel(PurchaseOrderApi.getStoragePart({ partNo: partNr }), {
    fallbackValue: { part: found },
    isKnown: true,
  });
  const part = partResponse.member("part");
  values.storagePositions = requestModel(MasterDataApi.getStoragePositions({}));
  const positions = values.storagePositions.member("storagePositions");
  const missing = bound([currentStoragePosition, newStoragePosition], (from, to) => {
    if (!from) return "zib.dialog.part-details.selectStoragePosition.label";
    return !to && "zib.dialog.part-details.part-storage.part.scan.label";
  });
  return dialogView({
    id: "part-details-dialog",
    header: {
      title: partNr,
      contextMenu: {
        title: "zib.dialog.part-details.context-menu.title",
        actions: [
          {
            id: "confirm",
            label: "zib.dialog.part-details.context-menu.action.label",
            primary: true,
            // After another command nobody could tell whether the same move is asked for again.
            isEnabled: bound([unanswered], (sent) => !sent),
            action: openDialog({
              dialog: PartsReportDamageDialog,
              parameter: { partNr, storagePositions: positions },
            }),
          },
        ],
      },
    },
    reads: [partResponse, whileMissing(values.storagePositions)],
    readonly: unanswered,
    content: [
      row({
        content: [
          outputField({
            id: "quantity",
            label: "zib.dialog.part-details.quantity.label",
            value: part.member("quantity"),
          }),
          outputField({
            id: "storage-positions",
            label: "zib.dialog.part-details.storage-positions.label",
            value: bound([part], (now) =>
              now?.storagePositions?.map(({ position }) => position).join(","),
            ),
          }),
        ],
      }),
      textLabel({ id: "storage", text: "zib.dialog.part-details.storage.label" }),
      numberInput({
        id: "new-quantity",
        label: "zib.dialog.part-details.move-quantity.label",
        data: values.partQuantity,
        min: 0,
      }),
      catalogueSelect<StoragePosition>({
        id: "select-storage-position",
        label: "zib.dialog.part-details.selectStoragePosition.label",
        items: positions,
        data: currentStoragePosition,
        required: true,
      }),
      outputField({
        id: "part-quanity-storage-position",
        label: "zib.dialog.part-details.quantityAtSelectedPosition.label",
        value: bound([part, currentStoragePosition], quantityAt),
      }),
      scanInput({
        id: "part-scan",
        label: "zib.dialog.part-details.part-storage.part.scan.label",
        data: newStoragePosition,
        // What stands there is where the parts go.
        keepScannedValue: true,
      }),
    ],
    footer: actionBar({
      id: "storeParts-action-bar",
      actions: [
        creatingButton(values, {
          id: "store-parts",
          label: "zib.dialog.part-details.store-parts.action.label",
          primary: true,
          isEnabled: bound([missing], (name) => !name),
          disabledDescription: text("form.missing", missing),
          create: callbackAction(() => moveParts(values, partNr)),
        }),
      ],
    }),
  });
}

const quantityAt = (
  part: StoragePart | undefined,
  chosen: StoragePosition | null | undefined,
): number | undefined =>
  part?.storagePositions?.find(({ position }) => position === chosen?.code)?.quantity;

/** The target is gone as soon as the parts are there, whatever becomes of the reading that follows. */
const moveParts = (values: Values, partNr: string) =>
  runRequest({
    request: PurchaseOrderApi.changePartsStoragePosition({
      partNo: partNr,
      changeStoragePositionRequest: {
        currentStoragePosition: values.currentStoragePosition.value!.code,
        newStoragePosition: values.newStoragePosition.value!,
        quantity: values.partQuantity.value ?? undefined,
      },
    }),
    onSuccess: setDialogValue(values.newStoragePosition, undefined),
  });
