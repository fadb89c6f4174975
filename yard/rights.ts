import type { AccessRight } from "#services/session/session.ts";

/** Commands that the app offers only with a right: any of these opens it. */
export const rightsFor: Record<string, AccessRight[]> = {
  "ActionGroupApi.performAction": ["ZIB.ACTION_BUTTONS"],
  "DamageApi.damageResolve": ["ZIB.DAMAGE_RESOLVE"],
  "DamageApi.saveEasyDamage": ["ZIB.WKD.EASY_DAMAGE"],
  "HandlingUnitApi.createHold": ["ZIB.CREATE_HOLDS"],
  "HandlingUnitApi.handlingUnitNotFound": ["ZIB.WKD.FIND_VEHICLE"],
  "HandlingUnitApi.releaseHold": ["ZIB.ALLOW_RELEASE_HOLDS", "ZIB.WKD.RELEASE_HOLD"],
  "ResourceApi.blockOrder": ["ZIB.BLOCK_ORDER"],
  "ResourceApi.callAssist": ["ZIB.CALL_ASSIST"],
  "ResourceApi.callAssistAtPosition": ["ZIB.CALL_ASSIST"],
  "ResourceApi.callStandingOrderGroup": ["ZIB.CALL_STANDINGORDERGROUP"],
  "ResourceApi.cancelAssist": ["ZIB.CALL_ASSIST"],
  "ResourceApi.createPositionScan": ["ZIB.YMT.POSITIONSCAN", "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE"],
  "ResourceApi.createRetourOrder": ["ORDER.RETOUR_CREATE_OPTION"],
  "ResourceApi.prioritizeOrder": ["ZIB.PRIORITIZE_ORDER"],
  "ResourceApi.sendMessage": ["ZIB.SEND_MESSAGE", "ZIB_TERMINAL_TAB_MESSAGES"],
  "TransportOrderApi.collectiveOrderStart": ["ZIB.COLLECTIVE_ORDER"],
  "TransportOrderApi.setAlternativeTrailer": ["ZIB.TRAILER_CHANGE"],
  "TransportOrderApi.setLoadItem": ["ZIB.ORDER_LOADITEMS"],
  "UserRoleApi.setUserRole": ["ZIB.CHANGE_PROFILE"],
};
