import {
  type BackendRequest,
  type ButtonOptions,
  type DialogValues,
  type Nothing,
  requestModel,
} from "#platform";
import type { DialogConfiguration } from "#services/basics.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Attachment, Job, JobLists, JobPart } from "#services/jobs/jobs.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import type { Damage } from "#services/units/damages.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { HuDetailsAnswer, VehicleDetailTab } from "#services/units/unit-requests.ts";
import { partsOf } from "./vehicle-detail-config.ts";

/** Where the user has found the vehicle: the office may offer something else there. */
export type CallerContext =
  "VehicleInVpcBuffer" | "VehicleAtVpcPosition" | "VehicleScan" | "NextBestVehicle";

export interface VehicleDetailParameters {
  /** Its key is enough. */
  handlingUnit: Pick<HandlingUnit, "key">;
  callerContext: CallerContext;
  isTechnician?: boolean;
}

/** The list that vehicles are chosen from, also the next one while another is moved out. */
export interface VehicleSelectionParameters {
  isTechnician: boolean;
  isMoveOutAndNextVin: boolean;
  /** The one that is moved out. */
  currentHandlingUnit?: HandlingUnit;
}

export interface VehicleDetailValues {
  dialogConfig?: DialogConfiguration;
  handlingUnit?: HandlingUnit | null;
  resourceInformation?: ResourceInformation | null;
  jobsAtPositionResponse?: { jobs: Job[] };
  jobsResponse?: JobLists;
  partsAtPositionResponse?: { parts: JobPart[] };
  huDetailsResponse?: HuDetailsAnswer;
  damages?: Damage[];
  vehicleDocumentationResponse?: { attachments?: Attachment[] };
  selectedTab?: string;
  jobsAtPositionSearch?: string | null;
  openJobSearch?: string | null;
  otherJobSearch?: string | null;
}
export type VehicleDetail = DialogValues<VehicleDetailValues>;

/** What an action of the detail is made for. */
export interface VehicleAtWork {
  vehicle: HandlingUnit;
  isTechnician: boolean;
  values: VehicleDetail;
}
export type VehicleAction = (at: VehicleAtWork) => ButtonOptions | Nothing;

export function readVehicle(
  values: VehicleDetail,
  { handlingUnit: { key }, callerContext }: VehicleDetailParameters,
) {
  const whileListed = <Answer>(
    request: BackendRequest<Answer>,
    ...tabs: (keyof typeof VehicleDetailTab)[]
  ) =>
    requestModel(request, {
      dependsOn: [values.dialogConfig],
      loadDataCondition: (config) => tabs.some((tab) => partsOf(config).tabs[tab]),
    });
  values.dialogConfig = requestModel(
    HandlingUnitApi.getVehicleDetailDialogConfig({ vin: key, callercontext: callerContext }),
  );
  values.handlingUnit = requestModel(HandlingUnitApi.getHandlingUnit({ key }));
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  values.jobsAtPositionResponse = whileListed(
    JobApi.getJobsForUsecase({ huKeys: [key], usecase: "ForResourcePosition" }),
    "JobsAtPosition",
  );
  values.jobsResponse = whileListed(JobApi.getOpenJobs({ huKey: key }), "OpenJobs", "OtherJobs");
  values.partsAtPositionResponse = whileListed(
    HandlingUnitApi.getParts({ hukey: key, byresourceposition: true }),
    "PartsAtPosition",
  );
  values.huDetailsResponse = whileListed(HandlingUnitApi.getHuDetails({ key }), "Details");
  values.damages = whileListed(DamageApi.getDamagesForHandlingUnit({ key }), "Damages");
  values.vehicleDocumentationResponse = whileListed(
    HandlingUnitApi.getHandlingUnitDocumentationForVpc({ huKey: key }),
    "Documentation",
  );
}

/** All that the tabs show. */
export const vehicleReads = (values: VehicleDetail) => [
  values.dialogConfig,
  values.handlingUnit,
  values.resourceInformation,
  values.jobsAtPositionResponse,
  values.jobsResponse,
  values.partsAtPositionResponse,
  values.huDetailsResponse,
  values.damages,
  values.vehicleDocumentationResponse,
];
