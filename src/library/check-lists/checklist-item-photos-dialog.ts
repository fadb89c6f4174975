import {
  type Action,
  actionBar,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  numberInput,
  observe,
  photoCapture,
  requestModel,
  runRequest,
  type TakenPhoto,
  textArea,
  textInput,
} from "#platform";
import type { CheckListItemPhoto } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { CheckListItem } from "#services/orders/check-lists.ts";

interface ItemValues {
  remark?: string | null;
  numericRemark?: number | null;
  selectedCheckPlanItemResult?: string | null;
  storedPhotos?: { checkListItemPhotos: CheckListItemPhoto[] };
  additionalPictures?: TakenPhoto[];
}

const toSend = ({ data, imageCode, changed }: TakenPhoto): CheckListItemPhoto => ({
  photo: data ?? imageCode ?? "",
  ...(changed === false && { changed }),
});

/** Remark, result and photos of one point of a check list. */
export function ChecklistItemPhotosDialog(
  values: DialogValues<ItemValues>,
  {
    checkListItem: item,
    checkListNr,
    save,
    goBack,
  }: {
    checkListItem: CheckListItem;
    checkListNr: number;
    save: (changed: CheckListItem) => Action;
    goBack: Action;
  },
): DialogView {
  const { remark, numericRemark, selectedCheckPlanItemResult: result } = values;
  const { storedPhotos, additionalPictures: photos } = values;
  const place = { checkListNr, checkListItemNr: item.nr };
  remark.value = item.remark;
  numericRemark.value = item.numericRemark;
  result.value = item.checkPlanItemResult;

  /** With those that were there before; the command replaces them all. */
  let known: TakenPhoto[] | undefined;
  values.storedPhotos = requestModel(DeliveryApi.getCheckListItemPhotos(place));
  observe([storedPhotos], (answer) =>
    does(() => {
      if (known || !answer) return;
      const taken = photos.value;
      known = answer.checkListItemPhotos.map(({ photo }) => ({ imageCode: photo, changed: false }));
      photos.value = taken?.length ? [...known, ...taken] : known;
    }),
  );
  const savePhotos = conditionalAction([storedPhotos, photos], (_, taken) => [
    runRequest({
      request: DeliveryApi.putCheckListItemPhotos({
        ...place,
        checkListItemPhotosRequest: { checkListItemPhotos: (taken ?? []).map(toSend) },
      }),
    }),
    goBack,
  ]);

  return dialogView({
    id: "checklist-item-photos-dialog",
    header: { title: "zib.checklist-item.title", subTitle: item.name },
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
              ...item,
              remark: remark.value ?? undefined,
              numericRemark: numericRemark.value ?? undefined,
              checkPlanItemResult: result.value ?? undefined,
            }),
            photos.value === known ? goBack : savePhotos,
          ]),
        },
      ],
    }),
  });
}
