// Who waits while the device still has commands to send, so that all happens in the order in which it was done.
import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { BackendRequest } from "./request.ts";

/** What is done at work changes nothing of what these know. */
const settings: readonly string[] = ["LoginApi", "UserRoleApi", "ReloadInfoApi", "MasterDataApi"];

/** Nobody waits for his sign-in or his break because photos are still on their way. */
const ofSession: readonly string[] = [
  "connectionCheck",
  "contextLogOut",
  "endBreakAtPosition",
  "endWaiting",
  "getBreakReasons",
  "getCurrentBreakReason",
  "getCurrentWaitingReason",
  "getHandlingUnitAdditionalInformation",
  "getLocationByUser",
  "getLoginLocations",
  "getLoginPositions",
  "getLoginResources",
  "getResourceInformation",
  "getResourcePositions",
  "getResourceProfiles",
  "getUserInformation",
  "getVinValidators",
  "getWaitingReasons",
  "sendClientLog",
  "setContext",
  "startBreak",
  "startWaiting",
] satisfies (keyof typeof ResourceApi | keyof typeof HandlingUnitApi)[];

export const waitsForNobody = ({ service, operation }: BackendRequest<unknown>) =>
  settings.includes(service) || ofSession.includes(operation);

/** Who asks for a vehicle's next position has it kept for that vehicle. */
export const onlyReads = ({ operation }: BackendRequest<unknown>) =>
  /^(get(?!NextPosition)|search|find|connectionCheck$)/.test(operation);
