import type { AccessRight } from "../src/platform/backend/services/records/session.ts";

/** Commands that the app offers only with a right: any of these opens it. */
export const rightsFor: Record<string, AccessRight[]> = {
  "ActionGroupApi.performAction": ["ZIB.ACTION_BUTTONS"],
  "ResourceApi.sendMessage": ["ZIB.SEND_MESSAGE", "ZIB_TERMINAL_TAB_MESSAGES"],
  "UserRoleApi.setUserRole": ["ZIB.CHANGE_PROFILE"],
};
