// Whose turn it is while the device still has commands to send: all happens in the order in which it was done.
import type { ServiceOrderApi } from "#services/orders/service-order-api.ts";
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { PartPickingListApi } from "#services/parts/part-picking-list-api.ts";
import type { ActionGroupApi } from "#services/resources/action-group-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { ShuttleApi } from "#services/shuttle-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { BackendRequest } from "./request.ts";

/** Nobody waits for his sign-in or his break because photos are still on their way. */
const ofSession: readonly string[] = [
  "connectionCheck",
  "endBreakAtPosition",
  "endWaiting",
  "getBreakReasons",
  "getCurrentBreakReason",
  "getCurrentWaitingReason",
  "getLocationByUser",
  "getLoginLocations",
  "getLoginPositions",
  "getLoginResources",
  "getResourceInformation",
  "getResourcePositions",
  "getResourceProfiles",
  "getUserInformation",
  "getWaitingReasons",
  "sendClientLog",
  "setContext",
  "startBreak",
  "startWaiting",
] satisfies (keyof typeof ResourceApi)[];
const sessionServices: readonly string[] = ["LoginApi", "UserRoleApi", "ReloadInfoApi"];

/** It tells who works where, or that he rests. */
export const isOfSession = ({ service, operation }: BackendRequest<unknown>) =>
  sessionServices.includes(service) || ofSession.includes(operation);

/** What is done at work changes nothing in what these read. */
const settings: readonly string[] = [
  "getHandlingUnitAdditionalInformation",
  "getVinValidators",
] satisfies (keyof typeof HandlingUnitApi)[];

/** Who asks for a vehicle's next position has it kept for that vehicle. */
export const onlyReads = ({ operation }: BackendRequest<unknown>) =>
  /^(get(?!NextPosition)|search|find|connectionCheck$)/.test(operation);

/** Of these the words alone tell what was done: a terminal writes them for its own buttons, or asks by them. */
const speaking: readonly string[] = ["performAction", "updateHandlingUnit"] satisfies (
  | keyof typeof ActionGroupApi
  | keyof typeof HandlingUnitApi
)[];
export const maySpeak = ({ operation }: BackendRequest<unknown>) => speaking.includes(operation);

/** Of equal words each time, and of no harm when it happens twice: who presses again wants the gate opened again. */
const meantAnew: readonly string[] = [
  "callAssist",
  "performAction",
  "printLoadingList",
  "printServiceList",
];
export const isMeantAnew = ({ operation }: BackendRequest<unknown>) =>
  meantAnew.includes(operation);

/** Behind any other command of the user, as for a check list or a damage, it was the office. */
const changingOrders: readonly string[] = [
  "blockOrder",
  "cancelOrder",
  "cancelServiceOrder",
  "collectiveOrderNext",
  "completePartPickingList",
  "completeServiceOrder",
  "editOrder",
  "finishLoading",
  "finishOrder",
  "finishShuttle",
  "postponePartPickingList",
  "reportProblem",
  "setAlternativeTrailer",
] satisfies (
  | keyof typeof PartPickingListApi
  | keyof typeof ResourceApi
  | keyof typeof ServiceOrderApi
  | keyof typeof ShuttleApi
  | keyof typeof TransportOrderApi
)[];
export const changesOrders = ({ operation }: BackendRequest<unknown>) =>
  changingOrders.includes(operation);

/** What it doesn't find says nothing of the page that asks. */
export const isSearch = ({ operation }: BackendRequest<unknown>) =>
  /^(search|find)/.test(operation);

/**
 * "now": at once, whatever waits.
 * "soon": a question waits for some seconds at most.
 * "then": a command waits until nothing is left, or fails.
 * "last": with it the work ends. It waits, too, but goes whatever comes of that: nobody is locked in.
 */
export function turnOf(request: BackendRequest<unknown>): "now" | "soon" | "then" | "last" {
  if (request.operation === "contextLogOut") return "last";
  if (isOfSession(request)) return "now";
  return onlyReads(request) ? "soon" : "then";
}
export const isSetting = ({ service, operation }: BackendRequest<unknown>) =>
  service === "MasterDataApi" || settings.includes(operation);
