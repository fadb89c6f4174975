// Work on a vehicle: jobs, their parts and attachments.
import type { AdditionalDataDefinition, DateTime, DocumentationType, Priority } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { OrderDataField } from "../orders/check-lists.ts";
import type { CancelReason, ConfirmationCode } from "../orders/orders.ts";
import type { HandlingUnit, VehicleMake, VehicleModel } from "../units/handling-units.ts";

/** Work on a vehicle. An activity of a job is a Job too. */
export interface Job {
  /**
   * Goes out as jobKey, together with the classification, in the operations of JobApi that address
   * one job.
   */
  key: string;
  displayCode?: string;
  jobClassification: JobClassification;
  jobStatus: JobStatus;
  jobType?: JobType;
  service?: string;
  position?: Position;
  endPosition?: Position;
  handlingUnit?: HandlingUnit;
  jobDetails?: { additionalData?: AdditionalDataDefinition[]; remark?: string };
  technicalDescription?: string;
  /** Minutes, as `workedTime`. */
  duration?: number;
  workedTime?: number;
  plannedStart?: DateTime;
  targetTime?: DateTime;
  finishTime?: DateTime;
  priority?: Priority;
  states?: string[];
  /** "OPEN_PICKING_ORDER", "SPECIAL_INSTRUCTIONS"; others mean nothing to the app. */
  warnings?: string[];
  vehicleInspection?: { externalUrl: string };
  assignedToCurrentResource?: boolean;
  completeWithoutStart?: boolean;
  canStart?: boolean;
  canJoin?: boolean;
  cancelReasons?: CancelReason[];
  confirmationCodes?: { codes: ConfirmationCode[] };
  orderDataFields?: OrderDataField[];
}

/**
 * Tells an order from an activity. Both are of type Job, and no other required field of it
 * separates them.
 */
export const JobClassification = members("ORDER", "ACTIVITY");
export type JobClassification = Value<typeof JobClassification>;

export const JobStatus = members("NEW", "STARTED", "PAUSED", "COMPLETED", "BLOCKED", "CANCELLED");
export type JobStatus = Value<typeof JobStatus>;

export interface JobType {
  code: string;
  name?: string;
  /**
   * The type may be missing on a job and this list on the type, so a reader such as
   * job.jobType?.jobTabs has to cope with undefined.
   */
  jobTabs?: JobTab[];
}

export const JobTab = members(
  "ACTIVITIES",
  "ATTACHMENTS",
  "BARCODES",
  "CHECKLISTS",
  "DAMAGES",
  "OPTIONCODES",
  "PARTS",
);
export type JobTab = Value<typeof JobTab>;

/** A missing list has no tab; an empty one has a tab with 0. */
export interface JobLists {
  myJobs?: Job[];
  openJobs?: Job[];
  otherJobs?: Job[];
}

export interface OptionCode {
  code: string;
  name?: string;
  description?: string;
}

export interface JobPart {
  key: string;
  partNumber: string;
  displayCode?: string;
  partDescription?: string;
  status?: PartStatus;
  /**
   * Required, while decimalQuantity is optional. Code that prefers the decimal one should fall
   * back with ??, since || would also discard a decimal quantity of 0.
   */
  quantity: number;
  decimalQuantity?: number;
  measurementUnitDisplayCode?: string;
  serialNumber?: string;
  serialNumberRequired?: boolean;
  specificSerialNumber?: boolean;
  scanRequired?: boolean;
  scanProcess?: PartScanProcess;
  position?: Position;
  containerBin?: ContainerBin;
  make?: VehicleMake;
  model?: VehicleModel;
}

/**
 * Spelled out because two values have an underscore that their names lack: PartStatus.NOTNEEDED is
 * "NOT_NEEDED". Comparing with the member's name would match for CONFIRMED alone.
 */
export const PartStatus = {
  CONFIRMED: "CONFIRMED",
  NOTNEEDED: "NOT_NEEDED",
  TOCONFIRM: "TO_CONFIRM",
} as const;
export type PartStatus = Value<typeof PartStatus>;

/**
 * With members each name is its own value, so renaming one here also changes the text that is
 * compared with the backend's.
 */
export const PartScanProcess = members(
  "ALLINFOSINONESCAN",
  "ONLYPARTNUMBER",
  "ONLYSERIALNUMBER",
  "PARTNUMBERANDSERIALNUMBER",
);
export type PartScanProcess = Value<typeof PartScanProcess>;

export interface ContainerBin {
  key: string;
  displayCode: string;
}

/**
 * When one is added, the same facts go under other names, attachmentType and attachmentData in
 * AddJobAttachmentRequest, so a record of this type cannot be sent as it is.
 */
export interface Attachment {
  key: string;
  documentationType: DocumentationType;
  message?: string;
  /** The data or its address. */
  content: string;
}
