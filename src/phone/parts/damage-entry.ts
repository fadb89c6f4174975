import type { CreatingValues } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  type BackendRequest,
  bound,
  type Control,
  type DialogValues,
  numberInput,
  photoCapture,
  requestModel,
  runRequest,
  type Source,
  type Step,
  select,
  sendPhotosBeside,
  type TakenPhoto,
  textInput,
  textLabel,
} from "#platform";
import { MasterDataApi, type StoragePosition } from "#services/master-data/master-data-api.ts";

/** What is said about damaged parts, wherever they turn up. */
export interface DamageEntryValues extends CreatingValues {
  recieveDamageReasons?: { damageReasons: string[] };
  damagedItemsQuantity?: number | null;
  damagePosition?: StoragePosition | null;
  damageReason?: string | null;
  remarks?: string | null;
  additionalPictures?: TakenPhoto[];
}
type Values = DialogValues<DamageEntryValues>;

interface DamageFieldOptions {
  /** Whose texts they have. */
  dialog: "purchase-item-details" | "parts-report-damage";
  storagePositions: Source<readonly StoragePosition[] | undefined>;
  max?: number;
  /** The number of damaged parts. */
  isQuantityRequired?: boolean;
  /** Where they go, and why. */
  isRequired: Source<unknown>;
  isRemarkRequired?: Source<unknown>;
}

export function damageFields(
  values: Values,
  {
    dialog,
    storagePositions,
    max,
    isQuantityRequired,
    isRequired,
    isRemarkRequired,
  }: DamageFieldOptions,
): Control[] {
  values.recieveDamageReasons = requestModel(MasterDataApi.getReceiveDamageReasons({}));
  return [
    textLabel({ id: "damages", text: `zib.dialog.${dialog}.damages.header` }),
    numberInput({
      id: "damaged-items-quantity",
      label: `zib.dialog.${dialog}.damagedItemsQuantity.label`,
      data: values.damagedItemsQuantity,
      min: 0,
      max,
      required: isQuantityRequired,
    }),
    catalogueSelect<StoragePosition>({
      id: "select-damage-position",
      label: `zib.dialog.${dialog}.selectDamagePosition.label`,
      items: bound([storagePositions], (all) =>
        all?.filter(({ flags }) => flags?.includes("DISPOSAL")),
      ),
      data: values.damagePosition,
      required: isRequired,
    }),
    select<string>({
      id: "select-damage-reason",
      label: `zib.dialog.${dialog}.selectDamageReason.label`,
      items: bound([values.recieveDamageReasons], (answer) =>
        answer?.damageReasons?.filter(Boolean),
      ),
      title: (reason) => reason,
      data: values.damageReason,
      required: isRequired,
    }),
    textInput({
      id: "remark",
      label: `zib.dialog.${dialog}.remark.label`,
      data: values.remarks,
      required: isRemarkRequired,
    }),
    photoCapture({
      id: "damage-pictures",
      allowsOptional: true,
      optionalData: values.additionalPictures,
    }),
  ];
}

/** Sends an entry. Its photos are stored one by one, under the number that the answer gives; without one it takes none. */
export const saveWithPhotos = <Answer>(
  { additionalPictures }: Values,
  {
    about,
    key,
    request,
    numberIn,
    upload,
    onDone,
  }: {
    about: string;
    /** What is done to it next waits for its photos. */
    key?: string;
    request: BackendRequest<Answer>;
    numberIn: (answer: Answer) => string | undefined;
    upload: (number: string, photo: string) => BackendRequest<unknown>;
    onDone: Action;
  },
): Step =>
  runRequest({
    request,
    onSuccess(answer) {
      const number = answer && numberIn(answer);
      const photos = (additionalPictures.value ?? []).flatMap(({ data }) => data ?? []);
      const uploads = number ? photos.map((photo) => upload(number, photo)) : [];
      return [sendPhotosBeside(about, uploads, key), onDone];
    },
  });
