/*
 * Sets up who may work in the yard and with what: roles with their rights, people holding those
 * roles, feature flags for each system, and the resources to work with. The lists are joined by
 * plain codes: a person names roles, and a resource names the roles that may use it, so a renamed
 * role has to change in all three. AccessRight is imported as a value, not only as a type, because
 * one role is computed from its values at run time.
 */
import {
  AccessRight,
  type FeatureFlag,
  type SystemType,
  type UserRole,
} from "#services/session/session.ts";
import type { Person, WorkResource } from "../terminal.ts";

/**
 * Wraps each right as an object with a key; a right listed twice would stay in twice.
 */
const role = (code: string, needsResource: boolean, rights: AccessRight[]): UserRole => ({
  code,
  needsResource,
  roleAccessItems: rights.map((key) => ({ key })),
});

const everybody: AccessRight[] = [
  "ZIB.SEND_MESSAGE",
  "ZIB.CALL_CONTACT",
  "ZIB.USER_STATUS",
  "ZIB.USER_STATUS.MAP",
  "ZIB.GLOBAL_CONTEXT_MENU.VIN_INFO",
  "ZIB.YMT.USE_MAKE",
  "ZIB_TERMINAL_TAB_MESSAGES",
  "ZIB_TERMINAL_TAB_STATUS",
];
/**
 * The additions mostly belong to one system: for YZF, foreignRights matches ZIB.BREAK,
 * ZIB.BREAK.SHOW_REMARK and ZIB.START_WAITING, but not ZIB.CHANGE_POSITION.
 */
const withResource: AccessRight[] = [
  ...everybody,
  "ZIB.BREAK",
  "ZIB.BREAK.SHOW_REMARK",
  "ZIB.CHANGE_POSITION",
  "ZIB.START_WAITING",
];

/** What has no meaning on a system: there is another one for the same, or it takes a resource. */
export const foreignRights: Record<SystemType, RegExp> = {
  YMT: /^ZIB\.YZF\./,
  YZF: /\.(ZJ|BREAK|COLLECTIVE_ORDER|START_)|SHUTTLE|YMT\.(CAPTURETRAIN|JOBS|LOAD_PREP|NEXT_BEST|TALLY$|TECHNICIAN|VEHICLE_SCAN|VPC)/,
};

/** Drivers and technicians have these; beside others they would stand in the menu twice. */
const twins: AccessRight[] = ["ZIB.CREATE_ORDER", "ZIB.YMT.TECHNICIAN.VPC_VEHICLE_SELECTION"];

/** Some rights take something away from the user: they would spoil a role that may do all. */
const takesAway = /[._-]NO_|HIDE|SKIP_|_NO_CHANGE/;

/**
 * ALL is computed, so a right added to AccessRight joins it by itself, unless its name matches
 * takesAway or it is one of the twins. The twins still reach the chief, through DRIVER and
 * TECHNICIAN, and so just once. CHECKER serves both systems and lists both tally rights: the YMT
 * pattern of foreignRights matches ZIB.YZF.TALLY, and the YZF one matches ZIB.YMT.TALLY, whose "$"
 * spares ZIB.YMT.TALLYRECEIVING.
 */
export const roles = (): UserRole[] => [
  role("DRIVER", true, [
    ...withResource,
    "ZIB.ZJ.BEST_ORDER",
    "ZIB.START_FREELOADING",
    "ZIB.AVAILABLE_ORDER.CANCEL_SELECTION",
    "ZIB.AVAILABLE_ORDER.CONFIRM_SELECTION",
    "ZIB.CALL_ASSIST",
    "ZIB.CREATE_ORDER",
    "ZIB.COLLECTIVE_ORDER",
    "ZIB.ORDER_LISTS",
    "ZIB.ORDER_LOADITEMS",
    "ZIB.TRAILER",
    "ZIB.TRAILER.FREE",
    "ZIB.TRAILER.FULL",
    "ZIB.WKD.FIND_VEHICLE",
    "ZIB_TERMINAL_TAB_CREATE_ORDER",
    "ZIB_TERMINAL_TAB_ORDER",
  ]),
  role("TECHNICIAN", true, [
    ...withResource,
    "ZIB.YMT.JOBS",
    "ZIB.YMT.JOBS.ADD_COMMENT",
    "ZIB.YMT.JOBS.BARCODES",
    "ZIB.YMT.JOBS.CAPTURE_DAMAGE",
    "ZIB.YMT.JOBS.EDIT_DAMAGE",
    "ZIB.YMT.JOBS.LEAVE",
    "ZIB.YMT.NEXT_BEST_VEHICLE",
    "ZIB.YMT.TECHNICIAN.VPC_VEHICLE_SELECTION",
    "ZIB.YMT.VEHICLE_SCAN",
    "ZIB.YMT.VPC",
    "ZIB.YMT.VPC_BLACKBOX",
  ]),
  role("CHECKER", false, [
    ...everybody,
    "ZIB.DAMAGEINSPECTOR",
    "ZIB.DAMAGE_BUTTERFLY",
    "ZIB.DAMAGE_EDIT",
    "ZIB.DAMAGE_RESOLVE",
    "ZIB.HOLDINSPECTOR",
    "ZIB.HU_INFORMATION",
    "ZIB.CREATE_HOLDS",
    "ZIB.ALLOW_RELEASE_HOLDS",
    "ZIB.TRAININSPECTION",
    "ZIB.TRAIN_INSPECTION.ADD_RAILCAR",
    "ZIB.TRAIN_INSPECTION.REMOVE_RAILCAR",
    "ZIB.VIN_INFORMATION",
    "ZIB.OFFLINE_SETTING",
    "ZIB.WKD.ADVANCED_RECEIVE",
    "ZIB.WKD.EASY_DAMAGE",
    "ZIB.WKD.FIND_VEHICLE",
    "ZIB.WKD.HU_LEFT",
    "ZIB.WKD.HU_POSITION_UPDATE",
    "ZIB.WKD.RECEIVE_CARGO",
    "ZIB.WKD.RELEASE_HOLD",
    "ZIB.YMT.LOAD_VERIFICATION",
    "ZIB.YMT.POSITIONSCAN",
    "ZIB.YMT.POSITIONSCAN.CONFIRMPOSITION",
    "ZIB.YMT.POSITIONSCAN_WITH_DAMAGE",
    "ZIB.YMT.STOCKCHECK",
    "ZIB.YMT.STOCKCHECK.POSITION_SCAN_UPDATE",
    "ZIB.YMT.STOCKCHECK.POSITION_UPDATE",
    "ZIB.YMT.TALLY",
    "ZIB.YMT.TALLYRECEIVING",
    "ZIB.YMT.VIN_EVENT_APPLIER",
    "ZIB.YZF.TALLY",
    "ZIB_TERMINAL_TAB_TRAININSPECTION",
  ]),
  role("GATE", false, [
    ...everybody,
    "ZIB.DELIVERY.LOCK",
    "ZIB.DELIVERY.UNLOCK",
    "ZIB.LOADINGSITE",
    "ZIB.LOADINGSITE_ENTRY_EXIT",
    "ZIB.LOADINGSITE_ENTRY_EXIT_TASKS",
    "ZIB.YMT.CAPTURE_TRUCK",
    "ZIB.YMT.HANDLINGUNIT_LEFT.PHOTOS",
    "ZIB.YMT.HANDLINGUNIT_LEFT.SIGNATURE",
    "ZIB.YMT.HU_LEFT",
    "ZIB.YMT.RECEIVEANDDEPARTTRUCK",
    "ZIB_TERMINAL_TAB_LOADINGSITE",
  ]),
  role(
    "ALL",
    true,
    Object.values(AccessRight).filter((right) => !takesAway.test(right) && !twins.includes(right)),
  ),
];

