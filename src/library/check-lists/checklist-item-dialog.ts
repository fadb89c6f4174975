import {
  type Action,
  actionBar,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  photoCapture,
  runRequest,
  textArea,
  textInput,
  whileMissing,
} from "#platform";
import type { CheckListItem } from "#services/orders/check-lists.ts";
import { type ItemPhotosValues, putItemPhotos, storedItemPhotos } from "./item-photos.ts";

interface ItemValues extends ItemPhotosValues {
  remark?: string | null;
  numericRemark?: number | null;
  selectedCheckPlanItemResult?: string | null;
}

/** Remark, result and photos of one point of a check list. */
export function ChecklistItemDialog(
  values: DialogValues<ItemValues>,
  {
    checkListItem: item,
    checkListNr,
    save,
    goBack,
  }: {
    checkListItem: CheckListItem;
    checkListNr: number;
    save: (told: Partial<CheckListItem>) => Action;
    goBack: Action;
  },
): DialogView {
  const { remark, numericRemark, selectedCheckPlanItemResult: result } = values;
  const { storedPhotos, additionalPictures: photos } = values;
  const place = { checkListNr, checkListItemNr: item.nr };
  remark.value = item.remark;
  numericRemark.value = item.numericRemark;
  result.value = item.checkPlanItemResult;

  const stored = storedItemPhotos(values, place);
  const savePhotos = conditionalAction([storedPhotos, photos], (_, taken) => [
    runRequest({ request: putItemPhotos(place, taken) }),
    goBack,
  ]);

  return dialogView({
    id: "checklist-item-photos-dialog",
    header: { title: "zib.checklist-item.title", subTitle: item.name },
    reads: [whileMissing(storedPhotos)],
    content: [
      item.useNumeric
        ? numberInput({
            id: "checklist-item-numeric-remark",
            label: "zib.checklist-item.number.label",
            data: numericRemark,
            required: true,
          })
        : textArea({
            id: "checklist-item-remark",
            label: "zib.checklist-item.remark.label",
            data: remark,
            required: item.requiresRemark,
          }),
      textInput({
        id: "checklist-item-result",
        label: "zib.checklist-item.result.label",
        data: result,
        required: item.requireCheckPlanItemResult,
      }),
      photoCapture({
        id: "checklist-item-photos",
        label: "zib.checklist-item-photos-label.value",
        allowsOptional: true,
        optionalData: photos,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "save-item-data",
          label: "zib.checklist-item.save-data.button",
          primary: true,
          useDialogValidation: true,
          action: callbackAction(() => [
            save({
              remark: remark.value ?? undefined,
              numericRemark: numericRemark.value ?? undefined,
              checkPlanItemResult: result.value ?? undefined,
            }),
            photos.value === stored() ? goBack : savePhotos,
          ]),
        },
      ],
    }),
  });
}
