import { creatingButton } from "#library/creating-button.ts";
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
  showToast,
  text,
  whileMissing,
} from "#platform";
import type { StoragePosition } from "#services/master-data/master-data-api.ts";
import { PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import { type DamageEntryValues, damageFields, saveWithPhotos } from "./damage-entry.ts";

interface PartsReportDamageValues extends DamageEntryValues {
  /** Where the damaged parts lie. */
  position?: StoragePosition | null;
}
type Values = DialogValues<PartsReportDamageValues>;
interface PartsReportDamageParameters {
  partNr: string;
  storagePositions: DataModel<StoragePosition[] | undefined>;
}

const textOf = <Name extends string>(name: Name) =>
  `zib.dialog.parts-report-damage.${name}.label` as const;

/** Parts in stock are damaged: they go to where such parts are disposed of. */
export function PartsReportDamageDialog(
  values: Values,
  { partNr, storagePositions }: PartsReportDamageParameters,
): DialogView {
  const { position, damagedItemsQuantity, damagePosition, damageReason } = values;
  const missing = bound(
    [position, damagedItemsQuantity, damagePosition, damageReason],
    (from, quantity, to, reason) => {
      if (!from) return textOf("selectPosition");
      if (!hasValue(quantity)) return textOf("damagedItemsQuantity");
      if (!to) return textOf("selectDamagePosition");
      return !reason && textOf("selectDamageReason");
    },
  );
  return dialogView({
    id: "parts-report-damage-dialog",
    header: { title: "zib.dialog.parts-report-damage.title", subTitle: partNr },
    readonly: values.unanswered,
    reads: [storagePositions, values.recieveDamageReasons].map(whileMissing),
    content: [
      catalogueSelect<StoragePosition>({
        id: "select-position",
        label: textOf("selectPosition"),
        items: storagePositions,
        data: position,
        required: true,
      }),
      ...damageFields(values, {
        dialog: "parts-report-damage",
        storagePositions,
        isQuantityRequired: true,
        isRequired: true,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "report-damage",
          label: textOf("reportDamage.action"),
          primary: true,
          isEnabled: bound([missing], (name) => !name),
          disabledDescription: text("form.missing", missing),
          create: callbackAction(() => reportDamage(values, partNr)),
        }),
      ],
    }),
  });
}

const reportDamage = (values: Values, partNr: string) =>
  saveWithPhotos(values, {
    about: partNr,
    request: PurchaseOrderApi.reportPartsDamage({
      partNo: partNr,
      partsDamageRequest: {
        storagePosition: values.position.value!.code,
        damagePosition: values.damagePosition.value!.code,
        damageReason: values.damageReason.value!,
        damageCount: values.damagedItemsQuantity.value!,
        remark: values.remarks.value ?? undefined,
      },
    }),
    numberIn: ({ reportedDamageNo }) => reportedDamageNo,
    upload: (reportedDamageNo, photo) =>
      PurchaseOrderApi.uploadPartsDamagePhotos({ reportedDamageNo, photo: { photo } }),
    onDone: [
      closeDialog(),
      showToast({ message: "zib.dialog.parts-report-damage.reportDamage.message" }),
    ],
  });
