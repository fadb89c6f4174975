/*
 * Declares two paths for general cargo. To receive, a caller gets the field definitions, searches,
 * and sends the values; the answer's `huKey` is what the photo upload needs, so photos of the
 * cargo follow the receipt. To split, the first call answers with the remaining cargo, and a
 * second one confirms that remainder with its own values and may answer with printing values.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  AdditionalDataDefinition,
  AdditionalDataValue,
  Photo,
  PrintingValue,
} from "../basics.ts";

export interface GeneralCargo {
  key: string;
  name?: string;
  additionalData?: AdditionalDataValue[];
  deliverersEmailAddress?: string;
  serialNumbers?: SerialNumber[];
}

/** Codes may repeat, and several may lead. */
export interface SerialNumber {
  code: string;
  description?: string;
  lead?: boolean;
}

/**
 * Both lists are required here but optional on `GeneralCargo`, so a request built from a search
 * result has to put an empty list where one is missing. The two photos travel inside this request
 * and not with the later upload.
 */
export interface ReceiveGeneralCargoRequest {
  key: string;
  additionalData: AdditionalDataValue[];
  serialNumbers: SerialNumber[];
  deliverersEmailAddress?: string;
  driversLicensePhoto?: Photo;
  driversSignaturePhoto?: Photo;
}

export interface ReceiveGeneralCargoAnswer {
  huKey: string;
  printingValues?: PrintingValue[];
}

export const GeneralCargoApi = service("GeneralCargoApi", {
  getAdditionalDataForGeneralCargoReceive: operation<
    NoInput,
    { additionalData: AdditionalDataDefinition[] }
  >(),
  searchGeneralCargoReceive: operation<{ search: string }, GeneralCargo[]>(),
  receiveGeneralCargo: operation<
    { request: ReceiveGeneralCargoRequest },
    ReceiveGeneralCargoAnswer
  >(),
  uploadReceiveGeneralCargoPhotos: operation<
    { huKey: string; request: { photos: Photo[] } },
    void
  >(),
  getAdditionalDataForGeneralCargoSplit: operation<
    NoInput,
    { additionalData: AdditionalDataDefinition[] }
  >(),
  searchGeneralCargoSplit: operation<{ search: string }, GeneralCargo[]>(),
  splitGeneralCargo: operation<
    { request: { key: string; additionalData: AdditionalDataValue[] } },
    { remainingCargo: GeneralCargo }
  >(),
  confirmRemainingGeneralCargo: operation<
    { request: { key: string; additionalData: AdditionalDataValue[] } },
    { printingValues?: PrintingValue[] }
  >(),
});
