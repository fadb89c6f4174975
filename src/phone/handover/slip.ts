// The slip that goes with a vehicle to its new place.
import { displayNameOf } from "#library/formatters.ts";
import {
  type BackendRequest,
  featureFlagModel,
  formatDateTime,
  type LabelValues,
  printable,
  printFromTemplate,
  type Step,
} from "#platform";
import type { PrintingValue } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, MoveOrder } from "#services/units/handling-units.ts";
import type { LinkHandlingUnitToDriverAnswer } from "#services/units/unit-requests.ts";
import { LoadPreparationApi } from "#services/visits/load-preparation-api.ts";

interface Handover {
  link: (unit: HandlingUnit, driver: string) => BackendRequest<LinkHandlingUnitToDriverAnswer>;
  /** Slips are printed while it is on. */
  flag: FeatureFlag;
  /** What the template calls the end position. */
  end: string;
}
const handovers = {
  LINKVINTODRIVER: {
    link: ({ key }, driver) =>
      HandlingUnitApi.linkHandlingUnitToDriver({ key, request: { driver } }),
    flag: "LINKVINTODRIVERPRINTING",
    end: "{TO4}",
  },
  LOADPREPARATION: {
    link: ({ key }, driver) =>
      LoadPreparationApi.pullHandlingUnitToLoadLane({ request: { driver, handlingUnitKey: key } }),
    flag: "LOADPREPARATIONPRINTING",
    end: "{TO}",
  },
} as const satisfies Record<string, Handover>;
/** Why a vehicle is handed to a driver. */
export type HandoverUseCase = keyof typeof handovers;

export const linkToDriver = (useCase: HandoverUseCase, unit: HandlingUnit, driver: string) =>
  handovers[useCase].link(unit, driver);

const positionText = (position: Position | undefined) =>
  [displayNameOf(position), position?.slot].filter(Boolean).join("-");

/** What the backend sends along stands above what is worked out here, and is meant for the printer as it is. */
export function slipValues(
  useCase: HandoverUseCase,
  { handlingUnit: unit, ...order }: MoveOrder,
  driver: string,
  printingValues: readonly PrintingValue[] | null | undefined,
): LabelValues {
  const computed = {
    "{VIN7}": unit.key.slice(-7),
    "{VIN}": unit.key,
    "{FROMYARD}": positionText(order.fromYard),
    "{FROM}": positionText(order.startPosition),
    "{TOYARD}": positionText(order.toYard),
    [handovers[useCase].end]: positionText(order.endPosition),
    "{DTS}": formatDateTime(new Date()),
    "{ASSIGNED_RESOURCE}": driver,
    "{MODEL}": displayNameOf(unit.modelData),
    "{BODY}": unit.modelData?.description ?? "",
    "{COLOR}": unit.color ?? "",
  };
  return Object.fromEntries([
    ...Object.entries(computed).map(([name, text]) => [name, printable(text)]),
    ...(printingValues ?? []).map(({ key, value }) => [key, value]),
  ]);
}

/** Prints the same however often it runs. Nothing where no slips are printed. */
export const slipPrinter = (useCase: HandoverUseCase, parameters: LabelValues): Step | undefined =>
  featureFlagModel(handovers[useCase].flag).value
    ? printFromTemplate({ useCase, parameters })
    : undefined;
