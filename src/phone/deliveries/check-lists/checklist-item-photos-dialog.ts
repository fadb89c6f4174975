import {
  type ItemPhotosValues,
  type ItemPlace,
  putItemPhotos,
  storedItemPhotos,
  withStored,
} from "#library/check-lists/item-photos.ts";
import {
  type Action,
  askToSendAgain,
  callbackAction,
  captionText,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  type Failure,
  globalValues,
  paragraph,
  photoCapture,
  readAgain,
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
  const sent = { place, name: item.name };
  photos.value = unsentPhotos(place);
  const stored = storedItemPhotos(values, place);

  return dialogView({
    id: "checklist-item-photos-dialog",
    header: { title: "zib.checklist-item-photos.title" },
    reads: [whileMissing(values.storedPhotos)],
    backAction: callbackAction(() => {
      const known = stored();
      const taken = photos.value ?? [];
      if (known) return taken !== known && sendPhotos(sent, taken);
      return taken.length > 0 && sendWithStored(sent, taken);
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

interface SentItem {
  place: ItemPlace;
  name: string | undefined;
}
const sendPhotos = (item: SentItem, photos: readonly TakenPhoto[]): Action =>
  runRequest({
    request: putItemPhotos(item.place, photos),
    // By now the user is back at the list, which counts them.
    onSuccess: [keepUnsent(item.place, undefined), readAgain],
    onError: (failure) => askAgain(item, photos, failure, () => sendPhotos(item, photos)),
  });

/** The user was quicker than the stored photos. */
const sendWithStored = (item: SentItem, taken: readonly TakenPhoto[]): Action =>
  runRequest({
    request: DeliveryApi.getCheckListItemPhotos(item.place),
    onSuccess: (answer) => sendPhotos(item, withStored(answer, taken)),
    onError: (failure) => askAgain(item, taken, failure, () => sendWithStored(item, taken)),
  });

const askAgain = (
  { place, name }: SentItem,
  photos: readonly TakenPhoto[],
  { message }: Failure,
  again: () => Action,
): Action => [
  keepUnsent(
    place,
    photos.filter(({ changed }) => changed !== false),
  ),
  askToSendAgain(name, [message], { again: callbackAction(again) }),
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
