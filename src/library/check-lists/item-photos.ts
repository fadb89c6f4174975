// The photos of one item. A command replaces them all, so nothing is sent before the stored ones are known.
import { type DialogValues, does, observe, requestModel, type TakenPhoto } from "#platform";
import type { CheckListItemPhoto } from "#services/deliveries/deliveries.ts";
import { DeliveryApi } from "#services/deliveries/delivery-api.ts";

export interface ItemPhotosValues {
  storedPhotos?: ItemPhotos;
  additionalPictures?: TakenPhoto[];
}
interface ItemPhotos {
  checkListItemPhotos: CheckListItemPhoto[];
}
export interface ItemPlace {
  checkListNr: number;
  checkListItemNr: number;
}

/** The stored ones come first. One that got there although its answer was lost does not stand twice. */
export const withStored = (
  { checkListItemPhotos: stored = [] }: ItemPhotos,
  taken: readonly TakenPhoto[] = [],
): TakenPhoto[] => [
  ...stored.map(({ photo }) => ({ imageCode: photo, changed: false })),
  ...taken.filter(({ data }) => !stored.some(({ photo }) => photo && data?.endsWith(photo))),
];

/** Puts the stored photos before those that are taken. Gives what then stood there, once it is known. */
export function storedItemPhotos(
  values: DialogValues<ItemPhotosValues>,
  place: ItemPlace,
): () => readonly TakenPhoto[] | undefined {
  const { storedPhotos, additionalPictures: photos } = values;
  let known: TakenPhoto[] | undefined;
  values.storedPhotos = requestModel(DeliveryApi.getCheckListItemPhotos(place));
  observe([storedPhotos], (answer) =>
    does(() => {
      if (known || !answer) return;
      const taken = photos.value;
      known = withStored(answer);
      photos.value = taken?.length ? withStored(answer, taken) : known;
    }),
  );
  return () => known;
}

const toSend = ({ data, imageCode, changed }: TakenPhoto): CheckListItemPhoto => ({
  photo: data ?? imageCode ?? "",
  ...(changed === false && { changed }),
});
export const putItemPhotos = (place: ItemPlace, photos: readonly TakenPhoto[] = []) =>
  DeliveryApi.putCheckListItemPhotos({
    ...place,
    checkListItemPhotosRequest: { checkListItemPhotos: photos.map(toSend) },
  });
