import { collectFields } from "#library/additional-data.ts";
import { creatingButton } from "#library/creating-button.ts";
import { collectAttachmentPhotos } from "#library/damages/damage-photos.ts";
import { formatDisplayName } from "#library/formatters.ts";
import {
  type Action,
  actionBar,
  beside,
  bound,
  type Control,
  callbackAction,
  checkField,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  photoCapture,
  type RoleAccessItem,
  roleAccessItemsModel,
  runRequest,
  type Step,
  sendPhotosBeside,
  setDialogValue,
  sideBySideColumns,
  type TakenPhoto,
  tabView,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { Photo } from "#services/basics.ts";
import {
  type GeneralCargo,
  GeneralCargoApi,
  type ReceiveGeneralCargoRequest,
  type SerialNumber,
} from "#services/units/general-cargo-api.ts";
import {
  type CargoValues,
  cargoFields,
  cargoHeader,
  cargoScan,
  emptyCargoFields,
  isFixed,
  prepareCargoFields,
  printCargoLabel,
  sendEntered,
} from "./cargo-form.ts";
import { addSerialNumberBar, serialNumberTab } from "./serial-numbers.ts";

interface ReceiveGeneralCargoValues extends CargoValues {
  selectedTab?: string;
  deliverersEmailAddress?: string | null;
  driversLicensePhotoSequenceData?: TakenPhoto[];
  driversSignaturePhotoData?: string | null;
  /** Of the cargo, as many as the user likes. */
  photos?: TakenPhoto[];
  additionalPictures?: TakenPhoto[];
  serialNumberLists?: SerialNumber[];
}
type Values = DialogValues<ReceiveGeneralCargoValues>;

const useCase = { name: "receive-general-cargo", label: "RECEIVEGENERALCARGO" } as const;

/** Cargo is taken over, one after the other: nothing that was told of one goes with the next. */
export function ReceiveGeneralCargoDialog(values: Values): DialogView {
  prepareCargoFields(values, GeneralCargoApi.getAdditionalDataForGeneralCargoReceive({}));
  const { selectedTab, serialNumberLists, unanswered } = values;
  serialNumberLists.value = [];
  const areNumbersOpen = bound([unanswered], (sent) => !sent);
  return dialogView({
    id: "receive-general-cargo",
    reads: [whileMissing(values.additionalDataResponse)],
    header: cargoHeader(values, useCase),
    markForGoBackAction: true,
    content: tabView({
      selectedTab,
      tabs: [
        {
          id: "cargo-info",
          title: "zib.cargo-info.title",
          content: cargoInformation(values),
        },
        serialNumberTab(serialNumberLists, areNumbersOpen),
      ],
    }),
    footer: bound([selectedTab], (tab) =>
      tab === "serial-number"
        ? addSerialNumberBar(serialNumberLists, areNumbersOpen)
        : actionBar({ id: "receive-actions", actions: [receiveButton(values)] }),
    ),
  });
}

const cargoInformation = (values: Values) =>
  bound(
    [isFixed(values), values.additionalDataResponse, roleAccessItemsModel()],
    (readonly, fields, rights) => [
      cargoScan(values, useCase, {
        search: GeneralCargoApi.searchGeneralCargoReceive,
        emptyForm: emptyForm(values),
        fillIn: ({ deliverersEmailAddress, serialNumbers }) => [
          setDialogValue(values.deliverersEmailAddress, deliverersEmailAddress),
          setDialogValue(values.serialNumberLists, serialNumbers),
        ],
      }),
      ...cargoFields(values, fields?.additionalData, {
        header: "zib.receive-general-cargo.cargo-information.header",
        readonly,
      }),
      ...proofOfDelivery(values, rights, readonly),
    ],
  );

function proofOfDelivery(
  values: Values,
  rights: readonly RoleAccessItem[] | undefined,
  readonly: boolean,
): Control[] {
  const has = (document: "DELIVERERS_EMAIL_ADDRESS" | "DRIVERS_LICENSE" | "DRIVERS_SIGNATURE") =>
    hasAccessRight(rights, `ZIB.WKD.RECEIVE_GENERAL_CARGO.${document}`);
  const email = [
    textLabel({
      id: "delivery-information-header",
      text: "zib.receive-general-cargo.delivery-information.header",
    }),
    textInput({
      id: "deliverers-email-address",
      label: "zib.receive-general-cargo.deliverers-email-address.label",
      data: values.deliverersEmailAddress,
      pattern: /.+@.+/,
      readonly,
    }),
  ];
  const license = photoCapture({
    id: "drivers-license-photo-sequence",
    instructions: [
      {
        id: "drivers-license-photo",
        name: "zib.receive-general-cargo.drivers-license-photo.title",
      },
    ],
    sequenceData: values.driversLicensePhotoSequenceData,
    readonly,
  });
  const signature = checkField({
    id: "drivers-signature-photo",
    title: "zib.receive-general-cargo.drivers-signature-photo.title",
    data: values.driversSignaturePhotoData,
    readonly,
  });
  const documents = [
    has("DRIVERS_LICENSE") && license,
    has("DRIVERS_SIGNATURE") && signature,
  ].filter((one) => !!one);
  return [
    ...(has("DELIVERERS_EMAIL_ADDRESS") ? email : []),
    ...(documents.length
      ? [
          textLabel({
            id: "additional-documents-header",
            text: "zib.receive-general-cargo.additional-documents.header",
          }),
          sideBySideColumns({ content: documents }),
          photoCapture({
            id: "photos-sequence",
            sequenceData: values.photos,
            allowsOptional: true,
            optionalData: values.additionalPictures,
          }),
        ]
      : []),
  ];
}

const emptyForm = (values: Values): Action => [
  emptyCargoFields(values),
  ...[
    values.deliverersEmailAddress,
    values.driversSignaturePhotoData,
    values.driversLicensePhotoSequenceData,
    values.photos,
    values.additionalPictures,
    values.serialNumberLists,
  ].map((model) => setDialogValue(model as DataModel<unknown>, undefined)),
];

// ---- Receiving

const texts = "zib.receive-general-cargo.footer-row.receive-and-print-label.";

const receiveButton = (values: Values) =>
  creatingButton(values, {
    id: "receive-and-print-label",
    label: `${texts}label`,
    primary: true,
    isEnabled: values.selectedGeneralCargo,
    disabledDescription: "zib.receive-general-cargo.general-cargo-scan.instruction",
    useDialogValidation: true,
    create: callbackAction(() => {
      const cargo = values.selectedGeneralCargo.value;
      const photos = collectAttachmentPhotos(values.photos.value, values.additionalPictures.value);
      return (
        cargo &&
        sendEntered({
          request: GeneralCargoApi.receiveGeneralCargo({
            request: receiveRequest(values, cargo),
          }),
          empty: [emptyForm(values), setDialogValue(values.scannedValue, undefined)],
          next: ({ huKey, printingValues }) => [
            printCargoLabel(printingValues, {
              useCase,
              lastPrintingValues: values.lastPrintingValues,
              texts,
            }),
            uploadPhotos(cargo, huKey, photos),
          ],
        })
      );
    }),
  });

/** Sent without photos, too; then nothing is lost when it fails. */
function uploadPhotos(cargo: GeneralCargo, huKey: string, photos: Photo[]): Step {
  const upload = GeneralCargoApi.uploadReceiveGeneralCargoPhotos({ huKey, request: { photos } });
  return photos.length
    ? sendPhotosBeside(formatDisplayName(cargo), [upload])
    : beside(runRequest({ request: upload, onError: [] }));
}

function receiveRequest(values: Values, { key }: GeneralCargo): ReceiveGeneralCargoRequest {
  const licenses = values.driversLicensePhotoSequenceData.value ?? [];
  const photo = (imageCode: string | null | undefined) => (imageCode ? { imageCode } : undefined);
  return {
    key,
    additionalData: collectFields(values, values.additionalDataResponse.value?.additionalData),
    serialNumbers: values.serialNumberLists.value ?? [],
    deliverersEmailAddress: values.deliverersEmailAddress.value || undefined,
    driversLicensePhoto: licenses.length === 1 ? photo(licenses[0]?.data) : undefined,
    driversSignaturePhoto: photo(values.driversSignaturePhotoData.value),
  };
}
