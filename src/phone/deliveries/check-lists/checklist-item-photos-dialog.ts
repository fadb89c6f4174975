import {
  type ItemPhotosValues,
  type ItemPlace,
  putItemPhotos,
  storedItemPhotos,
  withStored,
} from "#library/check-lists/item-photos.ts";
import {
  type Action,
  callbackAction,
  captionText,
  confirmation,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Failure,
  globalValues,
  paragraph,
  photoCapture,
  readAgain,
  reportFailure,
  runRequest,
  type TakenPhoto,
  textLabel,
  whileMissing,
} from "#platform";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** Of items, by list and item. They stand there again when the item is opened again. */
    unsentItemPhotos?: Record<string, TakenPhoto[] | undefined>;
  }
}

interface ItemPhotosParameters {
  checkList: CheckList;
  checkListItem: CheckListItem;
}

/** The photos of one item. Whoever goes back sends them. */
export function ChecklistItemPhotosDialog(
  values: DialogValues<ItemPhotosValues>,
  { checkList, checkListItem: item }: ItemPhotosParameters,
): DialogView {
  const { additionalPictures: photos } = values;
  const place = { checkListNr: checkList.nr, checkListItemNr: item.nr };
  photos.value = unsentPhotos(place);
  const stored = storedItemPhotos(values, place);

  return dialogView({
    id: "checklist-item-photos-dialog",
    header: { title: "zib.checklist-item-photos.title" },
    reads: [whileMissing(values.storedPhotos)],
    backAction: callbackAction(() => {
      const known = stored();
      const taken = photos.value ?? [];
      if (known) return taken !== known && sendPhotos(place, taken);
      return taken.length > 0 && sendWithStored(place, taken);
    }),
    content: [
      paragraph({ id: "checklist-item-photos-name", text: item.name }),
      captionText({ id: "checklist-item-photos-description", text: item.description }),
      textLabel({
        id: "checklist-item-photos-label",
        text: "zib.checklist-item-photos-label.value",
      }),
      photoCapture({
        id: "checklist-item-photos-sequence",
        allowsOptional: true,
        optionalData: photos,
      }),
    ],
  });
}

// ---- Sending, while the user goes on with the list

const sendPhotos = (place: ItemPlace, photos: readonly TakenPhoto[]): Action =>
  runRequest({
    request: putItemPhotos(place, photos),
    // By now the user is back at the list, which counts them.
    onSuccess: [keepUnsent(place, undefined), readAgain],
    onError: (failure) => askAgain(place, photos, failure, () => sendPhotos(place, photos)),
  });

/** The user was quicker than the stored photos. */
const sendWithStored = (place: ItemPlace, taken: readonly TakenPhoto[]): Action =>
  runRequest({
    request: DeliveryApi.getCheckListItemPhotos(place),
    onSuccess: (answer) => sendPhotos(place, withStored(answer, taken)),
    onError: (failure) => askAgain(place, taken, failure, () => sendWithStored(place, taken)),
  });

const askAgain = (
  place: ItemPlace,
  photos: readonly TakenPhoto[],
  failure: Failure,
  again: () => Action,
): Action => [
  reportFailure(failure),
  keepUnsent(
    place,
    photos.filter(({ changed }) => changed !== false),
  ),
  confirmation({ title: "photos.sendAgain", onSuccess: callbackAction(again) }),
];

const nameOf = ({ checkListNr, checkListItemNr }: ItemPlace) => `${checkListNr}/${checkListItemNr}`;
const unsentPhotos = (place: ItemPlace) => globalValues.unsentItemPhotos.value?.[nameOf(place)];
const keepUnsent = (place: ItemPlace, photos: TakenPhoto[] | undefined): Action =>
  does(() => {
    globalValues.unsentItemPhotos.value = {
      ...globalValues.unsentItemPhotos.value,
      [nameOf(place)]: photos,
    };
  });
