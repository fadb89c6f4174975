import type { CreatingValues } from "#library/creating-button.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  type BackendRequest,
  bound,
  type Control,
  callbackAction,
  commandSeries,
  type DialogValues,
  numberInput,
  photoCapture,
  requestModel,
  runRequest,
  type Source,
  type Step,
  select,
  setDialogValue,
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
  /** The backend has the entry: only its photos are missing. */
  stored?: StoredEntry;
}
interface StoredEntry {
  /** Its photos are stored under this number; without one it takes none. */
  number?: string;
}
type Values = DialogValues<DamageEntryValues>;

/** The backend has the entry, or may have it: another one would be booked as well. */
export const isFixed = ({ stored, unanswered }: Values) =>
  bound([stored, unanswered], (entry, sent) => !!entry || !!sent);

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
  const readonly = isFixed(values);
  return [
    textLabel({ id: "damages", text: `zib.dialog.${dialog}.damages.header` }),
    numberInput({
      id: "damaged-items-quantity",
      label: `zib.dialog.${dialog}.damagedItemsQuantity.label`,
      data: values.damagedItemsQuantity,
      min: 0,
      max,
      required: isQuantityRequired,
      readonly,
    }),
    catalogueSelect<StoragePosition>({
      id: "select-damage-position",
      label: `zib.dialog.${dialog}.selectDamagePosition.label`,
      items: bound([storagePositions], (all) =>
        all?.filter(({ flags }) => flags?.includes("DISPOSAL")),
      ),
      data: values.damagePosition,
      required: isRequired,
      readonly,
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
      readonly,
    }),
    textInput({
      id: "remark",
      label: `zib.dialog.${dialog}.remark.label`,
      data: values.remarks,
      required: isRemarkRequired,
      readonly,
    }),
    photoCapture({
      id: "damage-pictures",
      allowsOptional: true,
      optionalData: values.additionalPictures,
      readonly: values.unanswered,
    }),
  ];
}

/** What the button says that saves the entry, and later only the photos that are missing. */
export const saveLabel = ({ stored }: Values, label: string) =>
  bound([stored], (entry) => (entry ? "photo.send" : label));

/** Sends an entry, then its photos one by one. The next press goes on with what has failed. */
export const saveWithPhotos = <Answer>(
  { stored, additionalPictures }: Values,
  {
    request,
    numberIn,
    upload,
    onDone,
  }: {
    request: BackendRequest<Answer>;
    numberIn: (answer: Answer) => string | undefined;
    upload: (number: string, photo: string) => BackendRequest<unknown>;
    onDone: Action;
  },
): Step =>
  callbackAction(() => {
    const sendPhotos = ({ number }: StoredEntry) => {
      const photos = (additionalPictures.value ?? []).flatMap(({ data }) => data ?? []);
      const uploads = number ? photos.map((photo) => upload(number, photo)) : [];
      return commandSeries(uploads, { onSuccess: onDone });
    };
    if (stored.value) return sendPhotos(stored.value);
    return runRequest({
      request,
      onSuccess(answer) {
        const entry = { number: numberIn(answer) };
        return [setDialogValue(stored, entry), sendPhotos(entry)];
      },
    });
  });