/**
 * Each role must be a code from roles(). The people on YZF also have a location, those on YMT have
 * none. Nobody on YZF holds DRIVER or TECHNICIAN, so the twins left out of ALL are missing for
 * yzf-chief.
 */
export const people = (): Person[] => [
  { userName: "driver", systemType: "YMT", roles: ["DRIVER"] },
  { userName: "driver-2", systemType: "YMT", roles: ["DRIVER"] },
  { userName: "technician", systemType: "YMT", roles: ["TECHNICIAN"] },
  { userName: "checker", systemType: "YMT", roles: ["CHECKER"] },
  { userName: "gate", systemType: "YMT", roles: ["GATE"] },
  {
    userName: "chief",
    systemType: "YMT",
    roles: ["ALL", "DRIVER", "TECHNICIAN", "CHECKER", "GATE"],
  },
  { userName: "yzf-checker", systemType: "YZF", roles: ["CHECKER"], location: "NORTH" },
  {
    userName: "yzf-chief",
    systemType: "YZF",
    roles: ["ALL", "CHECKER", "GATE"],
    location: "SOUTH",
  },
];

/**
 * The record type demands a list for each system, so a new system does not compile without one.
 * The three flags of YZF are all set for YMT as well.
 */
export const featureFlags = (): Record<SystemType, FeatureFlag[]> => ({
  YMT: [
    "CREATEDELIVERYFORENTRYANDEXIT",
    "DELIVERYDIRECTENTRY",
    "DELIVERYDYNAMICUNLOADING",
    "DELIVERYRESOURCEACTIONS",
    "DELVIERYCALLNEXTPOSITION",
    "DELVIERYCHECKLISTS",
    "DELVIERYCHECKLISTSPHOTOS",
    "GPSTRACKINGFORVIN",
    "HUADDITIONALINFORMATION",
    "OFFLINEPOSITIONSCANANDDAMAGECAPTURE",
    "OFFLINETALLYINCOMING",
    "OFFLINETALLYOUTGOING",
    "OFFLINEVININFORMATION",
    "PALLETBALANCE",
    "PHOTOINSTRUCTIONS",
    "USEDURATIONINBREAKUSECASE",
    "VINVALIDATION",
    "VPCORDERSPARTSHANDLING",
  ],
  YZF: ["HUADDITIONALINFORMATION", "OFFLINETALLYINCOMING", "OFFLINETALLYOUTGOING"],
});

/**
 * The first profile becomes the default, TRUCK for TRK-1, so the list must not be empty: the "!"
 * only quiets the compiler, and the default would have an undefined code.
 */
const truck = (resourceCode: string, position: string, profiles: string[]): WorkResource => ({
  resourceCode,
  roles: ["DRIVER", "ALL"],
  profiles,
  defaultProfile: { resourceCode: profiles[0]! },
  currentEngineHours: 1200,
  deviationEngineHours: 50,
  position,
});

/**
 * Each role that needs a resource, which is DRIVER, TECHNICIAN and ALL, finds at least one here.
 * TRK-1 is also named by order 501 and by the first orders that enlarge() adds, so its code cannot
 * change alone.
 */
export const resources = (): WorkResource[] => [
  truck("TRK-1", "A1", ["TRUCK", "FORKLIFT"]),
  truck("TRK-2", "B1", ["TRUCK"]),
  // Its driver chooses his orders himself.
  {
    ...truck("TRK-3", "A2", ["TRUCK"]),
    freeLoading: { options: ["WITHSELECT", "WITHSCAN", "ALLOWMANUALSELECT"], max: 2 },
  },
  { resourceCode: "TEC-1", roles: ["TECHNICIAN", "ALL"], profiles: ["WORKSHOP"], position: "V1" },
];
