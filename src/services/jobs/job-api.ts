/*
 * Lists the backend calls about jobs with the input and answer of each. Orders and activities
 * share the type Job, so a job is addressed by its jobKey together with a jobClassification of
 * ORDER or ACTIVITY. Calls that read take the two side by side, while start, pause, finish and
 * cancel carry the classification inside the request. A job found in the lists of getJobs can then
 * be followed by its key to its activities, parts, check lists, damages and attachments.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  AdditionalDataDefinition,
  AdditionalDataValue,
  DocumentationType,
  GenericResult,
  UseCase,
} from "../basics.ts";
import type { CheckList } from "../orders/check-lists.ts";
import type { OrderCancellation, OrderCommandAnswer } from "../orders/orders.ts";
import type { Damage } from "../units/damages.ts";
import type { HandlingUnit } from "../units/handling-units.ts";
import type {
  Attachment,
  Job,
  JobClassification,
  JobLists,
  JobPart,
  JobType,
  OptionCode,
} from "./jobs.ts";

/**
 * Both fields are optional, so a caller must be ready for a job, a vehicle, both or neither.
 */
export interface BestJobOrVehicleAnswer {
  bestJob?: Job;
  bestVehicle?: HandlingUnit;
}

export interface FinishJobRequest {
  jobClassification: JobClassification;
  completeForCurrentResource?: boolean;
  forceCompletion?: boolean;
  orderDataFields?: AdditionalDataValue[];
}

export interface AddJobAttachmentRequest {
  attachmentType: DocumentationType;
  attachmentData: string;
  jobClassification: JobClassification;
}

/**
 * The part is named by partKey; number, QR code and serial numbers are optional additions. The
 * serial numbers are a list, where JobPart has a single one, so a quantity of 3 can go with three
 * of them in one request.
 */
export interface ConfirmPartRequest {
  jobClassification?: JobClassification;
  partKey: string;
  quantity: number;
  partNumber?: string;
  qrcode?: string;
  serialNumbers?: string[];
}

/**
 * Classification and part number are required here, though both may be left out when a part is
 * confirmed.
 */
export interface PartNotNeededRequest {
  jobClassification: JobClassification;
  partKey: string;
  partNumber: string;
}

export interface SaveChecklistForJobRequest {
  jobClassification: JobClassification;
  checkList: CheckList;
  complete: boolean;
}

/**
 * finishJob and saveChecklistForJob answer with a GenericResult, whose responsetype can be WARNING
 * or ERROR. A call that returned has therefore not necessarily succeeded, and its answer must be
 * read. startJob and pauseJob answer with nothing.
 */
export const JobApi = service("JobApi", {
  getJobs: operation<NoInput, JobLists>(),
  getOpenJobs: operation<{ huKey: string }, JobLists>(),
  getJobsForUsecase: operation<
    { huKeys: string[]; usecase: UseCase | "ForResourcePosition" },
    { jobs: Job[] }
  >(),
  getJob: operation<{ jobKey: string; jobClassification: JobClassification }, Job>(),
  getActivitiesByJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { activities: Job[] }
  >(),
  getPartsByJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { parts?: JobPart[] }
  >(),
  /** For an order: its `nr` and ORDER. */
  getChecklistsForJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { checklists: CheckList[] }
  >(),
  getDamageListByJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { damages: Damage[] }
  >(),
  getAttachmentsByJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { attachments: Attachment[] }
  >(),
  getOptionCodesForJob: operation<
    { jobKey: string; jobClassification: JobClassification },
    { optionCodes: OptionCode[] }
  >(),
  getAdhocJobTypesForHandlingUnit: operation<{ huKey: string }, JobType[]>(),
  /** `jobTypeKey` is the type's code. */
  createJob: operation<{ huKey: string; request: { jobTypeKey: string; adhoc: boolean } }, void>(),
  bestJobOrVehicle: operation<NoInput, BestJobOrVehicleAnswer>(),
  /** Also joins a job that others work on. */
  startJob: operation<
    { jobKey: string; request: { jobClassification: JobClassification } },
    void
  >(),
  pauseJob: operation<
    { jobKey: string; request: { jobClassification: JobClassification } },
    void
  >(),
  /** With `completeForCurrentResource` only the resource's own share ends. */
  finishJob: operation<{ jobKey: string; request: FinishJobRequest }, GenericResult>(),
  cancelJob: operation<
    {
      jobKey: string;
      request: {
        jobClassification: JobClassification;
        /**
         * Taken from OrderCancellation, so that a change to the reason's type there reaches this
         * call without an edit here.
         */
        cancelReason: OrderCancellation["cancelReason"];
      };
    },
    OrderCommandAnswer
  >(),
  addCommentToJob: operation<
    { jobKey: string; request: { comment: string; jobClassification: JobClassification } },
    void
  >(),
  addJobAttachment: operation<
    { jobKey: string; attachment: AddJobAttachmentRequest },
    { key: string }
  >(),
  deleteJobAttachment: operation<
    { attachmentId: string; jobKey: string; jobClassification: JobClassification },
    void
  >(),
  confirmPart: operation<
    { jobKey: string; request: ConfirmPartRequest },
    { additionalInformation?: AdditionalDataDefinition[] }
  >(),
  partNotNeeded: operation<{ jobKey: string; request: PartNotNeededRequest }, void>(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  /** `complete` false saves the answers, true confirms the list. */
  saveChecklistForJob: operation<
    { jobKey: string; request: SaveChecklistForJobRequest },
    GenericResult
  >(),
});
