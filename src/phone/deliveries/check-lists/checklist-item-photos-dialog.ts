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
  oneByOne,
  openDialog,
  paragraph,
  photoCapture,
  readAgain,
  runRequest,
  showToast,
  type TakenPhoto,
  text,
  textLabel,
  unlessElsewhere,
  whileMissing,
} from "#platform";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";

declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    /** By list and item. */
    itemsWithPhotos?: Map<string, ItemWithPhotos>;
  }
}
interface ItemWithPhotos {
  /** They stand there again when the item is opened again. */
  unsent?: TakenPhoto[];
}

interface ItemPhotosParameters {
  checkList: CheckList;
  checkListItem: CheckListItem;
}

/** What is sent replaces all that is stored: an item opens when its last photos are there. */
export const openItemPhotos = (parameter: ItemPhotosParameters): Action =>
  callbackAction(() =>
    oneByOne(
      itemAt(placeOf(parameter)),
      unlessElsewhere(openDialog({ dialog: ChecklistItemPhotosDialog, parameter })),
      {
        whenWaiting: showToast({
          message: text("bxl.keptCommandsLeft", parameter.checkListItem.name),
          type: "INFO",
        }),
      },
    ),
  );

/** The photos of one item. Whoever goes back sends them. */
export function ChecklistItemPhotosDialog(
  values: DialogValues<ItemPhotosValues>,
  parameters: ItemPhotosParameters,
): DialogView {
  const { additionalPictures: photos } = values;
  const { checkListItem: item } = parameters;
  const place = placeOf(parameters);
  const sent = { place, name: item.name };
  photos.value = itemAt(place).unsent;
  const stored = storedItemPhotos(values, place);

  return dialogView({
    id: "checklist-item-photos-dialog",
    header: { title: "zib.checklist-item-photos.title" },
    reads: [whileMissing(values.storedPhotos)],
    backAction: callbackAction(() => {
      const known = stored();
      const taken = photos.value ?? [];
      if (known) return taken !== known && oneByOne(itemAt(place), sendPhotos(sent, taken));
      return taken.length > 0 && oneByOne(itemAt(place), sendWithStored(sent, taken));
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

const placeOf = ({ checkList, checkListItem }: ItemPhotosParameters): ItemPlace => ({
  checkListNr: checkList.nr,
  checkListItemNr: checkListItem.nr,
});
/** The same one until the user signs out. */
function itemAt({ checkListNr, checkListItemNr }: ItemPlace): ItemWithPhotos {
  const { itemsWithPhotos } = globalValues;
  itemsWithPhotos.value ??= new Map();
  const items = itemsWithPhotos.value;
  const name = `${checkListNr}/${checkListItemNr}`;
  const item = items.get(name) ?? {};
  items.set(name, item);
  return item;
}
const keepUnsent = (place: ItemPlace, photos: TakenPhoto[] | undefined): Action =>
  does(() => {
    itemAt(place).unsent = photos;
  });
