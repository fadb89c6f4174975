import type { JobApi } from "#services/jobs/job-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import type { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import type { DamageApi } from "#services/units/damage-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { BundleUseCase } from "#services/units/unit-requests.ts";
import type { VisitApi } from "#services/visits/visit-api.ts";
import { type Asked, type Desk, findByCode, forbid, type Session } from "./desk.ts";
import { findJob } from "./play/jobs.ts";
import { ordersOf } from "./records.ts";

/** Any of them opens the command. */
type Rights = readonly AccessRight[];
type Rule = Rights | ((asked: never, desk: Desk, holds: (right: AccessRight) => boolean) => Rights);

const tally: Rights = ["ZIB.YMT.TALLY", "ZIB.YZF.TALLY"];

/** Who has such an order scans, whatever his rights. */
const positionScan = (_: unknown, { terminal, resource }: Desk): Rights => {
  const orders = resource ? ordersOf(terminal, resource) : [];
  const isOrdered = orders.some(({ orderType }) => orderType?.orderMask === "POSITIONSCAN");
  return isOrdered ? [] : ["ZIB.YMT.POSITIONSCAN", "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE"];
};

const loadingSite: Rights = ["ZIB.LOADINGSITE", "ZIB_TERMINAL_TAB_LOADINGSITE"];
/** The gate opens the same page of a delivery. */
const loadingSiteOrGate: Rights = [...loadingSite, "ZIB.LOADINGSITE_ENTRY_EXIT"];
/** A truck that can't pass is looked at by the gate, too. */
const anybodyWithTrucks: Rights = [...loadingSiteOrGate, "ZIB.LOADINGSITE_ENTRY_EXIT_TASKS"];
const gate: Rights = ["ZIB.LOADINGSITE_ENTRY_EXIT"];
/** All of them end in the vehicle's position. */
const stockCheck: Rights = ["ZIB.YMT.ADHOC_MOVE", "ZIB.YMT.STOCKCHECK", "ZIB.YMT.TECHNICAL_CHECK"];

/** All of them lead to the detail of a vehicle in processing. */
const vehicleProcessing: Rights = [
  "ZIB.YMT.NEXT_BEST_VEHICLE",
  "ZIB.YMT.TECHNICIAN.VPC_VEHICLE_SELECTION",
  "ZIB.YMT.VEHICLE_SCAN",
  "ZIB.YMT.VPC_VEHICLE_SELECTION",
];

const moving: Rights = [
  "ZIB.CONTAINER_SHIPMENT",
  "ZIB.HU_INFORMATION",
  "ZIB.WKD.HU_POSITION_UPDATE",
  ...stockCheck,
  ...vehicleProcessing,
];

const bundles: Record<BundleUseCase, Rights> = {
  ACCEPT: ["ZIB.ACCEPT_BUNDLE"],
  DELIVER: ["ZIB.DELIVER_BUNDLE"],
};
function updateRights(changed: Partial<HandlingUnit>): Rights {
  // The load verification sends the whole vehicle.
  if (changed.key && changed.additionalData) return ["ZIB.YMT.LOAD_VERIFICATION"];
  if (changed.batteryLevel !== undefined) return stockCheck;
  if (changed.trailerStatus) return ["ZIB.TRAILER.INFORMATION"];
  if (changed.position) return ["ZIB.REPORT_CLEARING", "ZIB.UPDATE_CONTAINER_POSITION"];
  if (changed.finalDestination) return ["ZIB.UPDATE_CONTAINER_DESTINATION"];
  if (changed.externalId)
    return ["ZIB.ACCEPT_BUNDLE", "ZIB.ADD_OR_REMOVE_PACKAGE", "ZIB.DELIVER_BUNDLE"];
  return changed.remark === undefined ? [] : ["ZIB.CHANGE_REMARK"];
}
/** On the tablet and on the phone. */
const workshop: Rights = ["ZIB.YMT.JOBS", "ZIB.YMT.VPC", ...vehicleProcessing];
const receiving: Rights = ["ZIB.WKD.ADVANCED_RECEIVE", "ZIB.YMT.RECEIVE_TRAIN"];

