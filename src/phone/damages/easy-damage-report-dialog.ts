import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { majorDamageMarkerIcon, minorDamageMarkerIcon } from "#library/damages/damage-row.ts";
import { displayVin, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import { isBlankText } from "#library/search.ts";
import {
  actionBar,
  bound,
  button,
  closeDialog,
  column,
  createWriteableCopy,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  type ImageMark,
  imageMarkerInput,
  type MarkerType,
  openDialog,
  roleAccessItemsModel,
  runRequest,
  segmentedButtons,
  setDialogValue,
  showToast,
  text,
  textInput,
  titleBlock,
  undoLastMarker,
  vinInput,
} from "#platform";
import { DamageApi } from "#services/units/damage-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import vehicleOutline from "../../assets/images/butterfly_easy.png";
import { type DamageScanValues, damageScan } from "./damage-scan.ts";

/** Which vehicle is damaged? For those who only mark where. */
export function EasyDamageScanVinDialog(values: DialogValues<DamageScanValues>): DialogView {
  const search = damageScan(values, (handlingUnit) =>
    openDialog({ dialog: EasyDamageReportDialog, parameter: { handlingUnit } }),
  );
  return dialogView({
    id: "easy-damage-scan-vin",
    header: { title: "zib.dialog.easyDamageScanVin.title" },
    content: vinInput({
      id: "vin",
      label: "zib.scanVehicle",
      data: values.vin,
      keepFocus: true,
      action: search,
    }),
  });
}

interface EasyDamageReportValues extends CreatingValues {
  damageType: MarkerType;
  /** The marks on the outline. */
  damage?: ImageMark[];
  damageComment?: string;
}

/** Small and large damages as marks on a vehicle's outline. */
export function EasyDamageReportDialog(
  values: DialogValues<EasyDamageReportValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): DialogView {
  const { damageType, damage, damageComment, unanswered } = values;
  damageType.value = "CIRCLE";
  const save = runRequest({
    request: DamageApi.saveEasyDamage({
      key: handlingUnit.key,
      damage: { damagePicture: damage, comment: damageComment },
    }),
    onSuccess: [
      closeDialog(),
      showToast({ message: text("zib.damagesSaved", displayVin(handlingUnit)) }),
    ],
  });
  const isOpen = bound([unanswered], (sent) => !sent);
  return dialogView({
    id: "easy-damage-report-dialog",
    header: {
      title: "zib.dialog.easyDamageReport.title",
      right: button(
        creatingButton(values, {
          id: "save-easy-damage",
          label: "zib.save",
          primary: true,
          isEnabled: bound(
            [damage, damageComment],
            (marks, comment) => !!marks?.length || !isBlankText(comment),
          ),
          create: save,
        }),
      ),
    },
    readonly: unanswered,
    content: column({
      fullsize: true,
      content: [
        titleBlock({
          id: "hu-information",
          identifier: displayVin(handlingUnit),
          title: bound([roleAccessItemsModel()], (rights) =>
            formatMakeAndModel(handlingUnit, rights),
          ),
          subTitle: formatDisplayName(handlingUnit.color),
        }),
        segmentedButtons<MarkerType>({
          id: "type",
          buttons: [
            { value: "CIRCLE", title: "zib.minorDamage", icon: minorDamageMarkerIcon },
            { value: "TRIANGLE", title: "zib.majorDamage", icon: majorDamageMarkerIcon },
          ],
          data: damageType,
        }),
        imageMarkerInput({
          id: "butterfly",
          image: vehicleOutline,
          data: damage,
          markerType: damageType,
          size: 24,
        }),
      ],
    }),
    footer: actionBar({
      id: "easy-damage-report-actions",
      actions: [
        {
          id: "add-comment",
          label: "zib.comment",
          isEnabled: isOpen,
          action: openDialog({
            dialog: EasyDamageCommentDialog,
            transition: "forward",
            parameter: { handlingUnit, comment: damageComment },
          }),
        },
        {
          id: "undo-last",
          label: "zib.undoLast",
          isEnabled: bound([damage, isOpen], (marks, canChange) => marks && canChange),
          action: undoLastMarker(),
        },
      ],
    }),
  });
}

/** A few words besides the marks. The report learns of them with "save". */
export function EasyDamageCommentDialog(
  values: DialogValues<{ comment?: string }>,
  { handlingUnit, comment }: { handlingUnit: HandlingUnit; comment: DataModel<string | undefined> },
): DialogView {
  values.comment = createWriteableCopy(comment);
  return dialogView({
    id: "easy-damage-comment-dialog",
    header: {
      title: formatDisplayName(handlingUnit),
      right: button({
        id: "save-easy-damage-comment",
        label: "zib.save",
        primary: true,
        action: [setDialogValue(comment, values.comment), closeDialog()],
      }),
    },
    content: textInput({
      id: "damage-comment",
      label: "zib.damageComment",
      data: values.comment,
      rows: 2,
    }),
  });
}
