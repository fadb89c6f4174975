/*
 * Lists the backend calls for the data that other services choose from: positions, vehicle makes
 * and models, carriers, reasons and the damage catalogue. Some answers are bare arrays and others
 * are records around a list, so a caller has to unwrap by operation: getMakes gives the array
 * itself, getHoldTypes a record with holdTypes. The types of jobs, orders and units come in
 * through "import type", which is gone at run time, so this module loads only the request helper
 * and the enumeration helper.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { AdditionalDataDefinition, CodeAndName, Organization, UseCase } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { ContainerBin } from "../jobs/jobs.ts";
import type { TransportType } from "../orders/orders.ts";
import type { DamageCatalogueEntry, DamageCodeMapping } from "../units/damages.ts";
import type {
  HandlingUnitType,
  HoldType,
  VehicleMake,
  VehicleModel,
  VehicleState,
} from "../units/handling-units.ts";
import type { Location, Position, PositionType } from "./positions.ts";

export interface UseCaseProperties {
  useCase: WorkflowUseCase;
  /** Seconds for which a recorded position counts. */
  gpsEventLifeTime: number;
}

/**
 * Separate from UseCase, with which it shares POSITIONSCAN. Both constants give the plain text
 * "POSITIONSCAN", so in the union that getAllPositions takes the two are one and the same value.
 */
export const WorkflowUseCase = members(
  "CONTAINERSHIPMENT",
  "CREATEORDER",
  "POSITIONSCAN",
  "POSITIONSCANWITHDAMAGE",
);
export type WorkflowUseCase = Value<typeof WorkflowUseCase>;

export interface StoragePosition {
  code: string;
  name: string;
  /**
   * May be missing, so a test for DISPOSAL needs flags?.includes, which then gives undefined and
   * counts as no.
   */
  flags?: StoragePositionFlag[];
}

export const StoragePositionFlag = members("DISPOSAL");
export type StoragePositionFlag = Value<typeof StoragePositionFlag>;

export interface ReasonType {
  key: string;
  name: string;
  description?: string;
}

/**
 * With this one member, getOrganizationByType accepts nothing but "CARRIER". It answers with a
 * record that holds organizations, while getAllCarriers gives a bare array of the same type.
 */
export const OrganizationType = members("CARRIER");
export type OrganizationType = Value<typeof OrganizationType>;

export interface RailWagon {
  code: string;
  railcartype?: string;
}

export interface PhotoInstruction {
  key: string;
  name: string;
  mandatory?: boolean;
}

/**
 * The default is a whole record and may be missing. The type does not tie it to the list, so code
 * that selects it there should compare by a field and not by object identity.
 */
export interface HandlingUnitTypesAnswer {
  handlingUnitTypes: HandlingUnitType[];
  defaultHandlingUnitType?: HandlingUnitType;
}

/**
 * In getLocations and getRailWagons the wrapped list itself may be missing, so a caller needs a
 * fallback such as locations ?? []; the other wrapped lists are required by their types. In
 * getPrintingTemplate the text lies two levels down, at printingTemplate.template.
 */
export const MasterDataApi = service("MasterDataApi", {
  getuseCaseProperties: operation<NoInput, { useCaseProperties: UseCaseProperties[] }>(),
  getAllPositions: operation<
    { includeVirtual?: boolean; useCase?: UseCase | WorkflowUseCase | "CLEARING" },
    Position[]
  >(),
  /** Ordered: the first and last lane of a block are found by their place. */
  getLanePositions: operation<NoInput, Position[]>(),
  getAllAvailableBlockPositions: operation<NoInput, { positions: Position[] }>(),
  /** Types are compared without regard to case. */
  getPositionByType: operation<
    { positionType: PositionType | "block" | "truckposition" },
    { positions: Position[] }
  >(),
  getPositionChildren: operation<{ master: string }, { children: Position[] }>(),
  getTrailerPositions: operation<NoInput, Position[]>(),
  getStoragePositions: operation<NoInput, { storagePositions: StoragePosition[] }>(),
  getLocations: operation<NoInput, { locations?: Location[] }>(),
  getMakes: operation<NoInput, VehicleMake[]>(),
  getModels: operation<NoInput, VehicleModel[]>(),
  getTrailerTypes: operation<NoInput, CodeAndName[]>(),
  getTransportTypes: operation<NoInput, TransportType[]>(),
  getHandlingUnitTypes: operation<NoInput, HandlingUnitTypesAnswer>(),
  getAllVehicleStates: operation<NoInput, VehicleState[]>(),
  getHoldTypes: operation<NoInput, { holdTypes: HoldType[] }>(),
  getServices: operation<{ useCase?: string }, CodeAndName[]>(),
  getReasons: operation<NoInput, { reasonTypes: ReasonType[] }>(),
  getReceiveDamageReasons: operation<NoInput, { damageReasons: string[] }>(),
  getOrganizationByType: operation<{ type: OrganizationType }, { organizations: Organization[] }>(),
  getAllCarriers: operation<NoInput, Organization[]>(),
  getRailWagons: operation<NoInput, { wagons?: RailWagon[] }>(),
  getAllContainerBins: operation<NoInput, { containerList: ContainerBin[] }>(),
  getPrintingTemplate: operation<
    { useCase: UseCase },
    { printingTemplate: { template: string } }
  >(),
  getPhotoInstructions: operation<{ useCase: UseCase }, PhotoInstruction[]>(),
  /** `key` is the damage's, "" for a new one. */
  getAdditionalDataDamageCapture: operation<
    { key: string },
    { additionalData: AdditionalDataDefinition[] }
  >(),
  getAllDamageTypes: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageAreas: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageSeverities: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageClassifications: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageCauseTypes: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageOrganizations: operation<NoInput, DamageCatalogueEntry[]>(),
  getAllDamageCodeMappings: operation<NoInput, DamageCodeMapping[]>(),
});