const trainInspection: Rights = ["ZIB.TRAININSPECTION", "ZIB_TERMINAL_TAB_TRAININSPECTION"];
function railcarRights(
  { key, railcar }: Asked<typeof TrainInspectionApi.saveRailcar>,
  { terminal }: Desk,
): Rights {
  const inspection = terminal.trainInspections.find((one) => one.key === key);
  const before = inspection?.railcars.find(({ code }) => code === railcar.code);
  if (!before) return ["ZIB.TRAIN_INSPECTION.ADD_RAILCAR"];
  return railcar.removed && !before.removed
    ? ["ZIB.TRAIN_INSPECTION.REMOVE_RAILCAR"]
    : trainInspection;
}

/** There the user also tells where he is. */
const userStatus: Rights = ["ZIB.USER_STATUS", "ZIB_TERMINAL_TAB_STATUS"];

/**
 * Commands that the app offers only with a right. One that it also offers without any, somewhere else, does not
 * stand here: `callOrder`, `assignSelf`, `linkHandlingUnit`, `setHandlingUnitFull`.
 */
const rules: Record<string, Rule> = {
  "ActionGroupApi.performAction": ["ZIB.ACTION_BUTTONS"],
  "BedApi.addDefect": ["ZIB.BEDHANDLING.CHECKBED"],
  "BedApi.cleanBed": ["ZIB.BEDHANDLING.DIRTYBED"],
  "BedApi.releaseBed": ["ZIB.BEDHANDLING.RELEASEBED"],
  "BedApi.unknownBed": ["ZIB.BEDHANDLING.UNKNOWNBED"],
  "CrossCheckApi.crossCheckScan": ["ZIB.CROSS_CHECK"],
  "DamageApi.damageResolve": ["ZIB.DAMAGE_RESOLVE"],
  "DamageApi.saveDamage": ({ damage }: Asked<typeof DamageApi.saveDamage>) =>
    damage.key ? ["ZIB.DAMAGE_EDIT", "ZIB.YMT.JOBS.EDIT_DAMAGE"] : [],
  "DamageApi.saveEasyDamage": ["ZIB.WKD.EASY_DAMAGE"],
  "DeliveryApi.actionDelegateMaterialRequest": loadingSite,
  "DeliveryApi.actionStopAndMaterialRequestResolve": loadingSite,
  "DeliveryApi.callDelivery": loadingSite,
  "DeliveryApi.callNextPos": loadingSite,
  "DeliveryApi.completeCheckList": anybodyWithTrucks,
  "DeliveryApi.completeCheckListWithSignature": anybodyWithTrucks,
  "DeliveryApi.completeGateTask": ["ZIB.LOADINGSITE_ENTRY_EXIT_TASKS"],
  "DeliveryApi.createEvent": loadingSiteOrGate,
  "DeliveryApi.createPalletBalance": loadingSite,
  "DeliveryApi.createUserComment": anybodyWithTrucks,
  "DeliveryApi.deliveryActionCancelled": loadingSite,
  "DeliveryApi.deliveryActionCompleted": loadingSite,
  "DeliveryApi.deliveryActionStarted": loadingSite,
  "DeliveryApi.deliveryAllowEntry": gate,
  "DeliveryApi.deliveryArrived": loadingSiteOrGate,
  "DeliveryApi.deliveryCreate": gate,
  "DeliveryApi.deliveryDepositPayed": gate,
  "DeliveryApi.deliveryExit": gate,
  "DeliveryApi.directDeliveryEntry": loadingSite,
  "DeliveryApi.loadingSiteChangeSlots": ["ZIB.LOADINGSITE"],
  "DeliveryApi.lockDelivery": ["ZIB.DELIVERY.LOCK"],
  "DeliveryApi.lockLoadingSites": ["ZIB.LOADINGSITE"],
  "DeliveryApi.resourceActionStart": loadingSite,
  "DeliveryApi.resourceActionStop": loadingSite,
  "DeliveryApi.selectWorkingAreas": ["ZIB.LOADINGSITE"],
  "DeliveryApi.unlockDelivery": ["ZIB.DELIVERY.UNLOCK"],
  "DeliveryApi.unlockLoadingSites": ["ZIB.LOADINGSITE"],
  "GeneralCargoApi.confirmRemainingGeneralCargo": ["ZIB.WKD.SPLIT_GENERAL_CARGO"],
  "GeneralCargoApi.receiveGeneralCargo": ["ZIB.WKD.RECEIVE_GENERAL_CARGO"],
  "GeneralCargoApi.splitGeneralCargo": ["ZIB.WKD.SPLIT_GENERAL_CARGO"],
  "GeneralCargoApi.uploadReceiveGeneralCargoPhotos": ["ZIB.WKD.RECEIVE_GENERAL_CARGO"],
  "HandlingUnitApi.addAttachments": ({ request }: Asked<typeof HandlingUnitApi.addAttachments>) =>
    request.useCase === "HANDLINGUNITLEFT"
      ? ["ZIB.YMT.HANDLINGUNIT_LEFT.PHOTOS"]
      : ["ZIB.YMT.ADVANCED_RECEIVE.PHOTOS"],
  "HandlingUnitApi.applyEventToHandlingUnit": ["ZIB.YMT.VIN_EVENT_APPLIER"],
  "HandlingUnitApi.changePositionsOfBlockingVehicles": ["ZIB.PARK_BLOCKED_VEHICLE"],
  "HandlingUnitApi.changeHandlingUnitPosition": vehicleProcessing,
  "HandlingUnitApi.createHandlingUnit": (asked, desk) => {
    const scanning = positionScan(asked, desk);
    return scanning.length ? [...scanning, "ZIB.WKD.RECEIVE_CARGO"] : scanning;
  },
  "HandlingUnitApi.createHold": ["ZIB.CREATE_HOLDS"],
  "HandlingUnitApi.handlingUnitNotFound": ["ZIB.WKD.FIND_VEHICLE"],
  "HandlingUnitApi.handlingUnitPositionChange": (
    { key }: Asked<typeof HandlingUnitApi.handlingUnitPositionChange>,
    { terminal },
  ) =>
    terminal.units.find((unit) => unit.key === key)?.type === "TRAILER"
      ? [...moving, "ZIB.TRAILER", "ZIB.TRAILER.CHANGE_POSITION"]
      : moving,
  "HandlingUnitApi.linkHandlingUnitToDriver": ["ZIB.WKD.LINKVINTODRIVER"],
  "HandlingUnitApi.moveBlockingVehicle": ["ZIB.PARK_BLOCKED_VEHICLE"],
  "HandlingUnitApi.handleBundle": ({ request }: Asked<typeof HandlingUnitApi.handleBundle>) =>
    bundles[request.usecase],
  "HandlingUnitApi.prepareForLinking": ["ZIB.ADD_OR_REMOVE_PACKAGE", "ZIB.RECEIVE_CONTAINER"],
  "HandlingUnitApi.prepareHandling": ({ request }: Asked<typeof HandlingUnitApi.prepareHandling>) =>
    bundles[request.usecase],
  "HandlingUnitApi.receiveHandlingUnit": [
    "ZIB.WKD.LINKVINTODRIVER",
    "ZIB.WKD.RECEIVE_CARGO",
    ...receiving,
  ],
  "HandlingUnitApi.receiveTrailer": ["ZIB.RECEIVE.TRAILER"],
  "HandlingUnitApi.releaseHold": ["ZIB.ALLOW_RELEASE_HOLDS", "ZIB.WKD.RELEASE_HOLD"],
  "HandlingUnitApi.setHandlingUnitFree": ({
    request,
  }: Asked<typeof HandlingUnitApi.setHandlingUnitFree>) =>
    request.selfassign ? ["ZIB.TRAILER.FREE_SELFASSIGN"] : ["ZIB.TRAILER", "ZIB.TRAILER.FREE"],
  "HandlingUnitApi.setHandlingUnitLeft": [
    "ZIB.CONTAINER_SHIPMENT",
    "ZIB.WKD.HU_LEFT",
    "ZIB.YMT.HU_LEFT",
  ],
  "HandlingUnitApi.unloadHandlingUnit": ["ZIB.YMT.UNLOADVIN"],
  "HandlingUnitApi.updateHandlingUnit": ({
    request,
  }: Asked<typeof HandlingUnitApi.updateHandlingUnit>) => updateRights(request.handlingUnit),
  "HandlingUnitApi.updateTrailer": ["ZIB.UPDATE_TRAILER"],
  "HandlingUnitApi.updateVpcRemark": vehicleProcessing,
  "HandlingUnitApi.vpcBlackboxEntrance": ["ZIB.YMT.VPC_BLACKBOX"],
  "HandlingUnitApi.vpcBlackboxExit": ["ZIB.YMT.VPC_BLACKBOX"],
  "HandlingUnitApi.vpcBlackboxGetNextPosition": ["ZIB.YMT.VPC_BLACKBOX"],
  "HandlingUnitApi.vpcReservationFreeHandlingUnit": vehicleProcessing,
  "HandlingUnitApi.vpcReservationReserveHandlingUnit": vehicleProcessing,
  "HandlingUnitApi.vpcVehicleExchange": vehicleProcessing,
  "JobApi.addCommentToJob": ["ZIB.YMT.JOBS.ADD_COMMENT"],
  "JobApi.cancelJob": workshop,
  "JobApi.confirmPart": workshop,
  "JobApi.createJob": ["ZIB.ORDER_DETAIL.BOOK_AD_HOC_JOBS", ...vehicleProcessing],
  "JobApi.finishJob": ({ jobKey, request }: Asked<typeof JobApi.finishJob>, { terminal }: Desk) =>
    request.completeForCurrentResource && !findJob(terminal, jobKey).completeWithoutStart
      ? ["ZIB.YMT.JOBS.LEAVE"]
      : workshop,
  "JobApi.partNotNeeded": workshop,
  "JobApi.pauseJob": workshop,
  "JobApi.startJob": workshop,
  "LoadLaneApi.loadLaneAddHandlingUnits": ["ZIB.YZF.LOAD_PREPARATION", "ZIB.YZF.TOUR_CREATION"],
  "LoadPreparationApi.pullHandlingUnitToLoadLane": ["ZIB.YMT.LOAD_PREPARATION"],
  "LoadVerificationApi.completeLoadVerification": ["ZIB.YMT.LOAD_VERIFICATION"],
  "LoadVerificationApi.loadVerification": ["ZIB.YMT.LOAD_VERIFICATION"],
  "PurchaseOrderApi.changePartsStoragePosition": ["ZIB.PARTS_STORAGE"],
  "PurchaseOrderApi.editPurchaseItem": ["ZIB.PARTS_DELIVERY"],
  "PurchaseOrderApi.receivePurchaseItems": ["ZIB.PARTS_DELIVERY"],
  "PurchaseOrderApi.reportPartsDamage": ["ZIB.PARTS_STORAGE"],
  "PurchaseOrderApi.uploadDamagePhotos": ["ZIB.PARTS_DELIVERY"],
  "PurchaseOrderApi.uploadPartsDamagePhotos": ["ZIB.PARTS_STORAGE"],
  "RailPlanApi.deleteRailPlanEntry": ["ZIB.RAIL_SPOTTER"],
  "RailPlanApi.saveSpottedRailCar": ["ZIB.RAIL_SPOTTER"],
  "ReceiveTrainApi.addTrainVisit": ["ZIB.YMT.RECEIVE_TRAIN.CREATE_VISIT"],
  "ReceiveTrainApi.addWagon": ["ZIB.YMT.RECEIVE_TRAIN.CREATE_WAGON"],
  "ReceiveTrainApi.deleteWagon": ["ZIB.YMT.RECEIVE_TRAIN.DELETE_WAGON"],
  "ReceiveTrainApi.editWagon": ["ZIB.YMT.RECEIVE_TRAIN.EDIT_WAGON"],
  "ReceiveTrainApi.reorderWagons": ["ZIB.YMT.RECEIVE_TRAIN"],
  "ReceiveTrainApi.setVisitOperational": ["ZIB.YMT.RECEIVE_TRAIN"],
  "RailPlanApi.captureTrain": ["ZIB.YMT.CAPTURETRAIN"],
  "ResourceApi.addContentToOrder": ["ZIB.ORDER_CONTENT_MANAGEMENT"],
  "ResourceApi.addPickingItemToTour": ["ZIB.PICKINGTOUR.ADDITEM"],
  "ResourceApi.blockOrder": ["ZIB.BLOCK_ORDER"],
  "ResourceApi.callAssist": ["ZIB.CALL_ASSIST"],
  "ResourceApi.callAssistAtPosition": ["ZIB.CALL_ASSIST.AT_POSITION"],
  "ResourceApi.callStandingOrderGroup": ["ZIB.CALL_STANDINGORDERGROUP"],
  "ResourceApi.cancelAssist": ["ZIB.CALL_ASSIST"],
  "ResourceApi.captureDeliveryNote": ["ZIB.CAPTURE_DELIVERY"],
  "ResourceApi.createOrder": [
    "ZIB.CREATE_ORDER_FROM_CONTAINER",
    "ZIB.CREATE_ORDER",
    "ZIB.CREATE_MOVE_ORDER",
    "ZIB.CREATE_HANDLING_ORDER",
    "ZIB.HU_INFORMATION",
    "ZIB.TRAILER",
    "ZIB.TRAILER.CREATE_MOVE",
    "ZIB.TRAILER.CREATE_REQUEST",
    "ZIB.TRAILER.INFORMATION",
    "ZIB_TERMINAL_TAB_CREATE_ORDER",
  ],
  "ResourceApi.createPositionScan": ["ZIB.YMT.POSITIONSCAN", "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE"],
  "ResourceApi.createRetourOrder": ["ORDER.RETOUR_CREATE_OPTION"],
  "ResourceApi.deleteContentFromOrder": ["ZIB.ORDER_CONTENT_MANAGEMENT"],
  "ResourceApi.editOrder": ["ZIB.ORDER_LISTS"],
  "ResourceApi.performOrderByType": ({ request }: Asked<typeof ResourceApi.performOrderByType>) =>
    request.orderType === "ADVANCED_RECEIVE" ? receiving : ["ZIB.YMT.POSITIONSCAN_WITH_DAMAGE"],
  "ResourceApi.prioritizeOrder": ["ZIB.PRIORITIZE_ORDER"],
  "ResourceApi.reportPositionScan": (
    asked: Asked<typeof ResourceApi.reportPositionScan>,
    desk: Desk,
  ) =>
    asked.reportedPositionScans.every(({ visit }) => visit)
      ? ["ZIB.YMT.TALLYRECEIVING"]
      : positionScan(asked, desk),
  "ResourceApi.sendMessage": ["ZIB.SEND_MESSAGE", "ZIB_TERMINAL_TAB_MESSAGES"],
  "ResourceApi.setContext": (_, __, holds) => [
    "ZIB.CHANGE_POSITION",
    "ZIB.CHANGE_PROFILE",
    ...(holds("ZIB_STATUS_POSITION_NO_CHANGE") ? [] : userStatus),
  ],
  "ResourceApi.startBreak": ({ startBreakRequest }: Asked<typeof ResourceApi.startBreak>) =>
    startBreakRequest.breakReason ? ["ZIB.BREAK"] : ["ZIB.BREAK.SHOW_REMARK"],
  "ResourceApi.startLoadingHandlingUnit": ({
    startLoadingRequest: { direction },
  }: Asked<typeof ResourceApi.startLoadingHandlingUnit>) => [
    direction === "LOADING" ? "ZIB.START_LOADING_HU" : "ZIB.START_UNLOADING_HU",
  ],
  "ResourceApi.startWaiting": ["ZIB.START_WAITING"],
  "ServiceOrderApi.createServiceOrder": ["ZIB.CREATE_SERVICE_ORDER", "ZIB.SERVICE_ORDER_HANDLING"],
  "ShuttleApi.finishShuttle": ["ZIB.SELECT-SHUTTLE-ROUTE", "ZIB.SHUTTLE"],
  "ShuttleApi.setCurrentShuttleRoute": ["ZIB.SELECT-SHUTTLE-ROUTE"],
  "ShuttleApi.startShuttle": ["ZIB.SELECT-SHUTTLE-ROUTE", "ZIB.SHUTTLE"],
  "TourApi.completeDealerTour": ["ZIB.YZF.TOUR_CREATION"],
  "TourApi.createTourFromLoadLane": ["ZIB.YZF.TOUR_CREATION"],
  "TourApi.finalizeTour": ["ZIB.YZF.TOUR_CREATION"],
  "TrainInspectionApi.cancelInspection": trainInspection,
  "TrainInspectionApi.finishInspection": trainInspection,
  "TrainInspectionApi.saveRailcar": railcarRights,
  "TrainInspectionApi.startInspection": trainInspection,
  "TransportOrderApi.collectiveOrderStart": ["ZIB.COLLECTIVE_ORDER"],
  "TransportOrderApi.setAlternativeTrailer": ["ZIB.TRAILER_CHANGE"],
  "TransportOrderApi.setLoadItem": ["ZIB.ORDER_LOADITEMS"],
  "TruckApi.addVinToTruck": ["ZIB.YMT.TRUCKLOADING"],
  "TruckApi.captureTruck": ["ZIB.YMT.CAPTURE_TRUCK"],
  "TruckApi.finishTruckLoading": ["ZIB.YMT.TRUCKLOADING"],
  "TruckApi.removeVinFromTruck": ["ZIB.YMT.TRUCKLOADING"],
  "UserRoleApi.setUserRole": ["ZIB.CHANGE_PROFILE"],
  "VisitApi.addHandlingUnitToTrip": ["ZIB.YMT.ADDORREMOVEVIN"],
  "VisitApi.completeSorting": ["ZIB.YZF.CAPTURETRAIN"],
  "VisitApi.completeVisit": [...tally, "ZIB.YMT.COMPLETETRUCK"],
  "VisitApi.departVisit": ["ZIB.YMT.RECEIVEANDDEPARTTRUCK"],
  "VisitApi.editVisit": ({ request }: Asked<typeof VisitApi.editVisit>) =>
    request.trips
      ? ["ZIB.YMT.EDITTRAIN"]
      : ["ZIB.YMT.COMPLETETRUCK", "ZIB.YMT.RECEIVEANDDEPARTTRUCK"],
  "VisitApi.handleIncomingTallyScan": tally,
  "VisitApi.handleOutgoingTallyScan": tally,
  "VisitApi.handleIncomingWagonCompleted": tally,
  "VisitApi.handleOutgoingWagonCompleted": tally,
  "VisitApi.handleTrainCompleted": tally,
  "VisitApi.receiveTrip": tally,
  "VisitApi.receiveVisit": ["ZIB.YMT.RECEIVEANDDEPARTTRUCK"],
  "VisitApi.refuseHandlingUnit": tally,
  "VisitApi.removeHandlingUnitFromTrip": ["ZIB.YMT.ADDORREMOVEVIN"],
  "VisitApi.visitLeft": ["ZIB.YMT.RAIL_LOADER.VISIT_COMPLETE_AND_SET_LEFT"],
};

/** Refuses what the app does not offer to this user: by the role that was chosen; before that, by all that he has. */
export function checkRights(name: string, asked: unknown, desk: Desk, { person, role }: Session) {
  const held = (role ? [role] : person.roles)
    .flatMap((code) => findByCode(desk.terminal.roles, code, "Role").roleAccessItems)
    .map(({ key }) => key);
  const holds = (right: AccessRight) => held.includes(right);
  const rule = rules[name] ?? [];
  const needed = typeof rule === "function" ? rule(asked as never, desk, holds) : rule;
  if (needed.length && !needed.some(holds)) forbid(`${name} needs ${needed.join(" or ")}`);
}
