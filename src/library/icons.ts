import type { Glyph } from "#platform";
import type { Color } from "#services/basics.ts";

type Table<Entry> = Readonly<Record<string, Readonly<Record<string, Entry>>>>;

const checkState: Glyph = "checklist";
const mostUrgent: Glyph = "urgent";
const startJob: Glyph = "play";

const orderCheckListIcons = {
  OPEN: checkState,
  FAILED: "checked",
  PASSED: "checked",
  CANCELLED: "checked",
} as const;
const orderCheckListColors = {
  OPEN: "grey",
  FAILED: "red",
  PASSED: "light-green",
  CANCELLED: "grey",
} as const;
const jobColors = {
  NEW: "light-blue",
  STARTED: "dark-blue",
  PAUSED: "orange",
  COMPLETED: "green",
  BLOCKED: "red",
  CANCELLED: "grey",
} as const;

/** Icons and colours of the backend's values, by the name of their enumeration. */
export const IconColorTable = {
  defaultIcon: "info" as Glyph,
  defaultColor: "grey" as Color,

  icons: {
    TransportMeans: { TRAIN: "train", TRACK: "train", TRUCK: "truck", VESSEL: "ship" },
    LoadingDirection: { LOADING: "truck-in", UNLOADING: "truck-out" },
    TallyDisplayIcon: { ERROR: "error", LOAD: "load", UNLOAD: "unload", WARNING: "warning" },
    PositionScanDirection: { UP: "scan-up", DOWN: "scan-down" },
    RailCarTypes: {
      BI_LEVEL_S: checkState,
      BI_LEVEL_L: checkState,
      TRI_LEVEL: "info",
      AUTOMAX: "info",
    },
    Direction: { UP: "up", DOWN: "down" },
    CargoLoadingDirection: { CARGO_LOAD: "cargo-in", CARGO_UNLOAD: "cargo-out" },
    Priority: { JIT: mostUrgent, HIGH: "priority", MEDIUM: "even", LOW: "later" },
    DamageIcons: { SEVERITY_ICON_1: mostUrgent, SEVERITY_ICON_2: "damage" },
    Service: { BATTERY: "battery", WRENCH: "wrench", WASHING: "wash" },
    CheckListState: {
      OPEN: checkState,
      FAILED: checkState,
      PASSED: checkState,
      CANCELLED: checkState,
    },
    OrderCheckListState: orderCheckListIcons,
    JobChecklistState: orderCheckListIcons,
    JobStatus: { STARTED: "wrench" },
    JobStartStop: { NEW: startJob, PAUSED: startJob, STARTED: "stop" },
  } satisfies Table<Glyph>,

  iconColor: {
    Priority: { JIT: "red", HIGH: "dark-orange", MEDIUM: "light-green", LOW: "grey" },
    DeliveryState: {
      ATPOSITION: "light-blue",
      ACTIONINPROGRESS: "blue",
      ACTIONFINISHED: "light-green",
      CALLED: "purple",
    },
    DamageIcons: { SEVERITY_ICON_1: "red", SEVERITY_ICON_2: "blue" },
    OrderStatus: {
      NEW: "light-blue",
      BLOCKED: "orange",
      ASSIGNED: "dark-blue",
      COMPLETED: "green",
      CANCELLED: "orange",
      STARTED: "dark-blue",
    },
    CheckListState: { OPEN: "white", FAILED: "red", PASSED: "light-green", CANCELLED: "grey" },
    OrderCheckListState: orderCheckListColors,
    JobChecklistState: orderCheckListColors,
    TripLoadVerificationStatus: {
      UNVERIFIED: "light-grey",
      VERIFIED: "green",
      MISSING_VIN: "dark-red",
      UNEXPECTED_VIN: "dark-orange",
      VERIFIED_UNEXPECTED_VINS: "dark-orange",
      MISSING_VIN_UNEXPECTED_VINS: "dark-orange",
    },
    PartStatus: { CONFIRMED: "green", NOT_NEEDED: "dark-red", TO_CONFIRM: "orange" },
    HandlingUnitStatus: {
      ANNOUNCED: "light-blue",
      ON_TERMINAL: "green",
      LOADED: "dark-blue",
      LEFT: "grey",
    },
    VisitStatus: { ANNOUNCED: "light-blue", ARRIVED: "green", DEPARTED: "grey" },
    JobStatus: jobColors,
    ActivityStatus: jobColors,
    PurchaseOrderStatus: { ORDERED: "light-blue", REQUESTED: "orange", RECEIVED: "green" },
  } satisfies Table<Color>,
};

type Value = string | number | null | undefined;

/** Family names come from the backend, too: only the tables' own keys count. */
function find<Entry>(table: Table<Entry>, family: string, value: Value): Entry | undefined {
  if (value == null || !Object.hasOwn(table, family)) return;
  const entries = table[family]!;
  const key = String(value).toUpperCase();
  return Object.hasOwn(entries, key) ? entries[key] : undefined;
}

export const getIcon = (family: string, value: Value): Glyph =>
  find<Glyph>(IconColorTable.icons, family, value) ?? IconColorTable.defaultIcon;
export const getColor = (family: string, value: Value): Color =>
  findColor(family, value) ?? IconColorTable.defaultColor;
/** For callers with a colour of their own for what is unknown. */
export const findColor = (family: string, value: Value): Color | undefined =>
  find<Color>(IconColorTable.iconColor, family, value);
